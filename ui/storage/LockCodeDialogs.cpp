/*
 * Takes the codes of the storage lock from the player and sends them to the server. The dialogs
 * differ only in their fields and in what Confirm sends; building the masked boxes and checking
 * the input lie in LockCodeDialog. Confirm first calls TypedCodes, which either returns the codes
 * in the order of the fields or shows a refusal and returns nothing. Setting and changing then go
 * through AskForNewCode, while unlocking sends its own message.
 */
#include "ui/storage/LockCodeDialogs.h"

#include "core/send/ClientMessage.h"
#include "core/shell/KCoreShell.h"
#include "engine/widget/EditBox.h"
#include "net/ServerProfile.h"
#include "widgets/MessageBox.h"

#include <algorithm>
#include <charconv>

using namespace engine;

// As many digits as the largest 32-bit number has, 4294967295. Ten digits can still exceed it,
// which AskForNewCode finds out when it converts them.
static constexpr int kMostDigits = 10;
static constexpr std::string_view kNoCode = "Chest_WrongPass";

bool LockCodeDialog::init(std::string_view framePath, std::span<const CodeField> fields, OnClose onClose) {
    if (!SmallDialog::init(framePath, std::move(onClose))) return false;
    AddAnswers({-37, 14}, {37, 14}, {"\\ui\\input\\btn_ok.spr", "\\ui\\input\\btn_cancel.spr", true});
    // Without the core the dialog opens with no fields, and TypedCodes then refuses because it has
    // no codes.
    if (!g_pCoreShell) return true;
    for (const auto& [name, middle] : fields) {
        EditBox* const box = m_fields.emplace_back(AddField({.name = name,
                                                             .middle = middle,
                                                             .size = {112, 24},
                                                             .longest = kMostDigits,
                                                             .fontSize = 24,
                                                             .background = {}}));
        box->setMode(EditBox::Mode::Numeric);
        box->setPassword(true);
    }
    return true;
}

std::optional<std::vector<std::string>> LockCodeDialog::TypedCodes(std::string_view differenceKey) {
    std::vector<std::string> codes;
    for (const EditBox* field : m_fields) codes.push_back(field->text());
    const auto hasOtherSigns = [](const std::string& code) {
        return code.find_first_not_of("0123456789") != code.npos;
    };

    // The first failure decides the message, so empty fields are reported before differing ones.
    // Only the last two codes are compared: {"12", "34", "34"} passes, since the old code may
    // differ, and a single code skips the test. The repetition must therefore be the last field.
    // Signs other than digits are refused here even though the boxes are numeric.
    if (codes.empty())
        Refuse("G_TEXT_DATA_ERROR");
    else if (std::ranges::count(codes, ""))
        Refuse("Chest_WrongLengthOrNull");
    else if (codes.size() > 1 && codes.back() != codes[codes.size() - 2])
        Refuse(differenceKey);
    else if (std::ranges::any_of(codes, hasOtherSigns))
        Refuse(kNoCode);
    else
        return codes;
    return {};
}

/// The request is our own, so it goes only to a server that is known to take it: another might lock the storage for good.
/// It has the form in which the translation sends an entered code: the wish at 1, then a word for each code.
bool LockCodeDialog::AskForNewCode(Wish wish, std::span<const std::string> codes) {
    constexpr ClientMessageId kPassedAsItIs{132};
    // Room for two codes, so a caller may pass no more. When only one is given, the second number
    // goes out as 0.
    uint32_t numbers[2] = {};
    // A number that does not fit in 32 bits, such as 4294967296, makes from_chars report an error
    // and ends in a refusal before anything is sent.
    for (uint32_t* number = numbers; const std::string& code : codes)
        if (std::from_chars(code.data(), code.data() + code.size(), *number++).ec != std::errc{})
            return Refuse(kNoCode);
    if (!ServerProfile::takesLockCodeRequests()) {
        ShowMessage(this, "Máy chủ này không nhận mã khóa mới.");
        return false;
    }
    // After the id come 1 + 4 + 4 + 4 = 13 bytes. Refuse runs only if sending fails.
    return ClientMessage(kPassedAsItIs).u8(uint8_t(wish)).u32(numbers[0]).u32(numbers[1]).zeros(4).Send() ||
           Refuse("G_TEXT_CANNOT_CONNECT");
}

// --- The four dialogs ------------------------------------------------------------------------------------------------

bool KuiLockChestVN::init(OnClose onClose) {
    constexpr CodeField kFields[] = {{"code", {110, 69}}, {"again", {110, 45}}};
    return LockCodeDialog::init("\\ui\\chestlock\\createlock.spr", kFields, std::move(onClose));
}

bool KuiLockChestVN::Confirm() {
    const auto codes = TypedCodes("Chest_DifferencePass");
    // Sends the first code alone, as the second was needed only for the comparison. The test of
    // codes must come first, since a refusal leaves nothing to dereference.
    return codes && AskForNewCode(Wish::Set, std::span(*codes).first(1));
}

bool KuiChangeLockChestVN::init(OnClose onClose) {
    constexpr CodeField kFields[] = {{"old code", {123, 74}}, {"code", {123, 54}}, {"again", {123, 36}}};
    return LockCodeDialog::init("\\ui\\chestlock\\changelockchest.spr", kFields, std::move(onClose));
}

bool KuiChangeLockChestVN::Confirm() {
    const auto codes = TypedCodes("DifferencePass");
    // Sends the old code and then the new one, in the order of the fields, and leaves out the
    // repetition.
    return codes && AskForNewCode(Wish::Change, std::span(*codes).first(2));
}

bool KuiUnLockChestVN::init(OnClose onClose) {
    constexpr CodeField kFields[] = {{"code", {90, 55}}};
    return LockCodeDialog::init("\\ui\\chestlock\\unlockchest.spr", kFields, std::move(onClose));
}

bool KuiUnLockChestVN::Confirm() {
    // There is one field and so nothing to compare, which is why no key for a difference is given.
    const auto codes = TypedCodes();
    // The code goes out as the text that was typed, not as a number.
    if (codes) ClientMessage(ClientMessageId::UnlockChest).text(codes->front(), 32).Send();
    return codes.has_value();
}
