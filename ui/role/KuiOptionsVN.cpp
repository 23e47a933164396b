/*
 * Builds the controls around m_settings, a copy of the stored settings. The background that init
 * can load decides m_layout, and the later steps read their places from it, so it has to be set
 * before anything is added. addDialogData fills the copy before it makes sliders and switches,
 * because they take their first state from it. A slider or switch hands its callback a pointer to
 * the DisplaySettings member it stands for; the callback changes that member in the copy, lets the
 * change act and stores that one setting. The frame rates go the same way, but act on the app's
 * frame interval.
 */
#include "ui/role/KuiOptionsVN.h"

#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "engine/draw/Renderer.h"
#include "engine/sound/Sound.h"
#include "engine/widget/Menu.h"
#include "engine/widget/Slider.h"
#include "game/GameLink.h"
#include "game/KgameWorldVN.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/draw/WorldView.h"
#include "scene/sound/KMapMusic.h"
#include "ui/common/Captions.h"
#include "ui/common/Fitting.h"

#include <algorithm>

using namespace engine;

/// Where things lie depends on which frame there is.
struct KuiOptionsVN::Layout {
    bool bare;  ///< the frame shows no words: title, the sliders' captions and "close" are written on it
    float titleBand;
    // sliderY runs parallel to the rows of kSliders: the first height is that of the brightness.
    float sliderX, sliderWidth, sliderY[4];
    // One height for each row of three switches.
    float switchY[2];
    float frameRateY, closeY;
};

namespace {

// clang-format off
constexpr KuiOptionsVN::Layout kOnPicture{true,  36, 219, 218, {228, 202, 176, 150}, {120, 94}, 68, 32};
// The lower switches and the frame rates share the height 54. They don't collide, because frame
// rates appear only on a frame of at least 270, where RowY has moved the switches up by 18 or
// more.
constexpr KuiOptionsVN::Layout kOnSprite {false, 45, 210, 230, {200, 170, 140, 110}, { 83, 54}, 54, 18};

// The order gives the row in the window; the tag only names the slider and its caption. The member
// pointer lets one loop and one callback serve the four settings.
constexpr struct {
    int tag;
    std::string_view caption;
    float DisplaySettings::*setting;
    float least, most;
} kSliders[] = {
    {4, "Độ sáng",   &DisplaySettings::brightness,  0, 2},
    {2, "Nhạc nền",  &DisplaySettings::musicVolume, 0, 1},
    {1, "Âm thanh",  &DisplaySettings::soundVolume, 0, 1},
    {3, "Thu phóng", &DisplaySettings::cameraZoom,  WorldView::kLeastZoom, WorldView::kMostZoom},
};

/// In rows of three.
constexpr struct {
    // The place in the table decides row and column, so reordering the entries moves the switches.
    int tag;
    std::string_view caption;
    bool DisplaySettings::*setting;
} kSwitches[] = {
    {24, "Ẩn NPC",     &DisplaySettings::hideNpcs},
    {26, "Ẩn cây",     &DisplaySettings::hideTreesAndBuildings},
    {40, "Đồng dạng",  &DisplaySettings::samePlayers},
    {22, "Ẩn người",   &DisplaySettings::hidePlayers},
    {25, "Đồng skill", &DisplaySettings::sameSkills},
    {32, "Giảm bóng",  &DisplaySettings::reduceShadows},
};
// clang-format on

constexpr float kColumnX[] = {64, 175, 286};
// The rate is added to the tag, so the switch for 90 has 60090. ApplyFrameRate finds the chosen
// switch by this sum.
constexpr int kFrameRates[] = {60, 90, 120}, kFrameRateTag = 60000;  // and the rate

constexpr std::string_view kPicture = "ui/spr/option_style_a.png", kThumb = "\\spr\\ui3\\thanhkeo.spr",
                           kTick = "\\spr\\ui3\\checkbox.spr";
constexpr Size kPictureSize{350, 281}, kSwitchSize{104, 24}, kCloseSize{110, 28};
constexpr float kShortestSprite = 252;  // on a higher one sliders and switches move up by the rest,
constexpr float kHighEnough = 270;      // and from here on the frame rates have room below them
constexpr Color kTitleColor{245, 223, 161}, kCaptionColor{230, 235, 220}, kCloseColor{43, 33, 14};

/// A line of 24 points; a width of 0 is that of its text.
Caption Line(std::string_view name, std::string_view text, Vec2 place, Vec2 anchor, float width, Color color, int z) {
    // The encoding has to be named because the captions in this source are UTF-8.
    return {.name = name,
            .place = place,
            .color = color,
            .text = text,
            .anchor = anchor,
            .box = {width, 24},
            .align = Align::Left,
            .vertical = VerticalAlign::Middle,
            .z = z,
            .encoding = LegacyBitmapLabel::Encoding::Utf8};
}

// One face of a switch: the caption on the left and the tick box at its right end, where frame 1
// of the sprite is the checked one and frame 0 the other. If the sprite can't be had, the caption
// stands alone.
Node* MakeOptionCheckBox(std::string_view caption, bool checked) {
    constexpr float kTickSide = 13;
    auto* const face = Node::create();
    face->setContentSize(kSwitchSize);
    AddCaption(*face, Line("caption", caption, {0, 12}, Caption::kLeft, 83, kCaptionColor, 1));
    if (Sprite* const tick = SprPicture(kTick, checked ? 1 : 0)) {
        FitInSquare(*tick, kTickSide);
        tick->setPosition({94, 12});
        face->add(tick);
    }
    return face;
}

// A switch holds two finished faces, and its state is the index of the one shown: 0 unchecked, 1
// checked. The order in the list below must therefore stay. onFlip gets the new state as a bool.
ToggleItem* MakeSwitch(std::string_view caption, int tag, std::function<void(bool)> onFlip) {
    // Captures a view and not the text itself, which is enough because both faces are made before
    // this function returns.
    const auto look = [caption](bool checked) {
        return MenuItem::create(MakeOptionCheckBox(caption, checked), nullptr, nullptr, {});
    };
    auto* const item = ToggleItem::create({look(false), look(true)}, [onFlip = std::move(onFlip)](MenuItem& flipped) {
        onFlip(static_cast<ToggleItem&>(flipped).state() == 1);
    });
    item->setTag(tag);
    return item;
}

}  // namespace

