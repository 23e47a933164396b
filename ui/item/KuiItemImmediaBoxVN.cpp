#include "ui/item/KuiItemImmediaBoxVN.h"

#include "base/file/Path.h"
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/player/OwnItems.h"
#include "engine/app/App.h"
#include "engine/widget/Menu.h"
#include "ui/common/Captions.h"
#include "ui/item/ItemLook.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr char kFrame[] = "ui/state/immediacybox.png";
constexpr Size kArea{61, 187};
constexpr float kAreaFromRight = 105, kAreaBelowMiddle = 80;
constexpr float kScale = 2.f / 3, kPictureScale = 1.2f;

constexpr Size kSlot{52, 52};
constexpr float kSlotBottoms[] = {52, 120, 183};  // below the frame's upper edge
const Caption kCount{.place = {-3, 0},
                     .color = TextColor::kYellow,
                     .anchor = Caption::kLowerLeft,
                     .box = {52, 16},
                     .align = Align::Right,
                     .z = 2};

bool IsNamed(const ItemListSlot& slot, uint32_t nameId) { return g_FileName2Id(Item[slot.item].m_Name) == nameId; }

const ItemListSlot* FirstNamed(uint32_t nameId, bool onlyAtHand) {
    for (const ItemListSlot& slot : OwnItems().Items())
        if ((IsAtHand(slot.pos.place) || !onlyAtHand) && IsNamed(slot, nameId)) return &slot;
    return nullptr;
}

int CountNamed(uint32_t nameId) {
    int count = 0;
    for (const ItemListSlot& slot : OwnItems().Items()) {
        if (!IsAtHand(slot.pos.place) || !IsNamed(slot, nameId)) continue;
        const KItem& item = Item[slot.item];
        const bool isStack = item.m_Stackable && item.m_StackCount >= 1 && item.m_StackCount <= KItem::kDefaultStack;
        count += isStack ? item.m_StackCount : 1;
    }
    return count;
}

}  // namespace

KuiItemImmediaBoxVN* KuiItemImmediaBoxVN::create(OnClose onClose) {
    return make<KuiItemImmediaBoxVN>(std::move(onClose));
}

bool KuiItemImmediaBoxVN::init(OnClose onClose) {
    if (!GameWindow::init(Sprite::create(kFrame), {.scale = kScale}, std::move(onClose))) return false;
    const Rect& visible = screen().visible;
    m_area = {{visible.right() - kAreaFromRight, visible.top() / 2 - kAreaBelowMiddle}, kArea};
    PlaceFrame({m_area.right() + frameSize().width / 6, m_area.center().y});
    return true;
}

bool KuiItemImmediaBoxVN::touchBegan(const Touch& touch) {
    m_touched = m_area.contains(toLocal(touch.point)) || frame().hit(touch.point);
    return false;
}

// --- The slots -------------------------------------------------------------------------------------------------------

void KuiItemImmediaBoxVN::UpdateShortcut(int slot) {
    if (slot < 0 || slot >= kShortcuts) return;
    ClearSlot(slot);
    ShowSlot(slot);
}

void KuiItemImmediaBoxVN::TempUpdataImmediacy() {
    for (int slot = 0; slot < kShortcuts; slot++) ShowSlot(slot);
}

void KuiItemImmediaBoxVN::clearItemData() {
    for (int slot = 0; slot < kShortcuts; slot++) ClearSlot(slot);
    m_cells = {};
}

/// A slot keeps its picture until it is cleared.
void KuiItemImmediaBoxVN::ShowSlot(int slot) {
    const uint32_t nameId = ClientPlayer().m_ItemShortcuts[slot];
    const int count = nameId ? CountNamed(nameId) : 0;
    const ItemListSlot* const first = count > 0 ? FirstNamed(nameId, false) : nullptr;
    if (!first) return ClearSlot(slot);
    if (!m_slots[slot].button) AddSlot(slot, ItemLook::Picture(Item[first->item]));
    if (m_slots[slot].count) m_slots[slot].count->setText(std::to_string(count));
}

void KuiItemImmediaBoxVN::AddSlot(int slot, Texture* texture) {
    Sprite* const picture = Sprite::create(texture);
    if (!picture) return;
    const std::string number = std::to_string(slot + 1);
    const Vec2 middle{kSlot.width / 2, kSlot.height / 2};
    MenuItem* const button = MenuItem::create(kSlot, [this, slot](MenuItem&) { ImmediaCallback(slot); });
    button->setTag(slot + 1);
    AddButton(button, Vec2{0, frameSize().height - kSlotBottoms[slot]} + middle);

    picture->setScale(kPictureScale);
    picture->setPosition(middle);
    button->add(picture, 0, "color_" + number);
    m_slots[slot] = {button, AddCaption(*button, kCount)};
    m_slots[slot].count->setName("stack_" + number);
}

void KuiItemImmediaBoxVN::ClearSlot(int slot) {
    if (MenuItem* const button = std::exchange(m_slots[slot], {}).button) button->remove();
}

void KuiItemImmediaBoxVN::ImmediaCallback(int slot) {
    const uint32_t nameId = ClientPlayer().m_ItemShortcuts[slot];
    if (!nameId || (OwnNpc() && OwnNpc()->m_cStallOpen)) return;
    if (const ItemListSlot* const first = FirstNamed(nameId, true))
        ClientPlayer().ApplyUseItem(first->item, ItemPos(first->pos));
    TempUpdataImmediacy();
}

// --- The cells -------------------------------------------------------------------------------------------------------

void KuiItemImmediaBoxVN::UpdateImmediaItem(int column, const KUiObjRef& object) {
    if (column >= 0 && column < std::ssize(m_cells)) m_cells[column] = object.kind == UiObjKind::None ? 0 : object.id;
    TempUpdataImmediacy();
}

bool KuiItemImmediaBoxVN::CheckImmediacyBox(ItemGenre genre, int detail, int particular) const {
    return std::ranges::any_of(m_cells, [&](int item) {
        return IsItemIndex(item) && Item[item].m_Genre == genre && Item[item].m_DetailType == detail &&
               Item[item].m_ParticularType == particular;
    });
}
