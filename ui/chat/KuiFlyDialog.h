#pragma once

#include "core/records/DialogRecords.h"
#include "engine/node/Node.h"
#include "game/ports/ChatPort.h"

#include <list>

class ChatText;

/// A bar near the top of the screen across which news run, the newest first. It closes when all have had their turn.
class KuiFlyDialog : public engine::Node, public NewsWindow {
public:
    static KuiFlyDialog* create(const KNewsMessage&, NewsBar, OnClose);
    bool init(const KNewsMessage&, NewsBar, OnClose);

    void AddMessage(const KNewsMessage& message) override { AddMessage(message, 0, 0); }
    /// One of the timed kind comes again and again, for so many milliseconds of the frame clock from `since`.
    void AddMessage(const KNewsMessage&, uint32_t showTime, uint32_t since);

    void update(engine::Seconds) override;

private:
    struct KXinNewsMessageNode {
        KNewsMessage message;
        uint32_t showTime, since;
    };

    bool PickAMessage();
    void Show(const EncodedText&);
    void onUpdatePosition(engine::Seconds);

    OnClose m_onClose;
    engine::Color m_color;
    ChatText* m_text = nullptr;
    std::list<KXinNewsMessageNode> m_waiting;
    std::optional<KXinNewsMessageNode> m_shown;
};
