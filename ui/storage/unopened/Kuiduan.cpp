// Nothing calls these yet.

#include "ui/storage/unopened/Kuiduan.h"

#include "base/ClientState.h"
#include "base/text/Literals.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "engine/widget/EditBox.h"
#include "game/ButtonClick.h"
#include "ui/common/Buttons.h"

using namespace engine;
using TextColor::kYellow;

// Shows what forging one kind of equipment costs at a typed level, and asks the core for it. init
// builds the cost captions first, then loads the cost table and adds the fields that depend on it.
// Typing in the level field runs ShowCosts, which reads the table through Level; the forge button
// sends the kind and that same Level.
static constexpr std::string_view kTitles[] = {
    "Label_Weapon_Forging",   "Label_AmKhi_Forging",  "Label_Clothes_Forging", "Label_Ring_Forging",
    "Label_Necklace_Forging", "Label_Boots_Forging",  "Label_Belt_Forging",    "Label_Head_Forging",
    "Label_Cuff_Forging",     "Label_Pendant_Forging"};
static constexpr int kLevels = 10;

Kuiduan* Kuiduan::create(int kind, OnClose onClose) { return make<Kuiduan>(kind, std::move(onClose)); }

bool Kuiduan::init(int kind, OnClose onClose) {
    Sprite* const overlay = SprPicture(Gbk("\\spr\\Ui4\\主界面\\锻造\\覆盖底板.spr"));
    // The overlay is tested first, so a missing picture of either sort fails before the window is
    // set up.
    if (!overlay || !GameWindow::init(SprPicture(Gbk("\\spr\\Ui4\\主界面\\密码相关\\修改密码.spr")),
                                      {.claims = Claims::Everything, .dragBy = DragBy::Frame}, std::move(onClose)))
        return false;
    m_kind = kind;
    PlaceFrame(screen().visible.center() + Vec2{-frameSize().width, frameSize().height / 2});
    overlay->setAnchor({0, 0});
    overlay->setPosition(4, 40);
    frame().add(overlay);

    // Must come before addDialogData, whose ShowCosts writes into the captions made here.
    AddCosts();
    AddButtons();
    // When the table does not load, the window still opens, with a notice, costs of 0 and no title
    // or fields.
    if (m_costs.Load("\\settings\\duanzhao.txt"))
        addDialogData();
    else
        RefuseInBox("G_TEXT_WRONG_VERSION");
    return true;
}

void Kuiduan::addDialogData() {
    const auto [width, height] = frameSize();
    // A kind outside the ten titles, such as -1 or 10, gets an empty title instead of reading past
    // the array.
    const std::string title = m_kind >= 0 && m_kind < std::ssize(kTitles) ? KeyText(kTitles[m_kind]) : "";
    AddCaption(
        frame(),
        {.name = "title", .place = {width / 2, height - 20}, .color = kYellow, .text = title, .anchor = {0.5f, 0}});
    AddField("Label_5_Elements", 45, "1")->setName("series");  // neither costs nor check depend on it
    m_level = AddField("Label_Level", 75, "10");
    m_level->setName("level");
    m_level->onChange([this](EditBox&, const std::string&) { ShowCosts(); });
    ShowCosts();
}

EditBox* Kuiduan::AddField(std::string_view key, float belowTop, std::string_view placeholder) {
    const Vec2 corner{10, frameSize().height - belowTop};
    const Node* const label = AddCaption(frame(), {.name = key,
                                                   .place = corner,
                                                   .size = 12,
                                                   .color = kYellow,
                                                   .text = KeyText(key),
                                                   .anchor = Caption::kLowerLeft});
    auto* const field = EditBox::create({30, 24}, "ui/editbg.png");
    field->setFont(_language_FontPath, 16, kYellow);
    // Two digits are enough for the highest level, 10; Level deals with numbers beyond it, such as
    // 57.
    field->setMaxLength(2);
    field->setMode(EditBox::Mode::Numeric);
    field->setPlaceholder(placeholder);
    field->setAnchor(Caption::kLeft);
    // Placed from the label's right edge, so a longer translation pushes the field along rather
    // than running under it.
    field->setPosition(label->bounds().right() + 10, corner.y + 5);
    frame().add(field, 1);
    return field;
}

void Kuiduan::AddCosts() {
    const auto [width, height] = frameSize();
    Sprite* const picture = SprPicture(Gbk("\\spr\\Ui3\\签到\\物品框.spr"));
    const Size size = picture ? picture->contentSize() : Size{};
    // Centred across the window, with its lower edge half a picture above the middle: in a window
    // of 200 by 300, a picture of 40 by 40 has its corner at (80, 170) and its centre at (100,
    // 190). Without the picture the size is zero, and the captions gather round the window's
    // middle.
    const Rect box{{(width - size.width) / 2, (height + size.height) / 2}, size};
    for (Sprite* const part : {picture, SprPicture("\\spr\\item\\equip\\brokenequip.spr")}) {
        if (part) part->setPosition(box.center());
        frame().add(part);
    }
    // Captions hang from the lower edge of the box, so they follow the picture's size.
    const auto below = [&](std::string_view name, float distance) {
        return AddCaption(frame(),
                          {.name = name, .place = {width / 2, box.bottom() - distance}, .size = 12, .color = kYellow});
    };
    m_pieces =
        AddCaption(frame(), {.name = "pieces", .place = {box.right(), box.bottom()}, .text = "0", .anchor = {0.5f, 0}});
    below("broken", 20)->Show(KeyText("Label_Item_Broken"));
    m_money = below("cost", 40);
    m_money->Show(KeyText("Label_Need_Money") + " 0");
}

void Kuiduan::AddButtons() {
    const auto [width, height] = frameSize();
    AddCloseButton(Gbk("\\spr\\Ui4\\common\\关闭.spr"), {width - 15, height - 15});
    MenuItem* const forge = AddButton(
        WindowButton(Gbk("\\spr\\Ui4\\common\\大按钮二字.spr"), [this] { okCallBackFunc(); }), {width / 2, 20});
    if (!forge) return;
    forge->setName("forge");
    SetButtonCaption(*forge, KeyText("Label_Forging"), 16, {0, 0, 0});
}

// --- Costs -----------------------------------------------------------------------------------------------------------

int Kuiduan::Level() const {
    // Before the field exists, and for numbers outside 1 to 10, the level is 1: a typed 10 stays
    // 10, while 0 and 11 both become 1.
    const int typed = m_level ? TypedNumber(m_level->text()) : 0;
    return typed >= 1 && typed <= kLevels ? typed : 1;
}

/// The table has a row for each kind, and from column 5 on one for each level: "pieces|money".
void Kuiduan::ShowCosts() {
    std::array<int, 2> cost{};
    // Kind 0 at level 1 is row 2, column 5; kind 9 at level 10 is row 11, column 14. The kind is
    // widened first so that adding 2 cannot overflow an int.
    m_costs.GetInt2(int64_t{m_kind} + 2, Level() + 4, cost);
    m_pieces->Show(cost[0]);
    m_money->Show(KeyText("Label_Need_Money") + " " + std::to_string(cost[1]));
}

void Kuiduan::okCallBackFunc() {
    PlayClick();
    // The window closes only if the core accepts; after a refusal it stays open with the typed
    // level.
    if (g_pCoreShell && g_pCoreShell->OperationRequest(OperationKind::ForgeItem{m_kind, Level()})) buttonCallBackFunc();
}
