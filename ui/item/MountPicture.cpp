/*
 * Finds a mount's sprite through two tables and plays its first frames. The item's first base
 * attribute gives a kind, the kind gives a folder and a file name, and frame 0 of that sprite
 * supplies the frame count and interval by which drawing steps on.
 */
#include "ui/item/MountPicture.h"

#include "base/common/KTimer.h"
#include "base/data/KTabFile.h"
#include "core/item/ItemTableFiles.h"
#include "core/item/KItem.h"
#include "core/shell/CoreTables.h"
#include "scene/draw/Kgetinidata.h"
#include "ui/item/ItemTexts.h"

#include <algorithm>

static constexpr int kMostFrames = 7;  // the later ones face other ways

MountPicture* MountPicture::create(const KItem& item) {
    constexpr int kFolderColumn = 3, kFileColumn = 4;
    if (!ItemTexts::IsMount(item)) return nullptr;
    // Value 5 reads row 7. The sum is made in 64 bits, so that a huge value cannot overflow.
    const std::string kind = g_NpcSetting.GetString(int64_t{item.m_BaseAttribs[0].value1} + 2, "NpcResType");
    if (kind.empty()) return nullptr;
    const std::string path = "\\" + g_NpcKindFile.GetString(kind, kFolderColumn) + "\\" +
                             KeptTable("\\settings\\npcres\\NpcNormalRes.txt").GetString(kind, kFileColumn);
    // An empty file cell leaves a path such as "\folder\", which is rejected here.
    return path.find(".spr") == path.npos ? nullptr : engine::make<MountPicture>(path);
}

bool MountPicture::init(std::string path) {
    SPRFRAMSINFO info;
    engine::Texture* const first = _getinidata.findinidata_one(path, 0, &info);
    if (!first) return false;
    setTexture(first);
    m_path = std::move(path);
    m_frameCount = std::min<int>(info.frame_count, kMostFrames);
    m_interval = info.interval;
    m_frameTime = IR_GetCurrentTime();
    return true;
}

void MountPicture::draw(engine::Renderer& renderer) {
    const int shown = m_frame;
    IR_NextFrame(m_frame, m_frameCount, m_interval, m_frameTime);
    // The texture is fetched when the frame number changes; a frame that fails to load leaves the
    // previous one standing.
    if (auto* const next = m_frame != shown ? _getinidata.findinidata_one(m_path, m_frame) : nullptr) setTexture(next);
    Sprite::draw(renderer);
}