KuiOptionsVN* KuiOptionsVN::create(OnClose onClose) { return make<KuiOptionsVN>(std::move(onClose)); }

bool KuiOptionsVN::init(OnClose onClose) {
    Sprite* background = Sprite::create(kPicture);
    // Has to be decided before the loop below: there a sprite may take the place of the missing
    // picture, and the test would then choose the layout for the picture although a sprite is
    // shown.
    m_layout = background ? &kOnPicture : &kOnSprite;
    if (background) {
        background->setContentSize(kPictureSize);
        background->setName("options-style-a");
    }
    // Tried in this order; the first that loads is kept, and neither is asked for when the picture
    // is there.
    for (const auto* const sprite : {"\\ui\\spr\\option.spr", "\\spr\\ui3\\option.spr"})
        if (!background) background = SprPicture(sprite);

    const WindowStyle style{
        .dragBy = DragBy::TitleBand, .titleBand = m_layout->titleBand, .returnsHome = false, .needsRoom = true};
    if (!GameWindow::init(background, style, std::move(onClose))) return false;
    // The picture is 350 wide and 281 high, so this is its middle, 20 below the upper edge.
    if (m_layout->bare) AddCaption(frame(), Line("title", "Tùy chọn", {175, 261}, Caption::kMiddle, 0, kTitleColor, 4));
    // Without a core the window has no settings to change, only its title and the way to close it.
    if (g_pCoreShell) addDialogData();
    AddCloseArea();
    return true;
}

// --- What it shows ---------------------------------------------------------------------------------------------------

/// The stored brightness only places its slider: whoever made the screen black has it back after a restart.
void KuiOptionsVN::addDialogData() {
    m_settings = DisplaySettings::Read();
    // Stands between reading and applying, so that the sound keeps the state it has now and not
    // the stored one.
    m_settings.soundOn = _openSound;  // which the window neither shows nor changes
    m_settings.Apply();
    // The zoom belongs to the view of the open world, so it is handed over separately.
    ApplyZoom();

    // Without the thumb's picture the sliders and their captions are left out; the rest of the
    // window is still built.
    if (Texture* const thumb = _getinidata.findinidata_one(kThumb, 0)) AddSliders(thumb);
    menu().setName("option-checkboxes");
    AddSwitches();
    if (frameSize().height >= kHighEnough) AddFrameRates();
    // Comes after the switches for the rates exist, since it also marks the current one. On a
    // lower frame there are none, and only the interval is set.
    ApplyFrameRate();
}

// On a sprite 281 high the surplus is 281 - 252 = 29, so the first slider goes from 200 to 229. A
// sprite lower than 252 leaves the heights as they are, and so does the picture, whose layout is
// made for its fixed size.
float KuiOptionsVN::RowY(float y) const {
    return m_layout->bare ? y : y + std::max(frameSize().height - kShortestSprite, 0.f);
}

/// Only the thumb is seen: the slot is part of the frame.
void KuiOptionsVN::AddSliders(Texture* thumb) {
    for (int row = 0; const auto& [tag, caption, setting, least, most] : kSliders) {
        const float y = RowY(m_layout->sliderY[row++]);
        auto* const slider = Slider::create({}, {m_layout->sliderWidth, 13});
        slider->setTextures(nullptr, nullptr, thumb);
        slider->setRange(least, most);
        slider->setValue(m_settings.*setting);
        slider->setPosition({m_layout->sliderX, y});
        slider->setTag(tag);
        // Attached only after the value is set, so that placing the thumb at the stored value
        // can't run valueChanged and store it again.
        slider->onChange([this, which = setting](Slider&, float value) { valueChanged(which, value); });
        frame().add(slider, 3, FormatText("option-slider-%d", tag));
        // The sprites have these words drawn in, so captions there would double them.
        if (m_layout->bare)
            AddCaption(frame(), Line(FormatText("option-slider-caption-%d", tag), caption, {17, y}, Caption::kLeft, 84,
                                     kCaptionColor, 4));
    }
}

