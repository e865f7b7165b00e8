#include "devices/direct_draw/counted_object.h"

#include <algorithm>

namespace {

std::vector<CountedObject*> objects_with_handles; // with gaps

} // namespace

CountedObject::CountedObject(const char* kind) : kind_(kind)
{
    ++TheBoard.LivingObjects;
}

CountedObject::~CountedObject()
{
    std::ranges::replace(objects_with_handles, this, nullptr);
    --TheBoard.LivingObjects;
}

HRESULT CountedObject::AddRef()
{
    const HRESULT failure = NoteCall(kind_ + ".AddRef");
    return failure ? failure : ++references_;
}

HRESULT CountedObject::Release()
{
    const HRESULT failure = NoteCall(kind_ + ".Release");
    return failure ? failure : Drop();
}

int CountedObject::Drop()
{
    const int left = --references_;
    if (left == 0)
        delete this;
    return left;
}

uint32_t CountedObject::Handle()
{
    auto& objects = objects_with_handles;
    auto place = std::ranges::find(objects, this);
    if (place == objects.end())
        place = std::ranges::find(objects, nullptr);
    if (place == objects.end())
        place = objects.insert(place, nullptr);
    *place = this;
    return uint32_t(place - objects.begin()) + 1;
}

CountedObject* CountedObject::OfHandle(uint32_t handle)
{
    return handle - 1 < objects_with_handles.size() ? objects_with_handles[handle - 1] : nullptr;
}
