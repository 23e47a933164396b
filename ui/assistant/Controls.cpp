// The nodes of each type of control.

#include "assistant/core/KAutoPlayCore.h"
#include "engine/node/Layer.h"
#include "engine/node/NineSlice.h"
#include "engine/node/Sprite.h"
#include "ui/assistant/AutoTags.h"
#include "ui/assistant/EditBindings.h"
#include "ui/assistant/ListEdits.h"
#include "ui/assistant/ListRows.h"
#include "ui/assistant/PageBuilder.h"
#include "ui/assistant/SkillSlots.h"
#include "ui/assistant/Toggles.h"
#include "ui/assistant/ValueTexts.h"
#include "ui/assistant/ZqRuAutoAttributeEditor.h"

#include <algorithm>

using namespace engine;

static uint8_t Opacity(int value) { return static_cast<uint8_t>(std::clamp(value, 0, 255)); }

void PageBuilder::Add(const Control& control) {
    constexpr std::pair<std::string_view, void (PageBuilder::*)(const Control&)> kTypes[] = {
        {"BlueAttributeEditor", &PageBuilder::AddRuleEditor},
        {"Label", &PageBuilder::AddLabel},
        {"Toggle", &PageBuilder::AddToggle},
        {"Number", &PageBuilder::AddEdit},
        {"TextInput", &PageBuilder::AddEdit},
        {"Action", &PageBuilder::AddAction},
        {"List", &PageBuilder::AddList},
        {"Select", &PageBuilder::AddSelect},
        {"MedicineSelect", &PageBuilder::AddSelect},
        {"SkillSelect", &PageBuilder::AddSkillSelect},
    };
    for (const auto& [type, add] : kTypes)
        if (type == control.Text("Type")) (this->*add)(control);
}

// --- What they are made of -------------------------------------------------------------------------------------------

void PageBuilder::AutoUiAddControlLabel(const Control& control, Vec2 place, int z) {
    const float size = control.Float("FontSize");
    const std::string text = AutoUiFitTextToWidth(control.Text("Text"), control.Float("MaxW"), size);
    AddAt(*m_page, AutoUiCreateText(text, control.Tint(control.Color()), size), place, z,
          control.Point("AnchorX", "AnchorY"));
}

void PageBuilder::AddCaption(const Control& control, int z) {
    if (control.HasText("Text")) AutoUiAddControlLabel(control, control.PlaceOf("Label"), z);
}

void PageBuilder::AddButton(const Control& control, Button* button, int tag, Vec2 place) {
    if (!AddAt(*m_buttons, button, place)) return;
    button->setTag(tag);
    button->setName(control.name());
    button->setEnabled(!control.disabled);
}

AutoTap PageBuilder::Calling(AutoAction action) const {
    if (action == AutoAction::None) return {};
    return [onAction = m_owner.onAction, action](Node& sender) { onAction(action, sender); };
}

// --- Texts, switches and buttons -------------------------------------------------------------------------------------

void PageBuilder::AddRuleEditor(const Control& control) {
    AddAt(*m_page, ZqRuAutoAttributeEditor::create(m_owner.core, control.size().width), control.place, 5, kByCorner);
}

void PageBuilder::AddLabel(const Control& control) { AutoUiAddControlLabel(control, control.place, 3); }

static Texture* CheckBoxPicture(bool on, bool disabled) {
    if (IsAutoStyleA()) return textures().load(StyleAPicture(on ? "checkbox_on" : "checkbox_off"));
    return AutoUiTexture(kAutoMain.Text("CheckboxSpr"), !on ? 0 : disabled ? 2 : 1);
}

void PageBuilder::AddToggle(const Control& control) {
    const int id = ZqRuAutoToggleIdForKey(control.Text("Binding"));
    const auto flip = [onToggle = m_owner.onToggle, id](Node&) { onToggle(id); };
    if (!control.disabled)
        AddAt(*m_buttons, AutoUiCreateHitItem(control.SizeOf("HitW", "HitH"), flip), control.PlaceOf("Hit"))
            ->setTag(id);

    auto* const box = Button::create();
    box->setTextures(CheckBoxPicture(ruAutoToggleState(id), control.disabled));
    box->setColor(control.Tint({}));
    box->setScale(std::max(kAutoMain.Float("CheckboxScale"), 0.1f));
    box->onClick(flip);
    AddButton(control, box, id, control.place);
    AddCaption(control);
}

void PageBuilder::AddEdit(const Control& control) {
    const bool isNumber = control.Text("Type") == "Number";
    const std::string key = control.Text("Binding");
    EditBox* const box = AutoUiCreateEdit(isNumber ? EditBox::Mode::Numeric : EditBox::Mode::SingleLine,
                                          control.Text("Placeholder", 127), control.Int("MaxLength"), control.size());
    box->setName(control.name());
    const auto range =
        isNumber ? std::optional(EditBindings::Range{control.Int("Min"), control.Int("Max")}) : std::nullopt;
    if (!m_owner.edits.ruAutoBindManifestEdit(key, *box, m_owner.core.Settings(), range)) return;
    box->setFont(AutoUiFontName(), AutoUiEditFontSize(control.Int("FontSize")), control.Color("Text"));
    box->setEnabled(!control.disabled);
    AddAt(*m_page, box, control.place, 5);
    if (key != kPartyNameInput) return;

    // A tap on this box offers the players nearby; a button of its own opens it for typing.
    box->setTouch(false);
    Button* const cover = AutoUiCreateHitItem(control.size(), Calling(AutoAction::ChoosePartyName));
    AddButton(control, cover, static_cast<int>(AutoAction::ChoosePartyName), control.place);
    cover->setName("party.select_name");
}

