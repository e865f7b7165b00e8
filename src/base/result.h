#pragma once

#include "base/fail.h"

#include <string>
#include <utility>
#include <variant>

// What a file, a peer or a player can cause comes back as a value, or as the reason why there is
// none. Only the outermost function, whose failure is fatal, hands the reason to Fail.

struct Error {
    std::string Reason;
};

template <class T>
class [[nodiscard]] Result {
public:
    Result(T value) : outcome_(std::move(value)) {}
    Result(Error error) : outcome_(std::move(error)) {}

    explicit operator bool() const { return outcome_.index() == 0; }

    T& operator*() { return std::get<0>(outcome_); }
    T* operator->() { return &std::get<0>(outcome_); }
    const std::string& Reason() const { return std::get<1>(outcome_).Reason; }

private:
    std::variant<T, Error> outcome_;
};

// For work that has no value to give.
struct Done {};

// The value, or the end of the program with the reason.
template <class T>
T OrFail(Result<T> result)
{
    if (!result)
        Fail("%s", result.Reason().c_str());
    return std::move(*result);
}
