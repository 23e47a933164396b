#pragma once

#include "core/records/PlayerRecords.h"
#include "engine/node/Node.h"

#include <array>
#include <string>

struct TradeWindowLayout;

/// Who the player trades with: the name, and three lines that follow the character while it is in sight. As large as the frame.
class PartnerPanel : public engine::Node {
public:
    bool init(const KUiPlayerItem& partner, const TradeWindowLayout&, engine::Size frame);

private:
    void RefreshPartnerInfo();

    KUiPlayerItem m_partner;
    const TradeWindowLayout* m_layout = nullptr;
    std::array<std::string, 3> m_lines;
};
