#pragma once

#include "ui/assistant/Actions.h"
#include "ui/assistant/AutoLayout.h"
#include "ui/assistant/AutoSkin.h"

#include <functional>

struct AutoSelection;
class EditBindings;
class KAutoPlayCore;

/// What a page shows, and whom its controls tell.
struct PageOwner {
    KAutoPlayCore& core;
    EditBindings& edits;
    AutoSelection& selected;
    std::function<void(int toggle)> onToggle;
    std::function<void(AutoAction, engine::Node& sender)> onAction;
    std::function<void(int slot, engine::Node& sender)> onSkillSlot;
    std::function<void()> onSelection;  ///< a row of a list was tapped
};

/// Makes the nodes of one page of a valid layout. What can be tapped or typed in is named like its control's section.
class PageBuilder {
public:
    static constexpr size_t kMostControls = 256;

    explicit PageBuilder(const PageOwner& owner) : m_owner(owner) {}

    /// As large as the panel, and named "<section>:main" or "<section>:details". Null when it has too many controls.
    engine::Node* Build(const AutoSection& page, bool detailView);

private:
    struct Control : AutoSection {
        engine::Vec2 place;
        bool disabled = false;

        engine::Size size() const { return SizeOf("W", "H"); }
        engine::Vec2 PlaceOf(const std::string& element) const { return *ElementPosition(element, place); }
        engine::Color Tint(engine::Color usual) const { return disabled ? kAutoMain.Color("Disabled") : usual; }
    };
    /// What a field shows, and what a tap on it opens.
    struct Field {
        std::string value;
        int tag = 0;
        AutoTap tap;  // none: it only shows
    };

    // --- One for each type (Controls.cpp) ---
    void Add(const Control&);
    void AddRuleEditor(const Control&);
    void AddLabel(const Control&);
    void AddToggle(const Control&);
    void AddEdit(const Control&);
    void AddAction(const Control&);
    void AddList(const Control&);
    void AddSelect(const Control&);
    void AddSkillSelect(const Control&);

    void AddField(const Control&, const Field&);
    void AutoUiAddControlLabel(const Control&, engine::Vec2 place, int z);
    void AddCaption(const Control&, int z = 3);  // at the place of its "Label", if it has a text
    void AddButton(const Control&, engine::Button*, int tag, engine::Vec2 place);
    AutoTap Calling(AutoAction) const;

    const PageOwner& m_owner;
    engine::Node *m_page = nullptr, *m_buttons = nullptr;
};
