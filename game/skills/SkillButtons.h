#pragma once

#include "engine/node/Sprite.h"
#include "engine/widget/Menu.h"

#include <array>
#include <cstdint>
#include <string_view>

class KgameWorldVN;
class KuiMyMenu;

struct SkillButtonSlot {
    // The menu holds the button, and the button its mask.
    engine::MenuItem* button = nullptr;  ///< with the skill as its tag; a plus button has tag 0
    engine::Node* mask = nullptr;        ///< as high as the share of the cool-down that is left
    int skill = 0;                       ///< 0: empty
    uint32_t nextUseFrame = 0;           ///< of the world; 0: ready
    int coolDown = 0;                    ///< logic frames that it lasts
};

/// The main attack button, whose skill is the player's left one, and the ring of four further skills around it. An empty place
/// of the ring shows a plus, which opens the skill window.
class SkillButtons {
public:
    static constexpr int kRingSlots = 4;

    explicit SkillButtons(KgameWorldVN& scene) : m_scene(scene) {}

    // --- Set-up, in this order ---
    void AddMenu();        ///< with the main button
    void SetUp();          ///< the weapon's skill and four plus buttons; nothing is stored
    void RestoreSkills();  ///< those stored for the own character

    KuiMyMenu& menu() const { return *m_menu; }
    const std::array<SkillButtonSlot, kRingSlots>& slots() const { return m_slots; }
    int GetAuxiliarySkill(int slot) const;   ///< 0 for an empty slot, and for one that is not there
    int getIndexBySkillID(int skill) const;  ///< its slot, or -1
    bool InAuxiliary(int skill) const { return getIndexBySkillID(skill) >= 0; }

    // --- Putting skills on them. `genre` is stored with the skill, `icon` is a sprite's path ---
    /// Without a skill or an icon the button gets the attack of the weapon.
    void setattackSprInfo(int skill, int genre, std::string_view icon, bool save);
    /// Into the slot whose plus was tapped last, else the first empty one. With `toggle` one that is there is taken off.
    void setaauxiliaryskillInfo(int skill, int genre, std::string_view icon, bool toggle);
    void RefreshAuxiliarySkillSlots();                ///< each empty slot gets its plus
    void ForgetPendingSlot() { m_pendingSlot = -1; }  ///< the skill window closes

    // --- Pressing them ---
    void mianSkillCallback();
    void auxiliaryskillCallback(int slot);  ///< nothing for a slot that is not there

    // --- Cool-downs ---
    void setSkillNextUseTime(uint32_t frame, int skill);
    void UpdateCooldowns();  ///< in each frame

private:
    bool ShowMainSkill(int skill, std::string_view icon);
    bool ShowWeaponSkill(bool save);
    void ShowMainArtwork(engine::Texture* icon);

    void RestoreRingSkill(int slot);
    int FreeSlot(bool takePending);
    bool TakeOff(int skill);
    bool AddSkillButton(int slot, std::string_view icon);
    void AddRingButton(int slot, engine::Texture* icon);
    engine::Vec2 RingPoint(int slot) const;

    KgameWorldVN& m_scene;

    // The scene holds these for as long as it lives.
    KuiMyMenu* m_menu = nullptr;
    engine::MenuItem* m_main = nullptr;  ///< its tag is the main skill; 0 while it shows the weapon's
    engine::Sprite* m_attackEffect = nullptr;

    std::array<SkillButtonSlot, kRingSlots> m_slots;
    int m_pendingSlot = -1;

    // Nothing calls these yet.
public:
    void customSkillAttack(int skill, engine::Vec2 point);  ///< at a point of the screen
};
