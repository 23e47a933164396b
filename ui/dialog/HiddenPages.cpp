/*
 * Builds three pages of a window: rewards for time online, recommended maps, and events. The two
 * list pages are filled once from their ini files. The reward page goes on working: while it is
 * visible, `update` asks the core for the time, adjusts text and bar, and decides which awards may
 * be touched. A touch then sends back the minute count that `update` stored.
 */
#include "ui/dialog/HiddenPages.h"

#include "base/ClientState.h"
#include "base/text/Translate.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/widget/Panel.h"
#include "scene/draw/KuiShowSprite.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/common/GameWindow.h"
#include "ui/common/ListFile.h"
#include "ui/common/RowList.h"

using namespace engine;
using namespace TextColor;

static constexpr Vec2 kPageCorner{19, 23};

// A missing picture is skipped, and the null answer tells the caller so.
static Node* AddAtCorner(Node& page, Node* picture, Vec2 corner, int z) {
    if (!picture) return nullptr;
    picture->setAnchor({0, 0});
    picture->setPosition(corner);
    page.add(picture, z);
    return picture;
}

Node* AddPageBackground(Node& page) {
    return AddAtCorner(page, Sprite::create("ui/calendarpage.png"), kPageCorner, -1);
}

// --- Rewards for the time online -------------------------------------------------------------------------------------

static const std::string kGuideSprites = "\\spr\\Ui3\\activityguide\\";
static constexpr ButtonSkin kAward{"ui/btn_sel.png", "ui/statelan.png", {150, 16}, 14, kYellow, true};
// One height for each of the four buttons in `m_awardButtons`.
static constexpr float kAwardsBelowTop[] = {285, 310, 340, 365};
static constexpr int kFirstHourlyAward = 2, kFullBarMinutes = 1400;
static constexpr Color kGrey{166, 166, 166};

OnlineRewardPage* OnlineRewardPage::create(Size panel) { return make<OnlineRewardPage>(panel); }

bool OnlineRewardPage::init(Size panel) {
    // This picture is required: without it `init` fails.
    if (!AddAtCorner(*this, SprPicture(kGuideSprites + "calendarpage.spr"), kPageCorner, -1)) return false;
    const float top = panel.height;
    m_timeLabel = AddCaption(*this, {"online time", {90, top - 80}, 14, kYellow, "", Caption::kLowerLeft});
    m_timeLabel->ShowFormatted(KeyText("Label_TimeInfo"), 0, 0);
    AddAtCorner(*this, SprPicture(kGuideSprites + "progressbarback.spr"), {300, top - 75}, 1);
    // Anchored at its left edge, so that the scale set by `update` stretches it to the right.
    m_progressBar = AddAtCorner(*this, SprPicture(kGuideSprites + "progressbar.spr"), {270, top - 75}, 2);
    add(KuiShowSprite::create("\\spr\\npcres\\passerby\\passerby239\\passerby239.spr", 19, 80), 1);
    // The file is only tested for being there; nothing is read from it. Without it there are no
    // awards and `m_awardButtons` stays null.
    if (KIniFile().Load("\\Ui\\Ui3\\uiactivityguide\\activitycalendar.ini")) AddAwards(top);
    setUpdating(true);
    return true;
}

void OnlineRewardPage::AddAwards(float top) {
    AddCaption(*this, {"", {425, top - 210}, 14, kYellow, KeyText("Label_DescInfo"), Caption::kLowerLeft, {200, 80}});
    for (int award = 0; award < std::ssize(m_awardButtons); award++) {
        Button* const button = m_awardButtons[award] =
            CaptionedWidget(KeyText(FormatText("AwardKind%d", award)), kAward);
        button->setPosition(520, top - kAwardsBelowTop[award]);
        button->onTouch([this, award](Widget&, TouchPhase phase, const Touch&) {
            if (phase == TouchPhase::Began) touchAwardBtnEvent(award);
        });
        add(button, 0, FormatText("award %d", award + 1));
    }
}

/// The player keeps, for each award, the minute in which it was last taken.
void OnlineRewardPage::update(Seconds) {
    if (!isVisible() || !g_pCoreShell) return;
    const KUiActivityTimeInfo time = g_pCoreShell->GetGameData(GameDataKind::ActivityTimeText{});
    m_timeLabel->Show(translate(time.text));
    m_onlineMinutes = time.hours * 60 + time.minutes;
    // 700 minutes fill half of it, 1400 and more the whole.
    if (m_progressBar) m_progressBar->setScale(std::min(float(m_onlineMinutes) / kFullBarMinutes, 1.f), 1);
    // Ends at the first null button, so it does nothing when `AddAwards` was not called.
    for (int award = 0; award < std::ssize(m_awardButtons) && m_awardButtons[award]; award++) {
        // The first two awards are due one minute after they were last taken, the others after 60:
        // at minute 130, an hourly one taken in minute 75 is not due, as 55 < 60. The difference
        // is formed in 64 bits to keep it from overflowing.
        const bool isDue = int64_t{m_onlineMinutes} - time.values[award] >= (award < kFirstHourlyAward ? 1 : 60);
        m_awardButtons[award]->setTouch(isDue);
        m_awardButtons[award]->child("caption")->setColor(isDue ? kYellow : kGrey);
    }
}

