#pragma once

#include "gfx/area.h"
#include "gfx/colour.h"
#include "gui/lifetime.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class Font2;
class GfxDevice;
class GUIWalk;
class TextureMap;

// Bits of GUIObject::Flags. Those with a class's name mean something to that class only.
enum GUIFlag : uint32_t {
    FlagDisabled = 0x1,           // hidden and inert, with all that is in it
    FlagStretchTexture = 0x2,     // a backdrop stretches its texture instead of tiling it
    FlagFramed = 0x4,             // a button has a raised edge
    FlagTransparent = 0x8,        // what lies behind it shows
    FlagFollowsWindowSize = 0x10, // a top-level object takes the size of the main window
    FlagWholeDragHandle = 0x20,   // the whole window drags
    FlagPressed = 0x40,           // a button is held down
    FlagColumnHeaders = 0x80,     // a table shows its titles
    FlagNoHighlightBar = 0x100,   // a text box does not show what is selected
    FlagRaisedBevel = 0x200,      // a backdrop has a raised edge
    FlagNotFitted = 0x400,        // ResizeToFitOurChildren passes it over
    FlagLayoutPending = 0x800,    // it was disabled when its parent laid out
    FlagDisplayOnly = 0x1000,     // a text field takes no input, a text box only arrow keys
    FlagHideChildren = 0x2000,
    FlagKeepSelection = 0x4000,     // only a press with Shift selects lines of a text box
    FlagDarkenWhenOn = 0x8000,      // a toggle button
    FlagMouseMoves = 0x10000,       // hears of pointer moves over it without holding the mouse
    FlagShowDisabled = 0x20000,     // drawn while disabled, and darkened
    FlagMouseTransparent = 0x40000, // the pointer goes through it
    FlagNoDisabledShade = 0x80000,  // with FlagShowDisabled: not darkened
    FlagOverFrame = 0x100000,       // drawn again on top of its window's frame
    FlagNotMovable = 0x200000,      // its drag bar does not move it
    FlagDarkenWhenOff = 0x400000,   // a button
    FlagHelpAbove = 0x1000000,      // its balloon stands above it
    FlagNeverToFront = 0x2000000,
    FlagDrawWhenDisabled = 0x4000000, // drawn and found under the pointer while disabled
    FlagHelpWhenDisabled = 0x8000000, // has balloon help while disabled
    FlagNoFrame = 0x10000000,         // a framed window
    FlagFrameShowsPress = 0x20000000, // a toggle button's edge, instead of whether it is on
    FlagFixed = 0x40000000,           // does not scroll with its parent's content
    FlagHelpCentred = 0x80000000,     // its balloon stands over its middle
};

// Bits of GUIObject::StateFlags.
enum GUIState : uint32_t {
    StateLinksAtPress = 0x1, // a text box follows links without a double click
    StateBeingDestroyed = 0x4,
    StateKeptAtSignIn = 0x10, // survives the return to sign-in
    StatePlayersField = 0x20, // where the player has put the keyboard himself (gui/focus.h)
};

enum class ButtonEventType {
    LeftPress = 0,
    LeftRelease = 1,
    RightPress = 2,
    RightRelease = 3,
    LeftDoubleClick = 4, // in place of the second press
};

// For controls to which a double click is two clicks.
constexpr bool IsAnyLeftPress(ButtonEventType type)
{
    return type == ButtonEventType::LeftPress || type == ButtonEventType::LeftDoubleClick;
}

// What objects tell each other. The codes stand in gui/toolkit_messages.h, with what the values
// are. An object among them goes as a GUIObject*.
struct GUIMessage {
    int Code;
    intptr_t P1 = 0, P2 = 0;
    void *P3 = nullptr, *P4 = nullptr;
};

