#pragma once

#include "ui/storage/MaterialClasses.h"
#include "ui/storage/Workshop.h"

class RuleText;

/// The foundry: the items in its slots go to the server as one request. Until the answer has come and the effect has ended the
/// window is busy and takes no touch; when the answer stays out, it may be closed after a while.
class KuiCompoundItem : public Workshop {
public:
    static KuiCompoundItem* create(OnClose);
    bool init(OnClose);

    void removeSelectedFoundryItem() override { TakeOutSelected(); }
    bool OnFoundryResult(int type, uint32_t value, int code) override;
    void ForceClearFoundryItems() override;

private:
    struct Request {
        FoundryRequestType type;
        std::optional<int> code{};  ///< of the answer
        bool isOverdue = false;
    };

    void AddRuleText();
    void AddButtons();

    unsigned ClassesOf(const KItem& item) const override { return m_classes(item); }
    bool IsStrict() const override { return true; }
    bool IsBusy() const override { return m_request.has_value(); }
    void ShowRule(std::string_view tcvn3) override;
    void changePage() override;

    void touchOperatioEvent();
    void beginFoundryRequest();
    void GiveUpWaiting();
    void completeFoundryRequestIfReady();
    void setFoundryControlsEnabled(bool on);
    void PressClose();

    const FoundryClasses m_classes;
    std::optional<Request> m_request;
    RuleText* m_ruleText = nullptr;
    engine::MenuItem* m_close = nullptr;
};
