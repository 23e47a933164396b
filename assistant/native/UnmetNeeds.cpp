#include "assistant/native/UnmetNeeds.h"

#include "assistant/core/AutoSettings.h"
#include "assistant/native/TownNeeds.h"

namespace native {

using namespace LogisticReason;

static constexpr std::pair<uint32_t, std::string_view> kNames[] = {
    {NoLifeMedicine, "hết thuốc sinh lực"},
    {NoManaMedicine, "hết thuốc nội lực"},
    {BagFull, "túi đầy"},
    {DamagedEquipment, "trang bị sắp hỏng"},
    {NoMoney, "hết tiền"},
    {HighMoney, "mang nhiều tiền"},
    {LowLife, "thiếu sinh lực"},
    {LowMana, "thiếu nội lực"},
};

/// No errand was run for it.
static std::string_view WhyNothingWasDone(uint32_t reason, const AutoSettings& settings) {
    constexpr std::string_view kContradiction = "rút nhiều hơn số giữ lại";
    const PCAutoSupportSettings& wish = settings.Support;
    const MoneyLimits money(wish);
    switch (reason) {
        case NoLifeMedicine:
        case NoManaMedicine: return IsEquipmentRoomFull() ? "túi đầy" : "chưa đặt mua thuốc";
        case BagFull:
            return wish.SellItem || wish.MoveItem || settings.RU.Loot.SortStorage ? "không có gì bán hay cất được"
                                                                                  : "chưa bật bán hay cất trang bị";
        case NoMoney:
            return money.withdrawUpTo < 1 ? "chưa đặt rút tiền"
                   : money.Contradict()   ? kContradiction
                                          : "rương cũng hết tiền";
        case HighMoney:
            return money.keepAtMost < 1 ? "chưa đặt cất tiền"
                   : money.Contradict() ? kContradiction
                                        : "số giữ lại quá cao";
        case LowLife:
        case LowMana: return "không hồi phục";
        default: return "không sửa được";
    }
}

void UnmetNeeds::LayAside(const AutoSettings& settings, const TownServices& services) {
    m_needs.clear();
    m_patience.For(10min);
    const uint32_t reasons = ReasonsForTown(settings);
    for (const auto& [reason, name] : kNames) {
        Trouble trouble = services.TroubleWith(reason);
        if (!(reasons & reason) && !trouble.price) continue;
        if (trouble.why.empty()) trouble.why = WhyNothingWasDone(reason, settings);
        m_needs.push_back({reason, name, trouble});
    }
}

uint32_t UnmetNeeds::Due(const AutoSettings& settings) {
    const uint32_t reasons = ReasonsForTown(settings);
    std::erase_if(m_needs, [&](const Need& need) {
        if (need.trouble.passes && !m_patience.Holds()) return true;
        return need.trouble.price ? CarriedMoney() >= need.trouble.price : !(reasons & need.reason);
    });
    uint32_t due = reasons;
    for (const Need& need : m_needs) due &= ~need.reason;
    return due;
}

std::string UnmetNeeds::Text(const AutoSettings& settings) const {
    const uint32_t reasons = ReasonsForTown(settings);
    std::string text;
    for (const Need& need : m_needs)
        if (reasons & need.reason)
            text.append(text.empty() ? "" : "; ").append(need.name).append(": ").append(need.trouble.why);
    return text;
}

}  // namespace native
