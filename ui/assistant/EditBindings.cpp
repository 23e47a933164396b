#include "ui/assistant/EditBindings.h"

#include "assistant/core/AutoSettings.h"
#include "ui/assistant/DisplayName.h"

#include <algorithm>
#include <cstdlib>
#include <variant>

using namespace engine;

namespace {

constexpr std::string_view kNamesToAdd[] = {kPickNameInput, kSkipNameInput, kPartyNameInput};
constexpr std::string_view kMenuPath = "npc.menu_path";
constexpr std::string_view kNpcName = "npc.name";  // only picked, never typed
constexpr std::string_view kFollowName = "movement.follow_name";
constexpr std::string_view kGrace = "combat.no_damage_grace", kGraceControl = "Control.Combat.NoDamageGrace";

// Both tables call `visit` for each of their rows, with the setting itself: to be shown or to be written.

void EachNumber(auto& settings, auto visit) {
    auto& [recovery, pick, fight, move, town, other, second] = settings;
    auto& [train, combat, loot, support, npc] = second;
    // clang-format off
    visit("recovery.life.amount",             recovery.LifeAmount,              1, 999999);
    visit("recovery.life.percent",            recovery.LifePercent,             1, 100);
    visit("recovery.life.delay_ms",           recovery.LifeDelayMs,             100, 120000);
    visit("recovery.mana.amount",             recovery.ManaAmount,              1, 999999);
    visit("recovery.mana.percent",            recovery.ManaPercent,             1, 100);
    visit("recovery.mana.delay_ms",           recovery.ManaDelayMs,             100, 120000);
    visit("recovery.portal.life_below",       recovery.PortalLifeValue,         0, 999999);
    visit("recovery.portal.mana_below",       recovery.PortalManaValue,         0, 999999);
    visit("recovery.portal.money_above",      recovery.PortalMoneyValue,        0, 999999);
    visit("recovery.portal.durability_below", recovery.PortalDurabilityPercent, 0, 100);
    visit("recovery.emei_life",               recovery.EmeiLifePercent,         0, 999999);
    visit("combat.fight_radius",              fight.FightRadius,                64, 4096);
    visit("combat.approach_radius",           combat.ApproachRadius,            32, 4096);
    visit("combat.sweep_radius",              combat.SweepRadius,               64, 4096);
    visit(kGrace,                             combat.NoDamageGraceSeconds,      3, 120);
    visit("combat.pk_mode",                   combat.PkMode,                    0, 2);
    visit("loot.pick_range",                  loot.PickRange,                   64, 4096);
    visit("loot.pick_price",                  pick.PriceValue,                  0, 999999999);
    visit("loot.pick_level",                  pick.LevelValue,                  0, 10);
    visit("movement.follow_radius",           support.FollowRadius,             32, 2048);
    visit("npc.click_repeat",                 npc.ClickRepeat,                  0, 100);
    visit("npc.click_speed_ms",               npc.ClickSpeedMs,                 100, 10000);
    visit("npc.buy_count",                    npc.BuyCount,                     0, 9999);
    visit("logistics.buy_hp_count",           town.BuyHPCount,                  0, 999);
    visit("logistics.buy_mana_count",         town.BuyMPCount,                  0, 999);
    visit("logistics.buy_antidote_count",     town.BuyAntidoteCount,            0, 999);
    visit("logistics.buy_portal_count",       town.BuyPortalCount,              0, 999);
    visit("logistics.withdraw_money",         town.WithdrawMoneyValue,          0, 999999);
    visit("logistics.keep_money",             town.KeepMoneyValue,              0, 999999);
    visit("logistics.driver_id",              town.DriverIndex,                 0, 9999);
    visit("logistics.map_id",                 town.MapIndex,                    0, 9999);
    // clang-format on
}

void EachName(auto& settings, auto visit) {
    visit(kFollowName, settings.RU.Support.FollowName, AutoLimits::kPlayerName);
    visit("npc.item_name", settings.RU.Npc.NpcItemName, AutoLimits::kName);
}

int ruAutoReadManifestEditInt(const EditBox& box, EditBindings::Range range) {
    const long long value = std::strtoll(box.text().c_str(), nullptr, 10);
    return static_cast<int>(std::clamp<long long>(value, range.least, range.most));
}

// --- The answers to choose from an NPC's menus, one after the other: "3,12" ---

std::string AutoMenuPathText(const RUAutoNpcSettings& npc) {
    std::string text;
    for (int level = 0; level < std::min<int>(npc.MenuCount, npc.Menus.size()); level++)
        text += (level ? "," : "") + std::to_string(npc.Menus[level]);
    return text;
}

void ReadMenuPath(std::string_view text, RUAutoNpcSettings& npc) {
    constexpr std::string_view kDigits = "0123456789";
    constexpr int kLastAnswer = 255;
    npc.Menus = {};
    npc.MenuCount = 0;
    for (size_t at = text.find_first_of(kDigits); at != text.npos && npc.MenuCount < std::ssize(npc.Menus);
         at = text.find_first_of(kDigits, at)) {
        int& answer = npc.Menus[npc.MenuCount++];
        for (; at < text.size() && kDigits.find(text[at]) != kDigits.npos; at++)
            answer = std::min(answer * 10 + (text[at] - '0'), kLastAnswer);
    }
}

/// The text of a setting as it is stored; nothing for a key that names none.
std::optional<std::string> StoredText(std::string_view key, const AutoSettings& settings) {
    if (std::ranges::count(kNamesToAdd, key)) return "";
    if (key == kMenuPath) return AutoMenuPathText(settings.RU.Npc);
    std::optional<std::string> text;
    EachNumber(settings, [&](std::string_view its, auto number, int, int) {
        if (its == key) text = std::to_string(static_cast<int>(number));
    });
    EachName(settings, [&](std::string_view its, const std::string& name, size_t) {
        if (its == key) text = name;
    });
    return text;
}

}  // namespace

