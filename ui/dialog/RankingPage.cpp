#include "ui/dialog/RankingPage.h"

#include "base/text/DamagedTexts.h"
#include "base/text/Literals.h"
#include "base/text/PlayerName.h"
#include "base/text/Translate.h"
#include "core/feature/ZqExtensionFeatures.h"
#include "engine/app/App.h"
#include "engine/widget/Button.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "scene/text/ZqLinuxBitmapFont.h"
#include "ui/common/Captions.h"
#include "ui/common/RowList.h"
#include "ui/dialog/RankingStore.h"

#include <algorithm>
#include <utility>

using namespace engine;

namespace {

constexpr Rect kIndexList{{19, 24}, {170, 252}}, kRankList{{196, 24}, {266, 252}};
constexpr Size kIndexRow{160, 24}, kUnfoldedRow{160, 25}, kRankRow{260, 28};
const ButtonPictures kIndexPictures{"ui/textbg_1.png", "ui/state/life_pk.png"},
    kRankPictures{"ui/btn_sel.png", "ui/state/life_pk.png"};
constexpr uint8_t kRankRowOpacity = 80;
constexpr Vec2 kPlaceMiddle{18, 14}, kNameCorner{36, 12}, kValueCorner{252, 12};
constexpr int kPlaceSize = 14, kTextSize = 12;
constexpr Color kIndexColor{238, 222, 146}, kNameColor{252, 235, 59};
constexpr Color kPlaceColors[] = {
    {252, 185, 0}, {3, 169, 244}, {76, 175, 80}, {254, 255, 255}};  // the last for all others

RowList* AddList(Node& page, Rect place, std::string_view name) {
    RowList* const list = RowList::create(place.size);
    list->setRowAlign(Align::Center);
    list->setPosition(place.origin);
    page.add(list, 0, name);
    return list;
}

Button* MakeRow(const ButtonPictures& pictures, Size size) {
    Button* const row = Button::create(pictures);
    row->setName("TextButton");
    row->setNineSlice(true);
    row->setContentSize(size);
    return row;
}

void AddText(Node& row, std::string_view name, Node* text, Vec2 anchor, Vec2 place) {
    if (!text) return;
    text->setAnchor(anchor);
    text->setPosition(place);
    row.add(text, 1, name);
}

Node* createByteTextNode(std::string_view text, Color color) {
    const std::string bytes = ZqLegacyBitmapText::TextBytesForBitmap(text, ServerTextNormalize::ZqSourceEncoding::Auto);
    return ZqLinuxBitmapFont::CreateLegacyByteTextNode(bytes, kTextSize, color);
}

/// The length comes from a file, and may claim anything.
std::string_view NameOf(const KRankMessage& row) {
    const std::string_view name = row.name;
    return row.nameLength > 0 ? name.substr(0, row.nameLength) : name;
}

}  // namespace

std::string RankValueText(const KRankMessage& row, std::string_view unit) {
    static const std::string kLevels[] = {std::string(DamagedTexts::kLevelUnit), "Cap", Tcvn3("Cấp"), "Cấp", "Level"},
                             kMoney[] = {"Luong", Tcvn3("Lượng"), "Silver"}, kPoints[] = {"", Tcvn3("Điểm"), "Points"};
    if (std::ranges::count(kLevels, unit)) {
        const std::optional<int> level = ZqExtensionFeatures::PlayerLevelForRank(row.value, NameOf(row));
        return KeyText("Label_Level") + " " + (level ? std::to_string(*level) : "--");
    }
    if (std::ranges::count(kMoney, unit)) return MoneyText(row.value, 0);
    return FormatText("%d %s", row.value, std::ranges::count(kPoints, unit) ? KeyText("Label_Point_0") : unit);
}

RankingPage* RankingPage::create(RankingStore& store) { return make<RankingPage>(store); }

