/*
 * Turns an item's bytes from the message into a recipe, and looks up the player being viewed by
 * server id.
 */
#include "core/player/ViewedItem.h"

#include "core/world/KNpcSet.h"

ViewedItem ViewedItem::Read(PacketReader& in) {
    constexpr size_t kUnusedParameters = 40;
    // Braces evaluate from left to right, so the id is read before the kind, as the message has
    // them.
    ViewedItem item{.id = in.u32(), .kind = GenerationKind{in.u8()}, .recipe{}};
    ItemRecipe& recipe = item.recipe;
    recipe.genre = ItemGenre{in.u8()};
    recipe.detail = in.i32();
    recipe.particular = in.i32();
    recipe.series = in.u8();
    recipe.level = in.u8();
    recipe.luck = in.u8();
    recipe.magicLevels = in.record<MagicLevels>();
    recipe.version = in.skip(kUnusedParameters).u16();
    recipe.seed = in.u32();
    return item;
}

KUiPlayerItem ViewedPlayer(uint32_t npcId) {
    const int index = NpcSet.SearchID(npcId);
    return index != 0 ? KNpcSet::PlayerItemOf(index) : KUiPlayerItem{.name = {}, .id = npcId};
}
