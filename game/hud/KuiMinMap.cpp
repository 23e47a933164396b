#include "game/hud/KuiMinMap.h"

#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "core/shell/KCoreShell.h"
#include "engine/app/App.h"
#include "engine/node/Clip.h"
#include "engine/node/Shapes.h"
#include "game/hud/MapPictures.h"
#include "game/hud/MinimapMarks.h"
#include "game/hud/ZqAutoRouteMap.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/place/KScenePlaceC.h"
#include "scene/text/LegacyBitmapLabel.h"
#include "scene/text/ZqLinuxBitmapFont12.h"

using namespace engine;

static constexpr Vec2 kMiddle{KuiMinMap::kSide / 2, KuiMinMap::kSide / 2};
static constexpr Color kGreen{0, 255, 0};
static constexpr float kBandHeight = 16, kEmptyBandWidth = 86;
static constexpr std::string_view kNameNode = "map_name";
static constexpr uint32_t kDoubleTapFrames = 5;  // logic frames
static constexpr int kPauseFrames = 90;          // drawn frames

KuiMinMap* KuiMinMap::create(uint32_t pictureId, std::function<void()> openWorldMap) {
    return make<KuiMinMap>(pictureId, std::move(openWorldMap));
}

bool KuiMinMap::init(uint32_t pictureId, std::function<void()> openWorldMap) {
    Texture* const picture = ensureMapTexture(maxMapPicPath, _nbPicMapType);
    if (!picture || !g_pCoreShell || !Layer::init()) return false;
    m_pictureId = pictureId;
    m_openWorldMap = std::move(openWorldMap);

    m_frame = Node::create();
    m_frame->setContentSize({kSide, kSide});
    m_frame->setPosition(screen().visible.right() - kSide, screen().visible.top() - kSide);
    add(m_frame, -1, "minimap");
    AddViewport(picture);
    AddCaptions();
    Follow();
    setTouch(TouchMode::OneByOne);
    return true;
}

void KuiMinMap::AddViewport(Texture* picture) {
    m_viewport = Clip::create({kSide, kSide});
    m_frame->add(m_viewport, 0, 1);
    m_map = Sprite::create(picture);
    m_map->setAnchor({0, 0});
    m_viewport->add(m_map, 0, 2);

    auto* const flag = Sprite::create();
    flag->setTexture(_getinidata.findinidata_one(Gbk("\\Spr\\Ui3\\小地图\\地图小旗帜.spr"), 0));
    flag->setAnchor({0, 0});
    flag->setScale(1.5f);
    flag->setVisible(false);
    m_map->add(flag, 5, "walk_flag");
    m_map->add(MinimapMarks::create(*m_viewport, *flag), 4);
    ZqAutoRouteMap::Attach(*m_map, flag);
}

void KuiMinMap::AddCaptions() {
    m_band = ColorLayer::create({0, 0, 0, 145}, {});
    m_band->setAnchor({0.5f, 0.5f});
    m_band->setPosition(kSide / 2, kSide - 7);
    m_frame->add(m_band, 5);
    m_bandOutline = Shapes::create();
    m_band->add(m_bandOutline);
    SetBandWidth(kEmptyBandWidth);

    m_coordinates = ZqLegacyBitmapText::CreateLabel("0/0", 12);
    m_coordinates->setColor(kGreen);
    m_coordinates->setPosition(kSide / 2 - 8, 8);
    m_frame->add(m_coordinates, 0, "map_point");
}

void KuiMinMap::SetBandWidth(float width) {
    m_band->setContentSize({width, kBandHeight});
    m_bandOutline->clear();
    m_bandOutline->rect({{}, m_band->contentSize()}, {0, 0, 0, 1}, false);
}

// --- What it shows ---------------------------------------------------------------------------------------------------------

bool KuiMinMap::upDataMap(uint32_t pictureId) {
    if (pictureId == m_pictureId) return true;
    Texture* const picture = ensureMapTexture(maxMapPicPath, _nbPicMapType);
    if (!picture) return false;
    m_map->setTexture(picture);
    m_pictureId = pictureId;
    return true;
}

void KuiMinMap::setMapNameAndPoint(std::string_view name, std::string_view coordinates) {
    if (name != m_name) ShowName(name);
    m_coordinates->setText(coordinates);
}

void KuiMinMap::ShowName(std::string_view name) {
    Node* const text = ZqLinuxBitmapFont12::CreateTextNodeWithAdvanceScale(translate(name), kGreen, true, 0.5f);
    if (!text) return;
    m_name = name;
    SetBandWidth(kSide);
    text->setAnchor({0.5f, 0.5f});
    text->setPosition(kSide / 2, kBandHeight / 2);
    m_band->removeChild(kNameNode);
    m_band->add(text, 1, kNameNode);
}

void KuiMinMap::draw(Renderer&) {
    if (m_touch || (m_pause > 0 && --m_pause > 0)) return;
    Follow();
}

/// The neutral picture shows no land, and stands still.
void KuiMinMap::Follow() {
    if (_nbPicMapType != MapPictureKind::Packed) return m_map->setPosition(-1, -1);
    m_map->setPosition(kMiddle - MapPicturePoint(g_ScenePlace.GetSceneFocus().point, m_map->contentSize().height));
}

// --- Touches ---------------------------------------------------------------------------------------------------------------

bool KuiMinMap::touchBegan(const Touch& touch) {
    const std::optional<uint32_t> lastTap = std::exchange(m_lastTap, std::nullopt);
    m_touch.reset();
    if (!m_viewport->hit(touch.point)) return false;

    m_touch = m_viewport->toLocal(touch.point);
    const uint32_t now = g_pCoreShell->GetSubGameTime();
    if (lastTap && now - *lastTap <= kDoubleTapFrames)
        m_openWorldMap();
    else
        m_lastTap = now;
    return false;
}

void KuiMinMap::EndedLayer() {
    if (std::exchange(m_touch, std::nullopt)) m_pause = kPauseFrames;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KuiMinMap::moveLayer(Vec2 point) {
    if (!m_touch) return;
    const Vec2 local = m_viewport->toLocal(point);
    m_map->setPosition(m_map->position() + local - *m_touch);
    m_touch = local;
    m_pause = kPauseFrames;
}
