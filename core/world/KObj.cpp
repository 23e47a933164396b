/*
 * Runs the things lying or standing on the map, held in a fixed pool where index 0 marks a free
 * record. In each logic frame Activate counts down the protection, steps the picture by kind and
 * state, ages loot and bodies, and then either removes the object or reports its position to the
 * scene. Drawing only reads what these steps have left behind. Removal clears the scene first and
 * gives up the record last. The scripts of an object are found by an id made from their path, and
 * get their context through global variables.
 */
#include "core/world/KObj.h"

#include "base/common/KPolygon.h"
#include "base/common/KRandom.h"
#include "base/common/KStrBase.h"
#include "base/file/Path.h"
#include "base/script/ScriptSet.h"
#include "core/FreshAtStart.h"
#include "core/npc/Directions.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/DrawPort.h"
#include "core/ports/GameWorldPort.h"
#include "core/ports/PlacePort.h"
#include "core/ports/SoundPort.h"
#include "core/world/KObjSet.h"
#include "engine/io/Log.h"

std::array<KObj, kMaxObject> Object_;
static const FreshAtStart l_fresh(Object_);

// --- State and direction ---------------------------------------------------------------------------------------------

void KObj::SetState(int state, bool withSound) {
    if (state < 0) return;
    m_nState = state;
    // Opening starts the open time from the life time. Closing sets it back to 0 for a box only.
    // For a prop, any state other than 0 also means that it is no longer drawn.
    if (state == kOpen && (m_Kind == ObjKind::Box || m_Kind == ObjKind::Prop)) m_nOpenTime = m_nLifeTime;
    if (state == 0 && m_Kind == ObjKind::Box) m_nOpenTime = 0;
    if (withSound) PlaySound();
}

bool KObj::SetDir(int direction64) {
    // An unchanged direction counts as refused too, so the pictures are only told of real turns.
    if (direction64 < 0 || direction64 >= kDirections || direction64 == m_nDir) return false;
    m_nDir = direction64;
    m_Image.SetCurDir64(direction64);
    m_SecondImage.SetCurDir64(direction64);
    return true;
}

void KObj::SetImageDir(int direction) {
    m_Image.SetCurDir(direction);
    // Reads back the direction that the picture settled on and scales it to the 64 steps of
    // m_nDir: direction 3 of 8 becomes 3 * 64 / 8 = 24. The remainder keeps the result below 64.
    m_nDir = static_cast<int>(int64_t{m_Image.CurrentDir()} * kDirections / m_Image.TotalDirs() % kDirections);
}

void KObj::PlaySound() const {
    if (!m_SoundFile.empty()) g_pSound->PlayFileSound(m_SoundFile);
}

// --- The logic frame -------------------------------------------------------------------------------------------------

void KObj::Activate() {
    if (!m_nIndex) return;
    // Only the frames run down here; m_bProtected stays set when they reach 0.
    if (m_bProtected && m_nProtectFrames > 0) m_nProtectFrames--;
    Animate();
    // The step ends with the removal, before MoveObject could report an object that has just left
    // the scene.
    if (!Age()) return Remove(false);

    constexpr int kLyingLayer = 5, kStandingLayer = 6;
    const MapPoint point = GetMpsPos();
    const int layer = IsLoot() || m_Kind == ObjKind::Body ? kLyingLayer : kStandingLayer;
    g_pPlace->MoveObject(SceneObjectKind::Object, m_nIndex, point.x, point.y, 0, layer);
}

// Boxes and doors step forward while open and backward otherwise. SetState leaves the picture
// alone, so a change halfway reverses the movement from the frame it has reached. Decoration,
// lights and props move in state 0 only.
void KObj::Animate() {
    switch (m_Kind) {
        case ObjKind::MapObj:
        case ObjKind::Light:
        case ObjKind::Prop:
            if (m_nState == 0) m_Image.GetNextFrame(true);
            break;
        case ObjKind::Box:
        case ObjKind::Door: m_nState == kOpen ? m_Image.GetNextFrame(false) : m_Image.GetPrevFrame(false); break;
        case ObjKind::Body: m_Image.GetNextFrame(false); break;
        case ObjKind::Money: m_Image.GetNextFrame(true); break;
        case ObjKind::Item: AnimateItem(); break;
        default: break;
    }
}

/// An item lies still, and now and then glitters once.
void KObj::AnimateItem() {
    constexpr int kFramesBetweenGlitters = 40;  // on average
    // A running glitter or flash goes on until its picture reports the end, then the item lies
    // still again. This method starts only the first picture; the second is merely played out.
    if (m_Playing != Playing::Still) {
        KSprControl& image = m_Playing == Playing::SecondImage ? m_SecondImage : m_Image;
        image.GetNextFrame(false);
        if (image.CheckEnd()) m_Playing = Playing::Still;
    } else if (g_Random(kFramesBetweenGlitters) == 0) {
        m_Playing = Playing::FirstImage;
    } else {
        // Holds a still item on the first frame, which also rewinds it after a glitter.
        m_Image.SetDirStart();
    }
}

/// False: its time is over. Loot gets three seconds more than its life time, for it is the server that should remove it.
bool KObj::Age() {
    // The life time is tested before it is lowered. Loot at 0 lasts for 53 more calls, from 0 down
    // to -52, and goes on the 54th. A body with 5 lasts through 5, 4, 3 and 2 and goes on the
    // fifth call, at 1. Other kinds do not age.
    constexpr int kLastOfLoot = -52, kLastOfBody = 2;
    if (!IsLoot() && m_Kind != ObjKind::Body) return true;
    if (m_nLifeTime < (IsLoot() ? kLastOfLoot : kLastOfBody)) return false;
    m_nLifeTime--;
    return true;
}

