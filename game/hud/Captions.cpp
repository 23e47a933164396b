#include "game/hud/Captions.h"

#include "base/ClientState.h"
#include "base/common/KStrBase.h"
#include "base/text/Literals.h"
#include "base/text/NpcNames.h"
#include "core/npc/KNpc.h"
#include "core/npc/ShownName.h"
#include "core/npc/ai/KNpcAI.h"
#include "core/player/Pickup.h"
#include "core/ports/ServerPort.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObj.h"
#include "engine/app/App.h"
#include "game/KgameWorldVN.h"
#include "game/hud/Hud.h"
#include "game/hud/HudButtons.h"
#include "game/hud/KuiNpcTargetInfoVN.h"
#include "game/skills/KuiMyMenu.h"
#include "game/skills/SkillButtons.h"
#include "game/skills/SkillRange.h"
#include "game/windows/WindowKinds.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/draw/WorldView.h"
#include "scene/text/LegacyBitmapLabel.h"
#include "scene/text/ZqLegacyBitmapText.h"

#include <algorithm>
#include <ranges>

using namespace engine;
using Encoding = ServerTextNormalize::ZqSourceEncoding;

static constexpr size_t kLongestCaption = 16, kLongestName = 80;  // bytes
static constexpr float kWidestCaption = 72;
static constexpr Seconds kSearchInterval = 200ms;

static std::string Shortened(std::string caption) {
    constexpr std::string_view kDots = "...";
    if (caption.size() <= kLongestCaption) return caption;
    caption.resize(kLongestCaption - kDots.size());
    caption.erase(caption.find_last_not_of(' ') + 1);
    return caption += kDots;
}

std::string ZqPickupCaption::Text(std::string_view name, int count) {
    name = UpToZero(name.substr(0, kLongestName));
    std::string caption = ServerTextNormalize::IsValidUtf8(name)
                              ? ZqLegacyBitmapText::TextBytesForBitmap(name, Encoding::Utf8)
                              : ZqLegacyBitmapText::NameBytesForBitmap(name);
    if (caption.empty()) caption = count < 1 ? Tcvn3("Vật phẩm") : std::to_string(count) + Tcvn3(" lượng");
    return Shortened(caption);
}

static LegacyBitmapLabel* AddCaption(Node& scene, std::string_view name) {
    auto* const label = ZqLegacyBitmapText::CreateLabel("", 12, {}, Align::Center, VerticalAlign::Top, Encoding::Tcvn3);
    label->setAnchor({0.5f, 1});
    label->setColor({255, 230, 135});
    label->setVisible(false);
    scene.add(label, kHudZ + 1, name);
    return label;
}

static void SetCaption(LegacyBitmapLabel& label, std::string_view text) {
    label.setText(text);
    label.setScale(kWidestCaption / std::max(label.contentSize().width, kWidestCaption));
}

static bool IsPlaying() {
    return m_bIsPlayerInGame && g_pServer->IsUsingGameSession() && g_pCoreShell && OwnNpc() && OwnNpc()->IsPlaced();
}

Captions::Captions(KgameWorldVN& scene) : m_scene(scene) {}
Captions::~Captions() = default;

void Captions::AddLabels() {
    m_talkLabel = AddCaption(m_scene, "talk_caption");
    m_pickLabel = AddCaption(m_scene, "pick_caption");
}

// --- The talk button -------------------------------------------------------------------------------------------------------

int Captions::updateNearbyTalkNpc(Seconds dt, bool force) {
    m_untilSearch -= std::max(dt, Seconds{});
    if (!IsPlaying()) {
        m_talkNpc = 0;
        m_untilSearch = {};
    } else if (force || m_untilSearch.count() <= 0 || !KeepsTalkNpc()) {
        ChooseTalkNpc();
    }
    PlaceTalkLabel();
    return m_talkNpc;
}

bool Captions::KeepsTalkNpc() const {
    const KNpc& npc = Npc[m_talkNpc];
    return !m_talkNpc || (npc.IsPlaced() && !npc.IsHidden());
}

void Captions::ChooseTalkNpc() {
    m_untilSearch = kSearchInterval;
    m_talkNpc = 0;
    if (OwnNpc()->IsDead()) return;  // nobody has a relation to the dead, not even a monster
    m_talkNpc = KNpcAI::GetNearestCharacter(NpcRelation::None | NpcRelation::Dialog, OwnNpcIndex(),
                                            NpcSearch::VisibleNonPlayer, 0);
    if (!m_talkNpc || Npc[m_talkNpc].m_szName == m_talkName) return;

    m_talkName = Npc[m_talkNpc].m_szName;
    const std::string translated = ZqLegacyBitmapText::NameBytesForBitmap(strNpcInfo[m_talkName]);
    SetCaption(*m_talkLabel,
               Shortened(translated.empty() ? ZqLegacyBitmapText::NameBytesForBitmap(m_talkName) : translated));
}

