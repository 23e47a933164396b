/*
 * Holds the figures of the player's standing within their bounds; sums are made in 64 bits and
 * clamped before they are narrowed, so they cannot wrap.
 */
#include "core/player/PlayerStanding.h"

#include <algorithm>

static int Limited(int64_t value, int most) { return static_cast<int>(std::clamp<int64_t>(value, 0, most)); }

void KPlayerRepute::SetReputeValue(int64_t value) { m_nValue = Limited(value, 2'000'000'000); }
void KPlayerFuYuan::SetFuYuanValue(int64_t value) { m_nValue = Limited(value, 1'000'000'000); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void PlayerGrade::Read(PacketReader message) {
    // The figures are not taken in the order of the message: offset 33 comes before 25 and 29.
    const PlayerGrade sent{
        .m_nValue = message.at(1).i32(),
        .m_Details = message.record<decltype(m_Details)>(),
        .m_nFigures = {message.at(21).i32(), message.at(33).i32(), message.at(25).i32(), message.at(29).i32()},
        .m_nShownValue = message.at(37).i32(),
    };
    // A short message changes nothing, while a value of 0 or less empties the whole grade.
    if (message.ok()) *this = sent.m_nValue > 0 ? sent : PlayerGrade{};
}

void PlayerGrade::Add(int change) { m_nValue = Limited(int64_t{m_nValue} + change, INT32_MAX); }

void KPlayerVip::SetRoleVipValue(PacketReader message) {
    if (message.at(1).i32() != m_nValue) Read(message);
}
