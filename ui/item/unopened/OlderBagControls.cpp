// Nothing calls these yet.

#include "ui/item/unopened/OlderBagControls.h"

#include "base/text/Literals.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "scene/sound/UiSounds.h"
#include "ui/item/KuigetMoney.h"
#include "ui/item/unopened/KuiBtnControl.h"

using namespace engine;

static const std::string kFrame = Gbk("\\spr\\Ui3\\道具\\道具面板3.spr"),
                         kClose = Gbk("\\spr\\Ui3\\道具\\道具－关闭.spr"),
                         kArrange = Gbk("\\spr\\Ui3\\主界面\\图标\\zenglibtn.spr"),
                         kQuickBar = Gbk("\\spr\\Ui3\\主界面\\图标\\快捷栏.spr"),
                         kSaveMoney = Gbk("\\spr\\Ui3\\道具\\道具－存钱.spr");
static constexpr float kAboveMiddle = 30, kButtonsY = 45;
static constexpr Vec2 kArrangeAt{0, 28}, kQuickBarAt{56, 68};  // from the close button
// ShowMoney finds these by name, so a name changed here must change there too.
static constexpr Caption kCaptions[] = {
    {.name = "money", .place = {60, 128}, .anchor = Caption::kLowerLeft},
    {.name = "coins", .place = {60, 105}, .anchor = Caption::kLowerLeft},
    {.name = "task value", .place = {60, 88}, .anchor = Caption::kLowerLeft},
};
static constexpr int kShownTask = 192;

// The picture and the core are checked before the window is set up, so a failure leaves nothing
// half built. The captions must be added before ShowMoney, which writes into them.
bool OlderBagControls::InitWindow(OnClose onClose) {
    Sprite* const picture = SprPicture(kFrame);
    if (!picture || !g_pCoreShell) return false;
    const WindowStyle style{.offset = {picture->contentSize().width / 2, kAboveMiddle}, .dragBy = DragBy::Frame};
    if (!m_bag.GameWindow::init(picture, style, std::move(onClose))) return false;
    m_captions.AddTo(*picture, kCaptions);
    ShowMoney();
    return true;
}

void OlderBagControls::AddControls(std::function<void(Node&)> arrange) {
    constexpr SprButtonFrames kFrames{.normal = 0, .pressed = 1, .disabled = -1};
    MenuItem* const close = WindowButton(kClose, [this] { m_bag.buttonCallBackFunc(); });
    MenuItem* const tidy = SprButton(kArrange, std::move(arrange), kFrames);
    MenuItem* const quickBar = SprButton(
        kQuickBar,
        [this](MenuItem& button) {
            // The sound answers the press itself, and is heard even when MoveChosen then refuses.
            UiSoundPlay_Ui(UI_SOUND_INDEX_UI::SlotAssign);
            MoveChosen(button, room_immediacy);
        },
        kFrames);
    MenuItem* const saveMoney = WindowButton(kSaveMoney, [this] {
        m_bag.OpenDialog(KuigetMoney::kDialogTag, KuigetMoney::create(KuigetMoney::Direction::ToStorage), 2);
    });
    // All four are made before the first is added, so a missing picture cannot leave a partial
    // row. The column is not made then either, and m_buttonPanel stays null, which is why the
    // methods below ask for it.
    if (!close || !tidy || !quickBar || !saveMoney) return;

    const auto [width, height] = m_bag.frameSize();
    // The close button is the base for the others. In a frame 320 wide it sits at 160, 45, the
    // arrange button at 160, 73 and the quick bar button at 216, 113. The last one is moved left
    // by its own width and 5 more.
    const Vec2 base{width / 2, kButtonsY};
    m_bag.AddButton(close, base)->setName("close");
    m_bag.AddButton(tidy, base + kArrangeAt)->setName("arrange");
    m_bag.AddButton(quickBar, base + kQuickBarAt)->setName("quick bar");
    m_bag.AddButton(saveMoney, base - Vec2{5 + saveMoney->contentSize().width, 0})->setName("save money");
    // The column starts 15 inside the right edge and, being 42 wide, reaches 27 beyond it. In a
    // frame 480 high it runs from 110 to 390.
    m_bag.frame().add(m_buttonPanel = KuiBtnControl::create({{width - 15, height / 2 - 130}, {42, height - 200}}));
}

// The values are fetched anew on each call. The caption named coins shows the money in storage.
void OlderBagControls::ShowMoney() {
    if (!g_pCoreShell) return;
    m_captions["money"].Show(g_pCoreShell->GetGameData(GameDataKind::Money{}));
    m_captions["coins"].Show(g_pCoreShell->GetGameData(GameDataKind::StorageMoney{}));
    m_captions["task value"].Show(ClientPlayer().m_Task.GetSaveVal(kShownTask));
}

// The choice is kept in the column and not here, so without the column there is never a chosen
// item.
void OlderBagControls::Choose(std::optional<KUiItemdObject> item) {
    if (m_buttonPanel) m_buttonPanel->UpItemData(item);
}

void OlderBagControls::Forget(int item) {
    if (m_buttonPanel) m_buttonPanel->Forget(item);
}

// The choice is dropped as well, so a hidden column holds no item to act on.
void OlderBagControls::HidePanel() {
    Choose({});
    if (m_buttonPanel) m_buttonPanel->setVisible(false);
}

// Without the column the answer is none, and no message is shown.
std::optional<KUiObjAtContRegion> OlderBagControls::ChosenOrRefuse() const {
    return m_buttonPanel ? m_buttonPanel->ChosenOrRefuse() : std::nullopt;
}

bool OlderBagControls::MoveChosen(Node& button, ItemRoom room) {
    const auto item = ChosenOrRefuse();
    // The choice is tested first, so a press without one never gets as far as the cooldown.
    if (!item || !checkCooldown(button, 2s)) return false;
    g_pCoreShell->OperationRequest(OperationKind::AutoMoveItem{*item, room});
    // True means only that the core was asked; its answer is not looked at here.
    return true;
}

int WornInPlaceOf(int item) {
    if (!Item[item].IsEquipment()) return 0;
    const KItemList& own = ClientPlayer().m_ItemList;
    const EquipPart part = KItemList::GetEquipPlace(Item[item].m_DetailType);
    const int worn = own.GetEquipment(part);
    // Rings have two places. The second is looked at only when the first is empty: with 0 in the
    // first and 57 in the second the answer is 57, and with both worn it is the one in the first.
    return !worn && part == EquipPart::Ring1 ? own.GetEquipment(EquipPart::Ring2) : worn;
}