/// The button's picture leaves its lowest seventh free.
void Captions::PlaceTalkLabel() {
    const Node& button = m_scene.hud().buttons().talk();
    m_talkLabel->setVisible(m_talkNpc && !m_talkLabel->text().empty() && button.isShown());
    const Rect bounds = button.worldBounds();
    m_talkLabel->setPosition(
        m_scene.toLocal({bounds.center().x, bounds.bottom() + std::max(bounds.size.height * 0.14f, 2.f)}));
}

// --- The pick-up button ----------------------------------------------------------------------------------------------------

void Captions::updatePickItemName() {
    const int object = IsPlaying() ? FindLoot() : 0;
    const int id = IsObjectIndex(object) ? static_cast<int>(Object_[object].m_dwId) : 0;
    m_loot = id > 0 ? Loot{object, id} : Loot{};

    Node& button = m_scene.hud().buttons().pick();
    button.setVisible(object > 0);
    m_pickLabel->setVisible(button.isShown() && IsObjectIndex(object) && Object_[object].IsLoot());
    if (!m_pickLabel->isVisible()) return;
    NameLoot(Object_[object]);
    PlacePickLabel();
}

/// That to which the character is walking; else the one of the last frame while it can be seen; else the nearest.
int Captions::FindLoot() const {
    if (const int pending = ZqPendingManualPickupObject()) return pending;

    const auto isOffered = [&view = m_scene.view()](int object, int id) {
        if (!ZqManualPickupObjectValid(object, id)) return false;
        const Vec2 point = view.represent().GetMobilePresentationScreenPosition(-1, Object_[object].GetMpsPos());
        return screen().visible.contains(view.worldRootToScreenPoint(point));
    };
    if (m_loot.object && isOffered(m_loot.object, m_loot.id)) return m_loot.object;

    const auto distance = [own = OwnNpc()->GetMpsPos()](int object) {
        return DistanceSquare(own, Object_[object].GetMpsPos());
    };
    int nearest = 0;
    for (int object = 1; object < kMaxObject; object++)
        if (isOffered(object, 0) && (!nearest || distance(object) < distance(nearest))) nearest = object;
    return nearest;
}

void Captions::NameLoot(const KObj& loot) {
    const std::string& name = loot.m_Name.empty() ? loot.m_OtherName : loot.m_Name;
    const int amount = loot.m_Kind == ObjKind::Money ? loot.m_Item.money : 0;
    if (name == m_lootName && amount == m_lootAmount) return;
    m_lootName = name;
    m_lootAmount = amount;
    SetCaption(*m_pickLabel, ZqPickupCaption::Text(name, amount));
}

/// Under the button, and to the left of any skill button that it would lie on.
void Captions::PlacePickLabel() {
    const Rect button = m_scene.hud().buttons().pick().worldBounds();
    const Size size = m_pickLabel->bounds().size;
    Rect caption{{button.center().x - size.width / 2, button.bottom() - size.height}, size};
    for (const SkillButtonSlot& slot : m_scene.skills().slots() | std::views::reverse) {
        if (!slot.button || !slot.button->isShown()) continue;
        const Rect skill = slot.button->worldBounds();
        if (skill.intersects(caption)) caption.origin.x = skill.left() - 2 - size.width;
    }
    m_pickLabel->setPosition(m_scene.toLocal({caption.center().x, caption.top()}));
}

// --- The target frame ------------------------------------------------------------------------------------------------------

static bool DeservesFrame(int index) {
    const KNpc& npc = Npc[index];
    if (npc.m_cKind == NPCKIND::Fighter) return npc.m_nCurLife > 0;
    return npc.IsPlayerKind() && !npc.m_cStallOpen && !npc.IsDead() &&
           NpcSet.GetRelation(OwnNpcIndex(), index) & NpcRelation::Enemy;
}

void Captions::updateTargetInfo() {
    const int target = OwnNpc() ? OwnNpc()->m_nAttackTarget.Index() : 0;
    if (!IsNpcIndex(target)) m_scene.skillRange().marker().setAttackSprVisible(false);
    if (!IsNpcIndex(target) || !DeservesFrame(target)) return hideTargetInfo();
    if (target != m_framedNpc) hideTargetInfo();
    showTargetInfo(target);
}

void Captions::showTargetInfo(int index) {
    const KNpc* const npc = FindNpc(index);
    if (isTargetInfoOpen() || !npc || !npc->m_dwServerId || npc->m_cKind == NPCKIND::Dialog) return;
    auto* const frame = KuiNpcTargetInfoVN::create(ShownName(*npc), index, [this](Node*) { hideTargetInfo(); });
    m_scene.add(frame, kWindowZ - 1, static_cast<int>(WorldWindowTag::NpcTargetInfo));
    m_targetFrame = frame;
    m_framedNpc = index;
}

void Captions::hideTargetInfo() { m_scene.removeChild(std::exchange(m_targetFrame, nullptr).get()); }

bool Captions::isTargetInfoOpen() const { return m_targetFrame.get() != nullptr; }
