// Nothing calls these yet.

#include "ui/role/unopened/MeridianPage.h"

#include "base/data/KIniFile.h"
#include "base/text/Literals.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/SystemMessage.h"
#include "engine/node/Shapes.h"
#include "ui/common/Buttons.h"
#include "ui/common/GameWindow.h"
#include "ui/role/SkillTexts.h"

using namespace engine;

static const std::string kLayout = Gbk("\\ui\\ui3\\玩家装备与人物状态_经脉.ini"),
                         kBody = Gbk("\\Spr\\Ui4\\主界面\\经脉系统\\经脉底.spr"),
                         kPoint = Gbk("\\Spr\\Ui4\\主界面\\经脉系统\\经脉点.spr");
// Meridian 1 is entry 0. The names are also the file names of the point layouts, so neither their
// order nor their spelling can change alone.
static constexpr std::string_view kMeridianNames[] = {"督脉",   "任脉",   "冲脉",   "带脉",
                                                      "阴维脉", "阳维脉", "阴跷脉", "阳跷脉"};
static constexpr Caption kLevels[] = {
    {.name = "first level", .place = {20, 70}, .size = 12, .anchor = Caption::kLeft},
    {.name = "second level", .place = {20, 55}, .size = 12, .anchor = Caption::kLeft}};
static constexpr ButtonSkin kMeridianButton{.size = {60, 20}, .fontSize = 12};
static constexpr float kLineRadius = 2.5f;
static constexpr ColorF kLineColor{0, 1, 1, 130 / 255.f};

MeridianPage* MeridianPage::create(Size size) { return make<MeridianPage>(size); }

/// The layout has a section for each control, with its place from the upper left corner.
bool MeridianPage::init(Size size) {
    setContentSize(size);
    KIniFile layout;
    layout.Load(kLayout);
    const auto addControl = [&](Node* control, const std::string& name) {
        // The layout measures down from the top and the node up from the bottom: in a page 400
        // high, a Top of 30 becomes 370.
        control->setPosition(layout.GetInteger(name, "Left"), size.height - layout.GetInteger(name, "Top"));
        add(control, 1, name);
    };
    if (Sprite* const body = SprPicture(kBody)) {
        body->setPosition(Rect{{}, size}.center());
        add(body);
    }
    // Added after the body and below the controls, which have a higher order, so the lines run
    // over the picture but under the points.
    add(m_lines = Shapes::create());
    m_levels.AddTo(*this, kLevels);
    // Meridians count from 1, as their layout sections do, while the points below count from 0.
    for (int meridian = 1; meridian <= std::ssize(kMeridianNames); meridian++) {
        const std::string key = FormatText("Label_Meridians_%d", meridian);
        addControl(CaptionedWidget(KeyText(key), kMeridianButton, [=, this] { touchMeridianBtnEvent(meridian); }), key);
    }
    for (int point = 0; point < kMeridianPoints; point++) {
        // The index is captured by value, as the loop variable is gone by the time of a tap.
        m_points[point] = CaptionedWidget("", {.normal = kPoint}, [=, this] { TouchPoint(point); });
        addControl(m_points[point], FormatText("imgBreathPoint_%d", point));
    }
    // Has to come last: opening a meridian moves the points and fills the lines and captions made
    // above.
    touchMeridianBtnEvent(1);
    return true;
}

void MeridianPage::touchMeridianBtnEvent(int meridian) {
    const auto data = g_pCoreShell->GetGameData(GameDataKind::MeridianInfo{meridian});
    // Without data the meridian that was open stays, with its points and its number.
    if (!data) return;
    m_meridian = meridian;
    KIniFile places;
    places.Load(Gbk(FormatText("\\Ui\\Ui3\\meridian\\%s.ini", kMeridianNames[meridian - 1])));
    // The texts are asked for by an index from 0, the data above by a number from 1: meridian 3 is
    // 2 here.
    const auto texts = g_pCoreShell->GetGameData(GameDataKind::MeridianPointText{meridian - 1});
    for (int point = 0; point < std::ssize(texts); point++) {
        // A point without an entry keeps the place it had.
        if (int left = 0, top = 0; places.GetInteger2("AcupPos", FormatText("Acup_%d", point), left, top))
            m_points[point]->setPosition(left, contentSize().height - top);
        SetButtonCaption(*m_points[point], texts[point].name, 12)->setScale(1);
    }
    // Only now, since the lines are drawn between the points' new positions.
    ShowPoints(*data);
}

void MeridianPage::ShowPoints(const KUiMeridianData& data) {
    m_levels["first level"].Show(Word("CLIENT_CROE_JINMAI_2") + std::to_string(data.levels[0]));
    m_levels["second level"].Show(Word("CLIENT_CROE_JINMAI_3") + std::to_string(data.levels[1]));
    // The lines of the meridian shown before would otherwise remain.
    m_lines->clear();
    // Each lit point is joined to the one before it, up to the first unlit one: with points 0 to 3
    // lit there are three segments.
    for (int point = 1; point < kMeridianPoints && data.lit[point]; point++)
        m_lines->segment(m_points[point - 1]->position(), m_points[point]->position(), kLineRadius, kLineColor);
}

void MeridianPage::TouchPoint(int point) {
    // Fetched again at each tap, so the check goes by the current state and not by what was drawn.
    const auto data = g_pCoreShell->GetGameData(GameDataKind::MeridianInfo{m_meridian});
    if (!data) return;
    // Points are lit in order, so the one before must be lit; point 0 has none before it and
    // always passes.
    if (point > 0 && !data->lit[point - 1]) return ccMessageBox_new(Word("CLIENT_CROE_JINMAI_1"), {}, true);
    const auto texts = g_pCoreShell->GetGameData(GameDataKind::MeridianPointText{m_meridian - 1});
    // The meridian, from 1, and the point, from 0, go along so that the box knows which point it
    // is about. A point already lit opens it too.
    ccMessageBox_new(texts[point].text, {}, true, MessageBoxMode::Meridian, m_meridian, point);
}
