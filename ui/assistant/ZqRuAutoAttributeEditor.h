#pragma once

#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ListView.h"

#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

class KAutoPlayCore;
struct RUAutoBlueLootRule;

/// Where the player keeps the rules by which blue loot is judged: an attribute of the catalogue, a comparison and a number.
/// Each change is saved at once. It stands on its lower left corner.
class ZqRuAutoAttributeEditor : public engine::Node {
public:
    static ZqRuAutoAttributeEditor* create(KAutoPlayCore& core, float width);
    bool init(KAutoPlayCore& core, float width);

private:
    void AddSwitch();
    void AddInputs();
    void AddLists(float width);
    engine::Node* addLabel(std::string_view text, engine::Vec2 place, engine::Color color = {});
    engine::Button* addButton(std::string_view name, std::string_view caption, engine::Vec2 place, float width,
                              std::function<void()> action);

    void refreshSuggestions(std::string text);
    void refreshRules();
    void setComparison(int comparison);
    void error(std::string_view text);  // empty: all is well

    void ChooseAttribute(int id);
    void SelectRule(int index);
    void saveRule(bool edit);
    void deleteRule();
    std::vector<RUAutoBlueLootRule>& Rules() const;

    KAutoPlayCore* m_Core = nullptr;
    engine::EditBox *m_SearchBox = nullptr, *m_ValueBox = nullptr;
    engine::ListView *m_SuggestionList = nullptr, *m_RuleList = nullptr;
    std::array<engine::Button*, 3> m_ComparisonButtons{};
    engine::Button *m_EditButton = nullptr, *m_DeleteButton = nullptr;

    int m_SelectedAttributeId = 0;  // 0: none was chosen from the suggestions
    int m_SelectedRule = -1;
    int m_Comparison = 0;
    std::string m_SearchText;  // for which the suggestions stand
};
