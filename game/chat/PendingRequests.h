#pragma once

#include "core/changes/MessageChanges.h"
#include "game/ports/SocialPort.h"

#include <deque>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

class KgameWorldVN;

/// Whoever applies to the own guild is taken in unasked. Nothing sets it yet.
inline bool __isAutoAddTong = false;

/// The questions that wait for the player's yes or no, and the dialog that asks one of them. The message button shows while any
/// waits.
class PendingRequests {
public:
    static constexpr size_t kMost = 5;

    explicit PendingRequests(KgameWorldVN& scene);

    /// One about party or trade is for the moment: it is dropped while another question is asked.
    void QuestionArrival(const CoreDataChangedId::Question&);

    // --- Those that wait ---
    /// One without a text is ignored. The oldest gives way when there are too many.
    void saveMessage(std::string_view text, NotifyMessageKind, uint32_t value, std::string_view name = {});
    const std::deque<NotifyMessage>& waiting() const { return m_waiting; }  ///< the oldest first

    // --- The one that is asked, until it is answered or void. A dialog that takes its window away only hides it ---
    void ShowNext();         ///< asks the oldest, unless one is asked
    void ShowDeathPrompt();  ///< in place of all dialogs; what was asked comes back when the dead character lives again
    void Answered();         ///< by the dialog's own buttons; whom the server leaves dead is asked again
    void PutOff();           ///< closes the dialog; unless the character is dead its question waits again
    const NotifyMessage* asked() const;             ///< null: none
    NotifyMessageKind GetKind_TalkDialog1() const;  ///< None when none is asked

    // --- Both ---
    bool Holds(const std::function<bool(const NotifyMessage&)>&) const;
    void DropIf(const std::function<bool(const NotifyMessage&)>&);
    void ServerLeft();  ///< drops those whose answer would name somebody by that server's number

private:
    struct Question {
        NotifyMessage message;
        std::string agree, refuse;  // captions
    };

    bool Ask(Question);
    bool Show(const Question&) const;
    void AskToReturn();
    void KeepAsking(engine::Seconds dt);
    void ShowButton() const;

    KgameWorldVN& m_scene;
    std::deque<NotifyMessage> m_waiting;
    std::vector<Question> m_asked;  ///< the last one; the others are asked again after it
    engine::Seconds m_sinceDialog{};

    // Nothing calls these yet.
public:
    int64_t GetParam_TalkDialog1() const;  ///< -1 when none is asked
    void Clear();
};
