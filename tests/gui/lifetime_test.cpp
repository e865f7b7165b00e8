#include "gui/animation.h"
#include "gui/toolkit_fixture.h"
#include "gui/toolkit_messages.h"

namespace {

// Runs a function at whatever happens to it, once.
class Trap : public GUIObject {
public:
    explicit Trap(int x) : GUIObject(x, 0, 10, 10) { Flags = FlagMouseMoves; }

    std::function<void()> Spring;

    void DoButtonEvent(ButtonEventType, int, int, unsigned) override { GoOff(); }
    void DoMouseMovement(int, int, unsigned) override { GoOff(); }
    bool HandleKey(unsigned, unsigned) override
    {
        GoOff();
        return false;
    }
    void HandleTimerTick() override { GoOff(); }
    void Animate() override { GoOff(); }
    void Draw(int, int) override { GoOff(); }

protected:
    ~Trap() override = default;

private:
    void GoOff()
    {
        if (Spring)
            std::exchange(Spring, nullptr)();
        Title += "still there"; // the object's memory outlives its handler
    }
};

struct LifetimeTest : ToolkitTest {};

TEST_F(LifetimeTest, AHandlerMayDestroyAnything)
{
    GUIObject* parent;
    Trap *trap, *next;
    const std::pair<const char*, std::function<GUIObject*()>> victims[] = {
        {"itself", [&] { return trap; }},
        {"its parent", [&] { return parent; }},
        {"its neighbour", [&] { return next; }},
        {"everything", [&] { return GUIObjList[0]; }},
    };
    const std::pair<const char*, void (*)()> occasions[] = {
        {"click", [] { GUIDoMouseButtonEvent(5, 5, ButtonEventType::LeftPress, 0); }},
        {"move", [] { GUIDoMouseMove(5, 5, 0); }},
        {"key", [] { GUIHandleKey('a', 0); }},
        {"tick", GUITick},
        {"animation", GUIAnimateWindows},
        {"redraw",
         [] {
             Need_Redraw = true;
             GUIRedrawWindows();
         }},
    };
    for (const auto& [victim_name, victim] : victims) {
        for (const auto& [occasion, happen] : occasions) {
            SCOPED_TRACE(std::string(victim_name) + " at a " + occasion);
            KillAllGUIObjects();
            GUIObjList.push_back(new GUIObject(0, 0, 100, 100));
            GUIObjList[0]->AddChild(parent = new GUIObject(0, 0, 100, 100));
            parent->AddChild(trap = new Trap(0));
            parent->AddChild(next = new Trap(0));
            // Drawing goes the other way, so there the neighbour comes first.
            const GUIRef<GUIObject> remembered = victim();
            const auto spring = [&] { Destroy(victim()); };
            trap->Spring = spring;
            MouseOwner = KeyOwner = Modal = nullptr;
            happen();
            EXPECT_EQ(remembered, nullptr);
        }
    }
}

TEST_F(LifetimeTest, EverybodyWhoMustHearsOfTheEndOnce)
{
    static std::string heard;
    struct Witness : GUIObject {
        explicit Witness(std::string name) : GUIObject(0, 0, 10, 10) { Title = std::move(name); }
        void ListenObjectIsGone(GUIObject* gone) override { heard += gone->Title + " is gone; "; }
        bool HandleMessage(const GUIMessage& message) override
        {
            EXPECT_EQ(message.Code, MessageChildDestroyed);
            auto* const child = static_cast<GUIObject*>(message.P3);
            heard += Title + " lost " + child->Title + "; ";
            return true;
        }
        void Leaving() override
        {
            heard += Title + " leaves; ";
            Destroy(this); // changes nothing
            GUIObject::Leaving();
        }
    };
    auto* const house = new Witness("house");
    auto* const room = new Witness("room");
    auto* const chair = new Witness("chair");
    Root->AddChild(house);
    house->AddChild(room);
    room->AddChild(chair);
    chair->Listener = house;
    MouseOwner = KeyOwner = Modal = chair;

    heard.clear();
    {
        const KeepDestroyed keep;
        Destroy(room);
        EXPECT_EQ(heard, "room leaves; house lost room; chair leaves; chair is gone; ");
        Destroy(room);
        EXPECT_FALSE(Send(room, {.Code = MessageChildDestroyed, .P3 = chair}));
        EXPECT_EQ(GUIRef<GUIObject>(room), nullptr);
    }
    EXPECT_TRUE(house->Children().empty());
    EXPECT_FALSE(MouseOwner || KeyOwner || Modal);
}

TEST_F(LifetimeTest, DataGoesWithTheOutermostHandler)
{
    const auto data = std::make_shared<int>(1);
    const KeepDestroyed outer;
    {
        const KeepDestroyed inner;
        FreeLater(std::vector(1, data));
    }
    EXPECT_EQ(data.use_count(), 2);
}

} // namespace
