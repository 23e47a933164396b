#pragma once

#include "core/records/TongRecords.h"
#include "ui/common/SmallDialog.h"

namespace engine {
class Switch;
}

/// Shows the rights of a manager or director as switches. Once his rights have come, each change sends all of them.
class KuiTongPowerVN : public SmallDialog {
public:
    static KuiTongPowerVN* create(uint32_t memberId) { return engine::make<KuiTongPowerVN>(memberId); }
    bool init(uint32_t memberId);

    void UpdateMemberPower(uint32_t memberId, const TongRightFlags&);  ///< those of others are passed over

private:
    void valueChanged(TongRight, bool on);

    uint32_t m_memberId = 0;
    std::optional<TongRightFlags> m_rights;
    std::vector<std::pair<TongRight, engine::Switch*>> m_switches;
};
