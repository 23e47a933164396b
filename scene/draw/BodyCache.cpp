#include "scene/draw/BodyCache.h"

#include "core/npc/KNpc.h"
#include "scene/draw/FramePlacement.h"
#include "scene/draw/PlayerLod.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/draw/WorldView.h"

#include <algorithm>

using engine::Vec2;

static bool LookAlike(const KRUImage& a, const KRUImage& b) {
    return a.name == b.name && a.frame == b.frame && a.anchor == b.anchor;
}

void BodyCache::DrawCachedMobileNpcBody(int npc, std::span<const KRUImage> images, NpcStateGraphic tint) {
    if (!m_view.queue().IsOpen() || !IsNpcIndex(npc) || !Npc[npc].IsPlayerKind())
        return getIniDataForGame(images, {.npc = npc, .tint = tint});

    Body& body = m_bodies[npc];
    body.shader = RepresentShader::Of(tint);
    const bool unchanged = body.whole && std::ranges::equal(images, body.images, LookAlike);
    if (unchanged && SubmitCachedMobilePlayerBody(npc)) return;
    body.id = Npc[npc].m_dwServerId;
    Build(body, images);
    SubmitCachedMobilePlayerBody(npc);
}

void BodyCache::Build(Body& body, std::span<const KRUImage> images) {
    body.images.assign(images.begin(), images.end());
    body.quads.clear();
    body.whole = true;
    const auto first = std::ranges::find_if(images, &SpriteName::IsShown, &KRUImage::name);
    if (first == images.end()) return;

    const Vec2 feet = ScreenPointOf(first->point, first->height);
    for (const KRUImage& image : images) {
        if (!image.name.IsShown()) continue;
        const PlacedFrame frame = ccgetTxtData(image);
        if (frame.texture)
            body.quads.push_back({frame.texture, ScreenPointOf(image.point, image.height) - feet + frame.lowerLeft});
        else
            body.whole = false;
    }
}

bool BodyCache::Holds(int npc) const {
    return IsNpcIndex(npc) && !m_bodies[npc].quads.empty() && m_bodies[npc].id == Npc[npc].m_dwServerId;
}

bool BodyCache::SubmitCachedMobilePlayerBody(int npc) {
    DrawQueue& queue = m_view.queue();
    if (!queue.IsOpen() || !Holds(npc)) return false;
    const Body& body = m_bodies[npc];
    if (std::ranges::any_of(body.quads, [](const MobileBodyQuad& quad) { return !quad.texture; })) return false;

    const Vec2 feet = ScreenPointOf(Npc[npc].GetMpsPos(), Npc[npc].m_nHeight) +
                      OnFineGrid(m_view.represent().GetMobilePresentationScreenOffset(npc));
    for (const MobileBodyQuad& quad : body.quads)
        queue.queueMobileRepresentBatch(quad.texture, feet + quad.lowerLeft, body.shader);
    return true;
}

void BodyCache::ClearCachedMobileNpcBody(int npc) {
    if (!IsNpcIndex(npc)) return;
    m_bodies[npc].quads.clear();
    m_view.lod().Forget(npc);
}
