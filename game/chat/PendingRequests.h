#pragma once

#include "core/changes/MessageChanges.h"
#include "game/ports/SocialPort.h"

#include <deque>
#include <functional>
#include <string_view>

class KgameWorldVN;

/// Whoever applies to the own guild is taken in unasked.
inline bool __isAutoAddTong = false;

/// The questions that wait for the player's yes or no, and the dialog that asks one of them. The message button shows while any
/// waits.
class PendingRequests {
public:
    static constexpr size_t kMost = 5;

    explicit PendingRequests(KgameWorldVN& scene) : m_scene(scene) {}

    /// One about party or trade is for the moment: it is dropped while another question is asked.
    void QuestionArrival(const CoreDataChangedId::Question&);

    // --- Those that wait ---
    /// One without a text is ignored. The oldest gives way when there are too many.
    void saveMessage(std::string_view text, NotifyMessageKind, uint32_t value, std::string_view name = {});
    const std::deque<NotifyMessage>& waiting() const { return m_waiting; }  ///< the oldest first
    void DropIf(const std::function<bool(const NotifyMessage&)>&);
    void Clear();

    // --- The dialog ---
    void ShowNext();         ///< the oldest, unless the dialog is open
    void ShowDeathPrompt();  ///< in place of all dialogs; it goes by itself when the dead character lives again
    const NotifyMessage* shown() const;             ///< null while the dialog is closed
    NotifyMessageKind GetKind_TalkDialog1() const;  ///< None while it is closed
    int64_t GetParam_TalkDialog1() const;           ///< -1 while it is closed

private:
    engine::Node* Ask(const NotifyMessage&, std::string_view agree, std::string_view refuse);
    void ShowButton() const;

    KgameWorldVN& m_scene;
    std::deque<NotifyMessage> m_waiting;
    NotifyMessage m_asked;  ///< last
};
