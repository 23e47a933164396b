// What automatic play asks of the core: buff items, and the switches that the core's own steps read.

#include "base/common/Formatter.h"
#include "base/file/FileTools.h"
#include "base/file/Path.h"
#include "base/text/Translate.h"
#include "core/Wrapping.h"
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/KNpcAI.h"
#include "core/player/Errand.h"
#include "core/player/KTeam.h"
#include "core/player/OwnItems.h"
#include "core/shell/OperationKind.h"
#include "core/shell/Refusal.h"
#include "core/world/KNpcSet.h"

#include <algorithm>
#include <vector>

namespace OperationKind {

// In AutoPlayState::options, like those that have no request of their own.
static constexpr size_t kBuffItemsOption = 26;

static AutoPlayState& State() { return ClientPlayer().m_AutoPlay; }

// Copies of the slots: using an item changes the list.
template <class Test>
static std::vector<ItemListSlot> ItemsAtHand(Test wanted) {
    std::vector<ItemListSlot> found;
    for (const ItemListSlot& slot : ClientPlayer().m_ItemList.Items())
        if (IsAtHand(slot.pos.place) && wanted(Item[slot.item])) found.push_back(slot);
    return found;
}

static void Use(const ItemListSlot& slot) { ClientPlayer().ApplyUseItem(slot.item, slot.pos); }

bool Perform(SetAutoOption request) {
    constexpr int kHighestLevel = 6;
    AutoPlayState& state = State();
    const auto place = static_cast<size_t>(request.option);
    if (place >= state.options.size()) return true;
    state.options[place] = request.value;
    switch (request.option) {
        case AutoOption::Word4:
        case AutoOption::Word5: state.potionGrade = std::clamp(request.level, 0, kHighestLevel); break;
        case AutoOption::Pair7: state.route.recording = false; break;
        case AutoOption::Party: state.autoParty = request.value != 0; break;
        case AutoOption::AcceptApplicants: state.acceptApplicants = request.value != 0; break;
        case AutoOption::AcceptInvitations: state.acceptInvitations = request.value != 0; break;
        default: break;
    }
    return true;
}

// The state that a buff item gives; 0 for any other item.
static int BuffStateOf(const KItem& item) {
    constexpr int kFirstState = 440, kFirstQuestItem = 95, kFirstOre = 72, kStates = 3;
    const int64_t n = item.m_Genre == ItemGenre::Quest ? int64_t{item.m_DetailType} - kFirstQuestItem
                      : item.m_Genre == ItemGenre::Ore ? int64_t{item.m_ParticularType} - kFirstOre
                                                       : -1;
    return n >= 0 && n < kStates ? kFirstState + static_cast<int>(n) : 0;
}

static bool IsListedBuffItem(const KItem& item) {
    constexpr int kListedNames = 16;
    const int kind[] = {static_cast<int>(item.m_Genre), item.m_DetailType, item.m_ParticularType};
    if (!BuffStateOf(item) || !KNpcSet::CheckForBit(kind, "IsUseStack")) return false;
    const std::string name = translate(item.m_Name);
    for (int row = 1; row <= kListedNames; row++) {
        const std::string listed = ClientPlayer().m_BuffItemTable.GetString(row, 1);
        if (!listed.empty() && name.find(listed) != name.npos) return true;
    }
    return false;
}

bool Perform(AutoBuffItems request) {
    State().options[kBuffItemsOption] = request.on;
    if (!request.on || !OwnNpc()) return true;
    for (const ItemListSlot& slot : ItemsAtHand(IsListedBuffItem))
        if (OwnNpc()->GetSkillLeftTime(BuffStateOf(Item[slot.item])) < 1) Use(slot);
    return true;
}

bool Perform(ResetAiState) {
    NpcAI.ResetState();
    return true;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

bool Perform(AutoUseConsumable request) {
    constexpr int kLastPlainMedicine = 7;  // all later kinds restore both
    const MedicineKind own = request.potion == Potion::Life ? MedicineKind::Life : MedicineKind::Mana;
    const auto potions = ItemsAtHand([own](const KItem& item) {
        const MedicineKind kind{item.m_DetailType};
        return item.m_Genre == ItemGenre::Medicine &&
               (kind == own || kind == MedicineKind::Both || item.m_DetailType > kLastPlainMedicine);
    });
    if (!potions.empty()) Use(potions.front());
    return true;
}

static bool IsTownPortal(const KItem& item) {
    constexpr int kLastingPortal = 35;  // the detail type of a quest item
    return item.m_Genre == ItemGenre::TownPortal ||
           (item.m_Genre == ItemGenre::Quest && item.m_DetailType == kLastingPortal);
}

bool Perform(AutoTownReturn request) {
    const auto portals = ItemsAtHand(IsTownPortal);
    const bool goes = request.use && OwnNpc() && OwnNpc()->m_cFightMode && !portals.empty();
    State().returnTrip = goes ? request.trip : 0;
    if (goes) Use(portals.front());
    return true;
}

// What was recorded replaces the saved route, so a new recording begins by emptying it. Switching off what is not on does not.
bool Perform(AutoRecordRoute request) {
    KTabFileCtrl& route = ClientPlayer().m_RouteTable;
    if (!OwnNpc() || (!request.record && !State().route.recording && route.GetHeight() == 0)) return true;
    const std::string file = t_sprintf("du50di/%u_Pos.txt", g_FileName2Id(OwnNpc()->m_szName));
    g_CreateFolder(file);
    route.Save(file);
    route.Clear();
    State().route.recording = request.record;
    return true;
}

bool Perform(SetAutoSkill request) {
    if (request.slot < 1 || request.slot > std::ssize(State().buffs)) return true;
    const KPlayer& player = ClientPlayer();
    AutoPlayState::BuffSlot& buff = State().buffs[request.slot - 1];
    buff.enabled = request.on;
    if (const int set = player.m_Task.GetSaveVal(TaskId::AutoSkillSet); set > 0)
        buff.skill = player.m_AutoSkillTable.GetInteger(WrapAdd(set, 1), t_sprintf("skill_%d", request.slot - 1));
    return true;
}

bool Perform(AutoRestoreLeftSkill) {
    const KNpc* const own = OwnNpc();
    if (!own || !own->m_cFightMode) return true;
    KPlayer& player = ClientPlayer();
    const auto saved = player.SavedLeftSkill();
    const int skill = saved.value_or(0);
    if (skill < 1) {
        ShowNotice(saved ? Texts::kAssistantHasNoLeftSkill : Texts::kAssistantHasNoSettings);
        return !saved;
    }
    if (skill == player.m_nLeftSkill) return false;
    if (own->m_SkillList.FindSame(skill)) player.SetLeftSkill(skill, true);
    return true;
}

static constexpr size_t kFollowCaptainOption = 29;

bool Perform(AutoFollowCaptain request) {
    State().options[kFollowCaptainOption] = request.value;
    KNpc* const own = OwnNpc();
    if (!request.follow || !own || !ClientPlayer().m_Team.IsMember()) return true;
    const KNpc* const captain = FindNpc(NpcSet.SearchID(g_Team.m_Captain.id));
    if (!captain) return true;

    const bool fights = captain->m_nAttackTarget > 0;
    if (fights) own->SetActiveSkill(own->m_SkillList.FindSame(ClientPlayer().m_nLeftSkill));
    own->m_nAttackTarget = fights ? captain->m_nAttackTarget.Index() : captain->m_nPoolIndex;
    const auto sits = [](const KNpc* npc) { return npc->m_nActionState == NpcActionState::Sit; };
    if (sits(captain) && !sits(own) && !own->m_bRideHorse) SitOrStand(true);
    return true;
}

}  // namespace OperationKind