// Every window, panel, button and list is a GUIObject: a rectangle in its parent, with children of
// its own. Main thread only.
//
// An object belongs to its parent from AddChild on, and lives until Destroy (gui/lifetime.h).
// Children are kept front-most first. Places are relative to the parent's content, which its scroll
// offsets shift left and up. What an object gets, also the places of the pointer, is relative to
// its own upper left corner, unless a comment says otherwise.
class GUIObject {
public:
    GUIObject(int x, int y, int w, int h) : X(x), Y(y), Width(w), Height(h) {}
    GUIObject(const GUIObject&) = delete;
    GUIObject& operator=(const GUIObject&) = delete;

    std::string Title;          // of a window, also for its button on the task bar
    TextureMap* Icon = nullptr; // beside the title
    uint32_t Flags = 0, StateFlags = 0;
    GUIObject* Parent = nullptr;
    GUIRef<GUIObject> NextTabObject; // gets the keyboard at Tab
    GUIRef<GUIObject> Listener;      // hears when this object is gone
    std::string HelpString;
    Font2* Font = nullptr; // null for DefaultGUIObjFont
    int ShadowDepth = 0;
    int X, Y, Width, Height;
    int LeftBorder = 0, RightBorder = 0, TopBorder = 0, BottomBorder = 0;
    intptr_t UserValue = -1, UserValue2 = 0; // free for the owner
    int ScrollX = 0, ScrollY = 0;

    // The tree.
    void AddChild(GUIObject* child);       // behind all others
    void AddChildToHead(GUIObject* child); // in front of them
    void DeleteFromParentsChildren();      // without destroying it
    void BringToFront();
    const std::vector<GUIObject*>& Children() const { return children_; }
    GUIWalk EachChild() const; // for calling them
    GUIWalk EachChildFromBack() const;
    bool IsDestroyed() const { return StateFlags & StateBeingDestroyed; }
    bool IsIn(const GUIObject* window) const; // or is it
    bool IsHidden() const;                    // it is disabled, or something that it is in

    // Size and place.
    Area Bounds() const { return {X, Y, Width, Height}; }
    Area Inside() const; // between its borders, relative to itself
    void PlaceAt(const Area& bounds);
    int AbsoluteX() const; // on the screen
    int AbsoluteY() const;
    void ClampToBorders();
    virtual void ComeIntoSight() {} // back into its parent, which may have become smaller
    void ResizeToFitOurChildren();
    void MoveChildrenRelative(int dx, int dy);
    virtual void LayoutChildren();
    virtual int TopExclusion() const { return TopBorder; }

    // Drawing. Nothing draws when it changes: it asks for a redraw of what changed. Draw and
    // DrawChildren get the place of the parent's or the own content on the screen.
    virtual void Draw(int x, int y);
    virtual void DrawChildren(int x, int y);
    void RedrawRegion(int x1, int y1, int x2, int y2); // both corners are part of it
    void RedrawRegion();                               // all of it, with its shadow
    void Redraw();                                     // without its shadow
    void DrawRecessedBox(int thickness) const;
    void DrawRaisedBox(int thickness) const;
    void DrawOutline(const Colour& upper_left, const Colour& lower_right, int thickness) const;
    Font2& TextFont() const; // its own font or the default

    // Input. What the object doesn't want goes to its children.
    virtual bool HitTest(int x, int y) const; // by its place in the parent
    virtual void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers);
    virtual void DoMouseMovement(int, int, unsigned) {}
    virtual void LetGo(int x, int y); // of the mouse, since the program has lost the focus
    virtual void MouseIsOverYou(int, int) {}
    virtual void MouseIsNoLongerOverYou() {}
    virtual bool HandleKey(unsigned key, unsigned modifiers);
    virtual int GetMouseCursor(int x, int y); // by its place in the parent
    virtual int CursorType(int, int) { return 1; }
    virtual void SetEnd() {}

    // Time.
    virtual void HandleTimerTick();
    virtual void Animate();
    virtual void UserHasBeenIdle() {}

    // Balloon help.
    virtual std::string HelpText() const { return HelpString; }
    virtual bool HelpHitTest(int x, int y) const;  // by its place in the parent
    virtual int GetHelpDelay() const { return 3; } // ticks for which the pointer rests

    // What scroll bars ask.
    virtual int TotalVerticalElements() const { return Height; }
    virtual int NDisplayedVerticalElements() const { return TotalVerticalElements(); }
    virtual int FirstDisplayedVerticalElement() const { return 0; }
    virtual int TotalHorizontalElements() const { return Width; }
    virtual int NDisplayedHorizontalElements() const { return TotalHorizontalElements(); }
    virtual int FirstDisplayedHorizontalElement() const { return 0; }
    virtual float GetScrollYSpeed() const;
    virtual float GetScrollXSpeed() const;
    virtual int LineHeightPixels() const { return 0; }
    virtual void CheckNeedScrollBars() {}

    // Several changes between these are laid out once.
    void BeginUpdate() { ++update_depth_; }
    void EndUpdate();
    bool IsUpdating() const { return update_depth_ > 0; }

    virtual void Disable() { Flags |= FlagDisabled; }
    virtual void Enable() { Flags &= ~FlagDisabled; }

    // A number by which the application knows its own classes. Gets a point on the screen.
    virtual int GUIObjectType(int, int) { return 0; }

    virtual void ListenObjectIsGone(GUIObject*) {}

