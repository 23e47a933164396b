#pragma once

#include <array>
#include <string_view>

// The numbers by which the sample world's tables, the practice server and the tests name the same things.

namespace sample {

namespace MapId {
inline constexpr int Village = 1, Field = 2, Mine = 3;
}

/// Template t is row t + 2 of "npcs.txt". A monster's life is LifeParam1 + LifeParam2 * level + LifeParam3 * level².
namespace TemplateId {
inline constexpr int Elder = 0, Healer = 1, Ferryman = 2, Guide = 3;
inline constexpr int Goblin = 4, Antlion = 5, GoblinElite = 6;
inline constexpr int Wyvern = 7;  ///< a show creature
inline constexpr int SkeletonArcher = 8, Zombie = 9, Minotaur = 10;
inline constexpr int UniformMan = 11, UniformWoman = 12;  ///< what all players look like when the settings ask for it
}  // namespace TemplateId

inline constexpr int kGoldenType = 1;  ///< the first row of "npcgoldtemplate.txt", which multiplies life and experience

/// The column SkillId of "skills.txt"; the steal skill has "thiefskill.txt".
namespace SkillId {
inline constexpr int MeleeAttack = 1, RangeAttack = 2, HandAttack = 53, Jump = 210;

inline constexpr int IceWall = 10;       ///< a wall at the target
inline constexpr int Fireball = 11;      ///< a line; it bursts where it ends
inline constexpr int PiercingIce = 12;   ///< a line; it flies on after a hit
inline constexpr int ArrowFan = 13;      ///< a spread
inline constexpr int ThunderRing = 14;   ///< a circle that widens around the caster
inline constexpr int StoneSpikes = 15;   ///< a zone around the caster
inline constexpr int Frost = 16;         ///< a zone around the target
inline constexpr int Quake = 17;         ///< a round zone around the caster
inline constexpr int ThrownAxe = 18;     ///< comes down at the target
inline constexpr int ReturningAxe = 19;  ///< turns back half way

inline constexpr int JumpAttack = 20, ManyAttack = 21, GhostAttack = 22;  // the many attack asks for a sword
inline constexpr int Passive = 23, Aura = 24, Shield = 25, Steal = 400;

// Parts of the skills above, which nobody learns.
inline constexpr int Strike = 30, Burst = 31;

// Of monsters. A template's own stands in its column Skill.
inline constexpr int Claw = 40, BoneArrow = 41, PoisonBite = 42, Smash = 43;

/// All that a new character knows.
inline constexpr std::array Learned = {MeleeAttack, RangeAttack, HandAttack,  Jump,    IceWall, Fireball,  PiercingIce,
                                       ArrowFan,    ThunderRing, StoneSpikes, Frost,   Quake,   ThrownAxe, ReturningAxe,
                                       JumpAttack,  ManyAttack,  GhostAttack, Passive, Aura,    Shield,    Steal};
}  // namespace SkillId

/// A kind of item. Its row is, counted from the first of its table: of equipment particular * 10 + level - 1 (of a mask
/// the particular type), of medicine detail * 5 + level - 1. The column ObjectKind names what shows it on the ground.
struct ItemKind {
    int genre, detail, particular;

    bool operator==(const ItemKind&) const = default;
};

namespace ItemId {
inline constexpr ItemKind Sword{0, 0, 0}, GreatSword{0, 0, 1}, Staff{0, 0, 2}, Bow{0, 1, 0};
inline constexpr ItemKind ClothArmor{0, 2, 0}, LeatherArmor{0, 2, 1}, MageArmor{0, 2, 2}, PlateArmor{0, 2, 3};
inline constexpr ItemKind ClothHelm{0, 7, 0}, LeatherHelm{0, 7, 1}, MageHelm{0, 7, 2}, PlateHelm{0, 7, 3};
inline constexpr ItemKind Ring{0, 3, 0}, Amulet{0, 4, 0}, Boots{0, 5, 0}, Belt{0, 6, 0}, Cuff{0, 8, 0};
inline constexpr ItemKind Pendant{0, 9, 0}, Mount{0, 10, 0}, Mask{0, 11, 0}, Cape{0, 12, 0}, Seal{0, 13, 0};
inline constexpr ItemKind Ornament{0, 14, 0};
inline constexpr ItemKind LifePotion{1, 0, 0}, ManaPotion{1, 1, 0};
inline constexpr ItemKind Letter{4, 0, 0}, TownPortal{5, 0, 0}, Book{6, 1, 0}, Ore{7, 0, 0}, Steel{8, 0, 0};
// For the foundry, which knows the first four by their numbers and the pattern by its name.
inline constexpr ItemKind Crystal{6, 1, 147}, RawOre{6, 1, 149}, AttributeOre{6, 1, 200}, LuckyDew{6, 1, 122};
inline constexpr ItemKind Pattern{6, 1, 300};
inline constexpr ItemKind PlainMaterials[] = {{6, 1, 301}, {6, 1, 302}, {6, 1, 303},
                                              {6, 1, 304}, {6, 1, 305}, {6, 1, 306}};
}  // namespace ItemId

/// The pieces of the gold set, as rows of "goldequip.txt" from 0.
namespace GoldIndex {
inline constexpr int Sword = 0, Armor = 1, Helm = 2, Boots = 3, Ring = 4;
}

/// What a figure shows. The tables "...res.txt" hold these numbers plus 2.
namespace LookId {
inline constexpr int Cloth = 0, Leather = 1, Mage = 2, Plate = 3;  // of body and head; the head of cloth is bare
inline constexpr int NoWeapon = 0, Sword = 1, GreatSword = 2, Staff = 3, Bow = 4;
inline constexpr int Cloud = 0;  ///< the mount
}  // namespace LookId

/// The column StateSpecialId of "skills.txt": what is seen on who is under a state.
namespace StateGraphicId {
inline constexpr int Aura = 1, Shield = 2;
}

inline constexpr int kMoneyObject = 1;  ///< the data id of coins on the ground

/// The guide's dialog. It runs on the client.
inline constexpr std::string_view kGuideScript = "\\script\\npc\\guide.lua";

}  // namespace sample
