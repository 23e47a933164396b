/*
 * Shows the trade partner's name once and keeps three lines about the character up to date. Every
 * 250 ms the character is looked up anew, its lines are composed, and only those that differ from
 * the last ones are replaced. The layout is held by pointer, so it must outlive the panel.
 */
#include "ui/trade/PartnerPanel.h"

#include "base/text/Literals.h"
#include "base/text/PlayerName.h"
#include "core/feature/ZqExtensionFeatures.h"
#include "core/npc/KNpc.h"
#include "core/world/KNpcSet.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "scene/text/ZqLinuxBitmapFont.h"
#include "ui/common/Captions.h"
#include "ui/trade/TradeWindowLayout.h"

using namespace engine;
using ZqLegacyBitmapText::NameBytesForBitmap;

static constexpr std::chrono::milliseconds kRefreshEvery{250};

static void AddText(Node& panel, std::string_view name, std::string_view text, const TradeWindowLayout::Text& place,
                    Color color, Vec2 anchor) {
    Node* const node = ZqLinuxBitmapFont::CreateLegacyByteTextNode(text, int(place.fontSize), color);
    if (!node) return;
    // Text that is too wide is shrunk as a whole: 236 in a place of 118 gets scale 0.5. A width of
    // 0 sets no limit.
    const float width = node->contentSize().width;
    if (place.width > 0 && width > place.width) node->setScale(place.width / width);
    node->setAnchor(anchor);
    node->setPosition(place.x, panel.contentSize().height - place.fromTop);
    panel.add(node, 0, name);
}

bool PartnerPanel::init(const KUiPlayerItem& partner, const TradeWindowLayout& layout, Size frame) {
    m_partner = partner;
    m_layout = &layout;
    // Must come before any text is added, since places are measured from the top: 48 from the top
    // of a panel 300 high is y 252.
    setContentSize(frame);
    AddText(*this, "partner", NameBytesForBitmap(PlayerNameInText(partner.name)), layout.partnerName,
            TextColor::kYellow, Caption::kMiddle);
    RefreshPartnerInfo();
    every("refresh", kRefreshEvery, [this](Seconds) { RefreshPartnerInfo(); });
    return true;
}

/// 0 when it is out of sight, or when its place in the pool has gone to another.
static int CharacterOf(const KUiPlayerItem& partner) {
    // With an id the index is searched afresh each time, as the character may have moved in the
    // pool. The stored index serves only when there is no id.
    const int index = partner.id ? NpcSet.SearchID(partner.id) : partner.npcIndex;
    if (!IsNpcIndex(index)) return 0;
    const KNpc& npc = Npc[index];
    // The pool's name is cut to the longest a record is compared by, so a longer one can still
    // match.
    const bool hasName = std::string_view(npc.m_szName).substr(0, KUiPlayerItem::kLongestName) == partner.name;
    return npc.m_dwServerId != 0 && npc.IsPlayerKind() && hasName ? index : 0;
}

static std::array<std::string, 3> LinesOf(int index) {
    static const std::string kRank = Tcvn3("Hạng: "), kNone = "--";
    if (!index) return {"Lv: " + kNone, "Bang: " + kNone, kRank + kNone};
    const KNpc& npc = Npc[index];
    const int rank = ZqExtensionFeatures::PlayerRank(index);
    return {FormatText("Lv: %d | %s", npc.m_nLevel, ZqExtensionFeatures::FactionName(index)),
            "Bang: " + (npc.m_szTongDisplay.empty() ? kNone : NameBytesForBitmap(npc.m_szTongDisplay)),
            kRank + FormatText("%s | TS: %d | PK: %s", rank > 0 ? std::to_string(rank) : kNone, npc.m_nRebirthCount,
                               npc.m_nPKState ? "On" : "Off")};
}

void PartnerPanel::RefreshPartnerInfo() {
    constexpr std::string_view kNames[] = {"partner-level", "partner-guild", "partner-rank"};
    const auto lines = LinesOf(CharacterOf(m_partner));
    TradeWindowLayout::Text place = m_layout->partnerInfo;
    // The place moves down for unchanged lines as well, so each keeps its row: 65, 76 and 87 from
    // the top with a line height of 11. The names must stay in the order of LinesOf.
    for (size_t i = 0; i < lines.size(); i++, place.fromTop += m_layout->infoLineHeight) {
        if (lines[i] == m_lines[i]) continue;
        removeChild(kNames[i]);
        AddText(*this, kNames[i], lines[i], place, TextColor::kWhite, Caption::kLeft);
    }
    m_lines = lines;
}
