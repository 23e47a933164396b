// Nothing calls these yet.

#include "ui/item/unopened/KuiBtnControl.h"

#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatPanel.h"
#include "game/chat/ItemLink.h"
#include "game/windows/WindowRegistry.h"
#include "scene/sound/UiSounds.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/item/ChatItemLink.h"
#include "ui/item/ItemActions.h"

using namespace engine;
using enum KuiBtnControl::Action;

namespace {

const std::string kSprite = Gbk("\\spr\\Ui3\\道具\\道具操作菜单\\通用的多种标签.spr");
const ButtonSkin kButton{.normal = kSprite, .size = {40, 60}, .fontSize = 16, .nineSlice = true};
constexpr float kButtonX = 21;
constexpr auto kPause = 2s;

/// By `Action`.
constexpr std::string_view kKeys[] = {"",
                                      "Btn_Split",
                                      "Btn_Used",
                                      "Btn_Fixed",
                                      "Btn_Throw",
                                      "Btn_Sell",
                                      "Btn_Selling",
                                      "Btn_Storage",
                                      "Btn_Decay",
                                      "Btn_Storage1",
                                      "Btn_Storage2",
                                      "Btn_Storage3",
                                      "Btn_PutInto",
                                      "Btn_PutInto",
                                      "Btn_PutInto"};

/// From the top.
std::vector<KuiBtnControl::Action> ButtonsFor(OpenUiState state) {
    // None is a placeholder that keeps a row empty, so a lone button stands third from the top.
    switch (state) {
        case OpenUiState::None:
        case OpenUiState::PartnerBag:
        case OpenUiState::PlayerFunctions: return {Split, Use, Throw, Advertise, Dismantle};
        case OpenUiState::Give: return {None, None, Give};
        case OpenUiState::Shop: return {Split, Use, Repair, Sell};
        case OpenUiState::RoleState: return {Split, Use, Advertise};
        case OpenUiState::StoreBox: return {Store, Store1, Store2, Store3};
        case OpenUiState::Compound: return {None, None, Compound};
        case OpenUiState::WenGamgItem: return {None, None, Craft};
        default: return {};
    }
}

/// For `if (!Needs(...)) return;`.
bool Needs(bool condition, std::string_view refusalKey) { return condition || RefuseInBox(refusalKey, true); }
// The buttons are chosen once in init, so the actions tied to a window ask again whether it is
// still the open one.
bool NeedsWindow(OpenUiState state) { return Needs(nOpenUiState() == state, "G_TEXT_ERROR"); }
// Neither expiring nor bound, which selling, throwing away and advertising require.
bool IsFree(const KItem& item) { return item.m_ExpireYear <= 0 && !item.m_Bound; }

/// A colour of the chat's palette.
int LinkQuality(const KItem& item) {
    constexpr int kNoEquipment = 7, kByQuality[] = {1, 5, 4, 17};
    // The item's quality is an index into four entries, so a further quality needs a further
    // entry.
    return item.IsEquipment() ? kByQuality[int(item.getItemKind())] : kNoEquipment;
}

/// A link that is pending stays.
void AdvertiseInChat(const KItem& item) {
    const std::string name = translate(item.m_Name);
    // Id 0 means that no link is pending. The chat's input is set in either case.
    if (nlinkItemData.itemId == 0) {
        nlinkItemData = {item.m_ID, name, ChatItemLink(item), LinkQuality(item)};
        ClientPlayer().m_nLinkedItem = static_cast<int>(item.m_ID);
    }
    g_GameWorld->chat().setInputMsg("<" + name + ">");
}

}  // namespace

KuiBtnControl* KuiBtnControl::create(Rect place) { return make<KuiBtnControl>(place); }

bool KuiBtnControl::init(Rect place) {
    if (!ColorLayer::init({0, 0, 0, 125}, place.size)) return false;
    setPosition(place.origin);
    // Without the sprite's first two frames the panel is still created, but it has no buttons.
    if (!_getinidata.findinidata_one(kSprite, 0) || !_getinidata.findinidata_one(kSprite, 1)) return true;

    // Starts half a button above the top edge, because the loop steps down before it places. In a
    // panel 300 high the first y is 330 - 60 = 270 and the next 210.
    float y = place.size.height + kButton.size.height / 2;
    for (const Action action : ButtonsFor(nOpenUiState())) {
        y -= kButton.size.height;
        // Skipped only after the step down, which is what leaves the row empty.
        if (action == None) continue;
        Button* const button = CaptionedWidget(KeyText(kKeys[int(action)]), kButton);
        button->setName(kKeys[int(action)]);
        button->setPosition(kButtonX, y);
        // The action runs as soon as the finger goes down. Lifting it only turns the caption white
        // again, after touchBtnEvent_baofu made it yellow.
        button->onTouch([this](Widget& touched, TouchPhase phase, const Touch&) {
            if (phase == TouchPhase::Began) touchBtnEvent_baofu(touched);
            if (phase >= TouchPhase::Ended) touched.child("caption")->setColor(TextColor::kWhite);
        });
        // The tag carries the action back to touchBtnEvent_baofu. The name could not, since three
        // actions share one.
        add(button, 0, int(action));
    }
    return true;
}

void KuiBtnControl::Forget(int item) {
    // Compares the pool index, so the loss of some other item leaves the choice alone.
    if (m_item && m_item->obj.id == item) m_item.reset();
}

