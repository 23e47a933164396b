#pragma once

#include "ui/common/GameWindow.h"

namespace engine {
class EditBox;
}

/// Asks for an amount of money, and moves it between the bag and the storage box. Its title tells which way.
class KuigetMoney : public GameWindow {
public:
    enum class Direction { FromStorage = 0, ToStorage = 1 };
    static constexpr int kDialogTag = 1003;  ///< in the window that opens it

    static KuigetMoney* create(Direction, OnClose = {});
    bool init(Direction, OnClose);

private:
    void addDialogData();
    void AddButtons();
    void getmoneyCallBackFunc();
    bool MoveMoney(const std::string& typed) const;

    Direction m_direction = Direction::ToStorage;
    engine::EditBox* m_amount = nullptr;
};
