// Nothing calls these yet.

#include "ui/assistant/unopened/EarlierState.h"

#include "assistant/core/DefaultFiles.h"
#include "assistant/nav/KScenePlaceCVN.h"
#include "base/ClientState.h"
#include "base/common/KStrBase.h"
#include "base/text/CXmlStream.h"
#include "base/text/CoreStrings.h"
#include "core/item/KItemList.h"
#include "core/npc/KNpc.h"
#include "ui/common/Captions.h"

#include <algorithm>

namespace earlier {

using enum Control;

// clang-format off
static constexpr Setting kSettings[] = {
    {"AAAA", "nBaohuInfo1", Box}, {"AAAA", "nBaohuInfo2", Box}, {"AAAA", "nBaohuInfo3", Box}, {"AAAA", "nBaohuInfo4", Switch},
    {"AAAA", "nBaohuInfo5", Box}, {"AAAA", "nBaohuInfo6", Switch, 1}, {"AAAA", "FullRespos", DropDown},
    {"AAAA", "UseGDDesc", Switch, 1}, {"AAAA", "UseTTLDesc", Switch, 1}, {"AAAA", "UseSDTLDesc", Switch, 1},
    {"AAAA", "UseSuaDoDesc", Switch, 1}, {"AAAA", "FullMoney", Box}, {"AAAA", "FullEquip", Box},
    {"AAAA", "BuyItems", Switch, 1}, {"AAAA", "SaleItems", Switch, 1}, {"AAAA", "RepairItems", Switch, 1},
    {"AAAA", "ReciveFuja", Switch, 1},

    {"FFFF", "KindBlood", DropDown}, {"FFFF", "AmountBlood", Box}, {"FFFF", "KindMana", DropDown}, {"FFFF", "AmountMana", Box},
    {"FFFF", "KindAntidote", DropDown}, {"FFFF", "AmountAntidote", Box}, {"FFFF", "XaPhu", DropDown},

    {"BBBB", "IsOpenZhanDou", Switch, 2}, {"BBBB", "FindNpcDis", Box}, {"BBBB", "AttackTime", Box}, {"BBBB", "GongJiFanWei", Box},
    {"BBBB", "IsMoveRand", Switch, 2}, {"BBBB", "IsMoveMap", Switch, 2}, {"BBBB", "IsMoveRoute", Switch, 2},
    {"BBBB", "IsXiTong", Switch, 2}, {"BBBB", "WalkRange", Box}, {"BBBB", "IsKillWhileMove", Switch, 2},
    {"BBBB", "IsGatherNpc", Switch, 2},

    {"FFFF", "HorseAuto", DropDown}, {"FFFF", "SelfPK", DropDown}, {"FFFF", "SelfFlag", Switch, 2}, {"FFFF", "Follow", DropDown},

    {"CCCC", "NMBuff", Box}, {"CCCC", "BuffParty", Switch, 3}, {"CCCC", "BuffBang", Switch, 3}, {"CCCC", "AutoInvite", DropDown},
    {"CCCC", "AutoAccept", DropDown}, {"CCCC", "LeaveTeam", Box}, {"CCCC", "LeaveTeamSecond", Box}, {"CCCC", "KickTeam", Box},

    {"HHHH", "AutoPickUp", Switch, 3}, {"HHHH", "PickUpRange", Box}, {"HHHH", "DontMiss", Switch, 3},
    {"HHHH", "AutoPickUpThing", Switch, 3}, {"HHHH", "AutoPickUpInCity", Switch, 3}, {"HHHH", "PickUpEquip", DropDown},
    {"HHHH", "AutoSort", Switch, 3}, {"HHHH", "KeepPrices", Box}, {"HHHH", "KeepLevel", DropDown},
    {"HHHH", "NumAttribute", DropDown}, {"HHHH", "RingNumAttr", Box}, {"HHHH", "JewryNumAttr", Box},

    {"DDDD", "IsOpenNoBlue", Switch, 2},

    {"EEEE", "GetMoney", Box}, {"EEEE", "SaveMoney", Box}, {"EEEE", "SellMessage", Box}, {"EEEE", "WorldChat", Switch, 5},
    {"EEEE", "CityChat", Switch, 5}, {"EEEE", "TongChat", Switch, 5}, {"EEEE", "MenpaiChat", Switch, 5},

    {"IIII", "IsOpenPKMODE", Switch, 5}, {"IIII", "LifePK", Box}, {"IIII", "LifePKExtra", Box},
};
// clang-format on

std::span<const Setting> Settings() { return kSettings; }

// Judged by the character's fight mode, not by the map. Without a character the answer is true, so
// a caller that acts only outside towns stops.
bool InTown() { return !OwnNpc() || !OwnNpc()->m_cFightMode; }

// A key without a value gives an empty text and adds nothing to the map. The view points into
// `values` and holds only until that entry changes.
std::string_view State::Text(std::string_view key) const {
    const auto found = values.find(key);
    return found == values.end() ? std::string_view() : found->second;
}

int State::Number(std::string_view key) const { return g_Atoi(Text(key)); }

// `values` holds the caption that is shown, not the option's key or index, so the key is turned
// into its text before the two are compared.
bool State::Chose(std::string_view key, std::string_view optionKey) const { return Text(key) == KeyText(optionKey); }

// One text of the table stands for following nobody; whatever else the drop-down holds counts as
// somebody.
bool State::FollowsSomebody() const {
    return Text("Follow") != CXmlStream::GetStringByKeyFromFile(language_mobile, "CLIENT_UI_AUTO_FOLLOW");
}

// A view, not a copy, so it must be used before the route changes. The points (5,6), (0,9), (7,8)
// give just the first: the search stops at the first 0, and what comes after it is cut off too.
std::span<const MapPoint> RecordedRoute() {
    const std::span<const MapPoint> points = g_ScenePlaceVN.PathPoints();
    return {points.begin(), std::ranges::find_if(points, [](MapPoint point) { return point.x == 0 || point.y == 0; })};
}

// Writes the coordinates undivided, unlike the rows of RouteEditor: (100,200) and (300,400) become
// "100,200 300,400 ".
static std::string RouteText() {
    std::string text;
    for (const MapPoint point : RecordedRoute()) text += FormatText("%d,%d ", point.x, point.y);
    return text;
}

// Loads the character's file, overwrites the keys it knows and writes the whole back. Without the
// load the keys it does not know would be lost.
void State::SaveConfig() {
    KIniFile& file = lists.m_LegacySettings;
    // Worked out anew for each save, since the character may be another one by now.
    lists.m_szLegacyPath = AutoLegacySettingsPath(OwnNpc() ? OwnNpc()->m_szName : "");
    file.Load(lists.m_szLegacyPath, true);
    for (const auto& [section, key, control, page] : kSettings) {
        // A switch is written as exactly 0 or 1, even if its value is another number; boxes and
        // drop-downs keep their text as it is.
        if (control == Switch)
            file.WriteInteger(section, key, IsOn(key));
        else
            file.WriteString(section, key, Text(key));
        // IsJiaoBen and PathEditBox have no entry in kSettings. They are derived here from the
        // IsMoveRoute switch and from the recorded route, so setting them in `values` has no
        // effect.
        if (key == "IsXiTong") file.WriteInteger(section, "IsJiaoBen", IsOn("IsMoveRoute"));
        if (key == "IsGatherNpc") file.WriteString(section, "PathEditBox", RouteText());
    }
    if (file.Save(lists.m_szLegacyPath)) KItemList::ClientShowMsg(strCoreInfo["SaveSuccess"]);
    // The object is shared through `lists`; emptied, it carries nothing over into the next save,
    // which may be for another character.
    file.Clear();
}

}  // namespace earlier
