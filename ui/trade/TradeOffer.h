#pragma once

#include <string_view>

/// The player's money and lock in a trade, as the window asks for them. What the server makes of it is the core's to say.
class TradeOffer {
public:
    int Amount() const;    ///< as asked for; while locked, what the server has said that it holds
    int BagMoney() const;  ///< what is left beside the offer

    // Both first offer what is typed, as far as the money reaches; while the own side is locked the amount stays.
    void ToggleLock(std::string_view typed);  ///< asks to lock and to unlock in turn, whatever the server answers
    void Confirm(std::string_view typed);     ///< or withdraws the confirmation

private:
    void OnAdjustedMoney(std::string_view typed);

    int m_amount = 0;
    bool m_askedToLock = false;
};
