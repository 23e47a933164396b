/*
 * Passes on what is said of a character, by its index, to one of two places. What concerns the
 * body and the signs on it goes to the character's own KNpcRes; what hangs on the scene's nodes,
 * such as damage numbers and messages, goes through g_pWorldView and is dropped while there is no
 * world view. The one state kept here is the table of instant effects, which turns an effect's
 * number into a sprite name. All callers share a single object, which NpcPictures() hands out as
 * the port.
 */
#include "scene/npc/NpcPictures.h"

#include "core/npc/KNpc.h"
#include "scene/draw/Overheads.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/draw/WorldNodes.h"
#include "scene/draw/WorldView.h"
#include "scene/npc/KInstantSpecial.h"
#include "scene/npc/KNpcRes.h"

namespace {

class Pictures : public NpcPicturePort {
public:
    // The old pictures are forgotten and the effects reset before the list is set up again. The
    // result is that of the list alone.
    bool InitResList() override {
        ForgetNpcPictures();
        m_instantEffects = {};
        return g_NpcResList.Init();
    }

    // --- A picture's life ---
    void Init(int npc, std::string_view kind) override { NpcRes(npc).Init(kind); }
    void Remove(int npc) override {
        // An index that is no character's is ignored.
        if (IsNpcIndex(npc)) NpcRes(npc).Remove(npc);
    }
    void InvalidateMobileNpcRenderState(int npc) override {
        if (g_pWorldView) g_pWorldView->represent().InvalidateMobileNpcRenderState(npc);
    }
    void setBuWeiHide(int npc, bool ownLook) override {
        // This goes to the nodes of the world view, not to the KNpcRes that holds the rest of the
        // look.
        if (g_pWorldView) g_pWorldView->nodes().setBuWeiHide(npc, ownLook);
    }

    // --- The body ---
    void SetAction(int npc, NpcAction action) override { NpcRes(npc).SetAction(action); }
    void ChangeFeature(int npc, std::string_view kind, const NpcFeature& feature) override {
        NpcRes(npc).ChangeFeature(kind, feature);
    }
    void SetPos(int npc, MapPoint point, int height, bool isOwn) override {
        NpcRes(npc).SetPos(npc, point, height, isOwn);
    }
    // The length is part of the span's type, so a caller with other than 18 bytes does not compile
    // unless it converts explicitly.
    void SetState(int npc, std::span<const uint8_t, 18> graphics) override { NpcRes(npc).SetState(graphics); }
    // Ends in the same KNpcRes call as SetSpecialSpr, once the number has become a sprite name.
    void SetInstantSpr(int npc, int effect) override { SetSpecialSpr(npc, m_instantEffects.GetSprName(effect)); }
    void StopSound(int npc) override { NpcRes(npc).StopSound(); }
    // The action is not passed on: the picture gets only the direction, the frame count and the
    // frame, along with the character itself.
    void Draw(int npc, NpcAction, int dir, int frames, int frame) override {
        NpcRes(npc).Draw(Npc[npc], dir, frames, frame);
    }
    void DrawBlur(int npc, int layer) override { NpcRes(npc).DrawBlur(layer); }
    bool HasActiveMobileCombatVisual(int npc) const override { return NpcRes(npc).HasActiveMobileCombatVisual(); }
    void SetRideHorse(int npc, bool rides) override { NpcRes(npc).SetRideHorse(rides); }
    void SetHorse(int npc, int look) override { NpcRes(npc).SetHorse(look); }
    void SetBlur(int npc, bool ghostTrail) override { NpcRes(npc).SetBlur(ghostTrail); }
    void SetSpecialSpr(int npc, std::string_view sprite) override { NpcRes(npc).SetSpecialSpr(sprite); }
    void ClearSpecialSpr(int npc) override { NpcRes(npc).ClearSpecialSpr(); }

    // --- Over the head ---
    void SetStateGraphic(int npc, int graphic) override { NpcRes(npc).SetStateGraphic(graphic); }
    void SetSprState(int npc, int title) override { NpcRes(npc).SetSprState(title); }
    void SetMenuStateSpr(int npc, MenuState icon) override { NpcRes(npc).SetMenuStateSpr(icon); }
    void DrawMenuState(int npc, int height) override { NpcRes(npc).DrawMenuState(Npc[npc], height); }
    void DrawPrimitives_NpcOther(int npc, NPCKIND kind) override {
        if (g_pWorldView) g_pWorldView->overheads().DrawPrimitives_NpcOther(npc, kind);
    }
    void removeShowMssg(int npc) override {
        if (g_pWorldView) g_pWorldView->overheads().removeShowMssg(npc);
    }
    void DrawDamage(int npc, int slot, int damage, MapPoint point, int height) override {
        if (g_pWorldView) g_pWorldView->nodes().DrawDamage(npc, slot, damage, point, height);
    }
    void RemoveDamage(int npc, int slot) override {
        if (g_pWorldView) g_pWorldView->nodes().RemoveDamage(npc, slot);
    }

private:
    KInstantSpecial m_instantEffects;
};

}  // namespace

NpcPicturePort& NpcPictures() {
    // Built at the first call and kept until the program ends, so the reference stays valid and
    // the effects in it are shared by all callers.
    static Pictures s_pictures;
    return s_pictures;
}
