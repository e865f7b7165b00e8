#include "devices/glide/glide_binding.h"

namespace {

template <class Pointer>
bool Bind(Pointer& pointer, std::string_view decorated_name)
{
    pointer = reinterpret_cast<Pointer>(glideDLLInst->Find(decorated_name));
    return pointer != nullptr;
}

} // namespace

bool GetProcAddresses()
{
    glideDLLInst = OpenGlideLibrary("glide2x");
#define AND_BIND(name, bytes, ...) &&Bind(name, GLIDE_DECORATED_NAME(name, bytes))
    return glideDLLInst GLIDE_ENTRIES(AND_BIND, AND_BIND);
}
