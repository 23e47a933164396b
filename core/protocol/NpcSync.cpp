// Who is around the player, where, and how they are.

#include "base/text/NameFold.h"
#include "core/FreshAtStart.h"
#include "core/Wrapping.h"
#include "core/bridge/PendingState.h"
#include "core/npc/NpcPlace.h"
#include "core/ports/GameWorldPort.h"
#include "core/ports/PlacePort.h"
#include "core/protocol/Characters.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/protocol/ServerFeedback.h"
#include "core/send/Senders.h"

#include <algorithm>

namespace KProtocolProcess {
namespace {

// --- State lists that came before their character ----------------------------------------------------------------------

class PendingStates {
public:
    // Looks for the entry of this id first, so that an id never takes up two, then for a free one.
    // When all 64 are taken, the first entry is overwritten and its character loses the states
    // kept for it.
    void Keep(uint32_t id, const NpcStateBytes& states) {
        Entry* entry = Find(id);
        if (!entry) entry = Find(0);
        *(entry ? entry : &m_entries.front()) = {id, states};
    }
    void Forget(uint32_t id) {
        // Id 0 finds a free entry, which the reset leaves as it was.
        if (Entry* const entry = Find(id)) *entry = {};
    }
    // Hands the states over once and frees the entry. The character must already bear its server
    // id, which is the key here.
    void ApplyTo(KNpc& npc) {
        Entry* const entry = Find(npc.m_dwServerId);
        if (!entry) return;
        npc.SetNpcState(entry->states);
        *entry = {};
    }

private:
    struct Entry {
        uint32_t id = 0;  ///< 0: free
        NpcStateBytes states{};
    };

    // Find(0) gives the first free entry, as free entries carry id 0. Null: no entry has that id.
    Entry* Find(uint32_t id) {
        const auto found = std::ranges::find(m_entries, id, &Entry::id);
        return found == m_entries.end() ? nullptr : &*found;
    }

