// Requests that belong to no larger subject: talking, spending points, friends.

#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KSellItem.h"
#include "core/send/ClientMessage.h"

using Id = ClientMessageId;

// Sends nothing when the talk is not wanted or FindNpc knows no such target. The message carries
// the server's id of the partner, not the number by which the client found it.
void KPlayer::DialogNpc(int target, bool wanted) const {
    const KNpc* const partner = FindNpc(target);
    if (partner && wanted) ClientMessage(Id::DialogNpc).u32(partner->m_dwServerId).zeros(4).Send();
}

void KPlayer::OpenBaiTan(uint32_t id) const { g_cSellItem.ApplyViewItem(id); }

void KPlayer::ApplyAddBaseAttribute(PlayerAttribute attribute, int points) const {
    constexpr int kMostPoints = 254;
    // An attribute outside Strength..Energy, or points outside 1..254, is dropped without a
    // message.
    if (attribute < PlayerAttribute::Strength || attribute > PlayerAttribute::Energy) return;
    if (points < 1 || points > kMostPoints) return;
    ClientMessage(Id::AddBaseAttribute).u8(static_cast<int>(attribute)).i32(points).Send();
}

// It shares its id with the use of an item; the length tells them apart.
bool KPlayer::ApplyAddSkillLevel(int skill, int points) const {
    const KNpc* const own = Character();
    const KSkillListItem* const learned = own ? own->m_SkillList.Find(skill) : nullptr;
    // The points are only compared with the unspent ones here, not taken off.
    if (!learned || m_nSkillPoints < points) return false;
    // AddPoint does not count towards the limit: a skill at 12 with an AddPoint of 2 counts as 10,
    // so 5 points make 15. The sum is 64 bits wide, so that large points cannot wrap round below
    // the limit.
    if (int64_t{points} + learned->SkillLevel - learned->AddPoint > kMaxSkillLevel) return false;
    ClientMessage(Id::UseItem).u32(skill).i32(points).zeros(8).Send();
    return true;
}

// --- Friends ---------------------------------------------------------------------------------------------------------------

namespace {

constexpr size_t kNameField = 32;

struct FriendRequest : ClientMessage {
    enum Kind { kAdd = 0, kAnswer = 1, kRemove = 3 };

    explicit FriendRequest(Kind kind) : ClientMessage(Id::ExtendFriend) {
        constexpr int kFriendFamily = 7, kNoList = 255;
        length().u8(kFriendFamily).u8(kind).u8(kNoList);
    }
};

}  // namespace

void KPlayer::ChatAddFriendNew(std::string_view name) const {
    FriendRequest(FriendRequest::kAdd).text(name, kNameField).Send();
}

void KPlayer::ChatRepFriendNew(std::string_view name, bool accept) const {
    // The last byte is turned round: 0 accepts, 1 refuses.
    FriendRequest(FriendRequest::kAnswer).text(name, kNameField).u8(!accept).Send();
}

void KPlayer::ChatEraseFriendNew(std::string_view name) const {
    // Always 32 bytes: "abc" is followed by 29 zeros, and a longer name is cut.
    std::string field(name);
    field.resize(kNameField);  // here a name may fill the field
    FriendRequest(FriendRequest::kRemove).bytes(field).Send();
}
