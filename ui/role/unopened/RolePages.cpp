// Nothing calls these yet.

#include "ui/role/unopened/RolePages.h"

#include "base/ClientState.h"
#include "base/text/Literals.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "engine/widget/EditBox.h"
#include "ui/common/Buttons.h"
#include "ui/item/ItemActions.h"
#include "ui/item/KuiItemdescVN.h"
#include "ui/role/unopened/MeridianPage.h"

#include <cmath>
#include <numeric>

using namespace engine;

namespace {

std::string Picture(const std::string& name) { return Gbk("\\Spr\\UI3\\" + name + ".spr"); }

const std::string kTab = Picture("状态与装备\\分页");
constexpr std::string_view kPageKeys[] = {"Label_Attribute", "Label_Equipment", "Label_Meridians", "Label_Title"};
constexpr int kEquipmentPage = 1, kUsualPages = 2;

// clang-format off
constexpr EquipBox l_RoleEquipBoxes[] = {
    // slot key     cells   x    y
    { 0, "Cap",      2, 2, 119,  51}, { 4, "Cloth",  2, 3, 119, 111}, { 5, "Sash",   2, 1, 119, 199},
    { 1, "Weapon",   2, 4, 217, 122}, { 9, "Shoes",  2, 2, 217, 239}, { 3, "Bangle", 1, 2,  46,  95},
    { 2, "Necklace", 2, 1, 218,  83}, { 6, "Ring1",  1, 1,  46, 153}, { 7, "Ring2",  1, 1,  46, 183},
    { 8, "Pendant",  1, 2,  46, 216}, {10, "Horse",  2, 3, 119, 240}, {11, "Mask",   1, 1,  46,  51},
    {12, "Mantle",   1, 1,  46, 305}, {13, "Signet", 1, 1, 213, 297}, {14, "Shipin", 1, 1, 247, 297},
};
// clang-format on

/// The boxes for points stand beside these figures.
constexpr std::pair<PlayerAttribute, std::string_view> kAttributes[] = {
    {PlayerAttribute::Strength, "role-strength-value"},
    {PlayerAttribute::Vitality, "role-vitality-value"},
    {PlayerAttribute::Dexterity, "role-dexterity-value"},
    {PlayerAttribute::Energy, "role-energy-value"}};
constexpr int kMostAtOnce = 10;

constexpr Vec2 kVipBarCorner{90, 42};
constexpr Caption kVipCaptions[] = {{.name = "vip level", .place = {50, 48}, .size = 12},
                                    {.name = "vip share", .place = {160, 48}, .size = 12}};
constexpr int kVipTask = 19, kUsualVipSpan = 1'000'000;

Sprite* AddPicture(Node& page, const std::string& sprite, Vec2 corner, int z) {
    Sprite* const picture = SprPicture(sprite);
    if (!picture) return nullptr;
    picture->setAnchor({0, 0});
    picture->setPosition(corner);
    page.add(picture, z);
    return picture;
}

void AddPageButton(Node& page, std::string_view name, MenuItem* button, Vec2 middle) {
    if (!button) return;
    button->setName(name);
    button->setPosition(middle);
    page.add(Menu::create({button}), 4);
}

}  // namespace

RolePages* RolePages::create(OnClose onClose, bool allPages) { return make<RolePages>(std::move(onClose), allPages); }

bool RolePages::init(OnClose onClose, bool allPages) {
    Sprite* const picture = SprPicture(Picture("状态与装备\\角色信息底图"));
    if (!g_pCoreShell || !GameWindow::init(picture, {.dragBy = DragBy::Frame}, std::move(onClose))) return false;
    PlaceFrame({screen().visible.left() + 250, screen().visible.center().y + 30});
    AddCloseButton("\\spr\\Ui3\\activityguide\\closebutton.spr", {frameSize().width - 15, frameSize().height - 15});

    Node* const pages[] = {MakeAttributePage(), MakeEquipmentPage(),
                           allPages ? MeridianPage::create(frameSize()) : nullptr, nullptr};
    for (int page = 0; page < (allPages ? std::ssize(pages) : kUsualPages); page++) {
        MenuItem* const tab = CaptionedButton(KeyText(kPageKeys[page]), {.normal = kTab, .size = {64, 22}}, {});
        if (AddButton(tab, {45.f + 66 * page, frameSize().height - 36})) tab->setName(kPageKeys[page]);
        frame().add(pages[page]);
        m_tabs.Add(tab, pages[page]);
    }
    m_tabs.Choose(0);
    add(m_ghost = Sprite::create(), 5);
    m_vipTable.Load("\\settings\\rolevip\\rolevipsetting.txt");
    update({});
    setUpdating(true);
    return true;
}

Node* RolePages::MakeAttributePage() {
    Node* const page = Node::create();
    page->setContentSize(frameSize());
    AddPicture(*page, Picture("状态与装备\\属性页面"), {}, -1);
    m_figures.AddTo(*page);
    m_figures.UpdateBaseData(g_pCoreShell->GetGameData(GameDataKind::NpcBaseInfo{}));
    for (size_t i = 0; i < m_pointBoxes.size(); i++) {
        EditBox* const box = m_pointBoxes[i] = EditBox::create({36, 20}, "ui/editbg.png");
        box->setFont(kTypingFont, 16);
        box->setMaxLength(4);
        box->setMode(EditBox::Mode::Numeric);
        box->setPosition(m_figures.PlaceOf(kAttributes[i].second) + Vec2{38, 0});
        page->add(box, 1, FormatText("points %d", i + 1));
    }
    AddPageButton(
        *page, "add points",
        SprButton(Picture("状态与装备\\状态加点按钮改"), [this](MenuItem&) { addCallBackFunc(); }, {1, 2, -1}),
        m_figures.PlaceOf("role-points") + Vec2{38, 0});

    AddPicture(*page, "\\spr\\Ui3\\activityguide\\progressbarback.spr", kVipBarCorner, 0);
    m_vipBar = AddPicture(*page, Picture("主界面\\内力条"), kVipBarCorner, 0);
    m_vipCaptions.AddTo(*page, kVipCaptions);
    return page;
}