void PageBuilder::AddAction(const Control& control) {
    const AutoAction action = ZqRuAutoActionIdForKey(control.Text("Action"));
    AddButton(control, AutoUiCreateSkinButton("tab", control.size(), Calling(action)), static_cast<int>(action),
              control.place);
    AddCaption(control, 4);
}

// --- Lists -----------------------------------------------------------------------------------------------------------

static AutoRowLook ListRowLook(const AutoSection& list, bool selected) {
    return {.size = list.SizeOf("W", "RowH"),
            .normal = selected ? list.Color("SelectedBg", {145, 92, 45}) : list.Color("RowBg", {28, 28, 28}),
            .pressed = selected ? Color{180, 122, 66} : Color{72, 55, 38},
            .text = list.Color(selected ? "SelectedText" : "RowText"),
            .fontSize = list.Float("ValueFontSize", AutoContentFontSize())};
}

void PageBuilder::AddList(const Control& control) {
    const AutoProvider provider = *AutoProviderOf(control.Text("Provider"));
    const std::vector<std::string> texts = AutoListTexts(provider, m_owner.core.Settings());
    const int count = static_cast<int>(texts.size());
    int& selected = provider == AutoProvider::Route ? m_owner.selected.routePoint : m_owner.selected.partyName;
    selected = SelectedOf(selected, texts.size());

    const Color shade{0, 0, 0, Opacity(control.Int("ListBgOpacity", 215))};
    AddAt(*m_page, ColorLayer::create(shade, control.size()), control.place, 1, kByCorner);
    const bool scrolls = control.size().height < control.Float("RowH") * static_cast<float>(count);
    ListView* const list = AddAt(*m_page, AutoBarList(control.size(), 2, scrolls), control.place, 4, kByCorner);
    list->setName(control.name());

    const auto addRow = [&](const std::string& text, bool isSelected, std::function<void()> onTap) {
        list->append(AutoRowButton(AutoUiCutText(text, control.Int("MaxChars")), ListRowLook(control, isSelected),
                                   std::move(onTap)));
    };
    if (count == 0) addRow(control.Text("EmptyText", 127), false, {});
    for (int row = 0; row < count; row++)
        addRow(std::to_string(row + 1) + ". " + texts[row], row == selected,
               [&selected, row, tell = m_owner.onSelection] {
                   selected = row;
                   tell();
               });
    if (scrolls) ScrollToRow(*list, selected);
}

// --- Fields that show a choice ---------------------------------------------------------------------------------------

void PageBuilder::AddSelect(const Control& control) {
    const auto provider = AutoProviderOf(control.Provider());
    const AutoAction action = control.Text("Type") == "Select"         ? ZqRuAutoActionIdForKey(control.Text("Action"))
                              : provider == AutoProvider::LifeMedicine ? AutoAction::ChooseLifeMedicine
                                                                       : AutoAction::ChooseManaMedicine;
    AddField(control,
             {provider ? AutoProviderValueText(*provider, control, m_owner.core.Settings()) : control.Text("Value"),
              static_cast<int>(action), Calling(action)});
}

void PageBuilder::AddSkillSelect(const Control& control) {
    const int slot = ZqRuAutoSkillSlotForName(control.Text("Slot"));
    AddField(control, {ruAutoGetSkillIdForSlot(slot) > 0 ? ruAutoGetSkillSlotDisplayText(slot) : "",
                       AutoTag::FirstSkillSlot + slot,
                       [onSkillSlot = m_owner.onSkillSlot, slot](Node& sender) { onSkillSlot(slot, sender); }});
}

static NineSlice* FieldPicture(Texture* texture, Size size) {
    NineSlice* const picture = NineSlice::create(texture);
    if (picture) picture->setContentSize(size);
    return picture;
}

void PageBuilder::AddField(const Control& control, const Field& field) {
    AddCaption(control);
    const Size size = control.size();
    if (Node* const box = AddAt(*m_page, FieldPicture(AutoUiTexture(kAutoMain.Text("InputBg")), size),
                                control.PlaceOf("Box"), 1, kByCorner))
        box->setOpacity(Opacity(control.Int(control.disabled ? "DisabledBoxOpacity" : "BoxOpacity")));
    if (IsAutoStyleA())
        AddAt(*m_page, FieldPicture(textures().load(StyleAPicture("input")), size), control.place, 2, kByLeftEdge);

    const std::string value =
        !field.value.empty() ? field.value : control.Text(control.HasText("EmptyText") ? "EmptyText" : "Value");
    AddAt(*m_page,
          AutoUiCreateText(AutoUiCutText(value, control.Int("MaxChars")), control.Tint(control.Color()),
                           control.Float("ValueFontSize")),
          control.PlaceOf("Value"), 3, kByLeftEdge)
        ->setName(control.name() + ":value");

    Texture* const arrow = control.Int("ShowArrow") ? AutoUiTexture(kAutoMain.Text("OpenListSpr")) : nullptr;
    if (arrow) AddAt(*m_page, Sprite::create(arrow), control.PlaceOf("Arrow"), 3)->setColor(control.Tint({}));
    if (field.tap && !control.disabled)
        AddButton(control, AutoUiCreateHitItem(control.SizeOf("HitW", "HitH"), field.tap), field.tag,
                  control.PlaceOf("Hit"));
}