protected:
    // Frees memory only: what others notice belongs into Leaving.
    virtual ~GUIObject() = default;

    // The object is being destroyed but still whole. An override ends with its base class's.
    virtual void Leaving() {}

    // Answers a message; true when it was handled. Send calls it.
    virtual bool HandleMessage(const GUIMessage&) { return false; }

    virtual void FinishUpdate() {}

private:
    friend void Destroy(GUIObject* object);
    friend bool Send(GUIObject* to, const GUIMessage& message);
    friend class KeepDestroyed;
    template <class T>
    friend class GUIRef;

    using EdgeRule = void (GfxDevice::*)(int x, int y, int width, int height);
    void DrawEdges(int thickness, EdgeRule upper_left, EdgeRule lower_right) const;

    // What GUIRefs watch: gone once the object is destroyed.
    std::shared_ptr<void> Life() const;

    std::vector<GUIObject*> children_;
    mutable std::shared_ptr<void> life_; // made for the first GUIRef
    int update_depth_ = 0;
};

// A walk over objects that may be destroyed or moved elsewhere by what one does with the others:
// those are passed over when their turn comes.
class GUIWalk {
public:
    GUIWalk(std::vector<GUIObject*> objects, const GUIObject* parent)
        : objects_(std::move(objects)), parent_(parent)
    {
    }

    class Iterator {
    public:
        Iterator(const GUIWalk& walk, size_t at) : walk_(walk), at_(at) { PassOver(); }
        GUIObject* operator*() const { return walk_.objects_[at_]; }
        Iterator& operator++()
        {
            ++at_;
            PassOver();
            return *this;
        }
        bool operator!=(const Iterator& other) const { return at_ != other.at_; }

    private:
        void PassOver()
        {
            while (at_ < walk_.objects_.size() && !walk_.IsThere(walk_.objects_[at_]))
                ++at_;
        }

        const GUIWalk& walk_;
        size_t at_;
    };
    Iterator begin() const { return {*this, 0}; }
    Iterator end() const { return {*this, objects_.size()}; }

private:
    bool IsThere(const GUIObject* object) const
    {
        return !object->IsDestroyed() && object->Parent == parent_;
    }

    std::vector<GUIObject*> objects_;
    const GUIObject* parent_;
};

// The one way to give an object a message. One that is null or destroyed gets none. True when it
// was handled; the sender may then be destroyed.
bool Send(GUIObject* to, const GUIMessage& message);

// The top-level objects. The client has one, which fills the main window.
extern std::vector<GUIObject*> GUIObjList;
GUIWalk EachTopLevelObject();
void LayOutScreen(); // all of it, which is then repainted
void KillAllGUIObjects();

extern GUIRef<GUIObject> MouseOwner; // gets all that the mouse does
extern GUIRef<GUIObject> KeyOwner;   // has the keyboard
extern GUIRef<GUIObject> Modal;      // must be answered first
extern GUIRef<GUIObject> LastMouseWindow;
