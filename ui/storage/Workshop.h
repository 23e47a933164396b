#pragma once

#include "base/data/KIniFile.h"
#include "game/ports/StoragePort.h"
#include "ui/common/Buttons.h"
#include "ui/common/GameWindow.h"
#include "ui/storage/FoundryRules.h"
#include "ui/storage/PlacedItems.h"

#include <vector>

/// What the foundry and the crafting window share: five pages of slots into which items of the bag are put, the rules that say
/// into which, and the taps that take them out again. Nothing of that reaches the server.
class Workshop : public GameWindow, public FoundryWindow {
public:
    // --- Putting in ---
    bool getPadCondition(int item, bool tell) override { return getPadTargetSlot(item, tell) >= 0; }
    int getPadTargetSlot(int item, bool tell) override;
    void UpdateCurComItem(const KUiObjAtRegion&, bool added) override;  ///< what it refuses is unlocked again

    // --- Taking out: by two taps, by a change of page, and whenever the window leaves ---
    bool touchBegan(const engine::Touch&) override;
    void update(engine::Seconds) override;
    void onExit() override;

protected:
    /// Paths are UTF-8.
    struct Look {
        struct Page {
            std::string_view button, picture;
            float buttonLeft;
        };
        std::string_view frame;
        Page pages[kFoundryPages];
        float buttonsBelowTop, menuBelowTop;
        engine::Color labels, menu, title, pressedTitle;
        bool marksPage, replacesMessages;
        float countSize;
    };

    /// The pages are made up to the first whose pictures are missing. The look must outlive the window.
    bool init(const Look&, OnClose);
    bool HasAllPages() const { return m_pages.size() == kFoundryPages; }
    /// It acts when the finger goes down. The one named "action" has the title of the page.
    engine::Button* AddTextButton(std::string_view name, std::string_view titleKey, engine::Vec2 middle, ButtonAction);
    void EnableButtons(bool on);  ///< those and the pages'

    virtual unsigned ClassesOf(const KItem&) const = 0;
    /// A strict one takes no item that is locked, no bound material, and no ordinary material twice.
    virtual bool IsStrict() const = 0;
    virtual bool IsBusy() const { return false; }
    virtual void ShowRule(std::string_view /*tcvn3*/) {}
    virtual void changePage();  ///< all items go back to the bag

    FoundryPage page() const { return m_page; }
    FoundryRequestType RequestType() const { return RequestTypeOf(m_page, m_mode); }
    std::string RuleOf(std::string_view key) const { return m_rules.GetString("RuleInfo", key); }
    void Tell(std::string_view key) const;  ///< a text of `strCoreInfo`, in a box
    bool HasMainItems();                    ///< else it says so
    bool SendRequest() const;
    void TakeOutSelected();

    KIniFile m_rules;

private:
    struct Page {
        engine::Button* button;
        engine::Node* picture;
        engine::Ref<engine::Texture> resting, pressed;
    };

    bool AddPage(const FoundryPageLayout&, const Look::Page&);
    void AddModeMenu();
    void ShowPage(FoundryPage);
    void ShowMode(const FoundryModeLayout&);
    void touchPageBtnEvent(const FoundryPageLayout&);
    void menuTanCallback(const FoundryModeLayout&);

    SlotVerdict Judge(int item);
    void TapSlot(int slot);

    const Look* m_look = nullptr;
    std::vector<Page> m_pages;
    std::vector<engine::Button*> m_textButtons;
    engine::Menu* m_modeMenu = nullptr;

    FoundryPage m_page = FoundryPage::Compound;
    FoundryCompoundMode m_mode = FoundryCompoundMode::Refine;
    std::optional<PlacedItems> m_items;
    std::optional<int> m_selected;  ///< a slot
};
