#pragma once

#include "base/bytes.h"

#include <string_view>

// What a new password must be like, and how it goes to the server. All passwords are texts as a
// field holds them, with every @ twice; signing in digests them in the same form.

// Who signs in with this in front has typed the digest in place of the password.
constexpr std::string_view DigestMark = "#~";

// What the player is told about the first rule that is broken; empty when none is.
std::string_view ValidateNewPassword(std::string_view password, std::string_view confirmation);

constexpr size_t DigestFieldSize = 33;
ByteWriter ChangePasswordPacket(std::string_view current, std::string_view password);