    std::array<Entry, 64> m_entries;
};

// s2cUpdateNpcState fills it. SyncNpc and SyncNpcMin empty it into the character once that is
// known.
PendingStates l_pendingStates;
const FreshAtStart l_fresh(EndOf::Server, l_pendingStates);

bool s2cUpdateNpcState(PacketReader in) {
    NpcStateBytes states;
    // Each state takes four bytes in the message, of which only the lowest is kept.
    for (uint8_t& state : states) state = static_cast<uint8_t>(in.u32());
    const uint32_t id = in.at(145).u32();

    // A character on the map takes the states at once, and what was kept for it is out of date.
    // One that is unknown or off the map has them kept for later, unless they are all zero, which
    // is the same as having none.
    if (KNpc* const npc = NpcOf(id); npc && npc->IsPlaced()) {
        npc->SetNpcState(states);
        npc->MarkSynced();
        l_pendingStates.Forget(id);
    } else if (states == NpcStateBytes{}) {
        l_pendingStates.Forget(id);
    } else if (id != 0) {
        // Id 0 marks free entries, so nothing may be kept under it.
        l_pendingStates.Keep(id, states);
    }
    return true;
}

// --- Life ----------------------------------------------------------------------------------------------------------------

// In place of a maximum, these say that the life is a share of a maximum that the client has to know.
constexpr int32_t kLifeIn128ths = static_cast<int32_t>(0x80000080), kLifeIn2048ths = -2048;

// When maximum is one of the two scales above, value is a share and not points of life.
struct Life {
    int32_t value, maximum;
};

/// A maximum that is one of the two scales was never a real one.
int KnownLifeMax(const KNpc& npc) {
    constexpr int kUsual = 100;
    const int current = npc.m_nCurLifeMax;
    // The order is the current maximum, then the base one, then 100. A current maximum of 128 with
    // a base of 0 therefore gives 100.
    if (current >= 1 && current != 128 && current != 2048) return current;
    return npc.m_nBaseLifeMax >= 1 ? npc.m_nBaseLifeMax : kUsual;
}

Life ShareOfLife(const KNpc& npc, int share, int whole) {
    const int maximum = KnownLifeMax(npc);
    // Multiplied in 64 bits, as a maximum of 1,048,576 times 2048 no longer fits into 32. The
    // division drops the remainder.
    return {static_cast<int32_t>(int64_t{maximum} * share / whole), maximum};
}

void SetLife(KNpc& npc, Life life) {
    npc.m_nCurLife = life.value;
    npc.m_nCurLifeMax = life.maximum;
}

// --- The full description ------------------------------------------------------------------------------------------------

/// The character, moved to the point or made there. Null: there is no room for it, or no such template.
KNpc* PlaceOrCreate(uint32_t id, int templateWord, NPCKIND kind, MapPoint point) {
    const Place place = Place::At(point);
    // Null also for id 0 or a point that is not on the map. A known character then stays where it
    // is.
    if (id == 0 || !place.IsPlaced()) return nullptr;
    if (KNpc* const known = NpcOf(id)) {
        // The one word holds both the row and the level of the template. The kind is not taken
        // over for a known character, only for one made below.
        known->m_nTemplateRow = TemplateRowOf(templateWord);
        known->m_nLevel = TemplateLevelOf(templateWord);
        PlaceNpc(known->m_nPoolIndex, place);
        return known;
    }
    KNpc* const npc = FindNpc(NpcSet.AddServerNpcA(templateWord, point));
    if (!npc) return nullptr;
    // From now on NpcOf finds it by this id, and states that were kept can be matched to it.
    NpcSet.SetServerId(npc->m_nPoolIndex, id);
    // The request is answered. Were it left in place, RequestNpc would not ask again if this
    // character were lost later.
    NpcSet.RemoveNpcRequest(id);
    npc->m_cKind = kind;
    npc->m_nHeight = 0;
    return npc;
}

void ApplyHeadCode(KNpc& npc, HeadCode code, NPCCMD command, MapPoint point) {
    // An opened stall takes the place of the command. With any other code the command is carried
    // out, but not by the dead.
    if (code == HeadCode::StallOpened) {
        OpenStall(npc);
    } else if (!npc.IsDead()) {
        // A knock-back would take the point's x for its frames, and carry the character off the map.
        npc.SendSerCommand(command == NPCCMD::Hurt ? NPCCMD::Stand : command, point.x, point.y);
    }
    // Only None and StallClosed end a stall. Other codes leave m_cStallOpen as it is.
    if (code == HeadCode::None) npc.m_cStallOpen = false;
    if (code == HeadCode::StallClosed) CloseStall(npc);
    npc.SetMenuState(MenuStateOf(code));
    npc.SetMenuStateDrawOverride(MenuState::Normal);
}

/// Whether "ruong", a chest, begins a word of the folded name: "truong" is a captain.
bool NamesChest(std::string_view name) {
    constexpr std::string_view kChest = "ruong";
    const auto isLetter = [](char c) { return c >= 'a' && c <= 'z'; };
    // Goes on after a rejected hit. In "truong ruong" the hit at 1 follows a "t" and does not
    // count, but the one at 7 follows a space and does.
    for (size_t at = name.find(kChest); at != name.npos; at = name.find(kChest, at + 1))
        if (at == 0 || !isLetter(name[at - 1])) return true;
    return false;
}

/// Servers send storage chests as monsters; by their names they become somebody to talk to.
void ClassifyStorageNpcName(KNpc& npc) {
    using namespace ServerTextNormalize;
    // Folded to plain lower case, so the comparisons below need neither accents nor capitals.
    const std::string name = FoldVietnameseToAsciiLower(NormalizeName(npc.m_szName));
    const auto has = [&](std::string_view text) { return name.find(text) != name.npos; };
    // The word for a chest is not enough and needs one of the three others, which may stand
    // anywhere, even inside a word. "ruong chua do" passes and "ruong" alone does not. "store" and
    // "repository" each suffice by themselves.
    const bool isChest = NamesChest(name) && (has("chua") || has("do") || has("kho"));
    if (isChest || has("store") || has("repository")) npc.m_cKind = NPCKIND::Dialog;
}

// Reads everything into locals before it touches a character, so that a message that is too short
// changes nothing. Then it places or makes the character and fills it in.
bool SyncNpc(PacketReader in) {
    constexpr size_t kNameAt = 50, kBesideName = 56, kLongestName = 63, kGoldTypeAt = 120;
    const NpcCamp camp{in.at(3).u8()}, currentCamp{in.u8()};
    const uint8_t series = in.u8();
    // Reads inside braces run from left to right, so the value is taken before the maximum. In
    // parentheses the order would not be fixed.
    const Life life{in.i32(), in.i32()};
    const HeadCode headCode{in.at(22).u8()};
    const NPCCMD command{in.u8()};
    const NPCKIND kind{in.u8()};
    const int32_t missionValue = in.at(26).i32();
    const MapPoint point{in.at(34).i32(), in.i32()};
    const uint32_t id = in.u32();
    const int32_t templateWord = in.i32();
    // Asked before the name and the gold type are read, because a message may rightly end before
    // those.
    if (!in.ok()) return false;
    // The length of the name follows from the size of the message: 70 bytes give 14, anything up
    // to 56 gives 0, and 200 would give 144 but is held to 63.
    const size_t nameLength = std::clamp(in.whole().size(), kBesideName, kBesideName + kLongestName) - kBesideName;
    const std::string_view name = in.at(kNameAt).text(nameLength);
    const int goldType = in.at(kGoldTypeAt).i16();  // 0 in a message that ends before it

    ZqAutoServerFeedback::Npc(id);
    KNpc* const npc = PlaceOrCreate(id, templateWord, kind, point);
    if (!npc) return true;
    npc->SetCamp(camp);
    npc->SetCurrentCamp(currentCamp);
    npc->SetSeries(series);
    ZqApplyLinuxPendingPlayerSpeeds(id);
    if (goldType != 0) npc->m_Gold.SetGoldCurrentType(goldType);
    // Needs the server id, which PlaceOrCreate has set by now.
    l_pendingStates.ApplyTo(*npc);
    npc->m_nMissionValue = missionValue;

    // A share outside 0 to 128 counts as 0.
    const int share = life.value >= 0 && life.value <= 128 ? life.value : 0;
    // With a known maximum of 200, a share of 96 gives 96 * 200 / 128 = 150 points. The real
    // maximum is stored and not the scale, so the next share can be worked out from it.
    SetLife(*npc, life.maximum == kLifeIn128ths ? ShareOfLife(*npc, share, 128) : life);
    if (npc->m_nCurLife > 0) ReviveDeadPlayerCharacter(npc->m_nPoolIndex);

    ApplyHeadCode(*npc, headCode, command, point);
    npc->MarkSynced();
    npc->m_szName = name;
    // Reads m_szName, so the name must be set first. It may replace the kind from the message with
    // Dialog; players are left out, whatever they call themselves.
    if (!npc->IsPlayerKind()) ClassifyStorageNpcName(*npc);
    return true;
}

// --- The short description -----------------------------------------------------------------------------------------------

bool IsMoving(NpcActionState state) {
    return state == NpcActionState::Walk || state == NpcActionState::Run || state == NpcActionState::RunAttack;
}

bool IsWithin(MapPoint a, MapPoint b, int reach) {
    // The reach forms a square, with its edge included. The difference is taken in 64 bits, as two
    // far coordinates could overflow 32.
    return std::abs(int64_t{a.x} - b.x) <= reach && std::abs(int64_t{a.y} - b.y) <= reach;
}

/// A character that is on its way and nearly there is not moved, which would show as a jerk: it gets there on foot.
bool FollowsSmoothly(KNpc& npc, NpcActionState doing, MapPoint target) {
    constexpr int64_t kFrames = 12, kLeastReach = 96, kMostReach = 384;
    if (!IsMoving(doing)) return false;
    const bool walks = doing == NpcActionState::Walk;
    const int current = walks ? npc.WalkPace() : npc.RunPace();
    const int speed = current > 0 ? current : walks ? npc.m_nBaseWalkSpeed : npc.m_nBaseRunSpeed;
    // The reach is what it covers in 12 frames, held between 96 and 384. A speed of 5 gives 60 and
    // so 96, 10 gives 120, and 40 gives 480 and so 384.
    if (!IsWithin(npc.GetMpsPos(), target, std::clamp(kFrames * speed, kLeastReach, kMostReach))) return false;
    // One that is already moving gets no new command. One that stands is sent to the target.
    if (!IsMoving(npc.m_nActionState)) npc.SendSerCommand(walks ? NPCCMD::Walk : NPCCMD::Run, target.x, target.y);
    return true;
}

/// False: it is not on the map and stays off it.
bool FollowPosition(KNpc& npc, NpcActionState doing, MapPoint target) {
    const Place place = Place::At(target);
    if (!npc.IsPlaced() && !place.IsPlaced()) return false;
    // In another region it is always placed. FollowsSmoothly is then not even called, which
    // matters because it may send a command.
    if (place.region != npc.m_Place.region || !FollowsSmoothly(npc, doing, target)) PlaceNpc(npc.m_nPoolIndex, place);
    return true;
}

void FollowLife(KNpc& npc, Life life) {
    const bool isShare = life.maximum == kLifeIn2048ths;
    const int before = npc.m_nCurLife;
    // A share below 1 counts as full here, unlike in SyncNpc, and one above 2048 is cut to it.
    // With a maximum of 500, a share of 1024 gives 250 and 0 gives 500.
    SetLife(npc, isShare ? ShareOfLife(npc, life.value >= 1 ? std::min(life.value, 2048) : 2048, 2048) : life);
    ZqAutoServerFeedback::NpcLife(npc.m_dwServerId, life.value, isShare ? 2048 : life.maximum);
    // Compares points before and after, so it needs the life already converted: a fighter that
    // falls from 500 to 250 shows 250.
    if (npc.m_cKind == NPCKIND::Fighter && npc.m_nCurLife < before) npc.SetBlood(WrapSub(before, npc.m_nCurLife));
}

void SetStateFlags(KNpc& npc, uint8_t flags) {
    // Each time is the bit itself or 0, not a number of frames. Flags of 0x0A set Poisoned to 2
    // and Stunned to 8 and clear the other two.
    npc.State(NormalState::Frozen).time = flags & 0x01;
    npc.State(NormalState::Poisoned).time = flags & 0x02;
    npc.State(NormalState::Stunned).time = flags & 0x08;
    npc.State(NormalState::Hidden).time = flags & 0x10;
}

void RequestNpc(uint32_t id) {
    // Short descriptions keep coming for an unknown character. The entry lets only the first send
    // a request, until the character is made or the server refuses.
    if (NpcSet.IsNpcRequestExist(id)) return;
    SendClientCmdRequestNpc(id);
    NpcSet.InsertNpcRequest(id);
}

bool SyncNpcMin(PacketReader in) {
    const uint32_t id = in.u32();
    const MapPoint point{in.i32(), in.i32()};
    const NpcCamp camp{in.u8()};
    const Life life{in.i32(), in.i32()};
    const NpcActionState doing{in.u8()};
    const uint8_t flags = in.u8(), walkSpeed = in.u8(), runSpeed = in.u8();
    const uint16_t attackSpeed = in.u16(), castSpeed = in.u16();
    const auto states = in.record<NpcStateBytes>();

    ZqAutoServerFeedback::Npc(id);
    // Leaves before the lookup, so an unknown character that is dying or reviving is not asked for
    // either.
    if (doing == NpcActionState::Death || doing == NpcActionState::Revive) return true;
    KNpc* const npc = NpcOf(id);
    if (!npc) {
        RequestNpc(id);
        return true;
    }
    // The own character takes no place, life or camp from this message, only what follows. Its
    // position comes with SyncNpcMinPlayer.
    if (!npc->IsPlayer()) {
        if (!FollowPosition(*npc, doing, point)) return true;
        FollowLife(*npc, life);
        npc->SetCurrentCamp(camp);
    }
    // A speed of 0 means that none is told, and the present one stays.
    if (walkSpeed != 0) npc->m_nCurWalkSpeed = walkSpeed;
    if (runSpeed != 0) npc->m_nCurRunSpeed = runSpeed;
    // When the life comes as a share, the attack and cast speeds of the message are not used.
    if (life.maximum != kLifeIn2048ths) {
        npc->m_shAttackSpeedOverride = npc->m_shCastSpeedOverride = -1;
        npc->m_nCurAttackSpeed = attackSpeed;
        npc->m_nCurCastSpeed = castSpeed;
    }
    // The kept states go first, so that those in this message, if there are any, have the last
    // word.
    l_pendingStates.ApplyTo(*npc);
    if (states != NpcStateBytes{}) npc->SetNpcState(states);
    SetStateFlags(*npc, flags);
    npc->MarkSynced();
    return true;
}

// --- The own position ----------------------------------------------------------------------------------------------------

/// Map pixels by which the client's idea of the own position may differ from the server's.
constexpr int kLeastDrift = 30, kMostDrift = 180;

int DriftAtItsSpeed(const KNpc& own) {
    constexpr int64_t kFrames = 7;
    const bool runs = own.m_nActionState == NpcActionState::Run || own.m_nActionState == NpcActionState::RunAttack;
    // The distance of 7 frames, held between the two limits: a pace of 3 gives 21 and so 30, 10
    // gives 70, and 30 gives 210 and so 180. It goes only into the feedback and does not decide
    // whether the character is moved.
    return std::clamp<int64_t>(kFrames * (runs ? own.RunPace() : own.WalkPace()), kLeastDrift, kMostDrift);
}

bool SyncNpcMinPlayer(PacketReader in) {
    const MapPoint target{in.at(5).i32(), in.i32()};
    const int32_t offsetX = in.i32(), offsetY = in.i32();
    KNpc* const own = OwnNpc();
    if (!own) return true;
    Place place = LoadPlace(target);
    if (!place.IsPlaced()) return true;

    const MapPoint here = own->GetMpsPos();
    ZqAutoServerFeedback::Position(own->m_dwServerId, target.x, target.y, here.x, here.y, DriftAtItsSpeed(*own));
    // Moved only when it is off the map or more than 180 away on either axis. A difference of 150
    // is left alone, and one of 200 is corrected.
    if (!own->IsPlaced() || !IsWithin(here, target, kMostDrift)) {
        // The place found for the point gets the server's fine offsets, cut to what one cell
        // holds.
        place.offsetX = std::clamp(offsetX, 0, kFinePerCell);
        place.offsetY = std::clamp(offsetY, 0, kFinePerCell);
        PlaceNpc(own->m_nPoolIndex, place, true);
        // A knock-back that is under way must not drag it back.
        own->m_nHurtHeight = 0;
        // Read back after PlaceNpc, so that the destination is where the character now stands.
        own->m_nHurtDestX = own->GetMpsPos().x;
        own->m_nHurtDestY = own->GetMpsPos().y;
    }
    own->MarkSynced();
    // Reached by every message with a valid place, also when the character did not have to be
    // moved.
    g_pPlace->StartPainting();
    return true;
}

bool NetCommandRemoveNpc(PacketReader in) {
    const KNpc* const npc = NpcOf(in.u32());
    // The own character is not removed from the set. The sprites of the whole world are freed
    // instead.
    if (npc && npc->IsPlayer())
        g_pGameWorld->FreeAllSprite();
    else if (npc)
        NpcSet.Remove(npc->m_nPoolIndex);
    return true;
}

}  // namespace

Rows NpcSyncRows() {
    static constexpr Row kRows[] = {
        {ServerMessageId::SyncNpc, SyncNpc},
        {ServerMessageId::SyncNpcMin, SyncNpcMin},
        {ServerMessageId::SyncNpcMinPlayer, SyncNpcMinPlayer},
        {ServerMessageId::NetCommandRemoveNpc, NetCommandRemoveNpc},
        {ServerMessageId::UpdateNpcState, s2cUpdateNpcState},
    };
    return kRows;
}

}  // namespace KProtocolProcess
