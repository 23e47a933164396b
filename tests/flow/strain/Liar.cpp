/*
 * Carries server payloads on and mixes lies into them. Carry splits a payload into messages, keeps
 * samples of them in the stock, spoils some, sends the result, and then sends as many invented
 * payloads as were ordered. Spoiling and inventing both draw on the stock, so it is filled first,
 * with messages still unspoiled. Without upsetsAll the stock gives out none of the kinds that
 * Upsets names.
 */
#include "tests/flow/strain/Liar.h"

#include "sample/server/game/Guilds.h"

#include <algorithm>

using namespace practice::GameAnswer;
using namespace std::string_view_literals;
using practice::Get;
using practice::MessageKind;

// All that the practice server ever says.
// clang-format off
static constexpr MessageKind kKinds[] = {
    SwitchServer, SyncEnd, SyncWorld, Ping, ReplyPing, Notice,
    SyncCurPlayer, SyncAllSkill, SyncCurNormalData, PlayerExp, LevelUp, GetCurAttribute, GetSkillLevel, TaskValue, PlayerRevive,
    SyncPlayer, SyncNpc, SyncNpcMin, SyncNpcMinPlayer, RemoveNpc, RequestNpcFail, SetNpcPosition, Action, Death,
    ChangeCurrentCamp, NpcState, Looks, StateEffects, NpcMenuState, Title, Speech,
    SyncItem, RemoveItem, MoveItem, ItemMoved, Durability, StackCount, SyncMoney, Purse,
    OpenSaleBox, SaleTabs, OpenStoreBox, StoreBoxState, FoundryResult, SyncObject, ObjectState, RemoveObject,
    ScriptAction, practice::GameAnswer::ScriptDialog, ScriptCommand, FilePiece,
    Team, TradeChangeState, TradeMoney, TradeDecision, TradeLocks, TradeApplyStart, ViewEquip, PkNormalFlag, PkEnmityState,
    LadderResult, BattleRanking, Extension, ChannelControl, Chat, Friend, Tong, TongCreated, TongExtension,
};
// clang-format on

static bool IsOneOf(uint8_t id, std::initializer_list<MessageKind> kinds) {
    return std::ranges::count(kinds, id, &MessageKind::id);
}

static bool Upsets(uint8_t id) {
    return IsOneOf(id, {SwitchServer, SyncWorld, SyncCurPlayer, SyncNpcMinPlayer, SetNpcPosition});
}

static const MessageKind* KindOf(uint8_t id) {
    const auto found = std::ranges::find(kKinds, id, &MessageKind::id);
    return found == std::end(kKinds) ? nullptr : found;
}

// --- The stock -------------------------------------------------------------------------------------------------------

static std::vector<Liar::Bytes> Split(Liar::Payload payload) {
    // The payload must be whole messages end to end. Where a kind has no fixed size, bytes 1 and 2
    // tell it without the id: a 9 there means ten bytes. An unknown id fails the test and takes
    // all the rest, since nothing tells where the next message begins.
    std::vector<Liar::Bytes> messages;
    while (!payload.empty()) {
        const MessageKind* const kind = KindOf(payload[0]);
        size_t size = payload.size();
        if (!kind)
            ADD_FAILURE() << "the list of kinds lacks " << int{payload[0]};
        else if (kind->id == Speech.id)
            size = 7 + payload[5];
        else
            size = kind->size ? kind->size : 1 + Get<uint16_t>(payload, 1);
        messages.emplace_back(payload.begin(), payload.begin() + size);
        payload = payload.subspan(size);
    }
    return messages;
}

// The key starts with the id, which MissingKinds reads back, and goes on with the bytes that part
// a kind into sorts. Other kinds have their id twice.
static std::string SortOf(const Liar::Bytes& message) {
    const auto with = [&](size_t at, size_t count) {
        return char(message[0]) + std::string(message.begin() + at, message.begin() + at + count);
    };
    if (IsOneOf(message[0], {Team, Tong, Notice, Chat, BattleRanking, Extension})) return with(3, 1);
    if (IsOneOf(message[0], {ScriptAction, practice::GameAnswer::ScriptDialog, ChannelControl, Friend, TongExtension}))
        return with(3, 2);
    return with(message[0] == Action.id ? 5 : 0, 1);
}

