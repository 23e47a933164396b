#pragma once

#include "ui/chat/Kuiplayerfun.h"

namespace engine {
class EditBox;
}

/// The chat window: buttons for its pages on the left, and below the pages a bar to type in. Closing only hides it.
class KuiplayerfunVN : public Kuiplayerfun, public MovableWindow {
public:
    static KuiplayerfunVN* create(OnClose);  ///< null without its picture
    bool init(OnClose);

    void _removeDelegate(bool shown) override;  ///< brings it onto the screen, or puts it beside
    void setCanMove(bool movable) override { SetDraggable(movable); }

    // --- The input, UTF-8 ---
    void setIuPitText(std::string_view typed) override;
    bool setIuPitText_(std::string_view text) override;
    void setchatCurChannel(std::string_view title);  ///< its picture; a title without one changes nothing

    bool openChatContactActions(std::string_view name, engine::Vec2 point) override;

private:
    void addDialogData();
    bool AddFootButtons(OnClose);
    void AddInputBar();
    void onsendCallback();
    void onPicCallback(engine::Node& button);
    bool ClosePicker();

    engine::EditBox* m_input = nullptr;
    engine::Sprite* m_channelIcon = nullptr;
    engine::Weak<engine::Node> m_picker;
};
