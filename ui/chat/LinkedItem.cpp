/*
 * Turns the numbers of an item link into a record in the core's item pool, either briefly for a
 * name and a colour or for as long as a tooltip shows it. `BuildChatItemLink` finds the links in a
 * text and gives each to `Read`, which builds the record, copies what it needs and frees it at
 * once. `OpenTooltip` builds the record again from the kept numbers and leaves freeing it to a
 * `RecordKeeper`. Each record that `Build` returns must be removed once, and index 0 means that
 * there is none.
 */
#include "ui/chat/LinkedItem.h"

#include "base/common/Formatter.h"
#include "base/common/KStrBase.h"
#include "base/text/ServerTextNormalize.h"
#include "base/text/Translate.h"
#include "core/item/KItemSet.h"
#include "engine/app/App.h"
#include "ui/item/ChatItemLink.h"
#include "ui/item/KuiItemdescVN.h"

#include <algorithm>
#include <climits>

namespace {

/// Places among a link's numbers. What `kFirst` and `kSecond` mean depends on the genre.
enum : size_t { kKindWord = 3, kFirst, kSecond, kLevel, kSeries, kVersion, kSeed };
// Continues after the six magic levels, which take places 10 to 15.
enum : size_t { kLuck = 16, kMaxDurability, kDurability };
// In the order of the recipe, not of the link: its first level stands at place 15, its second at
// 10, its last at 14. Sorting these would give the item other levels.
constexpr size_t kMagicLevels[] = {15, 10, 11, 13, 12, 14};

/// The child of a tooltip that frees the item's record when the tooltip goes.
class RecordKeeper : public engine::Node {
public:
    // The id and the name are noted now, so that `onExit` can tell whether the index still holds
    // the same record.
    bool init(int index) {
        m_index = index;
        m_id = Item[index].m_ID;
        m_name = Item[index].m_Name;
        return true;
    }

    // The core empties the pool when it loses the server; the record may then be another item's.
    void onExit() override {
        if (Item[m_index].m_ID == m_id && Item[m_index].m_Name == m_name) ItemSet.Remove(m_index);
    }

private:
    int m_index = 0;
    uint32_t m_id = 0;
    std::string m_name;
};

}  // namespace

// --- The item --------------------------------------------------------------------------------------------------------

static int BuildEquipment(ItemRecipe recipe, int subkind, int first, int second) {
    // Gold and platinum pieces are found by a single id through `AddGold`. Purple and ordinary
    // ones take `first` and `second` as detail and particular. Any other kind keeps what `Build`
    // put into the recipe: the subkind as detail, `first` as particular and `second` as the stack.
    switch (GenerationKind(subkind)) {
        case GenerationKind::Platinum:
        case GenerationKind::Gold:
            // The largest int is refused because adding 1 for a platinum piece would overflow.
            if (first < 0 || first == INT_MAX) return 0;
            // A link carries the gold id less 1. That of a platinum piece is its index in the table, not one more.
            recipe.platinum = GenerationKind(subkind) == GenerationKind::Platinum;
            // The flag counts as 1: a `first` of 7 gives detail 7 for gold and 8 for platinum.
            recipe.detail = first + recipe.platinum;
            recipe.particular = -1;
            return ItemSet.AddGold(recipe);
        // Purple differs from ordinary only in its mode, which is worked out from the magic
        // levels.
        case GenerationKind::Purple: recipe.mode = PurpleGrade(*recipe.magicLevels); [[fallthrough]];
        case GenerationKind::Ordinary:
            recipe.detail = first;
            recipe.particular = second;
            recipe.stack = 1;
            break;
        default: break;
    }
    return ItemSet.AddCilentItem(recipe);
}