bool AutoLayoutIsInputSetting(std::string_view key) { return key == kNpcName || StoredText(key, {}); }

bool EditBindings::ruAutoBindManifestEdit(std::string_view key, EditBox& box, const AutoSettings& settings,
                                          std::optional<Range> range) {
    auto text = StoredText(key, settings);
    if (!text) return false;
    if (const auto kept = m_namesToAdd.find(key); kept != m_namesToAdd.end()) text = kept->second;
    box.setText(*text);
    if (key == kGrace && (box.name() != kGraceControl || !range)) return true;  // any other box only shows it
    m_bound[std::string(key)] = {&box, range};
    ShowName(key, *text);
    return true;
}

void EditBindings::Clear() {
    for (const std::string_view key : kNamesToAdd)
        if (Find(key)) m_namesToAdd[std::string(key)] = TypedName(key);
    m_bound.clear();
}

void EditBindings::ReadInto(AutoSettings& settings) const {
    EachNumber(settings, [this](std::string_view key, auto& number, int least, int most) {
        const Binding* const bound = Find(key);
        if (!bound || bound->box->text().empty()) return;
        number = bound->IsUntouched()
                     ? std::stoi(bound->given)
                     : ruAutoReadManifestEditInt(*bound->box, bound->range.value_or(Range{least, most}));
    });
    EachName(settings, [this](std::string_view key, std::string& name, size_t longest) {
        if (Find(key)) name = CutSettingText(TypedName(key), longest);
    });
    if (const EditBox* const path = Box(kMenuPath)) ReadMenuPath(path->text(), settings.RU.Npc);
}

const EditBindings::Binding* EditBindings::Find(std::string_view key) const {
    const auto found = m_bound.find(key);
    return found == m_bound.end() ? nullptr : &found->second;
}

EditBox* EditBindings::Box(std::string_view key) const {
    const Binding* const bound = Find(key);
    return bound ? bound->box.get() : nullptr;
}

void EditBindings::ShowName(std::string_view key, std::string_view name) {
    const auto found = m_bound.find(key);
    if (found == m_bound.end()) return;
    Binding& bound = found->second;
    const bool isPlayer = key == kFollowName || key == kPartyNameInput;
    bound.box->setText(isPlayer ? AutoPlayerDisplayName(name) : ZqRuAutoNormalizeDisplayName(name));
    bound.given = name;
    bound.givenAsShown = bound.box->text();
}

std::string EditBindings::TypedName(std::string_view key) const {
    const Binding* const bound = Find(key);
    if (!bound) return {};
    return bound->IsUntouched() ? bound->given : bound->box->text();
}
