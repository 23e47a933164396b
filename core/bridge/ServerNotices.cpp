/*
 * Turns a notice of the server into notice records for the client. Decode chooses the layout by
 * the code: a row of kKeyed, a numbered notice from 1 to 33, or else free text.
 * TranslateShowMessage passes the payload of a numbered notice on under its sub-code. For the
 * other kinds it has Wording build a sentence, from a pattern and its arguments or from the free
 * text, and sends that as a text line. Nothing is kept between calls; item names and patterns are
 * looked up at the time.
 */
#include "core/bridge/ServerNotices.h"

#include "base/text/CoreStrings.h"
#include "base/text/Literals.h"
#include "base/text/ServerTextNormalize.h"
#include "base/text/ZqTextEncoding.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "net/PacketReader.h"
#include "net/ServerMessageId.h"
#include "net/bridge/RecordWriter.h"

#include <algorithm>

using ZqLinuxShowMessage::Kind;
using Bytes = std::span<const uint8_t>;

constexpr size_t kHead = 5;  // id, length, code: of the server's message and of the client's record
constexpr int kItemAdded = 15, kLastNumbered = 33, kNoEffectHere = 51, kHoursLeft = 52;

namespace {
struct KeyedNotice {
    int code;
    Kind kind;
    std::string_view key;
};
}  // namespace

// A code that is neither here nor within 1 to 33, such as 54, is read as free text. The keys are
// literals, so the view in Message stays valid after decoding.
static constexpr KeyedNotice kKeyed[] = {
    {kItemAdded, Kind::ItemAndCount, "MSG_ADD_ITEM"},
    {34, Kind::Key, "MSG_TONG_DISMISS"},
    {35, Kind::Key, "MSG_PK_ERROR_8"},
    {36, Kind::Key, "MSG_TEAM_ERROR01"},
    {37, Kind::Key, "MSG_TEAM_ERROR02"},
    {38, Kind::Key, "MSG_TEAM_ERROR03"},
    {39, Kind::Key, "MSG_TEAM_ERROR04"},
    {40, Kind::Key, "MSG_TEAM_ERROR05"},
    {41, Kind::Number, "G_ProtocolProcess_4"},
    {42, Kind::Item, "MSG_ITEM_USINGTIMES_END"},
    {43, Kind::Key, "G_ProtocolProcess_19"},
    {44, Kind::Key, "G_ProtocolProcess_20"},
    {45, Kind::Number, "G_ProtocolProcess_21"},
    {46, Kind::Key, "G_ProtocolProcess_22"},
    {47, Kind::Key, "G_ProtocolProcess_23"},
    {48, Kind::Key, "G_ProtocolProcess_24"},
    {49, Kind::Key, "G_ProtocolProcess_25"},
    {50, Kind::Item, "MSG_ITEM_DAMAGED"},
    {kNoEffectHere, Kind::Key, "G_ProtocolProcess_26"},
    {kHoursLeft, Kind::Number, "G_ProtocolProcess_27"},
    {53, Kind::Number, "G_ProtocolProcess_28"},
};

// --- Reading -----------------------------------------------------------------------------------------------------------

namespace ZqLinuxShowMessage {

static bool ReadKeyed(PacketReader& in, const KeyedNotice& row, Message& notice) {
    notice.kind = row.kind;
    notice.key = row.key;
    // Every kind but Key starts with four bytes; ItemAndCount has two more for the count. A
    // payload that is too short makes the reader fail, and with it the whole notice.
    if (row.kind != Kind::Key) notice.first = in.i32();
    if (row.kind == Kind::ItemAndCount) notice.second = in.u16();
    // Dividing by 3601 keeps a full hour from counting as the next one: 3600 gives 1, 3601 gives
    // 2, and 7200 still gives 2. Through the cast a value with its top bit set counts as large,
    // not as negative.
    if (row.code == kHoursLeft) notice.first = static_cast<uint32_t>(notice.first) / 3601 + 1;
    return in.ok();
}

static bool ReadNumbered(PacketReader& in, Message& notice) {
    static constexpr int kWithValue[] = {3, 6, 7, 10, 13, 16};
    // The sub-code is the code less one, except that 16 becomes 14 and not 15. Code 15 itself does
    // not get here, as kKeyed has it.
    notice.subCode = notice.code == kItemAdded + 1 ? kItemAdded - 1 : notice.code - 1;
    // The value is checked for but not read, because the payload is later copied as it is.
    return !std::ranges::count(kWithValue, notice.code) || in.left() >= 4;
}

static bool ReadFreeText(PacketReader& in, Message& notice) {
    notice.text = in.text(in.left());
    notice.kind = notice.text.empty() ? Kind::EmptyText : Kind::FreeText;
    // Control characters other than tab and line ends reject the notice. Taking the characters as
    // uint8_t lets bytes from 128 up pass; as signed ones they would fall below the blank.
    return std::ranges::all_of(notice.text, [](uint8_t c) { return c >= ' ' || c == '\t' || c == '\n' || c == '\r'; });
}

std::optional<Message> Decode(Bytes message) {
    constexpr uint8_t kId = 134;
    PacketReader in(message);
    // The length field leaves out the id byte: a notice of just a code has 5 bytes and says 4.
    const bool isWhole = in.u8() == kId && in.u16() + 1u == message.size();
    Message notice{.code = in.u16()};
    if (!isWhole || !in.ok()) return {};

    // The table goes first, since code 15 is also within the numbered range.
    const auto keyed = std::ranges::find(kKeyed, notice.code, &KeyedNotice::code);
    const bool isNumbered = notice.code >= 1 && notice.code <= kLastNumbered;
    const bool read = keyed != std::end(kKeyed) ? ReadKeyed(in, *keyed, notice)
                      : isNumbered              ? ReadNumbered(in, notice)
                                                : ReadFreeText(in, notice);
    return read ? std::optional(notice) : std::nullopt;
}

std::string Format(std::string_view pattern, std::span<const std::string> arguments) {
    std::string text;
    for (size_t at = 0; at < pattern.size(); at++) {
        // Skips flags, width, precision and the size letters h and l, so that in "%-5ld" the
        // letter found is the d.
        const size_t letter = pattern[at] == '%' ? pattern.find_first_not_of(" +-.0123456789hl", at + 1) : pattern.npos;
        const char conversion = letter == pattern.npos ? '\0' : pattern[letter];
        // "%%" gives one percent sign: the step here and that of the loop pass over both.
        if (conversion == '%' && letter == at + 1) {
            text += pattern[at++];
        } else if (std::string_view("disu").find(conversion) != pattern.npos && !arguments.empty()) {
            // Arguments are used up in order, whatever the letter: "%3d x %s" with "2" and "Ring"
            // gives "2 x Ring". What is put in is not scanned again, so a percent sign in an
            // item's name stays. Once the arguments run out, further placeholders are copied as
            // they stand.
            text += arguments.front();
            arguments = arguments.subspan(1);
            at = letter;
        } else {
            text += pattern[at];
        }
    }
    return text;
}

}  // namespace ZqLinuxShowMessage

