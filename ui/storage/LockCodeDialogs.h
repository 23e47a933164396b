#pragma once

#include "ui/common/SmallDialog.h"

#include <optional>
#include <span>
#include <string>

/// What the dialogs about the storage's code share. A code is 1 to 10 digits; it travels as a number, so its leading zeros do
/// not count. None of them waits for an answer: the server's next word about the storage says how it went.
class LockCodeDialog : public SmallDialog {
protected:
    struct CodeField {
        std::string_view name;
        engine::Vec2 middle;
    };
    enum class Wish : uint8_t { Set = 1, Change = 2 };

    bool init(std::string_view framePath, std::span<const CodeField>, OnClose);

    /// What was typed, from top to bottom. Nothing, after a refusal, unless all are codes and the last repeats the one before it.
    std::optional<std::vector<std::string>> TypedCodes(std::string_view differenceKey = {});
    bool AskForNewCode(Wish, std::span<const std::string> codes);

private:
    std::vector<engine::EditBox*> m_fields;
};

/// Sets a code.
class KuiLockChestVN : public LockCodeDialog {
public:
    static KuiLockChestVN* create(OnClose onClose = {}) { return engine::make<KuiLockChestVN>(std::move(onClose)); }
    bool init(OnClose);

private:
    bool Confirm() override;
};

class KuiChangeLockChestVN : public LockCodeDialog {
public:
    static KuiChangeLockChestVN* create(OnClose onClose = {}) {
        return engine::make<KuiChangeLockChestVN>(std::move(onClose));
    }
    bool init(OnClose);

private:
    bool Confirm() override;
};

/// Takes the code that opens a locked storage.
class KuiUnLockChestVN : public LockCodeDialog {
public:
    static KuiUnLockChestVN* create(OnClose onClose = {}) { return engine::make<KuiUnLockChestVN>(std::move(onClose)); }
    bool init(OnClose);

private:
    bool Confirm() override;
};
