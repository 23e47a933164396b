/*
 * Checks how settings are turned into ini keys and back, in memory and without a disk. Read and
 * Written are the two directions, and nearly all tests join them and compare whole settings. A
 * table covers limits, older key names and faulty rules; the others cover lists, keys that share a
 * field, and damaged text. A new setting or key name can therefore change results in several of
 * them.
 */
#include "assistant/core/SettingsKeys.h"
#include "base/data/KIniFile.h"

#include <functional>
#include <gtest/gtest.h>
#include <random>

static AutoSettings Read(std::string_view text) {
    KIniFile ini;
    ini.LoadText(text);
    return ReadAutoSettings(ini);
}

static KIniFile Written(const AutoSettings& settings) {
    KIniFile ini;
    WriteAutoSettings(ini, settings);
    return ini;
}

// Fills the lists with awkward entries: the smallest integer, an empty name, a name that is not
// UTF-8 and a route point with map 0. MenuCount is kept apart from the menus and must agree with
// them.
static AutoSettings WithLists() {
    AutoSettings s;
    s.Pick.FilterMagic = {{7, "lifemax_v", 30}};
    s.RU.Train.MapId = 2;
    s.RU.Train.Route = {{10, 20, 0}, {30, 40, 2}};
    s.RU.Loot.BlueLootRules = {{85, 1, INT32_MIN}, {102, -1, 5}};
    s.RU.Loot.Names = {"Huyền tinh", ""};
    s.RU.Loot.SkipNames = {"Gi\xB5y"};
    s.RU.Support.PartyNames = {"Ann"};
    s.RU.Npc.Menus = {2, 1};
    s.RU.Npc.MenuCount = 2;
    return s;
}

TEST(SettingsKeys, WhatIsReadIsBroughtIntoItsRange) {
    using S = AutoSettings;
    // Ends in the section of the second rule, which each row completes. The first rule is valid
    // and shows that a blank in front of a number and a plus sign are accepted.
    const std::string rules =
        "[RUBlueLoot]\nEnabled=1\nCount=2\n[RUBlueLoot.Rule1]\nAttributeId= 85\nComparison=+1\nValue=-3\n"
        "[RUBlueLoot.Rule2]\n";
    // Older keys of the pick filter. They count while the newer list yields no entry, unless
    // FilterCount=0 says that it is empty on purpose. With a count of 3 only the indexes 0 to 2
    // are read, so FilterMagic3Name comes too late and the older entry stays.
    const std::string older = "[F8]\nF8CN4=old\nF8VL4=9\n";
    const auto unchanged = [](S&) {};
    const auto olderFilter = [](S& s) { s.Pick.FilterMagic = {{4, "old", 9}}; };
    // Each row pairs a text with the change it makes to the defaults. Many numbers go to the
    // nearest limit, as 10 to 64 or 121 to 120, but TargetPriority=3 and BuyHPGoodsId=-1 fall back
    // to the default. Names hold 31 bytes and are not cut inside a UTF-8 character: 30 letters and
    // one of three bytes leave 30, while 40 bytes that are not UTF-8 leave 31.
    const std::pair<std::string, std::function<void(S&)>> rows[] = {
        {"", unchanged},
        {"[Recovery]\nF1=-7\nF2=500x\nF18=-1",
         [](S& s) { s.Recovery = {.LifeAuto = true, .LifeDelayMs = 500, .PortalDurabilityPercent = ~0u}; }},
        {"[Recovery]\nF23=1\nF26=1\nF30=1\n[Support]\nDaTauTask=1\n[RUNpc]\nSubmitNpcItem=1", unchanged},
        {"[Fight]\nFightVicinityValue=10", [](S& s) { s.Fight.FightVicinityValue = 64; }},
        {"[Fight]\nRightHandSkill0=3\n[RUCombat]\nRightHandSkill0=4", [](S& s) { s.Fight.RightHandSkill0 = 4; }},
        {"[RUCombat]\nTargetPriority=3\nNoDamageGraceSeconds=121",
         [](S& s) { s.RU.Combat.NoDamageGraceSeconds = 120; }},
        {"[Support]\nBuyHPCount=2000\nBuyHPGoodsId=-1", [](S& s) { s.Support.BuyHPCount = 999; }},
        {"[RUTrain]\nEnable=1\nflagTrains=0", unchanged},
        {"[RUCombat]\nApproachRadius=100\nValueTiepcan=5000", [](S& s) { s.RU.Combat.ApproachRadius = 4096; }},
        {"[RUTrain]\nAutoRevive=1\n[RUCombat]\nChetNamIm=1",
         [](S& s) { s.RU.Train.AutoRevive = true, s.RU.Combat.StopWhenDead = false; }},
        {"[RUCombat]\nChetNamIm=1", [](S& s) { s.RU.Combat = {.StopWhenDead = false, .LieStillWhenDead = true}; }},
        {"[RUTrain]\nMapId=2\nRouteCount=99",
         [](S& s) {
             // 99 points are cut to 20, and a point without a map of its own takes MapId.
             s.RU.Train = {.MapId = 2, .Route{20, {0, 0, 2}}};
         }},
        {"[RULoot]\nNameFilterCount=-1\nName0=a", unchanged},
        {"[RUSupport]\nFollowName=" + std::string(30, 'a') + "ề",
         [](S& s) { s.RU.Support.FollowName.assign(30, 'a'); }},
        {"[RUSupport]\nFollowName=" + std::string(40, '\xB5'),
         [](S& s) { s.RU.Support.FollowName.assign(31, '\xB5'); }},

        {older, olderFilter},
        {older + "[Pick]\nFilterCount=0", unchanged},
        {older + "[Pick]\nFilterCount=3\nFilterMagic3Name=late", olderFilter},
        {older + "[Pick]\nFilterCount=50\nFilterMagic19Name=new",
         [](S& s) {
             // A count of 50 is cut to 20, so index 19 is the last one read. The name found there
             // puts the older keys out of use.
             s.Pick.FilterMagic = {{19, "new", 0}};
         }},

        {rules + "AttributeId=1\nComparison=0\nValue=2147483647",
         [](S& s) {
             // The largest 32-bit value still passes; one more is refused. In the rows below a
             // faulty second rule discards the first as well, and even Enabled, so that a
             // half-read set never picks up loot.
             s.RU.Loot = {true, {{85, 1, -3}, {1, 0, INT32_MAX}}};
         }},
        {rules + "AttributeId=1\nComparison=0\nValue=2147483648", unchanged},
        {rules + "AttributeId=1\nComparison=0\nValue=2 ", unchanged},
        {rules + "AttributeId=1\nComparison=0", unchanged},
        {rules + "AttributeId=1\nComparison=2\nValue=2", unchanged},
        {rules + "AttributeId=0\nComparison=0\nValue=2", unchanged},
        {rules + "AttributeId=12abc\nComparison=0\nValue=2", unchanged},
    };
    for (const auto& [text, change] : rows) {
        S expected;
        change(expected);
        EXPECT_TRUE(Read(text) == expected) << text;
    }
}

