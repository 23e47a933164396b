#pragma once

#include "core/item/KItem.h"
#include "core/wager/OttMessages.h"

namespace engine {
class Sprite;
}

namespace ZqOtt {

/// An item on the table, built from the client's tables and the attributes that the server names. Texts are TCVN3.
struct ItemView {
    std::optional<KItem> item;  ///< nothing: it could not be built. It is in no pool, and has no id
    std::string name, description;
    std::string icon;               ///< a sprite's path
    std::optional<uint32_t> count;  ///< of a stack

    bool IsReady() const { return item.has_value(); }
};

ItemView BuildItem(const OfferItem&);
std::string ItemDescription(const KItem&);
engine::Sprite* ItemIcon(std::string_view path);  ///< null when it does not load

}  // namespace ZqOtt
