#pragma once

#include "game/ports/SocialPort.h"
#include "ui/common/GameWindow.h"

#include <cstdint>
#include <string>

/// The base of the small modal dialog that asks for a yes or a no: its frame, and whom and what the answer is about.
class KuiTalkDialog1 : public GameWindow {
public:
    bool init(const NotifyMessage& request, OnClose onClose);  ///< false without its picture

protected:
    void btnMuneallback();  ///< the dead character asks to return, and the dialog closes

    NotifyMessageKind m_kind = NotifyMessageKind::None;
    uint32_t m_requesterId = 0;  ///< of a player, or of an invitation
    std::string m_requesterName;
};
