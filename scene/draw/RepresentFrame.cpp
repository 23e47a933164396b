/*
 * Smooths movement between logic frames. Each capture moves the current place of the view, the
 * characters and the missiles to `previous` and stores the new one. Drawing then asks how far a
 * thing lags behind its present place, and that lag shrinks to nothing as the phase goes from 0 to
 * 1, so the picture runs up to one logic frame late. The phase is to be set after the capture,
 * which puts it back to 0; with nothing captured it is ignored.
 */
#include "scene/draw/RepresentFrame.h"

#include "core/npc/KNpc.h"
#include "core/npc/missile/KMissle.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/ports/PlacePort.h"
#include "core/world/KSubWorld.h"
#include "engine/app/App.h"
#include "scene/npc/KNpcRes.h"
#include "scene/place/KScenePlaceC.h"

#include <algorithm>
#include <cmath>

using engine::Vec2;

namespace {

// What moves further in one logic frame has jumped, and is shown at its new place at once.
constexpr Vec2 kLongestStep{640, 960};      // map pixels
// `Offset` halves y of the map, so 960 map pixels above are the same 480 on the screen.
constexpr Vec2 kLongestViewStep{640, 480};  // screen pixels

template <class Point>
Vec2 AsVec(Point point) {
    return {static_cast<float>(point.x), static_cast<float>(point.y)};
}

int PlaceMap() { return g_ScenePlace.GetSceneFocus().mapId; }

}  // namespace

bool RepresentFrame::Track::Reaches(Vec2 place, Vec2 longestStep) const {
    return std::abs(place.x - current.x) <= longestStep.x && std::abs(place.y - current.y) <= longestStep.y;
}

// After a jump both places are alike, which makes `Lag` zero in every phase.
void RepresentFrame::Track::MoveTo(Vec2 place, bool smoothly) {
    previous = smoothly ? current : place;
    current = place;
}

// Used at the capture and again while drawing, so that a turn or a new action in between shows up
// as a difference.
RepresentFrame::Motion RepresentFrame::MotionOf(const KNpc& npc, int spriteAction, int frames) {
    return {npc.m_nAction, npc.m_nActionState, npc.m_nDir, npc.m_nComboStep, spriteAction, frames};
}

// --- Capturing ---

void RepresentFrame::CaptureMobileRenderTick() {
    const KNpc* own = OwnNpc();
    const int placeMap = PlaceMap();
    if (!own || !own->IsPlaced() || !g_pPlace->IsPainting() || !SubWorld.IsLoaded() || placeMap < 0)
        return ResetMobileRenderInterpolation();

    const Vec2 origin = AsVec(SubWorld.ViewOrigin());
    // Worked out before the maps and the origin are overwritten below, because it compares the new
    // values with those of the last capture.
    const bool smoothly = ShowsCapturedMap() && m_origin.Reaches(origin, kLongestViewStep);
    // Has to come before the slots are captured: with their old captures void they start without
    // lag, as the view does.
    if (!smoothly) ForgetThings();
    m_origin.MoveTo(origin, smoothly);
    m_worldMap = SubWorld.m_nMapId;
    m_placeMap = placeMap;
    m_captured = true;
    m_phase = 0;

    for (int npc = 1; npc < kMaxNpc; npc++) CaptureNpc(npc);
    for (int missle = MissleSet.GetNextIdx(0); missle > 0; missle = MissleSet.GetNextIdx(missle)) CaptureMissle(missle);
}

void RepresentFrame::CaptureNpc(int index) {
    const KNpc& npc = Npc[index];
    if (!npc.InUse() || !npc.IsPlaced()) return InvalidateMobileNpcRenderState(index);

    NpcCapture& capture = m_npcs[index];
    const Vec2 place = AsVec(npc.GetMpsPos());
    const Motion motion = MotionOf(npc, NpcRes(index).Action(), npc.m_nStateFrames);
    const bool smoothly = FindNpcCapture(index) && capture.track.Reaches(place, kLongestStep);
    capture.track.MoveTo(place, smoothly);
    // Needs the old frame and motion, so it stands before they are overwritten. Frame 4 followed
    // by 5 counts; a repeated or skipped frame and the return to 0 do not. The 64-bit sum cannot
    // overflow.
    capture.steppedOn = smoothly && motion == capture.motion && npc.m_nStateFrame == int64_t{capture.frame} + 1;
    capture.frame = npc.m_nStateFrame;
    capture.motion = motion;
    capture.id = npc.m_dwServerId;
    capture.valid = true;
}

void RepresentFrame::CaptureMissle(int index) {
    const KMissle& missle = Missle[index];
    if (missle.m_nMissleId != index || !missle.m_Place.IsPlaced()) return InvalidateMobileMissileRenderState(index);

    MissleCapture& capture = m_missles[index];
    const Vec2 place = AsVec(missle.GetMpsPos());
    const int life = missle.m_nCurrentLife;
    // A life that falls back starts afresh, even if slot and birth frame are the same.
    const bool smoothly =
        FindMissleCapture(index) && life >= capture.life && capture.track.Reaches(place, kLongestStep);
    capture.track.MoveTo(place, smoothly);
    capture.previousLife = smoothly ? capture.life : life;
    capture.life = life;
    capture.bornFrame = missle.m_dwBornFrame;
    capture.view = m_view;
}

