/*
 * Puts the own character's sheet together and feeds it from the core. init makes the frame and, if
 * there is a core, lets addDialogData add the parts in an order that matters, as some need the
 * places or figures of earlier ones. From then on the base class calls BreatheUpdateInfo and
 * BreathAttributeUpdate in turn, which pass on fresh status and attributes.
 */
#include "ui/role/KuiRoleStateVN.h"

#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "engine/app/App.h"
#include "ui/common/Buttons.h"

using namespace engine;

namespace {

constexpr std::string_view kFrame = "\\ui\\rolestate\\rolestate.spr", kClose = "\\ui\\common\\btn_close_4.spr",
                           kPortrait = "avatar/0.png";
constexpr float kScale = 0.9f, kLeftMargin = 35, kPortraitScale = 0.8f;

// Named because the switches for the looks are placed by these two boxes as well.
constexpr int kMaskSlot = 11, kMantleSlot = 12;
constexpr float kBoxesBelowTop = 55;  // and they count from the frame's middle to the right

// clang-format off
constexpr EquipBox l_RoleEquipBoxesVN[] = {
    // slot       key         cells   x    y
    {0,           "Cap",      2, 2,   89,  11},
    {4,           "Cloth",    2, 3,   89,  94},
    {5,           "Sash",     2, 1,   89, 212},
    {1,           "Weapon",   2, 4,  201, 106},
    {9,           "Shoes",    2, 2,  201, 260},
    {3,           "Bangle",   1, 2,   14,  71},
    {2,           "Necklace", 2, 1,  201,  60},
    {6,           "Ring1",    1, 1,   14, 150},
    {7,           "Ring2",    1, 1,   14, 190},
    {8,           "Pendant",  1, 2,   14, 237},
    {10,          "Horse",    2, 3,   89, 266},
    {kMaskSlot,   "Mask",     1, 1,   14,  21},
    {kMantleSlot, "Mantle",   1, 1,   14, 339},
    {13,          "Signet",   1, 1,  197, 339},
    {14,          "Shipin",   1, 1,  241, 339},
};

// These count from the close button. None of them does anything.
constexpr Vec2 kPortraitCorner{-267, 268};
// The close button's middle is 24 above the lower edge, so a height of 40 here means 64 in the
// frame.
constexpr struct {
    std::string_view sprite;
    Vec2 middle;
} kLowerButtons[] = {
    {"\\ui\\rolestate\\btn_khoa.spr", { 53, 40}},
    {"\\ui\\rolestate\\btn_dinh.spr", {145, 40}},
    {"\\ui\\rolestate\\btn_thao.spr", {237, 40}},
};
// clang-format on

Vec2 CloseMiddle(Size frame) { return {frame.width / 2, 24}; }

}  // namespace

KuiRoleStateVN* KuiRoleStateVN::create(OnClose onClose) { return make<KuiRoleStateVN>(std::move(onClose)); }

bool KuiRoleStateVN::init(OnClose onClose) {
    const WindowStyle style{.scale = kScale, .backing = true, .dragBy = DragBy::Frame};
    if (!GameWindow::init(SprPicture(kFrame), style, std::move(onClose))) return false;
    const Rect visible = screen().visible;
    // The frame is placed by its middle, so half its width is added: with the screen's left edge
    // at 0 and a width of 400, x is 0 + 35 + 200 = 235.
    PlaceFrame({visible.left() + kLeftMargin + frameSize().width / 2, visible.center().y});
    // Without a core the sheet has only its frame and buttons.
    if (g_pCoreShell) addDialogData();
    AddButtons();
    return true;
}

void KuiRoleStateVN::addDialogData() {
    // A common parent for the controls of m_looks and m_points.
    auto* const controls = Node::create();
    frame().add(controls, 0, "role-controls");

    AddPortrait();
    // Must come before m_looks: equipBoxes() reads an optional that is filled only here.
    AddEquipBoxes(
        {.boxes = l_RoleEquipBoxesVN, .origin = {frameSize().width / 2, frameSize().height - kBoxesBelowTop}});
    m_looks.AddTo(*controls, equipBoxes().PlaceOf(kMaskSlot), equipBoxes().PlaceOf(kMantleSlot));
    m_figures.AddTo(frame());
    m_points.AddTo(*controls, m_figures);

    // The base data is asked for only here, at opening; status and attributes are asked for again
    // in each update.
    m_figures.UpdateBaseData(g_pCoreShell->GetGameData(GameDataKind::NpcBaseInfo{}));
    update({});  // the first picture is drawn before the first update
}

void KuiRoleStateVN::AddPortrait() {
    // A menu item whose callback is empty, so a tap on the portrait has no effect.
    auto* const portrait = MenuItem::create(kPortrait, kPortrait, "", [](MenuItem&) {});
    portrait->setName("portrait");
    portrait->setAnchor({0, 0});
    portrait->setScale(kPortraitScale);
    // With the close button's middle at height 24, the portrait's lower left corner lies at 24 +
    // 268 = 292, and 267 to the left of the frame's middle.
    AddButton(portrait, CloseMiddle(frameSize()) + kPortraitCorner);
}

void KuiRoleStateVN::AddButtons() {
    const Vec2 close = CloseMiddle(frameSize());
    AddCloseButton(kClose, close);
    for (const auto& [sprite, middle] : kLowerButtons) AddButton(WindowButton(sprite, {}), close + middle);
}

void KuiRoleStateVN::BreatheUpdateInfo() {
    m_looks.SyncVisualCheckBoxes();
    m_figures.Show(g_pCoreShell->GetGameData(GameDataKind::PlayerStatus{}));
}

void KuiRoleStateVN::BreathAttributeUpdate() {
    // Asked for once and used twice, so that the figures and the unspent points come from the same
    // answer.
    const auto attributes = g_pCoreShell->GetGameData(GameDataKind::PlayerAttributes{});
    m_figures.Show(attributes);
    m_points.SetUnspent(attributes.attributePoints);
}
