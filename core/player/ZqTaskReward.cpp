/*
 * Splits a reward message into its text or text number and three choices. Parse picks one
 * separator for the whole data, TakeMessage fills in the message and returns the remainder, and
 * the choices come from that. A failure at any step yields none, so no half-filled dialog gets
 * out.
 */
#include "core/player/ZqTaskReward.h"

#include "base/common/KStrBase.h"
#include "base/text/Translate.h"

#include <algorithm>
#include <cstdint>
#include <cstring>

// Nine digits at most keep the number, 999999999 at the highest, within an int.
static constexpr size_t kLongestData = 4096, kLongestChoice = 255, kMostDigits = 9;
static constexpr std::string_view kWideSeparator = "| |", kBar = "|";

static bool IsDecimalId(std::string_view text) {
    return !text.empty() && text.size() <= kMostDigits && text.find_first_not_of("0123456789") == text.npos;
}

// Reads the message into the dialog and answers what follows it.
static std::optional<std::string_view> TakeMessage(std::string_view data, std::string_view separator, bool hasStringId,
                                                   ZqTaskReward::Dialog& dialog) {
    const size_t end = data.find(separator);
    // Without a separator the head is empty, so npos never reaches the additions below.
    const auto head = end == data.npos ? std::string_view() : data.substr(0, end);
    if (!hasStringId) {
        if (head.empty() || head.find('\0') != head.npos) return {};
        dialog.text = head;
        return data.substr(end + separator.size());
    }
    if (IsDecimalId(head)) {
        dialog.stringId = g_Atoi(head);
        return data.substr(end + separator.size());
    }

    // Four bytes are taken by position, since a byte of the number may equal the bar, as in 124.
    // The separator after them may be absent: the bool from starts_with then skips 0 characters,
    // or 1 for a bar.
    if (data.size() < sizeof(int32_t)) return {};
    std::memcpy(&dialog.stringId, data.data(), sizeof(int32_t));
    if (dialog.stringId < 0) return {};
    data.remove_prefix(sizeof(int32_t));
    return data.substr(data.starts_with(kWideSeparator) ? kWideSeparator.size() : data.starts_with(kBar));
}

std::optional<ZqTaskReward::Dialog> ZqTaskReward::Parse(std::string_view data, bool hasStringId) {
    if (data.size() > kLongestData) return {};
    const auto separator = data.find(kWideSeparator) != data.npos ? kWideSeparator : kBar;
    Dialog dialog;
    const auto rest = TakeMessage(data, separator, hasStringId, dialog);
    if (!rest) return {};

    auto choices = split_str(UpToZero(*rest), separator);
    const auto fits = [](const std::string& choice) { return !choice.empty() && choice.size() <= kLongestChoice; };
    if (choices.size() != dialog.choices.size() || !std::ranges::all_of(choices, fits)) return {};
    std::ranges::move(choices, dialog.choices.begin());
    return dialog;
}