// The caller owns the record behind an index other than 0.
int LinkedItem::Build() const {
    constexpr int kLastGenre = 8;
    const auto& n = m_numbers;
    // The lowest four bits are the genre and the next four the subkind: 33 gives genre 1 and
    // subkind 2.
    const int genre = n[kKindWord] & 15, subkind = n[kKindWord] >> 4 & 15;
    // Four bits reach up to 15, so this must be tested before the cast to `ItemGenre`.
    if (genre > kLastGenre) return 0;

    MagicLevels levels;
    std::ranges::transform(kMagicLevels, levels.begin(), [&](size_t place) { return n[place]; });
    // A level or stack of 0 or less in the link becomes 1. The detail, particular and stack set
    // here are defaults that the genres below may replace.
    ItemRecipe recipe{.genre = ItemGenre(genre),
                      .detail = subkind,
                      .particular = n[kFirst],
                      .series = n[kSeries],
                      .level = std::max(n[kLevel], 1),
                      .luck = n[kLuck],
                      .magicLevels = levels,
                      .version = n[kVersion],
                      .seed = uint32_t(n[kSeed]),
                      .stack = std::max(n[kSecond], 1)};
    switch (recipe.genre) {
        case ItemGenre::Equipment: {
            const int index = BuildEquipment(recipe, subkind, n[kFirst], n[kSecond]);
            if (index != 0) Item[index].SetChatLinkDurability(n[kMaxDurability], n[kDurability]);
            return index;
        }
        case ItemGenre::Quest:
            recipe.detail = n[kFirst];
            recipe.particular = 0;
            break;
        // The second number is the particular here, so it must not stay as the stack as well.
        case ItemGenre::Script:
            recipe.detail = n[kFirst];
            recipe.particular = n[kSecond];
            recipe.stack = 1;
            break;
        default: break;
    }
    return ItemSet.AddCilentItem(recipe);
}

// One comma at the end is allowed. Fewer than 24 numbers, or an empty piece anywhere, reject the
// link; numbers after the 24th are ignored.
std::optional<LinkedItem> LinkedItem::Read(std::string_view numbers) {
    if (numbers.ends_with(',')) numbers.remove_suffix(1);
    const std::vector<std::string> pieces = split_str(numbers, ",");
    LinkedItem link;
    if (pieces.size() < link.m_numbers.size() || std::ranges::count(pieces, "") > 0) return {};
    for (size_t i = 0; i < link.m_numbers.size(); i++) link.m_numbers[i] = g_Atoi(pieces[i]);

    // The record is made only to ask for its name and colour. Both are copied before `Remove`, and
    // the name is tested after it, so that a nameless item is freed too.
    const int index = link.Build();
    if (index == 0) return {};
    const std::string name = Item[index].m_Name;
    link.m_color = ChatLinkColor(Item[index]);
    ItemSet.Remove(index);
    if (name.empty()) return {};
    link.m_name = ServerTextNormalize::ToTcvn3Bytes(translate(name), ServerTextNormalize::ZqSourceEncoding::Utf8);
    return link;
}

void LinkedItem::OpenTooltip() const {
    constexpr int kZ = 5;
    const int index = Build();
    if (index == 0) return;
    auto* const tooltip = KuiItemdescVN::createForLink(index, {});
    // Without a tooltip there is no keeper, so the record must be freed here.
    if (!tooltip) return ItemSet.Remove(index);
    // As a child of the tooltip, the keeper leaves the scene together with it, and its `onExit`
    // then frees the record.
    tooltip->add(engine::make<RecordKeeper>(index));
    engine::app().scene()->add(tooltip, kZ);
}

// --- Links in a text -------------------------------------------------------------------------------------------------

LinkedText BuildChatItemLink(std::string_view text) {
    constexpr std::string_view kOpen = "<item=";
    LinkedText linked;
    // An opening without a ">" after it ends the loop, and the rest is kept as plain text.
    for (size_t open, close; (open = text.find(kOpen)) != text.npos && (close = text.find('>', open)) != text.npos;) {
        // In "hi <item=1,2>!" `open` is 3 and `close` is 12, so the numbers run from 9 up to 12:
        // "1,2".
        if (auto item = LinkedItem::Read(text.substr(0, close).substr(open + kOpen.size()))) {
            linked.text.append(text.substr(0, open)).append(FormatText("<c=%d>%s<c>", item->color(), item->name()));
            linked.item = std::move(item);
        } else {
            linked.text += text.substr(0, close + 1);
        }
        // Both positions count from the start of what is left, so the finished part must go before
        // the next search.
        text.remove_prefix(close + 1);
    }
    linked.text += text;
    return linked;
}
