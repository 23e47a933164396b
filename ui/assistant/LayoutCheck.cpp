// Which keys the layout file must have. A file that lacks one opens no window.

#include "ui/assistant/Actions.h"
#include "ui/assistant/AutoLayout.h"
#include "ui/assistant/EditBindings.h"
#include "ui/assistant/SkillSlots.h"
#include "ui/assistant/Toggles.h"
#include "ui/assistant/ValueTexts.h"

#include <algorithm>
#include <initializer_list>
#include <set>

namespace {

using Keys = std::initializer_list<const char*>;

constexpr int kSchemaVersion = 2;
constexpr size_t kMostControls = 1024;

bool Present(const AutoSection& section, Keys keys) {
    return std::ranges::all_of(keys, [&](const char* key) { return section.Has(key); });
}
bool Filled(const AutoSection& section, Keys keys) {
    return std::ranges::all_of(keys, [&](const char* key) { return section.HasText(key); });
}
bool Positive(const AutoSection& section, Keys keys) {
    return std::ranges::all_of(keys, [&](const char* key) { return section.Float(key) > 0; });
}
bool Placed(const AutoSection& section, Keys elements) {
    return std::ranges::all_of(elements,
                               [&](const char* element) { return section.ElementPosition(element).has_value(); });
}

/// A list such as "PageCount", "Page0", "Page1": so many sections, each of which passes the test.
template <class Test>
bool EachIndexed(const AutoSection& owner, const std::string& prefix, int fewest, int most, Test isValid) {
    const int count = owner.Int(prefix + "Count", -1);
    if (count < fewest || count > most) return false;
    for (int index = 0; index < count; index++)
        if (const auto section = owner.Indexed(prefix, index); !section || !isValid(*section)) return false;
    return true;
}

// --- Controls --------------------------------------------------------------------------------------------------------

bool AutoLayoutReadAnchor(const AutoSection& control) {
    return Filled(control, {"AnchorX", "AnchorY", "MaxW"}) && Present(control, {"R", "G", "B"});
}

bool AutoLayoutReadField(const AutoSection& field) {
    return Positive(field, {"ValueFontSize", "ValueW", "HitW", "HitH"}) && field.Int("MaxChars") > 0 &&
           Present(field, {"Text", "BoxOpacity", "DisabledBoxOpacity", "ShowArrow", "R", "G", "B"}) &&
           Placed(field, {"Box", "Value", "Arrow", "Hit", "Label"}) &&
           (!field.HasText("Text") || AutoLayoutReadAnchor(field));
}

bool IsLabel(const AutoSection& label) { return label.Has("Text") && AutoLayoutReadAnchor(label); }

bool IsToggle(const AutoSection& toggle) {
    return IsLabel(toggle) && ZqRuAutoToggleIdForKey(toggle.Text("Binding")) &&
           Positive(toggle, {"TextW", "HitW", "HitH"}) && Placed(toggle, {"Hit", "Label"});
}

bool IsTextInput(const AutoSection& input) {
    return AutoLayoutIsInputSetting(input.Text("Binding")) && input.Int("MaxLength") > 0 &&
           Present(input, {"Placeholder", "TextR", "TextG", "TextB"});
}

bool IsNumber(const AutoSection& number) {
    return IsTextInput(number) && Present(number, {"Min", "Max"}) && number.Int("Max") >= number.Int("Min");
}

bool NamesAction(const AutoSection& control) {
    return ZqRuAutoActionIdForKey(control.Text("Action")) != AutoAction::None;
}

bool IsAction(const AutoSection& action) {
    return NamesAction(action) && action.Has("Text") &&
           (!action.HasText("Text") || (Placed(action, {"Label"}) && AutoLayoutReadAnchor(action)));
}

bool IsList(const AutoSection& list) {
    const auto provider = AutoProviderOf(list.Text("Provider"));
    return (provider == AutoProvider::Route || provider == AutoProvider::PartyNames) && list.HasText("EmptyText") &&
           list.Float("RowH") > 0 && list.Int("MaxChars") > 0;
}

bool HasProviderTexts(const AutoSection& select, AutoProvider provider) {
    switch (provider) {
        case AutoProvider::PickType: return Filled(select, {"Option0", "Option1", "Option2", "Option3"});
        case AutoProvider::PickNames:
        case AutoProvider::SkipNames:
        case AutoProvider::PartyNames: return Filled(select, {"EmptyText", "SingleFormat", "MultipleFormat"});
        case AutoProvider::Route: return Filled(select, {"EmptyText", "MultipleFormat"});
        default: return select.HasText("EmptyText");
    }
}

bool IsSelect(const AutoSection& select) {
    if (!AutoLayoutReadField(select) || (select.HasText("Action") && !NamesAction(select))) return false;
    const auto provider = AutoProviderOf(select.Provider());
    return provider ? HasProviderTexts(select, *provider) : select.Provider().empty();
}

bool IsSkillSelect(const AutoSection& select) {
    return AutoLayoutReadField(select) && ZqRuAutoSkillSlotForName(select.Text("Slot")) >= 0 &&
           select.HasText("EmptyText");
}

bool IsMedicineSelect(const AutoSection& select) {
    const auto provider = AutoProviderOf(select.Text(select.Has("ValueProvider") ? "ValueProvider" : "Provider"));
    return AutoLayoutReadField(select) && select.HasText("EmptyText") &&
           (provider == AutoProvider::LifeMedicine || provider == AutoProvider::ManaMedicine);
}

bool AutoLayoutIsControlValid(const AutoSection& control) {
    constexpr std::pair<std::string_view, bool (*)(const AutoSection&)> kTypes[] = {
        {"Label", IsLabel},
        {"Toggle", IsToggle},
        {"Number", IsNumber},
        {"TextInput", IsTextInput},
        {"Action", IsAction},
        {"List", IsList},
        {"Select", IsSelect},
        {"SkillSelect", IsSkillSelect},
        {"MedicineSelect", IsMedicineSelect},
        {"BlueAttributeEditor", [](const AutoSection&) { return true; }},
    };
    if (!Present(control, {"Visible", "Disabled"}) || !Filled(control, {"X", "Y"}) ||
        !Positive(control, {"W", "H", "FontSize"}))
        return false;
    if (control.HasText("EnabledWhen") && !ZqRuAutoToggleIdForKey(control.Text("EnabledWhen"))) return false;
    for (const auto& [type, isValid] : kTypes)
        if (type == control.Text("Type")) return isValid(control);
    return false;
}

// --- The sections around them ----------------------------------------------------------------------------------------

bool HasLook() {
    const AutoSection status("Status");
    return Filled(kAutoMain, {"MainSpr", "CheckboxSpr", "OpenListSpr", "InputBg", "Font", "Encoding", "SelectBoxScale",
                              "SelectFontScale", "CheckboxScale", "MarginX", "MarginY", "MaxScale", "PanelScaleFactor",
                              "DisabledR", "DisabledG", "DisabledB"}) &&
           Positive(kAutoMain, {"FontSize", "ContentFontSize", "TabFontSize", "EditFontSize"}) &&
           Present(status, {"Visible", "R", "G", "B", "Prefix", "OnText", "OffText", "Format"}) &&
           Filled(status, {"X", "Y"}) && Positive(status, {"FontSize"});
}

bool HasDropdowns() {
    const AutoSection skills("SkillDropdown"), medicines("MedicineDropdown");
    for (const AutoSection& list : {skills, medicines})
        if (!Filled(list, {"RowW", "RowH", "MaxVisible", "MaxChars", "FontSize", "MinX", "MinY", "MaxRight", "MaxY",
                           "EmptyText"}))
            return false;
    for (const std::string color : {"Text", "SelectedText", "NormalBg", "PressedBg", "SelectedBg", "SelectedPressedBg"})
        for (const char part : {'R', 'G', 'B'})
            if (!medicines.HasText(color + part)) return false;
    return Filled(skills, {"X", "YTop"});
}

bool HasPlacement(const AutoSection& module) {
    if (!Present(module, {"Visible", "Enabled"}) || !Filled(module, {"OffsetX", "OffsetY"})) return false;
    if (!module.HasText("Layout")) return true;
    return module.Text("Layout") == "Rows" && Filled(module, {"OriginX", "OriginY", "RowGap"}) &&
           Positive(module, {"RowHeight"});
}

/// A tab or a footer.
bool IsButton(const AutoSection& button) {
    return Present(button, {"Visible", "Disabled"}) && Filled(button, {"X", "Y"}) &&
           Positive(button, {"W", "H", "FontSize"});
}

bool HasPages() {
    std::set<std::string> controls;  // each belongs to one module, once
    bool anyVisible = false;
    const auto isControl = [&](const AutoSection& control) {
        return controls.insert(control.name()).second && controls.size() <= kMostControls &&
               AutoLayoutIsControlValid(control);
    };
    const auto isModule = [&](const AutoSection& module) {
        return HasPlacement(module) && EachIndexed(module, "Control", 0, kMostModuleControls, isControl);
    };
    const auto isPage = [&](const AutoSection& page) {
        anyVisible |= page.Int("Visible") != 0;
        return IsButton(page) && page.HasText("Text") &&
               Present(page, {"LabelX", "LabelY", "R", "G", "B", "SelectedR", "SelectedG", "SelectedB"}) &&
               EachIndexed(page, "Module", 0, kMostAutoModules, isModule);
    };
    return EachIndexed(kAutoUi, "Page", 1, kMostAutoPages, isPage) && anyVisible;
}

bool HasFooters() {
    bool canClose = false;
    const auto isFooter = [&](const AutoSection& footer) {
        canClose |= ZqRuAutoActionIdForKey(footer.Text("Action")) == AutoAction::SaveAndClose &&
                    footer.Int("Visible") && !footer.Int("Disabled");
        return IsButton(footer) && footer.Text("Type") == "Action" && footer.HasText("Action");
    };
    return EachIndexed(kAutoUi, "Footer", 1, kMostAutoFooters, isFooter) && canClose;
}

}  // namespace

bool AutoLayoutIsValid() {
    std::optional<bool>& valid = g_ruAutoUiIni.valid;
    if (!valid)
        valid =
            kAutoUi.Int("SchemaVersion") == kSchemaVersion && HasLook() && HasDropdowns() && HasPages() && HasFooters();
    return *valid;
}