void Liar::Keep(const Bytes& message) {
    constexpr size_t kOfEachSort = 12;
    std::deque<Bytes>& latest = m_stock[SortOf(message)];
    // A repeat is dropped without becoming the latest again. A thirteenth different message pushes
    // out the oldest.
    if (std::ranges::count(latest, message)) return;
    if (latest.size() == kOfEachSort) latest.pop_front();
    latest.push_back(message);
}

std::vector<int> Liar::MissingKinds() const {
    std::vector<int> missing;
    // A char may be signed, so an id above 127 needs the cast to compare equal.
    for (const MessageKind& kind : kKinds)
        if (std::ranges::none_of(m_stock, [&](const auto& sort) { return uint8_t(sort.first[0]) == kind.id; }))
            missing.push_back(kind.id);
    return missing;
}

Liar::Bytes Liar::FromStock() {
    // Draws until a message fits, so the stock must hold one that can: without upsetsAll one that
    // does not upset, with mustUpset one that does. Picking the sort first lets a rare one come up
    // beside those sent all the time.
    for (const bool mustUpset = upsetsAll && m_chance.OneIn(8);;) {
        const Bytes& message = m_chance.Of(m_chance.Of(m_stock).second);
        if (Upsets(message[0]) ? upsetsAll && (message[0] != SwitchServer.id || m_chance.OneIn(20)) : !mustUpset)
            return message;
    }
}

// --- Lies ------------------------------------------------------------------------------------------------------------

