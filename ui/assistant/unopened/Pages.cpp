// Nothing calls these yet.

#include "ui/assistant/unopened/Pages.h"

#include "assistant/nav/WalkState.h"
#include "base/ClientState.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ListView.h"
#include "engine/widget/Switch.h"
#include "game/KgameWorldVN.h"
#include "game/windows/WindowRegistry.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/common/GameWindow.h"

#include <algorithm>

using namespace engine;

namespace earlier {

// Builds the tabbed pages of settings and writes every change into State::values, where the rest
// of the assistant reads it. init makes the pages and tabs; after that, AddSwitch, AddBox and
// AddComboBox can place controls, each filed under its key. Switches report through valueChanged,
// which also passes some of them on to the game and keeps the ways of moving exclusive. Boxes and
// drop-downs write their text directly.
static constexpr Vec2 kFirstTab{60, 520}, kTabStep{110, 0};
static constexpr ButtonSkin kOption{"ui/selects/list_item.png", "ui/selects/item_sel.png", {250, 28}, 15, {}, true};
static constexpr float kOptionPitch = 32, kListLift = 64;
static constexpr size_t kMostOptionsShown = 5;
static constexpr int kTabsTag = 1001, kListZ = 1000;

// From the names that the drop-downs go by to the keys of the settings, which differ in spelling.
static constexpr std::pair<std::string_view, std::string_view> kBindings[] = {
    {"blood", "KindBlood"},
    {"mana", "KindMana"},
    {"antidote", "KindAntidote"},
    {"xaphu", "XaPhu"},
    {"respos", "FullRespos"},
    {"horseauto1", "HorseAuto"},
    {"selfpk", "SelfPK"},
    {"follow", "Follow"},
    {"autoinvite", "AutoInvite"},
    {"AutoAccept", "AutoAccept"},
    {"PickUpEquip", "PickUpEquip"},
    {"KeepLevel", "KeepLevel"},
    {"NumAttribute", "NumAttribute"},
};

/// By the number of the mode. One of them is on at most.
static constexpr std::string_view kMovementSwitches[] = {"IsMoveRand", "IsXiTong", "IsMoveRoute", "IsMoveMap"};
static constexpr OperationKind::AutoOption kKillWhileMoving{28};

static std::string TabSprite(int page) { return FormatText("ui\\auto\\page_%d.spr", page); }

Pages* Pages::create(State& state) { return make<Pages>(state); }

// The last step shows page 1. It must come after the loop, because touchPageBtnEvent goes through
// all five pages and would meet null pointers before that.
bool Pages::init(State& state) {
    if (!Layer::init()) return false;
    m_state = &state;
    Menu* const tabs = Menu::create();
    add(tabs, 0, kTabsTag);
    for (int page = 1; page <= kPages; page++) {
        add(m_pages[page - 1] = Node::create());
        MenuItem* const tab = WindowButton(TabSprite(page), [=, this] { touchPageBtnEvent(page); });
        if (tab) tab->setPosition(kFirstTab + kTabStep * (page - 1));
        tabs->add(m_tabs[page - 1] = tab, 0, page);
    }
    touchPageBtnEvent(1);
    return true;
}

// Exactly one page is visible afterwards, if the number is from 1 to 5. The shown page's tab gets
// picture 1 of its sprite, the others picture 0.
void Pages::touchPageBtnEvent(int shown) {
    for (int page = 1; page <= kPages; page++) {
        Page(page).setVisible(page == shown);
        if (MenuItem* const tab = m_tabs[page - 1]) tab->setNormal(SprPicture(TabSprite(page), page == shown));
    }
}

engine::Switch* Pages::AddSwitch(std::string_view key, Vec2 middle) {
    // A key that is not in Settings() gets no switch, so callers must expect null. A setting whose
    // page is 0 is put on the layer itself and stays visible whichever tab is chosen.
    const auto setting = std::ranges::find(Settings(), key, &Setting::key);
    if (setting == Settings().end()) return nullptr;
    auto* const control = engine::Switch::create({});
    control->setContentSize({48, 24});
    control->setPosition(middle);
    control->setOn(m_state->IsOn(key));
    // Connected after setOn, so that showing the stored value cannot count as a change by the
    // player. The handler keeps the key from the settings table, since the caller's view may not
    // outlive this call.
    control->onChange([this, key = setting->key](engine::Switch&, bool on) { valueChanged(key, on); });
    (setting->page ? Page(setting->page) : *this).add(control, 0, key);
    return control;
}

void Pages::valueChanged(std::string_view key, bool on) {
    using namespace OperationKind;
    // Stored as "1" or "0" before the test for the shell, so the setting is kept even when there
    // is no game to tell.
    m_state->values[std::string(key)] = std::to_string(on);
    if (!g_pCoreShell || !g_GameWorld) return;
    if (key == "IsOpenZhanDou") g_GameWorld->windows().SetOpen(WorldWindowTag::AutoPlay, on);
    if (key == "IsKillWhileMove") g_pCoreShell->OperationRequest(SetAutoOption{kKillWhileMoving, on});

    const auto mode = std::ranges::find(kMovementSwitches, key);
    // Switching a way of moving off ends here: the other ways stay as they are and no new mode is
    // sent.
    if (!on || mode == std::end(kMovementSwitches)) return;
    ResetAuto();
    // Rewrites all four values, and the switches on page 2 that exist, so that the chosen one
    // alone is on.
    for (const std::string_view other : kMovementSwitches) {
        m_state->values[std::string(other)] = std::to_string(other == key);
        if (auto* const control = Page(2).child<engine::Switch>(other)) control->setOn(other == key);
    }
    // The position in kMovementSwitches is the number of the mode, IsMoveRand being 0 and
    // IsMoveMap 3, so the order of that table must not change.
    g_pCoreShell->OperationRequest(SetAutoOption{AutoOption::MovementMode, int(mode - kMovementSwitches)});
}

void Pages::AddBox(int page, std::string_view key, Rect place) {
    EditBox* const box = EditBox::create(place.size, "ui/editbg.png");
    box->setFont(kTypingFont, 14);
    box->setMode(EditBox::Mode::SingleLine);
    box->setText(m_state->Text(key));
    box->setPosition(place.center());
    // The key is copied into a string because the handler outlives the caller's view. Each edit is
    // stored as typed, without a check.
    box->onChange([this, key = std::string(key)](EditBox&, const std::string& text) { m_state->values[key] = text; });
    Page(page).add(box, 0, key);
}

Node* Pages::AddComboBox(Node& layer, std::span<const std::string> options, Size size, Vec2 left,
                         std::string_view caption, std::string_view binding) {
    // Three options give a height of 96 and a list placed at -32 from `left`; eight give 160, the
    // height of five, and the rest must be scrolled to.
    const float height = std::min(options.size(), kMostOptionsShown) * kOptionPitch;
    ListView* const list = ListView::create({kOption.size.width, height});
    list->setGap(kOptionPitch - kOption.size.height);
    list->setAnchor(Caption::kLeft);
    list->setPosition(left + Vec2{0, kListLift - height});
    list->setVisible(false);
    // The list belongs to the whole layer and not to `layer`, with a high z, so that it covers the
    // controls below it when open.
    add(list, kListZ, std::string(binding) + " options");

    const ButtonSkin skin{"ui/selects/btn_sel.png", "ui/selects/btn_sel.png", size, kOption.fontSize, {}, true};
    // The handler holds a bare pointer to the list, as the options do to the head, so neither may
    // be removed without the other.
    Button* const head = CaptionedWidget(caption, skin, [list] { list->setVisible(!list->isVisible()); });
    head->setAnchor(Caption::kLeft);
    head->setPosition(left);
    layer.add(head, 0, binding);

    // Points into a static table, so the handlers can keep it. If the name is not found, it equals
    // the end and choosing an option stores nothing.
    const auto bound = std::ranges::find(kBindings, binding, [](const auto& row) { return row.first; });
    for (const std::string& option : options)
        list->append(CaptionedWidget(option, kOption, [=, this] {
            SetButtonCaption(*head, option, kOption.fontSize);
            if (bound != std::end(kBindings)) m_state->values[std::string(bound->second)] = option;
            list->setVisible(false);
        }));
    return head;
}

}  // namespace earlier