void OnlineRewardPage::touchAwardBtnEvent(int award) {
    // Passes the minutes of the last `update`, the same count by which the button was found due.
    if (g_pCoreShell) g_pCoreShell->GetGameData(GameDataKind::SetActivityValue{ActivityValue(award), m_onlineMinutes});
}

// --- Recommended maps ------------------------------------------------------------------------------------------------

/// The maps do nothing when they are touched: the core walks to no map without a place on it.
Node* MakeRecommendedMapsPage(Size panel) {
    constexpr float kFirstRowBelowTop = 85, kRowPitch = 25, kGap = 10;
    constexpr size_t kMapsOfARow = 7, kLongestText = 32;
    Node* const page = Node::create();
    AddPageBackground(*page);
    KIniFile list;
    // Without the list the page is just its background.
    if (!list.Load("\\update10\\ui\\ui3\\uiactivityguide\\recommendmap_vn.ini")) return page;

    for (int group = 1; group <= ListCount(list, "ValueConfig", "lvlCount", 8); group++) {
        const std::string section = FormatText("recommend_%d", group);
        // The first group lies 85 below the top, the third 85 + 2 * 25 = 135.
        Caption label{.place = {kPageCorner.x, panel.height - kFirstRowBelowTop - kRowPitch * (group - 1)},
                      .anchor = Caption::kLowerLeft};
        const auto append = [&](std::string_view text) {
            const std::string shown = translate(text);
            label.text = shown;
            CaptionLabel* const added = AddCaption(*page, label);
            // The next text starts 10 to the right of where this one really ends, so the row
            // adapts to the lengths of its translations.
            label.place.x = added->bounds().right() + kGap;
            return added;
        };
        // The group's title is cut to 32 bytes before it is translated; the maps after it are
        // smaller and green.
        append(list.GetString(section, "Text").substr(0, kLongestText));

        label.size = 12;
        label.color = kGreen;
        // Starts as zeros, and zeros are skipped below, so a row may name fewer than seven maps.
        std::array<int, kMapsOfARow> maps{};
        list.GetInts(section, "maps", maps);
        // A map without a name in the list shows the `Label_NULL` text; its id goes along as the
        // label's tag.
        for (const int map : maps) {
            const std::string entry = FormatText("map_%d", map);
            if (map > 0)
                append(list.GetString(entry, "MapName", KeyText("Label_NULL")))
                    ->setTag(list.GetInteger(entry, "MapId"));
        }
    }
    return page;
}

// --- Events ----------------------------------------------------------------------------------------------------------

/// As wide as its title.
static Button* AddEventButton(Node& row, std::string_view title, Color color, float x) {
    // Made 400 wide, then cut down to the caption, whose width is known only once it exists. The
    // caption must be centred anew after that.
    Button* const button =
        CaptionedWidget(title, {"ui/textbg_1.png", "ui/state/life_pk.png", {400, 20}, 16, color, true});
    Node& caption = *button->child("caption");
    button->setContentSize({caption.contentSize().width, 20});
    caption.setPosition(Rect{{}, button->contentSize()}.center());
    button->setPosition(x, 12);
    row.add(button);
    return button;
}

static Node* MakeEventRow(const KIniFile& list, const std::string& section) {
    constexpr size_t kLongestName = 64;
    int hour = 0, minute = 0;
    list.GetInteger2(section, "TaskTime", hour, minute);
    Node* const row = Panel::create({400, 25});
    // Name and time take no touch; of the three buttons only the last keeps it.
    AddEventButton(*row, translate(list.GetString(section, "TaskName").substr(0, kLongestName)), kYellow, 0)
        ->setTouch(false);
    AddEventButton(*row, KeyText("Btn_Event_StartTime") + FormatText("%02d:%02d", hour, minute), kGreen, 225)
        ->setTouch(false);
    AddEventButton(*row, KeyText("Btn_Event_Join"), kYellow, 420)->setName("TextButton");
    return row;
}

Node* MakeEventPage() {
    Node* const page = Node::create();
    AddPageBackground(*page);
    RowList* const events = RowList::create({620, 333});
    events->setRowAlign(Align::Center);
    events->setPosition(10, 26);
    // The request carries neither row nor place, so a press on any row asks for the same.
    events->OnPress([](int, Vec2) {
        if (g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::AreaTravel{});
    });
    page->add(events, 0, "events");

    KIniFile list;
    list.Load("\\settings\\task\\tasklist.ini");
    for (int task = 0; task < ListCount(list, "List", "Count"); task++) {
        const std::string section = FormatText("Task_%d", task);
        // A task without `IsShow` counts as 1 and is shown; 0 leaves it out.
        if (list.GetInteger(section, "IsShow", 1)) events->append(MakeEventRow(list, section));
    }
    return page;
}
