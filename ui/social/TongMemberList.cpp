/*
 * Shows a guild's members page by page and keeps track of which one is selected. Requests go out
 * through AskFor, which notes the page and the time; the answer arrives in ShowPage, which ends
 * the wait, works out the next page and appends the rows. Records and visible rows grow and are
 * emptied together, so a row number serves as an index into both. AddTo must run before anything
 * else that touches the title or the list.
 */
#include "ui/social/TongMemberList.h"

#include "base/text/PlayerName.h"
#include "base/text/Translate.h"
#include "core/player/KPlayer.h"
#include "engine/app/Clock.h"
#include "engine/widget/Button.h"
#include "game/ports/SocialPort.h"
#include "ui/common/RowList.h"
#include "ui/social/TongSummary.h"

#include <algorithm>

using namespace engine;

static constexpr Rect kList{{381, 134}, {373, 386}};
static constexpr Caption kTitle{.name = "member_order",
                                .place = {575, 522},
                                .size = 16,
                                .color = {163, 245, 255},
                                .anchor = Caption::kLowerLeft,
                                .box = {164, 20}};
static constexpr Size kRow{360, 16}, kPosition{180, 16};
static constexpr Vec2 kNameMiddle{85, 7}, kPositionMiddle{270, 7};
static constexpr Color kOffline{145, 145, 145}, kSelected{165, 40, 28, 200};
// Also how the end is recognised: a page with fewer rows is the last.
static constexpr size_t kPageRows = 25;
// Lies outside the server's sort numbers and is used only to pick a title. The request carries the
// filter as a flag of its own, beside the sort.
static constexpr int kOnlineFilter = 100;  // as a sort type

// A number without a case of its own, such as 0 for Level, gets the level title.
std::string GetSearchType(int sortType) {
    switch (sortType) {
        case int(TongMemberSort::Money): return KeyText("Guild_Self_Money");
        case int(TongMemberSort::Role): return KeyText("TONG_ROLE");
        case kOnlineFilter: return "Online/Offline";
        default: return KeyText("Label_Level");
    }
}

void TongMemberList::AddTo(Node& frame, std::function<void()> onSelection) {
    m_onSelection = std::move(onSelection);
    m_title = AddCaption(frame, kTitle);
    // Writes to the title, so the title must exist by now.
    ResetOrder();

    m_list = RowList::create(kList.size);
    m_list->setPosition(kList.origin);
    m_list->setRowAlign(Align::Center);
    m_list->MarkChosen(kSelected);
    const auto select = [this](int row, Vec2) { Select(row); };
    m_list->OnPress(select);
    m_list->OnTap(select);
    m_list->onScroll([this](ScrollView&, ScrollView::Event event) {
        if (event == ScrollView::Event::PastBottom && m_isOwnGuild) AskForMore();
    });
    frame.add(m_list, 1, "members");
}

// --- Asking ----------------------------------------------------------------------------------------------------------

void TongMemberList::SetGuild(uint32_t nameId, bool isOwn) {
    m_guildId = nameId;
    m_isOwnGuild = isOwn;
}

void TongMemberList::Reload() {
    // Clear also forgets the open question and the next page, so it must come before AskFor, which
    // records the new question.
    Clear();
    AskFor(0);
}

void TongMemberList::AskForMore() {
    constexpr std::chrono::seconds kPatience{3};
    // A page that has not come within 3 seconds may be asked for again. Until then the next page
    // is empty, and further pulls do nothing. After the last page there is neither a question nor
    // a next page, so nothing is sent.
    if (m_question && engine::clock().steady() - m_question->asked >= kPatience) m_nextPage = m_question->page;
    if (m_nextPage) AskFor(*m_nextPage);
}

void TongMemberList::AskFor(int page) {
    // Emptied while the request is under way, so that one long pull does not ask for the same page
    // repeatedly.
    m_nextPage.reset();
    m_question = {page, engine::clock().steady()};
    ClientPlayer().m_Tong.ApplyLinuxTongMemberPage(m_guildId, page, uint8_t(m_sort), m_onlineOnly);
}

void TongMemberList::SortBy(TongMemberSort sort) {
    m_sort = sort;
    ShowOrder();
    Reload();
}

