// Nothing calls these yet.

#pragma once

#include "base/data/KTabFile.h"
#include "ui/common/Captions.h"
#include "ui/common/GameWindow.h"

namespace engine {
class EditBox;
}

/// The forging window: what one kind of equipment costs at a typed level. The core only checks whether the player has that, and
/// then the window closes.
class Kuiduan : public GameWindow {
public:
    static Kuiduan* create(int kind, OnClose);
    bool init(int kind, OnClose);

private:
    void addDialogData();
    engine::EditBox* AddField(std::string_view key, float belowTop, std::string_view placeholder);
    void AddCosts();
    void AddButtons();

    int Level() const;
    void ShowCosts();
    void okCallBackFunc();

    int m_kind = 0;
    KTabFile m_costs;
    engine::EditBox* m_level = nullptr;
    CaptionLabel *m_pieces = nullptr, *m_money = nullptr;
};
