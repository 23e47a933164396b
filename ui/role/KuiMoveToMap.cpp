/*
 * Shows a large guide picture that the player drags about behind a fixed clip, with an arrow at
 * the spot listed for the current map. addDialogData makes the viewport, the picture in it and the
 * arrow on the picture; the close button is then added to the viewport, so it stays put while the
 * picture moves. update compares the map with the last one and moves the arrow when it has
 * changed. The arrow and the travel entries are children of the picture and follow each drag
 * without further work.
 */
#include "ui/role/KuiMoveToMap.h"

#include "base/common/Formatter.h"
#include "base/data/KIniFile.h"
#include "base/text/Literals.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "engine/node/Clip.h"
#include "scene/draw/KuiShowSprite.h"
#include "scene/place/KScenePlaceC.h"
#include "ui/common/Buttons.h"

#include <cmath>

using namespace engine;

static constexpr std::string_view kBackground = "ui/selcolor.png", kGuide = "ui/worldmap.png",
                                  kClose = "\\ui\\maxmap\\btn_close.spr", kSpots = "\\settings\\caveList.ini";
static const std::string kOlderBackground = "\\spr\\Ui3\\activityguide\\activityguideui.spr",
                         kOlderGuide = Gbk("\\Spr\\Ui3\\小地图\\打怪向导山洞图.spr"),
                         kArrow = Gbk("\\spr\\ui3\\小地图\\arrow.spr");
static constexpr float kViewportScale = 0.98f, kCloseScale = 1.3f;
static constexpr Vec2 kCloseFromCorner{-60, -10};  // the upper right one

// The sprite is loaded only when there is no such picture.
static Sprite* PictureOrSprite(std::string_view file, std::string_view sprite) {
    Sprite* const picture = Sprite::create(file);
    return picture ? picture : SprPicture(sprite);
}

KuiMoveToMap* KuiMoveToMap::create(OnClose onClose) { return make<KuiMoveToMap>(std::move(onClose)); }

bool KuiMoveToMap::init(OnClose onClose) {
    // The frame is fully transparent and as large as the screen. What the player sees is added to
    // it afterwards.
    if (!g_pCoreShell || !GameWindow::init(PlainFrame({255, 255, 255, 0}, screen().size), {}, std::move(onClose)))
        return false;
    setName("hunting guide");
    // The order matters: AddClose puts its button into the viewport that addDialogData makes, and
    // PlaceArrow needs both the arrow and the picture.
    if (!addDialogData() || !AddClose()) return false;
    PlaceArrow();
    setUpdating(true);
    return true;
}

bool KuiMoveToMap::addDialogData() {
    m_picture = PictureOrSprite(kGuide, kOlderGuide);
    if (!m_picture) return false;
    const Size size = m_picture->contentSize();
    const Vec2 middle = Rect{{}, frameSize()}.center();

    if (Sprite* const background = PictureOrSprite(kBackground, kOlderBackground)) {
        // The background is stretched to the size of the guide, whatever its own size is.
        background->setContentSize(size);
        background->setPosition(middle);
        frame().add(background);
    }
    m_viewport = Clip::create(size);
    m_viewport->setAnchor({0.5f, 0.5f});
    m_viewport->setPosition(middle);
    // Slightly smaller than the background: a view 1000 wide covers 980 of it, so a narrow rim
    // stays visible.
    m_viewport->setScale(kViewportScale);
    frame().add(m_viewport, 0, 1);
    // With its anchor in the lower left corner the picture fills the viewport exactly until it is
    // first dragged.
    m_picture->setAnchor({0, 0});
    m_viewport->add(m_picture, 0, 2);

    m_arrow = KuiShowSprite::create(kArrow, size.width / 2, size.height);
    m_arrow->setVisible(false);
    m_picture->add(m_arrow, 0, "guide arrow");
    return true;
}

/// It lies in the viewport, which clips its top.
bool KuiMoveToMap::AddClose() {
    MenuItem* const button = WindowButton(kClose, [this] { buttonCallBackFunc(); });
    if (!button) return false;
    button->setName("close");
    button->setScale(kCloseScale);
    auto* const holder = Menu::create();
    holder->add(button, 1);
    // Counted from the upper right corner of the viewport: in one of 1000 by 600 the button is at
    // 940, 590.
    holder->setPosition(Vec2{m_viewport->contentSize().width, m_viewport->contentSize().height} + kCloseFromCorner);
    m_viewport->add(holder, 1);
    return true;
}

void KuiMoveToMap::update(Seconds) {
    PlaceArrow();
    // An entry is shown only while its middle lies in the viewport, so one that is dragged out
    // disappears as a whole.
    for (Widget* const entry : m_travelEntries) entry->setVisible(m_viewport->hit(entry->worldBounds().center()));
}

void KuiMoveToMap::PlaceArrow() {
    constexpr int kNoSpot = -1;
    const int map = g_ScenePlace.GetSceneFocus().mapId;
    // This runs in each frame, but the list of spots is read only when the map has changed. The
    // new map is noted in the same step.
    if (std::exchange(m_arrowMap, map) == map) return;
    KIniFile spots;
    if (!spots.Load(kSpots)) return;

    int right = kNoSpot, down = 0;
    spots.GetInteger2("List", FormatText("%d_MapPos", map), right, down);
    // A map without an entry in the list leaves the starting value in place, and the arrow is
    // hidden.
    m_arrow->setVisible(right != kNoSpot);
    // The list counts down from the top of the picture, the engine up from below. In a picture 800
    // high, a spot at 410, 300 with an arrow 20 wide gives 400, 500. Both are cut to whole
    // numbers.
    m_arrow->setShowPosition(std::trunc(right - m_arrow->getShowSize().width / 2),
                             std::trunc(m_picture->contentSize().height - down));
}

// A touch outside the viewport is not taken, so a drag can only begin on the guide.
bool KuiMoveToMap::touchBegan(const Touch& touch) { return m_viewport->hit(touch.point); }

void KuiMoveToMap::touchMoved(const Touch& touch) {
    // Both points are converted to the viewport's own units first. The viewport is scaled, so the
    // bare way on the screen would let the picture lag behind the finger: at 0.98, a way of 98 has
    // to move it by 100.
    m_picture->setPosition(m_picture->position() + m_viewport->toLocal(touch.point) -
                           m_viewport->toLocal(touch.previous));
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KuiMoveToMap::AddTravelEntry(Widget& button) {
    button.onTouch([this](Widget&, TouchPhase phase, const Touch&) {
        if (phase == TouchPhase::Began) oktouchEvent();
    });
    m_picture->add(&button);
    // Noted as well as added, so that update can hide it when it leaves the viewport.
    m_travelEntries.push_back(&button);
}

void KuiMoveToMap::oktouchEvent() {
    g_pCoreShell->OperationRequest(OperationKind::AreaTravel{});
    // Closing comes last, after the request has been made.
    buttonCallBackFunc();
}
