/*
 * Turns the server's script messages into the one large client record that shows a script, unless
 * the port takes the message first or it holds a shop, which goes on to AppendSaleBox. The head of
 * the record comes from the message's first 16 bytes. The data behind them is copied, joined or
 * thinned out straight into the record, and the length written last is what that step returns.
 */
#include "net/bridge/ScriptRecords.h"

#include "net/BridgePort.h"
#include "net/PacketReader.h"
#include "net/ServerMessageId.h"
#include "net/bridge/RecordWriter.h"
#include "net/bridge/ShopRecords.h"

#include <algorithm>

using Data = std::span<const uint8_t>;

// Writes the texts between zero bytes, joined with "|".
static size_t JoinTexts(Data data, uint8_t* text) {
    size_t length = 0;
    bool between = false;
    for (const uint8_t byte : data) {
        if (byte == 0) {
            // A run of zero bytes gives one bar, and those in front or at the end give none: 0 A 0
            // 0 B 0 becomes A|B. So the result is never longer than the data.
            between = length > 0;
            continue;
        }
        if (between) text[length++] = '|';
        between = false;
        text[length++] = byte;
    }
    return length;
}

// Writes the texts between "|" without those that are one blank.
static size_t DropBlankTexts(Data data, uint8_t* text) {
    size_t length = 0;
    for (size_t i = 0; i < data.size(); i++) {
        // "a| | |b" becomes "a|b". A blank text in first or last place lacks a bar on one side and
        // stays.
        if (i + 2 < data.size() && data[i] == '|' && data[i + 1] == ' ' && data[i + 2] == '|')
            i++;  // the second bar may begin the next of them
        else
            text[length++] = data[i];
    }
    return length;
}

static size_t CopyText(Data data, uint8_t* text) {
    std::ranges::copy(data, text);
    return data.size();
}

// Only kind 0 has its forms renumbered. The server's 13 moves to 250, as the client's 13 is what
// form 11 with a count of 1 becomes.
static uint8_t ClientForm(uint8_t kind, uint8_t form, uint8_t count) {
    if (kind != 0) return form;
    if (form == 11 && count == 1) return 13;
    if (form == 12 && count != 0) return 0;
    return form == 13 ? 250 : form;
}

void AppendScriptAction(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    constexpr size_t kHead = 16, kLongestText = 2055;
    constexpr uint8_t kShopForm = 20, kShopData = 132, kAnswersForm = 12;
    PacketReader in(message);
    const uint8_t kind = in.at(3).u8(), form = in.u8(), count = in.u8(), isStringId = in.u8();
    const int32_t dataLength = in.at(12).i32();
    if (dataLength < 0) return;
    if (g_pBridge->TakeMessage(message, out)) return;

    // The caller's table lets no message under 16 bytes through, so the subtraction can't wrap. A
    // text of 2055 bytes, put at 1224, leaves one of the record's 3280 bytes free.
    const auto data =
        message.subspan(kHead).first(std::min({message.size() - kHead, static_cast<size_t>(dataLength), kLongestText}));
    if (kind == 0 && form == kShopForm && data.size() >= 13 && data[0] == kShopData) {
        AppendSaleBox(data, out);
        return;
    }

    RecordWriter record(out, ServerMessageId::SyncScriptAction, 3280);
    const uint8_t clientForm = ClientForm(kind, form, count);
    // The copy also brings the server's form to offset 4, so the client's must be written after
    // it.
    record.length().copy(3, message.subspan(3, 5)).put(4, clientForm).copy(12, message.subspan(8, 4));

    auto write = CopyText;
    if (clientForm == 0 && !isStringId && !data.empty()) {
        // A zero byte in last place only ends the text and doesn't make it several.
        const auto last = data.end() - 1;
        const bool severalTexts = std::find(data.begin(), last, 0) != last;
        if (severalTexts)
            write = JoinTexts;
        else if (kind == 0 && form == kAnswersForm)
            write = DropBlankTexts;
    }
    record.put(20, static_cast<uint32_t>(write(data, record.at(1224))));
}
