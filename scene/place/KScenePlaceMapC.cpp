#include "scene/place/KScenePlaceMapC.h"

#include "base/common/KStrBase.h"
#include "base/text/CoreStrings.h"
#include "core/Wrapping.h"
#include "core/player/Errand.h"
#include "core/shell/SystemMessage.h"
#include "engine/draw/Texture.h"
#include "scene/HudPort.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/draw/WorldView.h"

#include <algorithm>
#include <utility>

// --- The picture ----------------------------------------------------------------------------------------------------------------

void KScenePlaceMapC::Load(int mapId, std::string_view folder, const std::optional<tagRECT>& regions) {
    if (mapId == m_mapId) return;
    m_mapId = mapId;
    m_regions = regions.value_or(tagRECT());
    m_valid = LoadPicture(folder) && regions && regions->left != -1;
    if (!m_valid) return;
    const tagRECT world = WorldRect();
    m_focusBounds = {world.left + m_width * kPixelWidth / 2, world.top + m_height * kPixelHeight / 2, kUnbounded,
                     kUnbounded};
}

bool KScenePlaceMapC::LoadPicture(std::string_view folder) {
    m_picture = g_StrLower(std::string(folder) + "24.jpg");
    const engine::Texture* texture = _getinidata.getpicPath(m_picture);
    m_isDefaultPicture = !texture;
    if (m_isDefaultPicture) {
        m_picture = "map/default_vn.png";
        texture = engine::textures().load(m_picture);
    }
    if (!texture) return false;
    m_pictureWidth = static_cast<int>(texture->size().width);
    m_pictureHeight = static_cast<int>(texture->size().height);
    return true;
}

tagRECT KScenePlaceMapC::WorldRect() const {
    return {m_regions.left * kRegionWidth, m_regions.top * kRegionHeight, m_regions.right * kRegionWidth,
            m_regions.bottom * kRegionHeight};
}

void KScenePlaceMapC::PaintMap(int x, int y) {
    m_painted = {x, y, int64_t{x} + m_width, int64_t{y} + m_height};
    if (g_pWorldView && !m_picture.empty())
        g_pHud->DrawPrimitives_minmap(x, y, m_regions, m_picture, m_isDefaultPicture);
}

// --- The window -------------------------------------------------------------------------------------------------------------------

void KScenePlaceMapC::SetShowElemsFlag(unsigned shown) {
    m_shown = shown;
    if (shown & kShowPicture) SetFocusPosition(m_focus, true);
}

void KScenePlaceMapC::SetSize(int width, int height) {
    static constexpr int kLargest = 512;
    if (width == m_width && height == m_height) return;
    const auto resize = [](int& size, int wanted, int pixel, int64_t& least, int64_t& most) {
        const int before = std::exchange(size, std::clamp(wanted, 0, kLargest));
        const int change = (size - before) * pixel / 2;
        least += change;
        if (most != kUnbounded) most = std::max(most - change, least);
    };
    resize(m_width, width, kPixelWidth, m_focusBounds.left, m_focusBounds.right);
    resize(m_height, height, kPixelHeight, m_focusBounds.top, m_focusBounds.bottom);
    SetFocusPosition(m_focus, true);
}

void KScenePlaceMapC::SetFocusPosition(MapPoint focus, bool reposition) {
    const auto within = [](int64_t value, int64_t least, int64_t most) {
        return Wrap(value < least ? least : std::min(value, most));
    };
    m_focus = {within(focus.x, m_focusBounds.left, m_focusBounds.right),
               within(focus.y, m_focusBounds.top, m_focusBounds.bottom)};
    if (m_shown & kShowPicture && reposition && m_valid) FillCellsPicInfo();
}

void KScenePlaceMapC::FillCellsPicInfo() {
    m_focusBounds.right = m_focusBounds.left + std::max(m_pictureWidth - m_width, 0) * kPixelWidth;
    m_focusBounds.bottom = m_focusBounds.top + std::max(m_pictureHeight - m_height, 0) * kPixelHeight;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

tagRECT KScenePlaceMapC::GetMapRect() const {
    const tagRECT world = WorldRect();
    return {world.left, world.top, world.left + m_pictureWidth * kPixelWidth,
            world.top + m_pictureHeight * kPixelHeight};
}

tagRECT KScenePlaceMapC::Window() const {
    const int left = m_focus.x / kPixelWidth - m_width / 2, top = m_focus.y / kPixelHeight - m_height / 2;
    return {left, top, left + m_width, top + m_height};
}

static void RunTo(ViewPoint pixel) {
    const int x = WrapMul(pixel.x, KScenePlaceMapC::kPixelWidth), y = WrapMul(pixel.y, KScenePlaceMapC::kPixelHeight);
    EndErrand();
    GoTo({x, y}, true);
}

void KScenePlaceMapC::DrawGreenLine(int x, int y) {
    m_lineEnd.reset();
    if (x <= m_painted.left || x >= m_painted.right || y <= m_painted.top || y >= m_painted.bottom) return;
    m_tapped = {Wrap(Window().left + x - m_painted.left + 1), Wrap(Window().top + y - m_painted.top + 1)};
    m_lineEnd = m_tapped;
}

void KScenePlaceMapC::FindPos(int x, int y) {
    constexpr int kPixelsPerCoordinate = 16;
    m_lineEnd = {WrapMul(x, kPixelsPerCoordinate), WrapMul(y, kPixelsPerCoordinate)};
    RunTo(*m_lineEnd);
    ShowSystemMessage(strCoreInfo["MSG_CAN_NOT_PK_SUNYI"]);
}

void KScenePlaceMapC::DelGreenLine() {
    m_lineEnd.reset();
    m_tapped = {};
}

void KScenePlaceMapC::MapGoTo() const {
    if (m_tapped.x > 0 || m_tapped.y > 0) RunTo(m_tapped);
}