void KuiOptionsVN::AddSwitches() {
    for (int index = 0; const auto& [tag, caption, setting] : kSwitches) {
        auto* const item =
            MakeSwitch(caption, tag, [this, which = setting](bool on) { optionCheckBoxCallback(which, on); });
        item->setState(m_settings.*setting);
        // Index 4 gives column 4 % 3 = 1 and row 4 / 3 = 1, so that switch stands at x 175 in the
        // second row. A seventh entry would need a third height in switchY.
        AddButton(item, {kColumnX[index % 3], RowY(m_layout->switchY[index / 3])});
        index++;
    }
}

void KuiOptionsVN::AddFrameRates() {
    for (int column = 0; const int rate : kFrameRates) {
        // The new state is ignored, because the rates exclude one another. A tap on the rate
        // already chosen flips its switch off, but the callback runs ApplyFrameRate, which turns
        // it on again.
        m_frameRates.push_back(MakeSwitch(FormatText("%d FPS", rate), kFrameRateTag + rate,
                                          [this, rate](bool) { fpsOptionCallback(rate); }));
        // Not passed through RowY: the switches above move up on a higher sprite, and this row
        // takes the room they leave.
        AddButton(m_frameRates.back(), {kColumnX[column++], m_layout->frameRateY});
    }
}

void KuiOptionsVN::AddCloseArea() {
    const Vec2 middle{frameSize().width / 2, m_layout->closeY};
    // The item is made from a size alone and has no picture: the word "close" comes from the
    // sprite or from the caption below.
    AddButton(MenuItem::create(kCloseSize, [this](MenuItem&) { buttonCallBackFunc(); }), middle)->setName("close");
    if (!m_layout->bare) return;
    Caption caption = Line("close caption", "Đóng", middle, Caption::kMiddle, 0, kCloseColor, 5);
    caption.outline = false;
    AddCaption(frame(), caption);
}

// --- What its controls do. A change that cannot be stored still holds for this run ------------------------------------

void KuiOptionsVN::valueChanged(float DisplaySettings::*setting, float value) {
    // The copy is changed first, because Apply and ApplyZoom read the value from there. Storing
    // comes last, so the change already acts whatever becomes of the storing.
    m_settings.*setting = value;
    m_settings.Apply();
    // The pointer tells which slider moved. Brightness reaches the renderer only here: opening the
    // window doesn't touch the tone.
    if (setting == &DisplaySettings::brightness) renderer().tone.brightness = value;
    if (setting == &DisplaySettings::musicVolume) g_MapMusic.SetGameVolume(value);
    if (setting == &DisplaySettings::soundVolume) effects().setVolume(value);
    if (setting == &DisplaySettings::cameraZoom) ApplyZoom();
    DisplaySettings::Store(setting, value);
}

// The switches need no step of their own besides Apply, unlike the sliders, which also reach the
// renderer, the sound or the view.
void KuiOptionsVN::optionCheckBoxCallback(bool DisplaySettings::*setting, bool value) {
    m_settings.*setting = value;
    m_settings.Apply();
    DisplaySettings::Store(setting, value);
}

void KuiOptionsVN::fpsOptionCallback(int rate) {
    m_settings.renderFps = rate;
    ApplyFrameRate();
    DisplaySettings::Store(&DisplaySettings::renderFps, rate);
}

void KuiOptionsVN::ApplyFrameRate() {
    // The rate becomes the time between two frames: 60 gives a sixtieth of a second.
    app().setFrameInterval(Seconds(1) / m_settings.renderFps);
    // Leaves on only the switch whose tag matches. A stored rate that isn't offered, such as 30,
    // leaves all three off but still sets the interval.
    for (ToggleItem* const item : m_frameRates) item->setState(item->tag() == kFrameRateTag + m_settings.renderFps);
}

void KuiOptionsVN::ApplyZoom() const {
    // Before the game there is no world: the zoom is then only kept in the copy and stored.
    if (g_GameWorld) g_GameWorld->view().setCameraZoom(m_settings.cameraZoom);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

static void QuitGame() {
    if (g_GameWorld) g_GameWorld->link()._quitGame(false);
}

// The window is closed even when there is no world to leave.
void KuiOptionsVN::btnLogoutBackFunc() {
    QuitGame();
    buttonCallBackFunc();
}

void KuiOptionsVN::btnUyThacBackFunc() {
    if (g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::GoOffline{});
    // The wait is hung on the world and not on this window, which closes in the next step.
    // QuitGame captures nothing of the window and looks up the world again when it runs.
    if (g_GameWorld) g_GameWorld->once("offline-delegation-logout", 1s, QuitGame);
    buttonCallBackFunc();
}
