#pragma once

#include "core/ports/MarketPort.h"

/// The wager game's share of the port. The share of stalls and marketplace derives from it.
struct WagerPort : MarketPort {
    void TickWager(bool inWorld) override;
    bool IsWagerVisible() const override;
    WagerInvitation CurrentInvitation() const override;
    bool AnswerInvitation(WagerInvitation::Answer) override;
    bool OwnsNativeTrade(uint32_t partnerId) override;
    bool HasNativeOwnership() const override;
    void NativeTradeEnded() override;
    void ReceiveWager(std::span<const uint8_t> frame) override;
    void Reset() override;
};