Node* RolePages::MakeEquipmentPage() {
    constexpr SprButtonFrames kFrames{.normal = 0, .pressed = 1, .disabled = -1};
    Node* const page = Node::create();
    AddPicture(*page, Picture("状态与装备\\装备页面(男)"), {}, -1);
    m_equipBoxes.emplace(*page,
                         EquipBoxes::Layout{.boxes = l_RoleEquipBoxes, .origin = {0, frameSize().height}, .cell = 27});
    const auto takeOff = [this](MenuItem& button) {
        if (const auto item = TakeChosen(button)) g_pCoreShell->AutoChangeItem(*item);
    };
    const auto repair = [this](MenuItem& button) {
        if (const auto item = TakeChosen(button)) g_pCoreShell->OperationRequest(OperationKind::RepairItem{*item});
    };
    AddPageButton(*page, "take off", SprButton(Picture("主界面\\卸下装备"), takeOff, kFrames), {110, 24});
    AddPageButton(*page, "repair", SprButton(Picture("主界面\\修理装备"), repair, kFrames), {200, 24});
    return page;
}

// --- What it shows ---------------------------------------------------------------------------------------------------

void RolePages::update(Seconds) {
    if (!g_pCoreShell) return;
    m_equipBoxes->Show(g_pCoreShell->GetGameData(GameDataKind::EquippedItems{}));
    m_figures.Show(g_pCoreShell->GetGameData(GameDataKind::PlayerStatus{}));
    m_figures.Show(g_pCoreShell->GetGameData(GameDataKind::PlayerAttributes{}));
    ShowVip();
}

void RolePages::ShowVip() {
    const int level = KPlayerVip().m_nValue;  // no message of the server raises it
    m_vipCaptions["vip level"].Show(level > 0 ? KeyText("Label_Role_VIP") + std::to_string(level) : "");
    if (!m_vipBar || m_vipTable.GetHeight() == 0) return;
    const int span = m_vipTable.GetInteger(level + 2, "LevelExp");
    float share = float(ClientPlayer().m_Task.GetSaveVal(kVipTask)) / (span < 1 ? kUsualVipSpan : span);
    if (share < 0 || share > 1) share = 1;
    m_vipBar->setScale(share, 1);
    m_vipCaptions["vip share"].ShowFormatted("%%%d", std::lround(100 * share));
}

// --- What its buttons do ---------------------------------------------------------------------------------------------

void RolePages::addCallBackFunc() {
    std::array<int, 4> points{};
    for (size_t i = 0; i < points.size(); i++) {
        const std::optional<int> typed = ExactNumber("0" + m_pointBoxes[i]->text());
        if (!typed) return void(RefuseInBox("Input_Invalid_Number"));
        points[i] = *typed;
    }
    if (std::ranges::max(points) > kMostAtOnce) return void(RefuseInBox("ROLE_STATE_INVALID_ADDPOINT"));
    if (std::reduce(points.begin(), points.end()) >
        g_pCoreShell->GetGameData(GameDataKind::PlayerAttributes{}).attributePoints)
        return void(RefuseInBox("ROLE_STATE_INVALID_OVERPOINT"));
    for (size_t i = 0; i < points.size(); i++)
        if (points[i])
            g_pCoreShell->OperationRequest(OperationKind::AddAttributePoint{kAttributes[i].first, points[i]});
}

std::optional<int> RolePages::TakeChosen(Node& button) {
    if (!m_chosen || ItemActions({*m_chosen}).IsGone()) {
        RefuseInBox("Item_Miss_Error");
        return {};
    }
    if (!checkCooldown(button, 2s)) return {};
    return std::exchange(m_chosen, std::nullopt)->obj.id;
}

// --- Touches ---------------------------------------------------------------------------------------------------------

bool RolePages::touchBegan(const Touch& touch) {
    m_gripped = m_tabs.Chosen() == kEquipmentPage ? m_equipBoxes->ObjectAt(touch.point) : std::nullopt;
    return m_gripped || GameWindow::touchBegan(touch);
}

void RolePages::touchMoved(const Touch& touch) {
    if (!m_gripped) return GameWindow::touchMoved(touch);
    m_ghost->setTexture(ItemLook::Picture(Item[m_gripped->obj.id]));
    m_ghost->setPosition(touch.point);
}

void RolePages::touchEnded(const Touch& touch) {
    const std::optional<KUiItemdObject> piece = m_gripped;
    const bool wasDragged = m_ghost->texture();
    touchCancelled(touch);
    if (!piece || ItemActions({*piece}).IsGone()) return;
    if (!wasDragged) {
        m_chosen = m_equipBoxes->Select(touch.start);
        OpenDialog(kItemTooltipTag, KuiItemdesc::create(*piece, {}, ItemTooltipMode::Container), 2);
        return;
    }
    if (frame().hit(touch.point)) return;
    if (g_pCoreShell->GetAutoplayid(true))
        RefuseInBox("Item_Auto_Error");
    else
        g_pCoreShell->AutoChangeItem(piece->obj.id);
}

void RolePages::touchCancelled(const Touch& touch) {
    m_gripped.reset();
    m_ghost->setTexture(nullptr);
    GameWindow::touchCancelled(touch);
}