bool RankingPage::init(RankingStore& store) {
    m_store = &store;
    m_indexList = AddList(*this, kIndexList, "rankings");
    m_indexList->OnPress([this](int row, Vec2) { selectedMainListItemEvent(row); });
    m_rankList = AddList(*this, kRankList, "ranks");
    setUpdating(true);
    return true;
}

void RankingPage::update(Seconds) {
    if (!isVisible()) return;
    const uint32_t revision = ZqExtensionFeatures::RankDataRevision();
    if (std::exchange(m_rankRevision, revision) != revision) m_store->m_rankDirty = true;
    if (std::exchange(m_store->m_indexDirty, false)) ConstructIndexView();
    if (std::exchange(m_store->m_rankDirty, false)) ConstructRankView();
}

// --- The index -------------------------------------------------------------------------------------------------------

void RankingPage::ConstructIndexView() {
    m_indexList->clear();
    for (size_t entry = 0; entry < m_store->Index().size(); entry++)
        if (m_store->Index()[entry].IsRanking()) AddIndexRow(entry);
    const KRankIndexNode* const current = m_store->Current();
    if (m_indexList->count() > 0 && (!current || current->IsHeading())) m_store->Choose(m_indexList->row(0)->number());
}

void RankingPage::AddIndexRow(size_t entry) {
    Button* const row = MakeRow(kIndexPictures, kIndexRow);
    row->setNumber(entry);
    AddText(*row, "ranking", createByteTextNode(m_store->Index()[entry].name, kIndexColor), Caption::kMiddle,
            Rect{{}, kIndexRow}.center());
    m_indexList->append(row);
}

void RankingPage::selectedMainListItemEvent(int row) {
    Node& button = *m_indexList->row(row);
    const KRankIndexNode& entry = m_store->Index()[button.number()];
    if (entry.IsRanking()) return m_store->Choose(button.number());
    if (!entry.IsHeading()) return;
    if (button.mark())
        removeitems();
    else
        Unfold(row);
}

void RankingPage::Unfold(int row) {
    Node& button = *m_indexList->row(row);
    button.setMark(true);
    const KRankIndexNode& heading = m_store->Index()[button.number()];
    const int last = std::min<int>(heading.position + heading.count, m_store->Index().size() - 1);
    for (int entry = heading.position + 1; entry <= last; entry++) {
        Button* const child = MakeRow(kIndexPictures, kUnfoldedRow);
        child->setNumber(entry);
        child->setTitle(translate(m_store->Index()[entry].name), "", 14, TextColor::kWhite);
        m_indexList->insert(++row, child);
    }
}

/// Folds all headings.
void RankingPage::removeitems() {
    for (int row = m_indexList->count() - 1; row >= 0; row--) {
        m_indexList->row(row)->setMark(false);
        if (!m_store->Index()[m_indexList->row(row)->number()].IsHeading()) m_indexList->removeRow(row);
    }
}

// --- The rows --------------------------------------------------------------------------------------------------------

void RankingPage::ConstructRankView() {
    m_rankList->clear();
    for (size_t place = 0; const KRankMessage& rank : m_store->Rows()) {
        Button* const row = MakeRow(kRankPictures, kRankRow);
        row->setTouch(false);
        row->setOpacity(kRankRowOpacity);
        const Color color = kPlaceColors[std::min(place++, std::size(kPlaceColors) - 1)];
        AddText(*row, "place", ZqLinuxBitmapFont::CreateLegacyByteTextNode(std::to_string(place), kPlaceSize, color),
                Caption::kMiddle, kPlaceMiddle);
        const std::string name =
            m_store->Current()->RanksGuilds() ? std::string(NameOf(rank)) : PlayerNameInText(NameOf(rank));
        AddText(*row, "ranked", ZqLinuxBitmapFont::CreateLegacyByteTextNode(name, kTextSize, kNameColor),
                Caption::kLowerLeft, kNameCorner);
        AddText(*row, "value", createByteTextNode(RankValueText(rank, m_store->Current()->unit), TextColor::kWhite),
                {1, 0}, kValueCorner);
        m_rankList->append(row);
    }
}
