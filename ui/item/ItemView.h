#pragma once

#include "engine/node/Sprite.h"
#include "ui/item/KUiItemdObject.h"
#include "ui/item/KuiEffect.h"

#include <optional>
#include <string>

class LegacyBitmapLabel;

/// What differs between the windows that show items.
struct ItemStyle {
    float inset = 0;                   ///< of the cell from the edges of its place
    engine::Vec2 cellShift{};          ///< of the cell alone
    std::optional<float> fitMargin{};  ///< a larger picture shrinks until it stays so far inside the place
    engine::Vec2 countAt{};            ///< of the count's lower left corner, from that of the picture
    bool countFromCell = false;        ///< from that of the cell instead
    bool standIn = true;               ///< false: an item whose picture does not load is not shown at all
    int z = 0;                         ///< of the cell; the picture lies one higher, the border two
    float countSize = 14;
};

/// One item in a window: its cell "<key>_color", its picture "<key>" with the count "stack", and the border
/// "<key>_color_quality". They are children of the given node, so that no neighbour's cell covers a count, and they leave
/// it with the view. Showing what is shown already costs nothing, so it may be done in each frame.
class ItemView {
public:
    ItemView(engine::Node& parent, std::string key, const ItemStyle&);
    ItemView(const ItemView&) = delete;
    ItemView& operator=(const ItemView&) = delete;
    ~ItemView();

    static std::string KeyOf(const KItem&);  ///< "item_" and the server's id

    /// `item` is the record that `object` names; `place` lies in the parent. The cell's colour is `ShowFree`'s at first.
    void Show(const KUiObjAtContRegion& object, const KItem& item, engine::Rect place);
    void ShowCount(const KItem&);
    void ShowFree(engine::Color unwearable = ItemLook::kUnwearable);  ///< that colour if it cannot be worn, else green
    void ShowCovered(engine::Color);                                  ///< the cell lies over the picture
    void SetSelected(bool selected);                                  ///< the picture is red

    const std::string& Key() const { return m_key; }
    const KUiObjAtContRegion& Region() const { return m_object; }
    uint32_t ItemId() const { return m_object.itemId; }
    KUiItemdObject Object() const;  ///< with the cell's rectangle as it is drawn now
    bool Hit(engine::Vec2 world) const;
    engine::Sprite& Picture() const { return *m_picture; }
    KuiEffect& Cell() const { return *m_cell; }

private:
    void ShowPicture(const KItem&);
    void Place();
    void ShowBorder(ItemCellQuality);
    void Layer(bool covered);

    engine::Node& m_parent;
    const std::string m_key;
    const ItemStyle m_style;
    engine::Ref<KuiEffect> m_cell, m_border;  // the border only with a quality
    engine::Ref<engine::Sprite> m_picture;
    LegacyBitmapLabel* m_count = nullptr;

    KUiItemdObject m_object;
    engine::Rect m_place;
    std::string m_picturePath;
    std::optional<int> m_shownCount;
};