TEST(SettingsKeys, ListsComeBackAsTheyWereAndNoLongerThanTheyMayBe) {
    AutoSettings s = WithLists();
    const KIniFile ini = Written(s);
    EXPECT_TRUE(Read(ini.Text()) == s);
    // The older key names are written beside the newer ones, as MapIDTrain is for the map 2.
    EXPECT_EQ(ini.GetString("F8", "F8CN0") + ini.GetString("F8", "F8VL19") + ini.GetString("RUTrain", "MapIDTrain"),
              "lifemax_v02");

    // One name more than fits: 16 are written. Of nine menus the keys end at Menu7.
    s.RU.Loot.Names.resize(17);
    s.RU.Npc.MenuCount = 9;
    EXPECT_EQ(Written(s).GetInteger("RULoot", "NameFilterCount"), 16);
    EXPECT_FALSE(Written(s).GetValue("RUNpc", "Menu8"));
}

// Two keys on one field, by a slip of the pen, would lose a setting at each login.
TEST(SettingsKeys, EachKeyHasAFieldOfItsOwn) {
    const KIniFile all = Written({});
    // A changed value of these would not come back when read alone: F23=1 leaves the defaults as
    // they are, and FilterCount counts entries that are missing here.
    const std::vector<std::string> dependent = {"F23",           "F26",           "F30",         "DaTauTask",
                                                "SubmitNpcItem", "fClickNPC_Nop", "FilterCount", "Count"};
    std::map<std::string, std::vector<std::string>> keysByEffect;
    for (std::string section; all.GetNextSection(section);)
        for (std::string key; section != "[F8]" && all.GetNextKey(section, key);) {
            if (key.starts_with("FilterMagic") || std::ranges::count(dependent, key)) continue;
            const int value = all.GetInteger(section, key);
            // Turns 1 into 0 and adds one to anything else, so switches stay switches and numbers
            // move by a single step.
            const std::string changed = std::to_string(value == 1 ? 0 : value + 1);
            // The section's name comes with its brackets and so serves as the heading.
            const KIniFile after = Written(Read(section + "\n" + key + "=" + changed));
            EXPECT_EQ(after.GetString(section, key), changed) << section << key;
            // The whole written text stands for the effect of a key. Two keys that set the same
            // field give the same text and land in one group.
            keysByEffect[after.Text()].push_back(key);
        }
    // The number of groups with more than one key. It has to be raised with each field that gets
    // its first older name; any other change means that two settings share a field.
    EXPECT_EQ(std::ranges::count_if(keysByEffect, [](const auto& keys) { return keys.second.size() != 1; }), 38)
        << "keys with an older name";
}

TEST(SettingsKeys, ADamagedFileGivesSettingsThatSurviveSaving) {
    const std::string good = Written(WithLists()).Text();
    // Has its default seed, so each run damages the text in the same way and a failure can be
    // repeated by its number.
    std::mt19937 chance;
    for (int i = 0; i < 60; i++) {
        std::string text = good.substr(0, good.size() - chance() % 999);
        for (int j = 0; j < 30; j++) text[chance() % text.size()] = static_cast<char>(chance());
        // Puts a number too large for 32 bits behind an equals sign, in front of the value already
        // there. The search runs backwards from at least position 99, so that there is a sign to
        // find.
        for (int j = 0; j < 30; j++) text.insert(text.rfind('=', 99 + chance() % text.size()) + 1, "99999999999");
        const AutoSettings read = Read(text);
        // What was read may be anything, but it must already be within its limits: otherwise a
        // save and the next login would change it again.
        EXPECT_TRUE(Read(Written(read).Text()) == read) << i;
    }
}
