#include "devices/glide_library/glide_library.h"

#include "base/fail.h"
#include "devices/board/graphics_board.h"
#include "devices/glide_library/glide_entries.h"
#include "devices/glide_library/glide_front.h"

#include <algorithm>
#include <tuple>

namespace {

GlideFront front;

// What the board's record shows of an argument.
template <class Number>
auto NumbersOf(Number number)
{
    return std::tuple(double(number));
}

template <class Data>
auto NumbersOf(Data*)
{
    return std::tuple();
}

auto NumbersOf(const GrTexInfo* info)
{
    return std::tuple(info->SmallLevel, info->LargeLevel, info->Aspect, info->Format);
}

// Puts the call into the record and makes it. One that can fail does so when the profile plans it.
template <class Result, class... Arguments>
Result
Enter(std::string_view name, Result (GlideFront::*body)(Arguments...), Arguments... arguments)
{
    [[maybe_unused]] const bool fails = std::apply(
        [&](auto... numbers) { return TheBoard.Call(name, numbers...) != 0; },
        std::tuple_cat(NumbersOf(arguments)...));
    if constexpr (std::is_same_v<Result, bool>)
        if (fails)
            return false;
    return (front.*body)(arguments...);
}

template <int Bytes, class Result, class... Arguments>
GlideEntryPoint AsEntryPoint(Result (*function)(Arguments...))
{
    static_assert(Bytes == 4 * sizeof...(Arguments));
    return reinterpret_cast<GlideEntryPoint>(function);
}

void Stub()
{
    Fail("a function of the Glide library was called that it doesn't have");
}

struct Entry {
    std::string_view DecoratedName;
    GlideEntryPoint Point;
};

#define BUILT_ENTRY(name, bytes, type)                                                             \
    {GLIDE_DECORATED_NAME(name, bytes),                                                            \
     AsEntryPoint<bytes>(std::add_pointer_t<type>(                                                 \
         [](auto... arguments) { return Enter(#name, &GlideFront::name, arguments...); }))},
#define STUB_ENTRY(name, bytes) {GLIDE_DECORATED_NAME(name, bytes), Stub},

} // namespace

GlideEntryPoint GlideLibrary::Find(std::string_view decorated_name) const
{
    static const Entry entries[] = {GLIDE_ENTRIES(BUILT_ENTRY, STUB_ENTRY)};
    const auto found = std::ranges::find(entries, decorated_name, &Entry::DecoratedName);
    if (found == std::end(entries) || decorated_name == TheBoard.Profile.MissingEntryPoint)
        return nullptr;
    return found->Point;
}

const GlideLibrary* OpenGlideLibrary(std::string_view name)
{
    static constexpr GlideLibrary library;
    return name == "glide2x" && TheBoard.Profile.HasLibrary ? &library : nullptr;
}
