// The skill menu and the main attack button. The ring is in SkillRing.cpp.

#include "game/skills/SkillButtons.h"

#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"
#include "game/KgameWorldVN.h"
#include "game/hud/Hud.h"
#include "game/hud/HudButtons.h"
#include "game/hud/HudScreen.h"
#include "game/skills/KuiMyMenu.h"
#include "game/skills/SkillRange.h"
#include "game/skills/SkillStore.h"
#include "game/skills/ZqSkillButtonVisual.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/sound/UiSounds.h"

using namespace engine;

static constexpr int kOverlayTag = 90001, kArtworkTag = 90002;
static constexpr Vec2 kMainMiddle{35, 35};

// Has to run first, since the methods that show and press the buttons use m_menu and m_main
// without a null check. The effect is a child of the scene and not of the button, hence both are
// given the same point.
void SkillButtons::AddMenu() {
    const HudScreen s;
    m_menu = KuiMyMenu::create();
    m_menu->setPosition(s.off - 20, 20);
    m_scene.add(m_menu, -5, "skill_menu");

    m_main = MenuItem::create("ui/at/mr-1.png", "ui/at/mr-2.png", "", [this](MenuItem&) { mianSkillCallback(); });
    m_main->setTag(0);
    const Size size = m_main->contentSize();
    const Vec2 point{s.right - size.width / 2 - 105 + s.off, s.bottom + size.height / 2 + 15};
    m_menu->addMainSkillItem(m_main, point);

    m_attackEffect = Sprite::create();
    m_attackEffect->setPosition(point);
    m_scene.add(m_attackEffect, 6, "attack_effect");
}

void SkillButtons::SetUp() {
    ShowWeaponSkill(false);
    RefreshAuxiliarySkillSlots();
}

void SkillButtons::RestoreSkills() {
    // With nothing stored, the weapon's skill that SetUp put on the button stays. What comes from
    // the store is not written back.
    if (const StoredSkill main = SkillStore::ReadMain(); main.skill > 0)
        setattackSprInfo(main.skill, main.genre, main.icon, false);
    for (int slot = 0; slot < kRingSlots; slot++) RestoreRingSkill(slot);
}

// An unusable skill or an empty icon leads to the weapon's attack, and with `save` the arguments
// are then stored as they came; RestoreSkills passes over a stored skill of 0. When the core
// refuses the skill or the icon has no texture, nothing is stored.
void SkillButtons::setattackSprInfo(int skill, int genre, std::string_view icon, bool save) {
    const bool shown = IsSkillId(skill) && !icon.empty() ? ShowMainSkill(skill, icon) : ShowWeaponSkill(true);
    if (shown && save) SkillStore::WriteMain({skill, genre, std::string(icon)});
}

/// The core may refuse it, or take the weapon's attack in its place.
static bool MakeLeftSkill(int skill, bool save) {
    ClientPlayer().SetLeftSkill(skill, save);
    return ClientPlayer().m_nLeftSkill == skill;
}

bool SkillButtons::ShowMainSkill(int skill, std::string_view icon) {
    UiSoundPlay_Ui(UI_SOUND_INDEX_UI::SlotAssign);
    if (!MakeLeftSkill(skill, true)) return false;
    Texture* const texture = _getinidata.findinidata_one(icon, 0);
    if (!texture) return false;
    m_main->setTag(skill);
    ShowMainArtwork(texture);
    return true;
}

// The artwork comes off first, so a failure leaves the sword. Level 1 will do, as only the icon
// path is read from the skill. Tag 0 tells mianSkillCallback that no skill was chosen for the
// button.
bool SkillButtons::ShowWeaponSkill(bool save) {
    ShowMainArtwork(nullptr);
    const int id = OwnNpc() ? OwnNpc()->GetCurActiveWeaponSkill() : 0;
    const ISkill* const skill = g_SkillManager.GetSkill(id, 1);
    if (!skill || !MakeLeftSkill(id, save)) return false;
    m_main->setTag(0);
    ShowMainArtwork(_getinidata.findinidata_new(skill->getIconPath()));
    return true;
}

/// Without an icon the button shows its own picture, a sword.
void SkillButtons::ShowMainArtwork(Texture* icon) {
    // Both layers go before new ones come, else each change would pile another pair on the button.
    m_main->removeChild(kOverlayTag);
    m_main->removeChild(kArtworkTag);
    Node* const artwork = ZqSkillButtonVisual::Create(icon, 72);
    if (!artwork) return;
    artwork->setPosition(kMainMiddle);
    m_main->add(artwork, 3, kArtworkTag);
    if (auto* const overlay = Sprite::create("mainskillmix.png")) {
        overlay->setScale(0.78f);
        overlay->setPosition(kMainMiddle);
        m_main->add(overlay, 2, kOverlayTag);
    }
}

void SkillButtons::mianSkillCallback() {
    const KNpc* const own = OwnNpc();
    if (!own || !g_pCoreShell) return;

    KPlayer& player = ClientPlayer();
    const int chosen = m_main->tag(), weaponSkill = own->GetCurActiveWeaponSkill();
    // The left skill may have changed since the button got its own. That one is put back for this
    // press without being saved, and a refusal ends the press.
    if (IsSkillId(chosen) && chosen != player.m_nLeftSkill && !MakeLeftSkill(chosen, false)) return;
    if (!IsSkillId(player.m_nLeftSkill) && IsSkillId(weaponSkill)) player.SetLeftSkill(weaponSkill, true);
    const int skill = IsSkillId(player.m_nLeftSkill) ? player.m_nLeftSkill : weaponSkill;

    SkillRange& range = m_scene.skillRange();
    if (IsSkillId(skill)) range.showSkillAttackRange(skill, true);
    g_pCoreShell->MainAttack(AttackSide::Left);
    // The attack may leave another skill active. With 10 on the button and 12 active afterwards,
    // the range shown for 10 gives way to that of 12.
    if (const int active = own->m_nActiveSkillId; active != skill && IsSkillId(active))
        range.showSkillAttackRange(active, true);

    m_scene.hud().buttons().Gleam(*m_attackEffect);
}
