#include "gui/lifetime.h"

#include "gui/balloon_help.h"
#include "gui/focus.h"
#include "gui/gui_object.h"
#include "gui/tab_list.h"
#include "gui/toolkit_messages.h"

namespace {

int keepers = 0;
std::vector<GUIObject*> destroyed;
std::vector<std::shared_ptr<void>> data;

} // namespace

void Destroy(GUIObject* object)
{
    if (!object || object->IsDestroyed())
        return;
    object->StateFlags |= StateBeingDestroyed;
    object->Leaving();
    if (BalloonHelpObject == object)
        KillBalloonHelp();

    object->life_ = nullptr;
    EndModal(object);
    if (GUIObject* listener = object->Listener)
        listener->ListenObjectIsGone(object);
    LastMouseWindow = nullptr;

    GUIObject* const parent = object->Parent;
    object->DeleteFromParentsChildren();
    if (parent && !parent->IsDestroyed()) {
        parent->RedrawRegion();
        Send(parent, {.Code = MessageChildDestroyed, .P3 = object});
    }
    RemoveFromTabLists(object);
    for (GUIObject* child : std::vector(object->Children()))
        Destroy(child);
    destroyed.push_back(object);
}

KeepDestroyed::KeepDestroyed()
{
    ++keepers;
}

KeepDestroyed::~KeepDestroyed()
{
    if (--keepers > 0)
        return;
    for (GUIObject* object : std::exchange(destroyed, {}))
        delete object;
    data.clear();
}

void FreeLater(std::shared_ptr<void> later)
{
    data.push_back(std::move(later));
}
