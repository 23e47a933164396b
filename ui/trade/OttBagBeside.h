#pragma once

#include "ui/item/KuiItemVN.h"

#include <optional>

/// The bag from which items are staked, kept above the wager's window for as long as the game runs.
class OttBagBeside {
public:
    void syncNativeInventory(bool open);  ///< takes the scene's bag; `open`: opens one if there is none
    void closeNativeInventory();          ///< one that the player had opened stays

    std::optional<engine::Rect> Frame() const;  ///< on the screen

private:
    engine::Weak<KuiItemVN> m_bag;
    int m_formerZ = 0;
    bool m_wasOpenedHere = false;
};
