#pragma once

#include "base/bytes.h"

#include <string>
#include <string_view>

// What the player tells others about himself, and whom. The login server keeps it, and this is the
// session's copy. Main thread only.

enum class Audience { AllPlayers, Buddies, NoOne };

// The bits of the privacy flags for one piece of the profile. With neither, everybody sees it.
struct PrivacyBits {
    uint32_t NoOne, Buddies;
};
constexpr PrivacyBits RealNamePrivacy = {0x01, 0x08};
constexpr PrivacyBits EmailPrivacy = {0x02, 0x10};
constexpr PrivacyBits LastLogInPrivacy = {0x04, 0x20};

Audience AudienceOf(uint32_t flags, PrivacyBits piece);
uint32_t FlagsFor(Audience audience, PrivacyBits piece);

constexpr int RealNameSize = 30; // bytes, with its end

struct PersonalStats {
    // As text fields hold them: the address has every @ twice.
    std::string RealName, Email, Comment;
    std::string Digits; // never shown, only sent back

    uint32_t PrivacyFlags =
        RealNamePrivacy.Buddies | EmailPrivacy.Buddies | LastLogInPrivacy.Buddies;

    // From the end of the packet that accepts a log-in.
    void Update(ByteReader profile);

    // The server takes the texts and the flags apart.
    ByteWriter TextsPacket() const;
    ByteWriter PrivacyPacket() const;
};

extern PersonalStats MyProfile;

// In place of the flags in a packet that carries the texts.
constexpr uint32_t PrivacyUnchanged = 0xFFFFFFFF;

// Makes one @ of every two.
std::string RemoveRedundantAtSigns(std::string_view text);
