/*
 * Answers what to draw and play for a kind of figure, from tables already read into memory. A
 * doing is first turned into an action number by GetActNo, and that number then selects the
 * sprite, shadow, sound and part order. Numbers out of range give an empty entry or -1, so callers
 * may pass on a -1 unchecked.
 */
#include "scene/npc/KNpcResNode.h"

static const SpriteEntry kNoSprite;

int KNpcResNode::GetActNo(int doing, int weaponStyle, bool riding) const {
    if (m_ordinary) return doing;
    const int* action = (riding ? m_riding : m_onFoot).Find(doing, weaponStyle);
    return action ? *action : -1;
}

const SpriteEntry& KNpcResNode::GetSprite(int part, int action, int style, int layer) const {
    constexpr int kShiftedLadyCloaks = 10;  // her table has no row for "no cloak" before these

    if (!IsPart(part) || layer < 0 || layer >= kPartLayers) return kNoSprite;
    if (m_ordinary) style = 0;
    // Style 1 reads row 0 and style 10 row 9, while style 11 still reads row 11.
    if (m_lady && GroupOfPart(part) == PartGroup::Cloak && style >= 1 && style <= kShiftedLadyCloaks) style--;
    const SpriteEntry* sprite = m_sprites[layer][part].Find(action, style);
    return sprite ? *sprite : kNoSprite;
}

const SpriteEntry& KNpcResNode::GetShadow(int action) const {
    return action >= 0 && action < std::ssize(m_shadows) ? m_shadows[action] : kNoSprite;
}

std::string_view KNpcResNode::GetActionSoundName(int action) const {
    return action >= 0 && action < std::ssize(m_sounds) ? std::string_view(m_sounds[action]) : std::string_view();
}

const PartOrder* KNpcResNode::GetnSort(int action, int direction, int frame) const {
    static constexpr PartOrder kOnePart = [] {
        PartOrder order{};
        order.fill(-1);
        order[0] = kOrdinaryPart;
        return order;
    }();
    return m_ordinary ? &kOnePart : m_order.GetSort(action, direction, frame);
}

std::string KNpcResNode::ComposePathAndName(std::string_view folder, std::string_view file) {
    if (file.empty() || folder.empty()) return std::string(file);
    std::string path = (folder.starts_with('\\') ? "" : "\\") + std::string(folder);
    if (!path.ends_with('\\')) path += '\\';

    constexpr std::string_view kUp = "..\\";
    for (; file.starts_with(kUp); file.remove_prefix(kUp.size())) {
        // The closing backslash goes first, so that the search finds the one before the last
        // folder: "\spr\npcres\man\" with "..\woman\a.spr" becomes "\spr\npcres\woman\a.spr".
        if (!path.empty()) path.pop_back();
        const size_t before = path.rfind('\\');
        path.resize(before == path.npos ? 0 : before + 1);
    }
    return path + std::string(file);
}

// "wolf.spr" gives "wolfb.spr".
std::string KNpcResNode::GetShadowName(std::string_view sprite) {
    return sprite.empty() ? "" : std::string(sprite.substr(0, sprite.rfind('.'))) + "b.spr";
}
