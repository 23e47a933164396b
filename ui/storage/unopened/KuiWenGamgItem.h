// Nothing calls these yet.

#pragma once

#include "ui/storage/MaterialClasses.h"
#include "ui/storage/Workshop.h"

class CaptionLabel;

/// The crafting window: the foundry's pages with other pictures and its own idea of materials. It waits for no answer, and as it
/// opens no session of the foundry the core refuses all that it asks.
class KuiWenGamgItem : public Workshop {
public:
    static KuiWenGamgItem* create(OnClose);
    bool init(OnClose);

    /// It always says why not.
    bool getPadCondition(int item, bool) override { return Workshop::getPadCondition(item, true); }

private:
    void AddButtons();
    void touchOperatioEvent();

    unsigned ClassesOf(const KItem& item) const override { return CraftingClasses(item); }
    bool IsStrict() const override { return false; }
    void ShowRule(std::string_view tcvn3) override;

    CaptionLabel* m_rule = nullptr;
};