std::optional<KUiObjAtContRegion> KuiBtnControl::ChosenOrRefuse() const {
    if (!Needs(m_item.has_value(), "Item_Miss_Error")) return {};
    // The stored record may be out of date, so the item is located anew. The caller gets its
    // present place, and only if that is the bag.
    const ItemActions chosen({*m_item});
    if (!Needs(!chosen.IsGone() && chosen.Located().container == ItemContainerKind::Bag, "Item_Error")) return {};
    return chosen.Located();
}

void KuiBtnControl::touchBtnEvent_baofu(Node& button) {
    if (!g_pCoreShell || !g_GameWorld) return m_item.reset();
    const std::optional<KUiObjAtContRegion> item = ChosenOrRefuse();
    // An item with a lock is passed over without a message, whereas ChosenOrRefuse gives one for
    // its own refusals.
    if (!item || ClientPlayer().m_ItemList.getLock(item->obj.id)) return;
    const auto action = Action(button.tag());
    const bool goesWithAssistant = action == Use || action == Repair || action == Throw || action == Advertise;
    // While the shell reports an autoplay id, only the four actions above go through.
    if (!Needs(goesWithAssistant || !g_pCoreShell->GetAutoplayid(false), "Item_Auto_Error")) return;
    button.child("caption")->setColor(TextColor::kYellow);
    Act(action, button, *item);
}

void KuiBtnControl::Act(Action action, Node& button, const KUiObjAtContRegion& at) {
    using namespace OperationKind;
    const int index = at.obj.id;
    const KItem& item = Item[index];
    const auto sendAndForget = [this](const auto& request) {
        // The choice is dropped before sending. The request does not suffer, because `at` refers
        // to the copy held by touchBtnEvent_baofu and not to m_item.
        m_item.reset();
        g_pCoreShell->OperationRequest(request);
    };
    switch (action) {
        case Split:
            // Equipment cannot be split, and the attempt drops the choice. After a split the item
            // stays chosen, so the button can be pressed again.
            if (!Needs(!item.IsEquipment(), "Item_Split_Error")) return m_item.reset();
            g_pCoreShell->OperationRequest(SplitItemStack{index, 1});
            return;
        case Use:
            // The sound comes before the cooldown test, so it plays even when the use is held
            // back.
            UiSoundPlay_Game(UI_SOUND_INDEX_GAME::UseQuickItem);
            if (checkCooldown(button, kPause)) sendAndForget(UseItem{at, at.container});
            return;
        case Repair:
            // The window is asked first, so a closed shop gives a single refusal. The item stays
            // chosen after the repair.
            if (NeedsWindow(OpenUiState::Shop) && Needs(item.IsEquipment(), "Item_Fix_Error"))
                g_pCoreShell->OperationRequest(RepairItem{index});
            return;
        case Sell:
            if (NeedsWindow(OpenUiState::Shop) && Needs(IsFree(item), "Item_Sell_Error"))
                sendAndForget(ShopSell{index});
            return;
        case Advertise:
            if (Needs(IsFree(item), "Item_Sell_Error")) AdvertiseInChat(item);
            return;
        case Dismantle:
            // Only the first condition that fails is reported: being no equipment, or else being
            // of normal quality.
            if (Needs(item.IsEquipment(), "Item_Decay_Error_1") &&
                Needs(item.getItemKind() != ItemQuality::Normal, "Item_Decay_Error_2"))
                sendAndForget(DismantleItem{index});
            return;
        case Throw: return ThrowAway(button, index);
        case Store: return MoveToStorage(button, at, room_repository);
        case Store1: return MoveToStorage(button, at, room_exbox1);
        case Store2: return MoveToStorage(button, at, room_exbox2);
        case Store3: return MoveToStorage(button, at, room_exbox3);
        // Give, Compound and Craft end here; None has no button that could send it.
        default: return PutInto(action, button, at);
    }
}

void KuiBtnControl::ThrowAway(Node& button, int item) {
    if (!Needs(IsFree(Item[item]), "Item_Throw_Error")) return m_item.reset();
    // The cooldown is asked last, so a throw refused for the storage lock does not get that far.
    // The item stays chosen in both cases.
    if (!Needs(!IsStorageLocked(), "Chest_NotUnlockYet") || !checkCooldown(button, kPause)) return;
    m_item.reset();
    // Takes the item's own id, not the pool index that the requests to the shell use.
    ClientPlayer().AutoAwayItem(Item[item].m_ID);
}

void KuiBtnControl::MoveToStorage(Node& button, const KUiObjAtContRegion& item, ItemRoom room) {
    // Either refusal keeps the item chosen for another try; only a request that is sent drops it.
    if (!NeedsWindow(OpenUiState::StoreBox) || !checkCooldown(button, kPause)) return;
    m_item.reset();
    g_pCoreShell->OperationRequest(OperationKind::AutoMoveItem{item, room});
}

void KuiBtnControl::PutInto(Action action, Node& button, const KUiObjAtContRegion& item) {
    if (!NeedsWindow(action == Give       ? OpenUiState::Give
                     : action == Compound ? OpenUiState::Compound
                                          : OpenUiState::WenGamgItem))
        return;
    // Giving drops the choice even when the cooldown then stops it; the other two drop it only
    // after the cooldown.
    if (action == Give) m_item.reset();
    if (!checkCooldown(button, kPause)) return;
    m_item.reset();
    // Giving needs no further test, while the other two send only if the pad accepts the item.
    if (action == Give || g_GameWorld->windows().getPadCondition(item.obj.id, true))
        g_pCoreShell->OperationRequest(OperationKind::LockItem{item, action == Give ? room_give : room_tonequip});
    // Hides the panel whether or not the pad accepted the item, but not when the window or the
    // cooldown refused.
    if (action == Compound) setVisible(false);
}