static constexpr int32_t kEdges[] = {
    0,    1,      2,      7,      -1,      -2,         127,       128,           255,
    256,  1000,   0x7FFF, 0x8000, 0xFFFF,  0x10000,    1'000'000, 0x4000'0000,   -1000,
    -128, -32768, 65,     500,    100'000, -1'000'000, INT32_MAX, INT32_MAX - 1, INT32_MIN};

// clang-format off
static constexpr std::string_view kTexts[] = {
    "..\\..\\..\\x", "/../../x", "/etc/passwd", "settings/../../x", "\\..\\x.lua", "%s%n%s", "%999999d", "|", "||||||||", "/",
    "<enter>", "<color=red>", "<c=", "<pic=65535>", "<link=a>", "<item=", "<item=0,0,0,1,0,9,9,9,9,9,9,9,9,9,9,9>", ">",
    "\2", "\6\xFF", "\7\xFF", "\r\n", "\0"sv, "\xE1\xBA", "\xB1\xED",
};
// clang-format on

static void Overwrite(Liar::Bytes& message, size_t at, const void* bytes, size_t count) {
    // Cut off at the end, so the size stays: four bytes at 8 in a message of ten change two. The
    // place must lie within the message.
    std::memcpy(&message[at], bytes, std::min(count, message.size() - at));
}

void Liar::ChangeBytes(Bytes& message) {
    constexpr size_t kHead = 40;  // where long messages have their counts and kinds
    // Spares the id, and mostly also the two size bytes of a kind without a fixed size.
    const size_t first = !KindOf(message[0]) || KindOf(message[0])->size || m_chance.OneIn(20) ? 1 : 3;
    if (message.size() <= first) return;
    // Half the time within 40 bytes of first: in a message of 1000 with first at 3, places 3 to
    // 42.
    const size_t at = first + m_chance.Below(std::min(message.size() - first, m_chance.OneIn(2) ? kHead : SIZE_MAX));
    switch (m_chance.Below(8)) {
        case 0: message[at] ^= 1 << m_chance.Below(8); break;
        case 1: message[at] = m_chance.Word(); break;
        // From -4 to +4, and it wraps: 2 less 4 becomes 254.
        case 2: message[at] += m_chance.Below(9) - 4; break;
        // On a little-endian machine these are the low bytes: 1000 gives E8, or E8 03.
        case 3: Overwrite(message, at, &m_chance.Of(kEdges), 1 + m_chance.Below(2)); break;
        case 4: {
            const std::string_view text = m_chance.Of(kTexts);
            Overwrite(message, at, text.data(), text.size());
            break;
        }
        case 5: {  // perhaps an id that the client knows
            const Bytes other = FromStock();
            const uint32_t word = Get<uint32_t>(other, m_chance.Below(std::min(other.size(), kHead)));
            Overwrite(message, at, &word, sizeof(word));
            break;
        }
        default: Overwrite(message, at, &m_chance.Of(kEdges), sizeof(int32_t));
    }
}

/// Most lies about its size are told by the message itself, or they would not get past the translation.
void Liar::Spoil(Bytes& message) {
    const MessageKind* const kind = KindOf(message[0]);
    // Whether bytes 1 and 2 hold a size that can be put right below. Speech has its own in byte 5.
    bool tellsSize = kind && !kind->size && kind->id != Speech.id;
    const size_t size = message.size();
    switch (m_chance.Below(12)) {
        case 0: message.resize(1 + m_chance.Below(size)); break;
        case 1:
            for (size_t count = m_chance.OneIn(8) ? 200 : 1 + m_chance.Below(4); tellsSize && count > 0; count--) {
                const std::string_view text = m_chance.Of(kTexts);
                // Counted back from the end by less than half the old size, so the id and the size
                // bytes keep their places.
                message.insert(message.end() - m_chance.Below(size / 2), text.begin(), text.end());
            }
            break;
        case 2:  // so it meets also the handlers of what this server never says
            // Gives ids 65 to 216, and one time in eight up to 254. The filling below brings a
            // message of ten bytes to at least 50.
            message[0] = 65 + m_chance.Below(m_chance.OneIn(8) ? 190 : 152);
            while (message.size() < 2 * size + 30) std::ranges::copy(FromStock(), std::back_inserter(message));
            if (!upsetsAll) std::ranges::replace_if(message, Upsets, 0);  // any byte may come to be read as an id
            tellsSize = m_chance.OneIn(3);
            break;
        default:
            for (size_t count = m_chance.OneIn(6) ? 12 : 1 + m_chance.Below(3); count > 0; count--)
                ChangeBytes(message);
    }
    // The id is not counted, as in Split: a message grown from 10 to 14 bytes tells 13. One in
    // eight keeps its old figure.
    const uint16_t told = message.size() - 1;
    if (tellsSize && message.size() != size && told >= 2 && !m_chance.OneIn(8))
        Overwrite(message, 1, &told, sizeof(told));
}

Liar::Bytes Liar::Invent() {
    Bytes payload;
    for (size_t count = 1 + m_chance.Below(3); count > 0; count--) {
        Bytes message = FromStock();
        const size_t size = message.size();
        if (!m_chance.OneIn(5)) Spoil(message);
        // What was gathered before it is dropped too.
        if (message.size() != size && !upsetsAll) return message;  // alone, or all that follows is noise
        for (int times = m_chance.OneIn(200) ? 60 : m_chance.OneIn(8) ? 2 : 1; times > 0; times--)
            payload.insert(payload.end(), message.begin(), message.end());
    }
    return payload;
}

void Liar::Carry(Payload truth, const Send& send) {
    const auto tell = [&](Payload payload, bool isLie) {
        constexpr size_t kLongestPayload = 65'533;
        send(payload.first(std::min(payload.size(), kLongestPayload)));
        sent.push_back(isLie);
    };
    std::vector<Bytes> messages = Split(truth);
    for (const Bytes& message : messages) Keep(message);
    // Zero turns spoiling off. A message doubled here goes to the end, where the loop still
    // reaches it and may spoil it.
    for (size_t i = 0; spoilsOneIn && i < messages.size(); i++) {
        if (!m_chance.OneIn(spoilsOneIn) || (Upsets(messages[i][0]) && !m_chance.OneIn(6))) continue;
        if (m_chance.OneIn(8))
            std::swap(messages[i], m_chance.Of(messages));
        else if (m_chance.OneIn(8))
            messages.push_back(Bytes(messages[i]));
        else
            Spoil(messages[i]);
    }
    Bytes payload;
    for (const Bytes& message : messages) payload.insert(payload.end(), message.begin(), message.end());
    // Judged by the bytes, so a swap with itself or a change that changed nothing counts as the
    // truth.
    tell(payload, !std::ranges::equal(payload, truth));
    for (; inventsNext > 0; inventsNext--) tell(Invent(), true);
}
