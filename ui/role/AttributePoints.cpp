/*
 * Lets the player put points into an attribute, from the touch to the request. AddTo lays a faint
 * touch area and a plus button at the label of each attribute, and both lead to AddPointCallBack,
 * which opens a number box on the sheet. What is typed there goes to DoAddPointCallback, which
 * checks it against the limits and asks the core. The buttons and the box keep a pointer to this
 * object, so it must stay where it is for as long as they can call back.
 */
#include "ui/role/AttributePoints.h"

#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/shell/SystemMessage.h"
#include "ui/common/Buttons.h"
#include "ui/common/KuigetStringVN.h"
#include "ui/role/RoleFigures.h"

using namespace engine;

namespace {

// clang-format off
constexpr struct {
    // The touch area and the plus of one attribute share this tag, which is possible because they
    // have different parents.
    int tag;
    PlayerAttribute attribute;
    // The label is the name under which RoleFigures knows the place of the figure, so the two must
    // agree.
    std::string_view promptKey, label;
} l_AttributeButtonKind[] = {
    {1, PlayerAttribute::Strength,  "ROLE_STATE_STRENGTH", "role-strength-value"},
    {2, PlayerAttribute::Vitality,  "ROLE_STATE_VITALITY", "role-vitality-value"},
    {3, PlayerAttribute::Dexterity, "ROLE_STATE_DEXTERIT", "role-dexterity-value"},  // so the string tables spell it
    {4, PlayerAttribute::Energy,    "ROLE_STATE_ENERGY",   "role-energy-value"},
};
// clang-format on

constexpr Vec2 kAreaFromLabel{0, 2}, kPlusFromLabel{30, 0};
constexpr float kPlusScale = 0.9f;
constexpr int kMenuZ = 20, kInputTag = 1005, kInputZ = 8;
// The first limits the length of what is typed, the second the value, which is checked only after
// the box has been confirmed.
constexpr int kMostDigits = 10, kMostAtOnce = 250;

/// All but invisible. It acts as soon as a finger comes down.
Button* TouchArea(ButtonAction action) {
    auto* const area = Button::create({"ui/textbg.png", "ui/state/life_pk.png", "ui/state/life_bg.png"});
    area->setOpacity(5);
    area->setNineSlice(true);
    area->setContentSize({62, 19});
    area->onTouch([action = std::move(action)](Widget&, TouchPhase phase, const Touch&) {
        if (phase == TouchPhase::Began) action();
    });
    return area;
}

void Refuse(std::string_view key) { ccMessageBox_new(KeyText(key), KeyText("G_TITLE_NOTIFY")); }

}  // namespace

void AttributePoints::AddTo(Node& controls, const RoleFigures& figures) {
    auto* const menu = Menu::create();
    controls.add(menu, kMenuZ, "role-attribute-buttons");
    for (const auto& row : l_AttributeButtonKind) {
        // The row is held by reference, which is sound because the table lives as long as the
        // program.
        const auto ask = [this, &row] { AddPointCallBack(row.attribute, row.promptKey); };
        const Vec2 label = figures.PlaceOf(row.label);

        Button* const area = TouchArea(ask);
        area->setPosition(label + kAreaFromLabel);
        controls.add(area, 0, row.tag);

        // Without its picture the plus is left out, and the area alone still opens the box.
        if (MenuItem* const plus = ZqCreatePlusButton(ask, kPlusScale)) {
            plus->setPosition(label + kPlusFromLabel);
            menu->add(plus, 0, row.tag);
        }
    }
}

void AttributePoints::AddPointCallBack(PlayerAttribute attribute, std::string_view promptKey) {
    // A second touch while the box is open must not replace what the player is typing.
    if (m_sheet.IsDialogOpen(kInputTag)) return;
    const InputRequest request{.title = KeyText(promptKey),
                               .minimum = 1,
                               .maximum = kMostDigits,
                               .kind = InputRequest::kNumber,
                               .mode = InputMode::Local};
    const auto onInput = [this, attribute](const std::optional<std::string>& typed) {
        // Nothing typed means that the player gave up, and no message follows.
        if (typed) DoAddPointCallback(attribute, TypedNumber(*typed));
    };
    m_sheet.OpenDialog(kInputTag, KuigetStringVN::create(request, onInput), kInputZ);
}

void AttributePoints::DoAddPointCallback(PlayerAttribute attribute, int points) const {
    // The order decides the message. With 100 points left, 300 is refused for exceeding 250 and
    // 200 for exceeding what is left, while 100 goes through.
    if (points > kMostAtOnce) return Refuse("ROLE_STATE_INVALID_ADDPOINT");
    if (points > m_unspent) return Refuse("ROLE_STATE_INVALID_OVERPOINT");
    // m_unspent is not lowered here. It keeps its value until SetUnspent is called again.
    if (g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::AddAttributePoint{attribute, points});
}
