#include "assistant/core/SettingsKeys.h"

#include "base/common/Formatter.h"
#include "base/common/KStrBase.h"
#include "base/data/KIniFile.h"

#include <algorithm>
#include <charconv>
#include <optional>

using namespace AutoLimits;

namespace {

/// Some keys have an older name too. Both are written, and the older one wins on reading.
struct Key {
    Key(const char* key, std::string_view older = {}) : name(key), alias(older) {}
    Key(std::string key) : name(std::move(key)) {}

    std::string name;
    std::string_view alias;
};

struct Range {
    int least = INT32_MIN, most = INT32_MAX;
};

/// One direction between the file and the records, so that each key is named once for both. Ranges and lengths of texts hold
/// on reading.
class Keys {
public:
    virtual ~Keys() = default;

    void Section(std::string_view name) { m_section = name; }
    virtual void Number(const Key&, int& value, Range = {}) = 0;
    virtual void Text(const Key&, std::string& value, size_t longest) = 0;

    // These two are read by other rules than they are written by.
    virtual void Filters(std::vector<PCAutoMagicFilter>&) = 0;
    virtual void BlueLootRules(RUAutoLootSettings&) = 0;

    void Flag(const Key& key, bool& value) {
        int number = value;
        Number(key, number);
        value = number != 0;
    }
    void Unsigned(const Key& key, uint32_t& value) {
        auto number = static_cast<int>(value);
        Number(key, number);
        value = number;
    }
    template <class Entry>
    void Count(const Key& key, std::vector<Entry>& list, size_t most, const Entry& blank = {}) {
        auto count = static_cast<int>(std::min(list.size(), most));
        Number(key, count, {0, static_cast<int>(most)});
        list.resize(count, blank);
    }
    void Names(const Key& countKey, const std::string& prefix, std::vector<std::string>& names, size_t longest) {
        Count(countKey, names, kNames);
        for (int i = 0; std::string & name : names) Text(prefix + std::to_string(i++), name, longest);
    }

protected:
    std::string_view m_section;
};

// --- The keys, in the order of the file --------------------------------------------------------------------------------

constexpr Range kRadius{64, 4096}, kAmount{0, 999}, kMoney{0, 999999}, kNotNegative{0};

void Recovery(Keys& keys, PCAutoRecoverySettings& s) {
    keys.Section("Recovery");
    keys.Flag("F1", s.LifeAuto);
    keys.Number("F2", s.LifeDelayMs);
    keys.Number("F3", s.LifeAmount);
    keys.Number("F4", s.LifePercent);
    keys.Flag("F5", s.ManaAuto);
    keys.Number("F6", s.ManaDelayMs);
    keys.Number("F7", s.ManaAmount);
    keys.Number("F8", s.ManaPercent);
    keys.Flag("F9", s.PortalLifeLess);
    keys.Number("F10", s.PortalLifeValue);
    keys.Flag("F11", s.PortalManaLess);
    keys.Number("F12", s.PortalManaValue);
    keys.Flag("F13", s.PortalNoLifeMedicine);
    keys.Flag("F14", s.PortalNoManaMedicine);
    keys.Flag("F15", s.PortalHighMoney);
    keys.Number("F16", s.PortalMoneyValue);
    keys.Flag("F17", s.PortalDamagedEquipment);
    keys.Unsigned("F18", s.PortalDurabilityPercent);
    keys.Flag("F19", s.PortalInventoryCondition);
    keys.Number("F20", s.PortalRoomSelection);
    keys.Flag("F21", s.AntiPoison);
    keys.Flag("F22", s.EnchaseExp);
    keys.Flag("F23", s.OpenMedicine);
    keys.Flag("F24", s.RepairEquipment);
    keys.Flag("F25", s.KeepMoneyMirror);
    keys.Flag("F26", s.ReportPk);
    keys.Flag("F27", s.EatBloodWhenFull);
    keys.Flag("F28", s.EmeiBuffer);
    keys.Number("F29", s.EmeiLifePercent);
    keys.Flag("F30", s.ChatEnabled);
    keys.Number("F31", s.ChatChannel);
}

void Pick(Keys& keys, PCAutoPickSettings& s) {
    keys.Section("Pick");
    keys.Flag("PickAll", s.PickAll);
    keys.Number("PickAllType", s.PickAllType, {PCAutoPickSettings::kEverything, PCAutoPickSettings::kJewelry});
    keys.Flag("PickFilter", s.PickFilter);
    keys.Flag("PickBlueOnly", s.PickBlueOnly);
    keys.Flag("PickJewelry", s.PickJewelry);
    keys.Flag("PickPrice", s.PickPrice);
    keys.Number("PriceValue", s.PriceValue);
    keys.Flag("PickLevel", s.PickLevel);
    keys.Number("LevelValue", s.LevelValue);
    keys.Flag("RunToPick", s.RunToPick);
    keys.Filters(s.FilterMagic);
}

void Fight(Keys& keys, PCAutoFightSettings& s) {
    keys.Section("Fight");
    keys.Number("FightRadius", s.FightRadius);
    keys.Number("DefenseMode", s.DefenseMode);
    keys.Number("BossMode", s.BossMode);
    keys.Number("FightMode", s.FightMode);
    keys.Flag("FightVicinity", s.FightVicinity);
    keys.Number("FightVicinityValue", s.FightVicinityValue, kRadius);
    keys.Number("RightHandSkill0", s.RightHandSkill0);
    keys.Number("RightHandSkill1", s.RightHandSkill1);
    keys.Number("ManaSmallSkill0", s.ManaSmallSkill0);
    keys.Number("ManaSmallSkill1", s.ManaSmallSkill1);
    keys.Number("SupportSkill0", s.SupportSkill0);
    keys.Number("SupportSkill1", s.SupportSkill1);
    keys.Number("SupportSkill2", s.SupportSkill2);
    keys.Number("AuraSkill0", s.AuraSkill0);
    keys.Number("AuraSkill1", s.AuraSkill1);
}

void Train(Keys& keys, RUAutoTrainSettings& s) {
    keys.Section("RUTrain");
    keys.Flag({"Enable", "flagTrains"}, s.Enable);
    keys.Flag({"AttackOnRoute", "DanhQuaiTrain"}, s.AttackOnRoute);
    keys.Flag({"AttackWhileMoving", "DanhTrenDuongdi"}, s.AttackWhileMoving);
    keys.Flag({"ReturnWrongMap", "TDPKhiSaiMap"}, s.ReturnWrongMap);
    keys.Flag({"CircularRoute", "ToadoVong"}, s.CircularRoute);
    keys.Flag("RideHorseOnMove", s.RideHorseOnMove);
    keys.Flag("WanderAroundRoute", s.WanderAroundRoute);
    keys.Flag({"TownPortalNoMoney", "TDPHettien"}, s.TownPortalNoMoney);
    keys.Flag({"AutoRevive", "flagTucheHT"}, s.AutoRevive);
    keys.Flag({"ProcessKiller", "XulyDosat"}, s.ProcessKiller);
    keys.Number({"MapId", "MapIDTrain"}, s.MapId);
    keys.Count("RouteCount", s.Route, kRoutePoints, {.Map = s.MapId});
    for (int i = 0; i < std::ssize(s.Route); i++) {
        keys.Number(t_sprintf("Route%dX", i), s.Route[i].X);
        keys.Number(t_sprintf("Route%dY", i), s.Route[i].Y);
        keys.Number(t_sprintf("Route%dMap", i), s.Route[i].Map);
    }
}

void Combat(Keys& keys, RUAutoCombatSettings& s, PCAutoFightSettings& fight) {
    keys.Section("RUCombat");
    keys.Number("RightHandSkill0", fight.RightHandSkill0);
    keys.Number("TargetPriority", s.TargetPriority);
    keys.Flag({"AvoidBoss", "flagTranhBossvang"}, s.AvoidBoss);
    keys.Flag("SkipCounterSeries", s.SkipCounterSeries);
    keys.Flag({"AvoidPlayers", "fNotDame"}, s.AvoidPlayers);
    keys.Flag("StopWhenDead", s.StopWhenDead);
    keys.Flag({"LieStillWhenDead", "ChetNamIm"}, s.LieStillWhenDead);
    keys.Flag({"ChangePkMode", "flagDoiPk"}, s.ChangePkMode);
    keys.Flag({"DismountBeforeFight", "flagXuongngua"}, s.DismountBeforeFight);
    keys.Flag("KiteWhileFighting", s.KiteWhileFighting);
    keys.Flag({"ApproachEnabled", "flagTiepcanF"}, s.ApproachEnabled);
    keys.Flag({"SweepEnabled", "flagTamQuet_"}, s.SweepEnabled);
    keys.Number({"ApproachRadius", "ValueTiepcan"}, s.ApproachRadius, kRadius);
    keys.Number({"SweepRadius", "ValueTamQuet_s"}, s.SweepRadius, kRadius);
    keys.Number({"PkMode", "TDPKhiPk"}, s.PkMode, {0, 2});
    keys.Flag("TownPortalOnPk", s.TownPortalOnPk);
    keys.Number("PkTownPortalMode", s.PkTownPortalMode);
    keys.Number("NoDamageGraceSeconds", s.NoDamageGraceSeconds, {kLeastGraceSeconds, kMostGraceSeconds});
}

void Loot(Keys& keys, RUAutoLootSettings& s) {
    keys.Section("RULoot");
    keys.Flag("AdvancedFilter", s.AdvancedFilter);
    keys.Section("RUBlueLoot");
    keys.Flag("Enabled", s.BlueLootEnabled);
    keys.Count("Count", s.BlueLootRules, kBlueLootRules);
    keys.BlueLootRules(s);
    keys.Section("RULoot");
    keys.Flag({"LimitPickRange", "flagPhamviNhatdo"}, s.LimitPickRange);
    keys.Flag("PickQuestByName", s.PickQuestByName);
    keys.Flag({"PickTrash", "Luomrac"}, s.PickTrash);
    keys.Flag({"PickInTown", "flagNhatTrongthanh"}, s.PickInTown);
    keys.Flag("SortInventory", s.SortInventory);
    keys.Flag("SortStorage", s.SortStorage);
    keys.Flag("SkipByName", s.SkipByName);
    keys.Flag({"SkipPurple", "flagKhongNhatdoTim"}, s.SkipPurple);
    keys.Flag("KeepByLevel", s.KeepByLevel);
    keys.Flag("KeepBySeries", s.KeepBySeries);
    keys.Flag({"KeepPurple", "GiudoTim"}, s.KeepPurple);
    keys.Flag({"KeepByMagic", "GiudoTheoThuoctinh"}, s.KeepByMagic);
    keys.Number({"PickRange", "PhamviNhatdo"}, s.PickRange, kRadius);
    keys.Number("KeepLevelMin", s.KeepLevelMin);
    keys.Number("KeepLevelMax", s.KeepLevelMax);
    keys.Number("KeepSeriesMin", s.KeepSeriesMin);
    keys.Number("KeepSeriesMax", s.KeepSeriesMax);
    keys.Names("NameFilterCount", "Name", s.Names, kName);
    keys.Names("SkipNameCount", "SkipName", s.SkipNames, kName);
}

void Support(Keys& keys, RUAutoSupportSettings& s) {
    keys.Section("RUSupport");
    keys.Flag({"FollowPlayer", "TheoSau"}, s.FollowPlayer);
    keys.Text({"FollowName", "NameTheoSau"}, s.FollowName, kPlayerName);
    keys.Number("FollowRadius", s.FollowRadius, {32, 2048});
    keys.Flag("AutoBuff", s.AutoBuff);
    keys.Flag({"SelfCastBuff", "flagTuCastBua"}, s.SelfCastBuff);
    keys.Flag("EmeiBuff", s.EmeiBuff);
    keys.Number("BuffCooldown", s.BuffCooldown, {500, 120000});
    keys.Flag({"AutoParty", "flagTuPT"}, s.AutoParty);
    keys.Flag("CreateParty", s.CreateParty);
    keys.Flag("InviteNearby", s.InviteNearby);
    keys.Flag("AcceptPartyInvite", s.AcceptPartyInvite);
    keys.Flag("RejectPartyInvite", s.RejectPartyInvite);
    keys.Flag("AcceptPartyByName", s.AcceptPartyByName);
    keys.Names("PartyNameCount", "PartyName", s.PartyNames, kPlayerName);
    for (int i = 0; i < std::ssize(s.BuffSkills); i++) keys.Number(t_sprintf("BuffSkill%d", i), s.BuffSkills[i]);
}

void Trips(Keys& keys, PCAutoSupportSettings& s) {
    keys.Section("Support");
    keys.Flag("LogisticTrain", s.LogisticTrain);
    keys.Flag("SellItem", s.SellItem);
    keys.Flag("MoveItem", s.MoveItem);
    keys.Flag("BuyHP", s.BuyHP);
    keys.Number("BuyHPCount", s.BuyHPCount, kAmount);
    keys.Number("BuyHPGoodsId", s.BuyHPGoodsId, kNotNegative);
    keys.Flag("BuyMP", s.BuyMP);
    keys.Number("BuyMPCount", s.BuyMPCount, kAmount);
    keys.Number("BuyMPGoodsId", s.BuyMPGoodsId, kNotNegative);
    keys.Text("BuyHPName", s.BuyHPName, kGoodsName);
    keys.Text("BuyMPName", s.BuyMPName, kGoodsName);
    keys.Flag("BuyAntidote", s.BuyAntidote);
    keys.Number("BuyAntidoteCount", s.BuyAntidoteCount, kAmount);
    keys.Flag("BuyPortal", s.BuyPortal);
    keys.Number("BuyPortalCount", s.BuyPortalCount, kAmount);
    keys.Flag("UseTravelTalisman", s.UseTravelTalisman);
    keys.Flag("WithdrawMoney", s.WithdrawMoney);
    keys.Number("WithdrawMoneyValue", s.WithdrawMoneyValue, kMoney);
    keys.Flag("KeepMoney", s.KeepMoney);
    keys.Number("KeepMoneyValue", s.KeepMoneyValue, kMoney);
    keys.Flag("ReturnOldPlace", s.ReturnOldPlace);
    keys.Flag("GoDriver", s.GoDriver);
    keys.Number("DriverIndex", s.DriverIndex);
    keys.Flag("GoMap", s.GoMap);
    keys.Number("MapIndex", s.MapIndex);
    keys.Flag("DaTauTask", s.DaTauTask);
}

void NpcClicks(Keys& keys, RUAutoNpcSettings& s) {
    const Range levels{0, static_cast<int>(s.Menus.size())};
    keys.Section("RUNpc");
    keys.Flag("Enable", s.Enable);
    keys.Text({"NpcName", "ClickNPCName"}, s.NpcName, kName);
    keys.Number({"ClickRepeat", "ClickNPCSolan"}, s.ClickRepeat, {0, 100});
    keys.Number({"ClickSpeedMs", "ClickNPCTocdo"}, s.ClickSpeedMs, {100, 10000});
    keys.Flag({"ClickMenu", "fClickNpcMenu"}, s.ClickMenu);
    keys.Number("MenuCount", s.MenuCount, levels);
    for (int i = 0; i < std::min(s.MenuCount, levels.most); i++) keys.Number(t_sprintf("Menu%d", i), s.Menus[i]);
    keys.Flag({"UseNpcItem", "fClickNPC_Sudung"}, s.UseNpcItem);
    keys.Flag({"SubmitNpcItem", "fClickNPC_Nop"}, s.SubmitNpcItem);
    keys.Flag({"BuyNpcItem", "fClickNPC_MuaVP"}, s.BuyNpcItem);
    keys.Text({"NpcItemName", "TenVatphamNpc"}, s.NpcItemName, kName);
    keys.Number("BuyCount", s.BuyCount, {0, 9999});
}

void AllKeys(Keys& keys, AutoSettings& s) {
    Recovery(keys, s.Recovery);
    Pick(keys, s.Pick);
    Fight(keys, s.Fight);
    Train(keys, s.RU.Train);
    Combat(keys, s.RU.Combat, s.Fight);
    Loot(keys, s.RU.Loot);
    Support(keys, s.RU.Support);
    Trips(keys, s.Support);
    NpcClicks(keys, s.RU.Npc);
}

void FilterSlot(Keys& keys, int slot, PCAutoMagicFilter& filter) {
    keys.Section("Pick");
    keys.Number(t_sprintf("FilterMagic%dIndex", slot), filter.Index);
    keys.Text(t_sprintf("FilterMagic%dName", slot), filter.Name, kName);
    keys.Number(t_sprintf("FilterMagic%dValue", slot), filter.Value);
}

void OlderFilterSlot(Keys& keys, int slot, PCAutoMagicFilter& filter) {
    keys.Section("F8");
    keys.Text(t_sprintf("F8CN%d", slot), filter.Name, kName);
    keys.Number(t_sprintf("F8VL%d", slot), filter.Value);
}

constexpr std::pair<const char*, int RUAutoBlueLootRule::*> kRuleKeys[] = {
    {"AttributeId", &RUAutoBlueLootRule::AttributeId},
    {"Comparison", &RUAutoBlueLootRule::Comparison},
    {"Value", &RUAutoBlueLootRule::Value}};

std::string AutoPlayBlueLootRuleSection(int number) { return t_sprintf("RUBlueLoot.Rule%d", number); }

// --- The two directions ------------------------------------------------------------------------------------------------

/// A decimal number of 32 bits, perhaps after blanks, and nothing else.
std::optional<int> WholeNumber(std::string_view text) {
    constexpr size_t kLongest = 31;
    if (text.size() > kLongest) return {};
    text = SkipBlanks(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    int number = 0;
    const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
    return error == std::errc() && end == text.end() ? std::optional(number) : std::nullopt;
}

class Reader : public Keys {
public:
    explicit Reader(const KIniFile& ini) : m_ini(ini) {}

    void Number(const Key& key, int& value, Range range) override {
        value = std::clamp(m_ini.GetInteger(m_section, NameToRead(key), value), range.least, range.most);
    }
    void Text(const Key& key, std::string& value, size_t longest) override {
        value = CutSettingText(UpToZero(m_ini.GetString(m_section, NameToRead(key))), longest);
    }

    void Filters(std::vector<PCAutoMagicFilter>& filters) override {
        int count = -1;
        Number("FilterCount", count, {-1, kFilters});
        if (count == 0) return;
        filters = NamedFilters(FilterSlot, count);
        if (filters.empty()) filters = NamedFilters(OlderFilterSlot, kFilters);
    }

    /// A part of the rules would throw away loot that the player wants, so one bad rule ends them all.
    void BlueLootRules(RUAutoLootSettings& loot) override {
        for (int number = 1; RUAutoBlueLootRule & rule : loot.BlueLootRules) {
            if (ReadRule(AutoPlayBlueLootRuleSection(number++), rule)) continue;
            loot.BlueLootEnabled = false;
            return loot.BlueLootRules.clear();
        }
    }

private:
    std::string_view NameToRead(const Key& key) const {
        return !key.alias.empty() && m_ini.GetValue(m_section, key.alias) ? key.alias : key.name;
    }

    std::vector<PCAutoMagicFilter> NamedFilters(decltype(FilterSlot) readSlot, int slots) {
        std::vector<PCAutoMagicFilter> filters;
        for (int slot = 0; slot < slots; slot++) {
            PCAutoMagicFilter filter{.Index = slot};
            readSlot(*this, slot, filter);
            if (!filter.Name.empty()) filters.push_back(filter);
        }
        return filters;
    }

    bool ReadRule(const std::string& section, RUAutoBlueLootRule& rule) const {
        for (const auto& [key, field] : kRuleKeys) {
            const auto number = WholeNumber(m_ini.GetString(section, key));
            if (!number) return false;
            rule.*field = *number;
        }
        return rule.IsWellFormed();
    }

    const KIniFile& m_ini;
};

class Writer : public Keys {
public:
    explicit Writer(KIniFile& ini) : m_ini(ini) {}

    void Number(const Key& key, int& value, Range) override { Write(key, std::to_string(value)); }
    void Text(const Key& key, std::string& value, size_t) override { Write(key, value); }

    void Filters(std::vector<PCAutoMagicFilter>& filters) override {
        Count("FilterCount", filters, kFilters);
        filters.resize(kFilters);
        for (int slot = 0; slot < std::ssize(filters); slot++) {
            FilterSlot(*this, slot, filters[slot]);
            OlderFilterSlot(*this, slot, filters[slot]);
        }
    }

    void BlueLootRules(RUAutoLootSettings& loot) override {
        for (int number = 1; const RUAutoBlueLootRule& rule : loot.BlueLootRules) {
            const std::string section = AutoPlayBlueLootRuleSection(number++);
            for (const auto& [key, field] : kRuleKeys) m_ini.WriteInteger(section, key, rule.*field);
        }
    }

private:
    void Write(const Key& key, std::string_view value) {
        m_ini.WriteString(m_section, key.name, value);
        if (!key.alias.empty()) m_ini.WriteString(m_section, key.alias, value);
    }

    KIniFile& m_ini;
};

}  // namespace

AutoSettings ReadAutoSettings(const KIniFile& ini) {
    AutoSettings s;
    Reader reader(ini);
    AllKeys(reader, s);

    RUAutoCombatSettings& combat = s.RU.Combat;
    if (combat.TargetPriority < combat.kLowestLife || combat.TargetPriority > combat.kFarthest)
        combat.TargetPriority = combat.kLowestLife;
    if (s.RU.Train.AutoRevive) combat.LieStillWhenDead = false;
    if (s.RU.Train.AutoRevive || combat.LieStillWhenDead) combat.StopWhenDead = false;

    // These are stored, but last only until the next load.
    s.Recovery.OpenMedicine = s.Recovery.ReportPk = s.Recovery.ChatEnabled = false;
    s.Support.DaTauTask = s.RU.Npc.SubmitNpcItem = false;
    return s;
}

void WriteAutoSettings(KIniFile& ini, AutoSettings settings) {
    Writer writer(ini);
    AllKeys(writer, settings);
}