// --- Wording -----------------------------------------------------------------------------------------------------------

static std::string ItemName(uint32_t itemId) {
    const int item = ClientPlayer().m_ItemList.SearchID(itemId);
    return IsItemIndex(item) && !Item[item].m_Name.empty() ? Item[item].m_Name : Tcvn3("Vật phẩm");
}

static std::string Pattern(const ZqLinuxShowMessage::Message& notice) {
    // The string table's "no value" counts as a missing text. The substitutes below have no
    // placeholders, so Format ignores the arguments for them.
    if (const std::string& text = strCoreInfo[notice.key]; !text.empty() && text != "no value") return text;
    if (notice.code == kNoEffectHere) return Tcvn3("Vật phẩm này không phát huy tác dụng tại nơi này!");
    return Tcvn3("Không thể thực hiện thao tác (GS " + std::to_string(notice.code) + ").");
}

static std::vector<std::string> Arguments(const ZqLinuxShowMessage::Message& notice) {
    switch (notice.kind) {
        case Kind::Number: return {std::to_string(notice.first)};
        case Kind::Item: return {ItemName(notice.first)};
        // The count comes before the name, and patterns must ask for them in that order.
        case Kind::ItemAndCount: return {std::to_string(notice.second), ItemName(notice.first)};
        default: return {};
    }
}

static std::string Wording(const ZqLinuxShowMessage::Message& notice) {
    constexpr size_t kLongest = 1000;
    std::string text = notice.text;
    if (notice.kind != Kind::FreeText) text = ZqLinuxShowMessage::Format(Pattern(notice), Arguments(notice));
    // Text that is not valid UTF-8 is left as it is. The cut comes after the conversion, as it
    // could split a UTF-8 character of several bytes.
    if (ServerTextNormalize::IsValidUtf8(text)) text = ZqTextEncoding::Utf8ToTcvn3(text);
    return text.substr(0, kLongest);
}

// --- The client's records ----------------------------------------------------------------------------------------------

static RecordWriter AppendNotice(std::vector<uint8_t>& out, uint16_t type, size_t payload) {
    // The record is at least 13 bytes long, even for a notice without payload.
    constexpr size_t kLeastPayload = 8;
    return RecordWriter(out, ServerMessageId::ShowMsg, kHead + std::max(payload, kLeastPayload)).length().put(3, type);
}

void TranslateShowMessage(Bytes message, std::vector<uint8_t>& out) {
    constexpr uint16_t kTextLine = 55, kPickupReceipt = 32766;
    constexpr size_t kIdAndCount = 6;
    const auto notice = ZqLinuxShowMessage::Decode(message);
    if (!notice) return;

    const Bytes payload = message.subspan(kHead);
    if (notice->kind == Kind::Numbered) {
        AppendNotice(out, notice->subCode, payload.size()).copy(kHead, payload);
        return;
    }
    // An added item yields two records if its payload is exactly an id and a count: this receipt
    // with the raw bytes, then the text line below.
    if (notice->code == kItemAdded && payload.size() == kIdAndCount)
        AppendNotice(out, kPickupReceipt, payload.size()).copy(kHead, payload);
    if (const std::string text = Wording(*notice); !text.empty())
        AppendNotice(out, kTextLine, text.size() + 1).text(kHead, text);
}
