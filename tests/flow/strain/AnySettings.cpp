#include "tests/flow/strain/AnySettings.h"

#include "assistant/core/ZqAutoLootAttributes.h"
#include "sample/Ids.h"
#include "ui/assistant/SkillSlots.h"

#include <cmath>

using engine::Node;

std::vector<std::vector<AutoSection>> AnySettings::Pages() {
    std::vector<std::vector<AutoSection>> pages;
    for (int page = 0; const auto tab = kAutoUi.Indexed("Page", page); page++) {
        pages.emplace_back();
        for (int module = 0; const auto view = tab->Indexed("Module", module); module++)
            for (int control = 0; const auto section = view->Indexed("Control", control); control++)
                if (section->Text("Type") != "Label") pages.back().push_back(*section);
    }
    return pages;
}

void AnySettings::Choose() {
    const auto wants = [this](int inHundred, std::initializer_list<const char*> switches) {
        const bool does = m_chance.Below(100) < static_cast<size_t>(inHundred);
        if (does)
            for (const char* const each : switches) m_hand.Switch(each);
        return does;
    };
    wants(97, {"combat.enabled"});
    if (m_chance.OneIn(2))
        m_hand.ChooseSkill("attack", sample::SkillId::ThrownAxe);
    else
        PickSkill("attack");
    wants(70, {"combat.auto_revive"});
    wants(70, {"recovery.life.enabled"});
    wants(40, {"loot.enabled", "loot.run_to_pick"});
    if (wants(85, {"logistics.enabled"})) wants(90, {"logistics.driver.enabled"});
    if (wants(40, {"recovery.portal.no_hp.enabled", "logistics.buy_hp.enabled"}))
        Pick("medicine.hp", "Thuốc trị thương");
    if (wants(15, {"npc.click_menu", "npc.buy_item"})) {
        Pick("npc.select_name", "Thầy thuốc");
        Type("npc.menu_path", "1");
        Type("npc.item_name", "Thuốc trị thương");
        Type("npc.buy_count", "5");
    }

    const size_t zeal = m_chance.Below(12) + 1;
    for (const std::vector<AutoSection>& page : Pages())
        for (size_t uses = m_chance.Below(zeal); uses > 0; uses--) {
            const size_t control = m_chance.Below(page.size());
            Use(page[control]);
            if (control + 1 < page.size() && page[control + 1].Text("Type") == "Number") Use(page[control + 1]);
        }
}

void AnySettings::Use(const AutoSection& control) {
    static const char* const kTexts[] = {"Thuốc trị thương", "Bùa về thành", "Giáp", "Tiểu Mai", "Kim Bảo", "1", "0,1"};
    const std::string type = control.Text("Type"), action = control.Text("Action"), &name = control.name();
    if (type == "Toggle") m_hand.Press(name);
    if (type == "Number") Type(name, AnyNumber(control.Int("Min"), control.Int("Max")));
    if (type == "TextInput" && name != "party.name_input") Type(name, m_chance.Of(kTexts));
    if (name == "party.name_input") Pick("party.select_name");  // lies over it
    if (type == "SkillSelect") PickSkill(control.Text("Slot"));
    if (type == "MedicineSelect") Pick(name);
    if (!action.empty() && !action.starts_with("ui.") && action != "route.add_point") Pick(name);
    if (type == "BlueAttributeEditor") {
        m_hand.AddRule(m_chance.Of(ZqAutoLootAttributes::Catalog().All()).name, "greater", 5);
        m_hand.Press("rules-enabled");
    }
}

/// A row that begins so, or any. Many a button opens no list.
void AnySettings::Pick(const std::string& control, std::string_view row) {
    m_hand.Press(control);
    for (const int tag : {AutoTag::Picker, AutoTag::LifeMedicines, AutoTag::ManaMedicines})
        if (Node* const list = m_stage.find(tag)) {
            const std::string any = m_chance.Of(AssistantHand::Rows(list));
            m_hand.TapRow(list, m_values[control] = row.empty() ? any : row);
            return;
        }
}

void AnySettings::PickSkill(const std::string& slot) {
    m_hand.ChooseSkill(slot, m_chance.Of(ruAutoCollectSkillOptions(ZqRuAutoSkillSlotForName(slot))).id);
}

void AnySettings::Type(const std::string& box, const std::string& text) { m_hand.Type(box, m_values[box] = text); }

/// Small ones are as likely as large ones, and the bounds more likely than others.
std::string AnySettings::AnyNumber(int least, int most) {
    if (m_chance.OneIn(6)) return std::to_string(m_chance.OneIn(2) ? least : most);
    const float power = m_chance.Between(std::log(float(least) + 1), std::log(float(most) + 1));
    return std::to_string(std::clamp(static_cast<int>(std::exp(power)) - 1, least, most));
}

std::string AnySettings::Describe() const {
    std::string ticked = "ticked:", chosen = "\nchosen:";
    for (const std::vector<AutoSection>& page : Pages())
        for (const AutoSection& control : page) {
            const std::string &name = control.name(), type = control.Text("Type");
            const int slot = ZqRuAutoSkillSlotForName(control.Text("Slot"));
            if (type == "Toggle" && ruAutoToggleState(ZqRuAutoToggleIdForKey(name))) ticked += " " + name;
            if (slot >= 0 && ruAutoGetSkillIdForSlot(slot))
                chosen += " " + name + "=" + std::to_string(ruAutoGetSkillIdForSlot(slot));
            if (const auto value = m_values.find(name); value != m_values.end())
                chosen += " " + name + "=\"" + value->second + "\"";
        }
    return ticked + chosen;
}
