#include "ui/item/ItemView.h"

#include "core/item/KItem.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "scene/text/LegacyBitmapLabel.h"

#include <algorithm>
#include <cmath>

using namespace engine;

static constexpr Color kCountColor{255, 255, 0}, kSelectedTint{255, 0, 0};

ItemView::ItemView(Node& parent, std::string key, const ItemStyle& style)
    : m_parent(parent),
      m_key(std::move(key)),
      m_style(style),
      m_cell(KuiEffect::create({}, {}, ItemLook::kNormal)),
      m_picture(Sprite::create()) {
    parent.add(m_cell, style.z, m_key + "_color");
    parent.add(m_picture, style.z + 1, m_key);
}

ItemView::~ItemView() {
    m_cell->remove();
    m_picture->remove();
    if (m_border) m_border->remove();
}

std::string ItemView::KeyOf(const KItem& item) { return "item_" + std::to_string(item.m_ID); }

void ItemView::Show(const KUiObjAtContRegion& object, const KItem& item, Rect place) {
    const bool isNew = object.obj != m_object.obj || item.m_ID != m_object.itemId;
    m_object = {object, item.m_ID};
    m_place = place;
    ShowPicture(item);
    Place();
    ShowBorder(m_cell->isVisible() ? ItemLook::Quality(item) : ItemCellQuality::None);
    ShowCount(item);
    if (!isNew) return;
    ShowFree();
    SetSelected(false);
}

void ItemView::ShowPicture(const KItem& item) {
    if (m_picturePath == ItemLook::PicturePath(item)) return;
    m_picturePath = ItemLook::PicturePath(item);
    Texture* const texture = m_style.standIn ? ItemLook::PictureOrStandIn(item) : ItemLook::Picture(item);
    m_picture->setFrame({});
    m_picture->setTexture(texture);
    m_picture->setVisible(texture || m_style.standIn);
    m_cell->setVisible(m_picture->isVisible());
}

void ItemView::Place() {
    const auto [width, height] = m_place.size;
    const float inset = m_style.inset;
    m_cell->setDialogPosition(m_place.origin + m_style.cellShift + Vec2{inset, inset});
    m_cell->setDialogSize({width - 2 * inset, height - 2 * inset});

    // Whole points from the upper left corner keep an unscaled picture sharp.
    m_picture->setPosition(m_place.left() + std::floor(width / 2), m_place.top() - std::floor(height / 2));
    if (!m_style.fitMargin || !m_picture->texture()) return;
    const Size own = m_picture->texture()->size();
    const float margins = 2 * *m_style.fitMargin;
    m_picture->setContentSize(own * std::min({1.f, (width - margins) / own.width, (height - margins) / own.height}));
}

void ItemView::ShowBorder(ItemCellQuality quality) {
    if (!m_border) {
        if (quality == ItemCellQuality::None) return;
        m_border = KuiEffect::create({}, {}, {0, 0, 0, 0});
        m_parent.add(m_border, m_style.z + 2, m_key + "_color_quality");
    }
    m_border->setDialogPosition(m_cell->getDialogPosition());
    m_border->setDialogSize(m_cell->getDialogSize());
    m_border->upItemColor(quality);
}

void ItemView::ShowCount(const KItem& item) {
    const bool shown = ItemLook::ShowsCount(item);
    if (!m_count) {
        if (!shown) return;
        m_count = ZqLegacyBitmapText::CreateLabel("", m_style.countSize);
        m_count->setColor(kCountColor);
        m_count->setAnchor({0, 0});
        m_picture->add(m_count, 1, "stack");
    }
    m_count->setVisible(shown);
    const Vec2 cellCorner = m_cell->getDialogPosition() - m_picture->bounds().origin;
    m_count->setPosition(m_style.countAt + (m_style.countFromCell ? cellCorner : Vec2{}));
    if (std::exchange(m_shownCount, item.m_StackCount) != item.m_StackCount)
        m_count->setText(std::to_string(item.m_StackCount));
}

void ItemView::ShowFree(Color unwearable) {
    const bool refused = g_pCoreShell && g_pCoreShell->GetGameData(GameDataKind::ItemCannotEquip{m_object.obj});
    m_cell->setDialogColor(refused ? unwearable : ItemLook::kNormal);
    Layer(false);
}

void ItemView::ShowCovered(Color color) {
    m_cell->setDialogColor(color);
    Layer(true);
}

void ItemView::Layer(bool covered) {
    if (m_cell->z() == m_style.z + covered) return;
    m_cell->setZ(m_style.z + covered);
    m_picture->setZ(m_style.z + !covered);
}

void ItemView::SetSelected(bool selected) { m_picture->setColor(selected ? kSelectedTint : Color{}); }

KUiItemdObject ItemView::Object() const {
    KUiItemdObject object = m_object;
    object.rect = m_cell->screenRect();
    return object;
}

bool ItemView::Hit(Vec2 world) const {
    return m_cell->isShown() && m_cell->screenRect().contains(world) && m_cell->insideClips(world);
}
