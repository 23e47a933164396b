/*
 * Builds the messages that tell clients about beings, players, things and notices. The functions
 * only read the game's state and return a Message; whom it goes to is up to the caller. Numbers
 * stand at fixed offsets, and text of varying length comes last, which is why those messages are
 * given their size. Camps come from one helper, so that all messages about a being agree.
 */
#include "sample/server/game/Reports.h"

#include "sample/server/game/Guilds.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"

#include <algorithm>

namespace practice::Report {

/// Players without a guild are novices, whom no client attacks. For an enmity they are free of all sides.
static uint8_t CampOf(const Being& being) {
    // The order decides: an open enmity goes before the guild's camp. Membership is held weakly,
    // so a player whose membership has ended counts as a novice again.
    constexpr uint8_t kNovice = 0, kFree = 4;
    const Player* const player = being.AsPlayer();
    if (!player) return being.figure->camp;
    if (player->enmity.phase == Enmity::Open) return kFree;
    const auto member = player->membership.lock();
    return member ? member->guild->camp : kNovice;
}

Message Camp(const Being& being) { return Message(GameAnswer::ChangeCamp).Put(1, being.id).Put(5, CampOf(being)); }

Message CurrentCamp(const Being& being) {
    return Message(GameAnswer::ChangeCurrentCamp).Put(1, being.id).Put(5, CampOf(being));
}

// Life is told in 128ths: 50 of 300 gives 21. 1 of 300 would give 0, which is kept for the dead,
// so the living get at least 1. The product is taken in 64 bits, as a large life times 128 could
// overflow an int.
Message Whole(const Being& being) {
    constexpr size_t kName = 33;
    const Player* const player = being.AsPlayer();
    // Rounded down: the client would show it as damage if the next, finer report were lower.
    const int life = being.IsAlive() ? std::max<int>(int64_t{being.life} * 128 / being.mostLife, 1) : 0;
    // Sitting and death are lasting states and told as they are; anything else is told as
    // standing. The message for a walk or run comes from Motion.
    const Doing command = being.doing == Doing::Sit || !being.IsAlive() ? being.doing : Doing::Stand;
    // A stall's advert shares the text with the name, split by a zero byte.
    const std::string texts = player && player->sign == Sign::Stall ? being.name + '\0' + player->advert : being.name;

    Message message(GameAnswer::SyncNpc, kName + texts.size() + 1);
    message.Put(3, CampOf(being)).Put<uint8_t>(4, being.series).Put<uint8_t>(5, life).Put(6, being.at.y);
    message.Put(10, command).Put(11, CampOf(being)).Put(12, being.at.x);
    message.Put<uint16_t>(17, player ? 0 : being.figure->goldenType).Put(19, being.kind).Put(20, being.id);
    // Players have no template, so their sex goes as a negative number: 0 becomes -1 and 1 becomes
    // -2. Their figure is not read here.
    message.Put<uint16_t>(28, being.level).Put<int16_t>(30, player ? -1 - player->sex : being.figure->templateId);
    if (player) message.Put(16, player->sign);
    return message.Text(kName, texts);
}

// Life is told in 2048ths: 1 of 300 gives (2048 + 299) / 300 = 7, and 150 of 300 gives 1024. 300
// of 300 gives 2048, one more than 11 bits can hold, and the remainder makes it 0. The greatest
// life must not be 0, as it is the divisor.
Message Brief(const Being& being, Steps now) {
    enum { kFrozen = 1, kPoisoned = 2, kStunned = 8, kFullLife = 2048 };
    const int states = (being.frozenUntil > now ? kFrozen : 0) | (being.poisonedUntil > now ? kPoisoned : 0) |
                       (being.stunnedUntil > now ? kStunned : 0);
    // Rounded up, as the client rounds down: so its numbers are the server's. A full life is told as 0.
    const int life = (int64_t{being.life} * kFullLife + being.mostLife - 1) / being.mostLife % kFullLife;

    Message message(GameAnswer::SyncNpcMin);
    message.Put(1, being.id).Put(5, being.at.x).Put(9, CampOf(being)).Put<uint8_t>(10, states).Put(11, being.at.y);
    // The low 8 bits of the life fill byte 15, and its upper 3 share byte 16 with what the being
    // does, which has the lower 5 bits. A life of 1024 puts 0 into byte 15 and 4 << 5 = 128 into
    // byte 16. Values of Doing must stay below 32.
    message.Put<uint8_t>(15, life).Put<uint8_t>(16, life >> 8 << 5 | static_cast<int>(being.doing));
    return message;
}

Message Gone(uint32_t id) { return Message(GameAnswer::RemoveNpc).Put(1, id); }

Message Action(const Being& being, Act act, Point point, int value, int skillLevel) {
    Message message(GameAnswer::Action);
    message.Put(1, being.id).Put(5, act).Put(6, point.x).Put(10, point.y).Put(14, value).Put(18, skillLevel);
    return message;
}

Message Motion(const Being& being) {
    // A moving being is told by its goal, not by where it is; the one who stands or sits needs no
    // point.
    if (being.IsMoving()) return Action(being, being.doing == Doing::Run ? Act::Run : Act::Walk, being.way.goal);
    return Action(being, being.doing == Doing::Sit ? Act::Sit : Act::Stand);
}

Message Title(const Player& player) {
    constexpr uint8_t kOfNoFaction = 61;
    return Message(GameAnswer::Title).Put(1, kOfNoFaction).Put(2, player.id);
}

Message Speech(const Being& being, std::string_view text) {
    // The length goes in one byte, so a longer text is cut to 255 before its size is used.
    text = text.substr(0, UINT8_MAX);
    return Message(GameAnswer::Speech, 7 + text.size()).Put(1, being.id).Put<uint8_t>(5, text.size()).Text(6, text);
}

Message Looks(const Realm& realm, const Player& player) {
    enum { kFights = 4, kRides = 32, kNoMount = 255 };
    // An empty place gives the bare look, 0, except for the mount, where 255 says that there is
    // none.
    const auto look = [&](BodyPart part, uint8_t bare = 0) -> uint8_t {
        const ItemRow* const piece = WornAt(realm, player, part);
        return piece ? piece->look : bare;
    };
    const auto member = player.membership.lock();
    const std::string line = member ? member->Line() : "";
    Message message(GameAnswer::SyncPlayer, 24 + line.size());
    message.Put(20, member ? member->guild->id : 0).Text(24, line);
    message.Put<uint8_t>(3, player.gait.walkSpeed).Put<uint8_t>(5, player.gait.runSpeed).Put(9, player.id);
    message.Put(6, look(BodyPart::Body)).Put(7, look(BodyPart::Head)).Put(16, look(BodyPart::Weapon));
    message.Put(13, look(BodyPart::Mount, kNoMount));
    // The stance shares byte 14 with the PK mode, which therefore must keep clear of the bits 4
    // and 32.
    const int stance = (player.map->HasFightStance() ? kFights : 0) | (player.rides ? kRides : 0);
    return message.Put<uint8_t>(14, stance | player.pkMode);
}

Message Visuals(const Realm& realm, const Player& player) {
    constexpr uint16_t kNone = 0xFFFF;
    // A hidden piece is treated as one not worn. Without a mask there is a 0 in the flag at 6,
    // while a missing mantle is told as 0xFFFF.
    const ItemRow* const mask = player.hidesMask ? nullptr : WornAt(realm, player, BodyPart::Mask);
    const ItemRow* const mantle = player.hidesMantle ? nullptr : WornAt(realm, player, BodyPart::Mantle);
    Message message(GameAnswer::Looks);
    message.Put(1, player.id).Put(6, mask != nullptr).Put(7, mask ? mask->look : 0);
    return message.Put(11, std::array{kNone, kNone, kNone, kNone}).Put<uint16_t>(19, mantle ? mantle->look : kNone);
}

Message SignOf(const Player& player) {
    return Message(GameAnswer::NpcMenuState, 8).Put(3, player.id).Put(7, player.sign);
}

Message StateGraphics(const Player& player) {
    Message message(GameAnswer::NpcState);
    // The graphics are packed from the front: without an aura the shield's takes the first place.
    // The player's id has its fixed place at 7 all the same.
    size_t at = 1;
    for (const Skill* state : {player.aura, player.shield})
        if (state) message.Put(at++, state->graphic);
    return message.Put(7, player.id);
}

Message Pools(const Player& player) {
    enum { kInParty = 1, kCaptain = 2 };
    return Message(GameAnswer::SyncCurNormalData)
        .Put<int16_t>(1, player.stamina)
        .Put(3, player.mana)
        .Put(7, player.life)
        .Put<uint8_t>(13, (player.party ? kInParty : 0) | (player.LeadsParty() ? kCaptain : 0));
}

Message Whole(const Realm& realm, const Thing& thing, bool falls) {
    enum { kName = 35, kBlue = 3, kFalls = 2 };
    // Money has no item row, so the null pointer marks it from here on. Its amount serves as the
    // name: 250 gives a text of 3 bytes and a message of 38.
    const ItemRow* const item = thing.money ? nullptr : &realm.items.Of(thing.goods);
    const std::string name = item ? item->name : std::to_string(thing.money);

    Message message(GameAnswer::SyncObject, kName + name.size());
    message.Put(4, thing.id).Put(8, item ? item->object : sample::kMoneyObject).Put(12, thing.at.x).Put(16, thing.at.y);
    message.Put(20, thing.money).Put<uint8_t>(34, falls ? kFalls : 0).Text(kName, name);
    // What follows describes an item, and money has nothing of the kind.
    if (!item) return message;
    // By this word the assistant knows again a blue piece that it has thrown away.
    message.Put(24, thing.goods.seed ? thing.goods.seed : thing.id);
    message.Put<uint8_t>(29, thing.goods.width).Put<uint8_t>(32, thing.goods.height);
    // A first magic level or a generation is enough to make the piece blue.
    return message.Put<uint8_t>(33, thing.goods.magicLevels[0] || thing.goods.generation ? kBlue : 0);
}

Message ThingGone(uint32_t id) { return Message(GameAnswer::RemoveObject).Put(1, id); }

constexpr size_t kNoticeHead = 5;

Message Notice(NoticeCode code, std::string_view text) {
    return Message(GameAnswer::Notice, kNoticeHead + text.size()).Put(3, code).Text(kNoticeHead, text);
}

Message Notice(NoticeCode code, uint32_t who) {
    // The id takes the place of the text, as four raw bytes.
    return Message(GameAnswer::Notice, kNoticeHead + sizeof(who)).Put(3, code).Put(kNoticeHead, who);
}

Message ItemAdded(uint32_t item, uint16_t pieces) {
    // Notice head 5, item id 4 and pieces 2 make the 11 bytes.
    return Message(GameAnswer::Notice, 11).Put(3, NoticeCode::ItemAdded).Put(kNoticeHead, item).Put(9, pieces);
}

}  // namespace practice::Report