void TongMemberList::ToggleOnlineFilter() {
    m_onlineOnly = !m_onlineOnly;
    ShowOrder();
    Reload();
}

void TongMemberList::ResetOrder() {
    m_sort = TongMemberSort::Level;
    m_onlineOnly = false;
    m_title->Show(KeyText("TONG_ROLE"));
}

void TongMemberList::ShowOrder() { m_title->Show(GetSearchType(m_onlineOnly ? kOnlineFilter : int(m_sort))); }

// --- Showing ---------------------------------------------------------------------------------------------------------

void TongMemberList::Clear() {
    m_nextPage.reset();
    m_question.reset();
    m_members.clear();
    m_list->clear();
    m_list->jumpToTop();
    // Comes last, so that the listener finds the list already empty and Selected returns null.
    Select(-1);
}

void TongMemberList::ShowPage(int first, std::span<const KTongMemberItem> rows, TongFigure kind, int sortType) {
    rows = rows.first(std::min(rows.size(), kPageRows));
    m_question.reset();
    const bool isSorted = sortType != TongWindow::kUnsorted;
    if (isSorted) m_title->Show(GetSearchType(sortType));

    // The lists by figure have no ids. They begin with the directors, and each counts its rows from 0.
    const bool isOfAllFigures = isSorted || (!rows.empty() && rows.front().memberId != 0);
    // A list starts anew with the directors or with row 0 of a list of all figures. A manager list
    // that also begins at 0 is appended instead. This must precede setting the next page, which
    // Clear resets.
    if (kind == TongFigure::Director || (isOfAllFigures && first == 0)) Clear();
    // 25 rows from row 25 on make 25 / 25 + 1, so page 2 is next. With 10 rows there is none.
    if (kind == TongFigure::Member)
        m_nextPage = rows.size() == kPageRows ? std::optional<int>(first / kPageRows + 1) : std::nullopt;

    for (int seat = first; KTongMemberItem member : rows) {
        // Rows without a number of their own take their place in the page. The count goes on for
        // repeated rows too, so skipping one does not shift those after it.
        if (member.listIndex < 1) member.listIndex = seat;
        seat++;
        // What was asked for twice may also come twice.
        const auto isSame = [&](const KTongMemberItem& other) {
            return other.memberId == member.memberId && other.name == member.name;
        };
        // The name is compared as well, because rows without ids all have the same one.
        if (std::ranges::any_of(m_members, isSame)) continue;
        // Record and row are added in one step; a record without its row would make Selected
        // return the wrong member.
        AddRow(m_members.emplace_back(std::move(member)));
    }
}

void TongMemberList::AddRow(const KTongMemberItem& member) {
    Button* const row = Button::create({"ui/textbg_1.png", "ui/state/life_pk.png", "ui/textbg_1.png"});
    row->setNineSlice(true);
    row->setContentSize(kRow);
    row->setOpacity(20);

    const Color color = member.online ? kTongTextColor : kOffline;
    const std::string name = PlayerNameInText(member.name);
    // The name may fill 170 around x 85, so it ends at 170, before the post's box, which is 180
    // wide around 270 and begins at 180.
    row->add(CreateNameTextNode(name, color, kNameMiddle, 2 * kNameMiddle.x), 1, "name");

    std::string position = member.title.empty() ? FigureName(member.figure) : translate2(member.title);
    // Trailing blanks go before the number is added: "Elder  " with 50 becomes "Elder - 50". A
    // title of blanks only becomes empty, as npos + 1 is 0.
    if (member.value > 0)
        position = FormatText("%s - %d", position.substr(0, position.find_last_not_of(' ') + 1), member.value);
    AddCaption(*row, {.name = "post", .place = kPositionMiddle, .color = color, .text = position, .box = kPosition});
    m_list->append(row);
}

// --- Selecting -------------------------------------------------------------------------------------------------------

void TongMemberList::Select(int row) {
    // In another guild each press turns into -1, which is why Selected is null there.
    m_list->Choose(m_isOwnGuild ? row : -1);
    m_onSelection();
}

// Points into the vector, which may move its contents when a page is appended, so fetch it anew
// for each use.
const KTongMemberItem* TongMemberList::Selected() const {
    const int row = m_list->Chosen();
    return row < 0 ? nullptr : &m_members[row];
}