void RepresentFrame::SetMobileRenderPhase(float fraction) {
    if (m_captured) m_phase = std::clamp(fraction, 0.f, 1.f);
}

// Until the next capture, places, frames, lives and the logic time are then answered without any
// blending.
void RepresentFrame::ResetMobileRenderInterpolation() {
    m_captured = false;
    m_phase = 0;
    ForgetThings();
}

void RepresentFrame::ForgetThings() {
    for (NpcCapture& capture : m_npcs) capture.valid = false;
    m_view++;
}

void RepresentFrame::InvalidateMobileNpcRenderState(int npc) {
    if (IsNpcIndex(npc)) m_npcs[npc].valid = false;
    if (npc == OwnNpcIndex()) ResetMobileRenderInterpolation();  // the view jumps with it
}

void RepresentFrame::InvalidateMobileMissileRenderState(int missle) {
    // Leaves `view` at 0, which does not match `m_view`, as that starts at 1 and counts up.
    if (IsMissleIndex(missle)) m_missles[missle] = {};
}

// --- Showing ---

const RepresentFrame::NpcCapture* RepresentFrame::FindNpcCapture(int index) const {
    if (!IsNpcIndex(index)) return nullptr;
    const NpcCapture& capture = m_npcs[index];
    // The id tells whether the slot has passed to another character since the capture.
    return capture.valid && capture.id == Npc[index].m_dwServerId ? &capture : nullptr;
}

const RepresentFrame::MissleCapture* RepresentFrame::FindMissleCapture(int index) const {
    if (!IsMissleIndex(index)) return nullptr;
    const MissleCapture& capture = m_missles[index];
    const KMissle& missle = Missle[index];
    const bool same = missle.m_nMissleId == index && capture.bornFrame == missle.m_dwBornFrame;
    return capture.view == m_view && same ? &capture : nullptr;
}

// Asked while drawing too: if the map changes after a capture, the offsets drop to zero at once.
bool RepresentFrame::ShowsCapturedMap() const {
    return m_captured && g_pPlace->IsPainting() && SubWorld.m_nMapId == m_worldMap && PlaceMap() == m_placeMap;
}

// A character that went from (100, 200) to (110, 220) lags by (-7.5, -15) at phase 0.25. Under a
// resting view that gives (-7.5, 7.5): y is halved from map to screen and turned to point up. If
// the view moved along by (10, 10), its lag is (-7.5, -7.5) and the sum is zero, so the character
// stays still on the screen.
Vec2 RepresentFrame::Offset(const Track* thing) const {
    if (!ShowsCapturedMap()) return {};
    const Vec2 view = m_origin.Lag(m_phase), own = thing ? thing->Lag(m_phase) : Vec2{};
    return {own.x - view.x, view.y - own.y / 2};
}

Vec2 RepresentFrame::GetMobilePresentationScreenOffset(int npc) const {
    const NpcCapture* capture = FindNpcCapture(npc);
    return Offset(capture ? &capture->track : nullptr);
}

Vec2 RepresentFrame::GetMobileMissilePresentationScreenOffset(int missle) const {
    const MissleCapture* capture = FindMissleCapture(missle);
    return Offset(capture ? &capture->track : nullptr);
}

Vec2 RepresentFrame::GetMobilePresentationScreenPosition(int npc, MapPoint point, int height) const {
    const Vec2 local = AsVec(SubWorld.GetLocalPositionByMps(point, height));
    // The local y counts down from the upper edge, the result up from the lower one.
    return Vec2{local.x, engine::screen().visible.size.height - local.y} + GetMobilePresentationScreenOffset(npc);
}

// With frame 5 due, phase 0.25 gives 4.25. The frame must be the captured one and reached by a
// single step; otherwise it is shown whole.
float RepresentFrame::GetMobileNpcPresentationFrame(int npc, int spriteAction, int frames, int frame) const {
    const NpcCapture* capture = FindNpcCapture(npc);
    const bool blends = capture && capture->steppedOn && capture->frame == frame && frame > 0 && frames > 0 &&
                        capture->motion == MotionOf(Npc[npc], spriteAction, frames);
    return blends ? static_cast<float>(frame - 1) + m_phase : static_cast<float>(frame);
}

// A life that went from 10 to 12 is 10.5 at phase 0.25. Without a capture the step is 0 and `life`
// comes back unchanged.
float RepresentFrame::GetMobileMissilePresentationLife(int missle, int life) const {
    const MissleCapture* capture = FindMissleCapture(missle);
    const float step = capture ? static_cast<float>(capture->life - capture->previousLife) : 0;
    return static_cast<float>(life) - step * (1 - m_phase);
}

// Frame 100 at phase 0.25 is 99.25. Frame 0 is left out because the unsigned subtraction would
// wrap round.
double RepresentFrame::GetMobilePresentationLogicTime(uint32_t worldFrame) const {
    return m_captured && worldFrame != 0 ? worldFrame - 1 + double{m_phase} : worldFrame;
}