void KObj::Remove(bool withSound, bool keepRecord) {
    // A free record has nothing to remove, so a repeated call after the record was given up does
    // nothing.
    if (!m_nIndex) return;
    if (withSound && m_Kind == ObjKind::Money) PlaySound();
    g_pDraw->ClearObjNode(m_nIndex, ObjNodeEnd::Removed);
    g_pPlace->RemoveObject(SceneObjectKind::Object, m_nIndex);
    if (IsLoot()) g_pGameWorld->HidePickupButton();
    // Comes last because the steps above still need the index and the kind. With `keepRecord` the
    // object keeps its index and stays in the set.
    if (!keepRecord) ObjSet.Remove(m_nIndex);
}

// --- Drawing ---------------------------------------------------------------------------------------------------------

bool KObj::IsDrawn() const {
    // The first picture must have a file even while the second one is showing, and the game world
    // must exist.
    const bool takenProp = m_Kind == ObjKind::Prop && m_nState != 0;
    return m_nIndex && !m_Image.FileName().empty() && !m_bHidden && m_Place.IsPlaced() && !takenProp &&
           g_pGameWorld->Exists();
}

void KObj::Draw() const {
    if (!IsDrawn()) return;
    // A glitter uses the first picture like a still item does; only the flash swaps in the second.
    const bool flashes = m_Kind == ObjKind::Item && m_Playing == Playing::SecondImage;
    g_pDraw->DrawObject(m_nIndex, flashes ? m_SecondImage : m_Image, GetMpsPos());
}

void KObj::DrawInfo() const {
    if (IsLoot() && IsDrawn()) g_pDraw->DrawPrimitives_obj(m_nIndex, GetMpsPos(), m_Name, m_NameColor);
}

// --- Its script ------------------------------------------------------------------------------------------------------

void KObj::SetScriptFile(std::string_view path) {
    constexpr size_t kLongestPath = 79;
    // The id is cleared first, so a path that is refused leaves the object without a script rather
    // than with its former one.
    m_dwScriptId = 0;
    if (path.size() > kLongestPath) return;
    // A leading dot is cut off, since starts_with gives 1 or 0 as the start of the substring, and
    // the rest is lowered: "./A.LUA" becomes "/a.lua". Paths that differ only in this get the same
    // id.
    const std::string name = g_StrLower(std::string(path.substr(path.starts_with('.'))));
    if (name.find(".lua") != std::string::npos) m_dwScriptId = g_FileName2Id(name);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KObj::Switch(int state) {
    // SetState plays the sound even when nothing changes, so an object already in that state is
    // passed over here.
    if (state != m_nState) SetState(state, true);
}

int KObj::GetSoundPan() const {
    const KNpc* own = OwnNpc();
    // Five units for each map pixel: 10 pixels to the right of the own character give 50. Without
    // an own character the sound stays in the middle, at 0.
    return own ? (GetMpsPos().x - own->GetMpsPos().x) * 5 : 0;
}

void KObj::PolygonChangeToBar(const KPolygon& outline, int columns, std::span<uint8_t> bar) {
    // Gives the middle of a cell along one axis. With 4 columns, byte 6 is column 2 of row 1. The
    // test for columns above 0 comes first in the loop, which keeps the division from meeting a
    // zero.
    const auto middle = [](int64_t cell) { return cell * kCellSize + kCellSize / 2; };
    for (int cell = 0; columns > 0 && cell < std::ssize(bar); cell++)
        bar[cell] = outline.IsPointInPolygon({middle(cell % columns), middle(cell / columns)});
}

// Sets the globals anew before every run, because scripts are looked up by file id and objects
// with the same file can share one. Null, with a warning in the log, means no script or a player
// index outside the pool; callers must then stop.
KLuaScript* KObj::ScriptFor(int player) const {
    KLuaScript* const script = g_GetScript(m_dwScriptId);
    if (!script || player < 0 || player >= kMaxPlayer) {
        engine::log(engine::LogLevel::Warning, "core", "no script for ground object " + std::to_string(m_nDataId));
        return nullptr;
    }
    const auto set = [&](const char* name, double value) {
        lua_pushnumber(script->State(), value);
        script->SetGlobalName(name);
    };
    set("PlayerIndex", player);
    set("PlayerId", Player[player].m_dwPlayerId);
    set("ObjIndex", m_nIndex);
    return script;
}

void KObj::ExecScript(int player, int a, int b) const {
    KLuaScript* const script = ScriptFor(player);
    if (!script) return;
    // The result does not matter here, but the call still has to be closed by SafeCallEnd.
    script->CallFunction("main", 0, "dd", a, b);
    script->SafeCallEnd(0);
}

int KObj::ExecScriptFiled(int player, const char* function, int a, int b, const std::string& text1,
                          const std::string& text2, int value) const {
    KLuaScript* const script = ScriptFor(player);
    if (!script) return 0;
    int answer = 0;
    // The format names six arguments, the last of them a fixed 0. The answer stays 0 if the
    // function cannot be called, so a caller cannot tell that from a script that returns 0.
    if (script->CallFunction(function, 1, "ddssdd", a, b, text1.c_str(), text2.c_str(), value, 0))
        script->GetValuesFromStack("d", &answer);
    script->SafeCallEnd(0);
    return answer;
}
