#include "ui/chat/ChannelKey.h"

#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/TeamOperationKind.h"

#include <algorithm>

ChannelValues ChannelValues::OfPlayer() {
    ChannelValues values;
    if (!g_pCoreShell) return values;
    const auto set = [&](SelfChannel placeholder, int64_t number) {
        if (number >= 0) values.numbers[size_t(placeholder)] = uint32_t(number);
    };
    if (const auto team = g_pCoreShell->TeamOperation(TeamOperationKind::GetTeamInfo{}))
        set(SelfChannel::Team, team->teamNumber);
    const auto own = g_pCoreShell->GetGameData(GameDataKind::NpcBaseInfo{});
    set(SelfChannel::Faction, own.faction);
    set(SelfChannel::Messenger, own.faction);
    set(SelfChannel::TongUnion, own.tongUnion);
    if (own.tongNameId != 0) set(SelfChannel::Tong, own.tongNameId);
    return values;
}

static std::optional<std::string> ValueOf(std::string_view placeholder, const ChannelValues& values) {
    if (placeholder.empty()) return "NULL";
    const auto known = std::ranges::find(kChannelPlaceholders, placeholder);
    if (known == kChannelPlaceholders.end()) return {};
    const auto number = values.numbers[known - kChannelPlaceholders.begin()];
    return number ? std::to_string(*number) : "NULL";
}

std::string ReplaceSpecialField(std::string_view pattern, const ChannelValues& values) {
    constexpr size_t kLongestKey = 31;
    std::string key;
    std::optional<std::string> placeholder;  // while one is open
    for (const char letter : pattern) {
        if (letter == '<') {
            placeholder = "";
        } else if (letter != '>') {
            (placeholder ? *placeholder : key) += letter;
        } else if (placeholder) {
            const auto value = ValueOf(*placeholder, values);
            if (!value) return {};
            key += *value;
            placeholder.reset();
        }
    }
    return key.substr(0, kLongestKey);
}
