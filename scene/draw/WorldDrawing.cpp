/*
 * Passes each drawing call or question from the core to the part of the current world view that
 * deals with it. That view is reached through g_pWorldView, which is null while there is no game
 * scene, so each call that needs it tests the pointer first and otherwise does nothing or gives a
 * plain answer. Ground objects, missiles and effects share one private Draw, which finds the
 * hashed name by the sprite id and hands the picture to getIniDataForGame. The names outlive a
 * view, since the single instance keeps them and no pointer to the view.
 */
#include "scene/draw/WorldDrawing.h"

#include "base/DisplaySettings.h"
#include "core/world/KSprControl.h"
#include "scene/HudPort.h"
#include "scene/draw/BodyCache.h"
#include "scene/draw/ImageStore.h"
#include "scene/draw/Overheads.h"
#include "scene/draw/PlayerLod.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/draw/RepresentUnits.h"
#include "scene/draw/WorldNodes.h"
#include "scene/draw/WorldView.h"
#include "scene/npc/KNpcRes.h"

#include <unordered_map>

namespace {

class Drawing : public DrawPort {
public:
    std::optional<SpriteFacts> GetImageParam(std::string_view sprite) override {
        const auto image = m_ImageStore.GetImage(sprite);
        // Without an image the answer is an empty optional, not facts filled with zeros.
        if (!image) return {};
        return SpriteFacts{image->Head().frames, image->Head().directions, image->Head().interval};
    }

    // --- Ground objects ---
    void DrawObject(int, const KSprControl& image, MapPoint point) override {
        Draw({image.FileName(), image.FileId(), image.CurrentFrame(), point}, {});
    }
    void DrawPrimitives_obj(int object, MapPoint point, std::string_view name, const ObjNameColor& color) override {
        if (g_pWorldView) g_pWorldView->nodes().DrawPrimitives_obj(object, point, name, color);
    }
    void ClearObjNode(int object, ObjNodeEnd end) override {
        if (g_pWorldView) g_pWorldView->nodes().ClearObjNode(object, end);
    }

    // --- Characters ---
    int ResolveMobilePlayerRenderLod(int npc, int distance, bool important) override {
        return g_pWorldView ? g_pWorldView->lod().ResolveMobilePlayerRenderLod(npc, distance, important) : 0;
    }
    bool ShouldSkipMobilePlayerBodyForTextureCap(int npc, bool important) override {
        return g_pWorldView && g_pWorldView->lod().ShouldSkipMobilePlayerBodyForTextureCap(npc, important);
    }
    bool ShouldUpdateMobilePlayerOverlay(int npc, int level) override {
        // Without a view this says yes, while the two questions about skipping or only moving say
        // no, so the caller is never told to leave work out.
        return !g_pWorldView || g_pWorldView->lod().ShouldUpdateMobilePlayerOverlay(npc, level);
    }
    bool UpdateNpcOtherPositionOnly(int npc) override {
        return g_pWorldView && g_pWorldView->overheads().UpdateNpcOtherPositionOnly(npc);
    }
    bool ShouldUpdateMobilePlayerBody(int npc, int level) override {
        // With no kept body for this character, SubmitCachedMobilePlayerBody has nothing to show
        // in its place, so it must be drawn in full.
        if (!g_pWorldView || !g_pWorldView->bodies().Holds(npc)) return true;
        // Only the full drawing shows a sign and hides a player: both would flicker between the kept bodies.
        if (nIsHidePlayer || NpcRes(npc).HasMenuStateDrawable()) return true;
        // Asked last, so the level can put off the drawing only for a character whose body is
        // held.
        return g_pWorldView->lod().ShouldUpdateMobilePlayerBody(npc, level);
    }
    bool SubmitCachedMobilePlayerBody(int npc) override {
        return g_pWorldView && g_pWorldView->bodies().SubmitCachedMobilePlayerBody(npc);
    }
    void ClearOtherNode(int npc) override {
        // OutOfView lets WorldNodes skip repeated calls for a character whose nodes are already
        // cleared.
        if (g_pWorldView) g_pWorldView->nodes().ClearOtherNode(npc, ObjNodeEnd::OutOfView);
    }
    void ShowAttackMarker(int npc) override { g_pHud->ShowAttackMarker(npc); }
    void HideAttackMarker() override { g_pHud->HideAttackMarker(); }

    // --- Missiles and effects ---
    ScreenOffset GetMobileMissilePresentationScreenOffset(int missle) const override {
        if (!g_pWorldView) return {};
        const engine::Vec2 offset = g_pWorldView->represent().GetMobileMissilePresentationScreenOffset(missle);
        return {offset.x, offset.y};
    }
    void DrawMissle(int missle, const WorldImage& image) override { Draw(image, {.missle = missle}); }
    void DrawEffect(const WorldImage& image, int followedNpc) override { Draw(image, {.npc = followedNpc}); }
    float GetMobileMissilePresentationLife(int missle, int life) const override {
        // Without a view the core's whole number is passed back unchanged.
        return g_pWorldView ? g_pWorldView->represent().GetMobileMissilePresentationLife(missle, life) : float(life);
    }
    double GetMobilePresentationLogicTime(uint32_t frame) const override {
        return g_pWorldView ? g_pWorldView->represent().GetMobilePresentationLogicTime(frame) : frame;
    }
    void InvalidateMobileMissileRenderState(int missle) override {
        if (g_pWorldView) g_pWorldView->represent().InvalidateMobileMissileRenderState(missle);
    }

private:
    void Draw(const WorldImage& image, const ImageStyle& style) {
        // try_emplace makes a SpriteName only for an id it has not met, so lower-casing and
        // hashing are not repeated in every frame. The first text that comes with an id stays its
        // name, so an id must stand for one text.
        const SpriteName name = m_names.try_emplace(image.spriteId, image.sprite).first->second;
        getIniDataForGame({.name = name, .frame = image.frame, .point = image.point, .height = image.height}, style);
    }

    std::unordered_map<uint32_t, SpriteName> m_names;  ///< by the id that the core made when it set the name
};

}  // namespace

DrawPort& WorldDrawing() {
    // Made at the first call and kept until the program ends, so the reference may be stored
    // across game scenes.
    static Drawing s_drawing;
    return s_drawing;
}
