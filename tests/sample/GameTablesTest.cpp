// The sample world's tables, as the core makes items, skills and characters of them.

#include "base/text/Literals.h"
#include "core/item/KBuySell.h"
#include "core/item/KItemChangeRes.h"
#include "core/item/KItemGenerator.h"
#include "core/item/KItemSet.h"
#include "core/item/KMagicDesc.h"
#include "core/npc/KNpc.h"
#include "core/npc/missile/KMissle.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"
#include "core/player/KPlayerSet.h"
#include "core/ports/DrawPort.h"
#include "core/shell/CoreTables.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/KFaction.h"
#include "core/shell/OperationKind.h"
#include "core/world/KNpcSet.h"
#include "core/world/KNpcTemplate.h"
#include "core/world/KObjSet.h"
#include "engine/app/Alert.h"
#include "sample/Ids.h"
#include "tests/sample/SampleRig.h"

#include <gtest/gtest.h>

namespace Items = sample::ItemId;
namespace Looks = sample::LookId;
namespace Skills = sample::SkillId;
namespace Templates = sample::TemplateId;

TEST(GameTables, TheCoreStartsWithoutAComplaint) {
    RecordingGameWorld scene;
    GameWorldPort* const before = std::exchange(g_pGameWorld, &scene);
    {
        SampleRig rig;
        rig.EnterWorld();
        for (const auto& alert : engine::alerts().recorded()) ADD_FAILURE() << alert.text;
        EXPECT_EQ(scene.boxes, std::vector<std::string>{});
        EXPECT_EQ(g_Faction.GetSeries(9), 4);

        const int lastLevel = g_GameSetTing.GetInteger("ServerConfig", "PlayerMaxLevel");
        ASSERT_GT(lastLevel, 1);
        for (int level = 1; level <= lastLevel; level++)
            EXPECT_GT(PlayerSet.m_LevelAdd.GetLevelExp(level), PlayerSet.m_LevelAdd.GetLevelExp(level - 1)) << level;
    }
    g_pGameWorld = before;
}

// --- Items ---

static void ExpectWhole(const KItem& item) {
    constexpr int kCell = 35;
    SCOPED_TRACE(item.m_ImagePath);
    ASSERT_NE(item.m_Name, "");
    const SPRHEAD picture = SpriteHead(item.m_ImagePath);
    EXPECT_EQ((picture.width + kCell - 1) / kCell, item.m_Width);
    EXPECT_EQ((picture.height + kCell - 1) / kCell, item.m_Height);
    EXPECT_EQ(ObjSet.GetDataIDKind(item.m_TableColumn6), ObjKind::Item);

    const auto expectDescribed = [](const auto& attribs) {
        for (const KMagicAttrib& attrib : attribs)
            EXPECT_TRUE(!attrib.IsSet() || !g_MagicDesc.GetDesc(attrib).empty()) << g_MagicID2String(attrib.attribId);
    };
    expectDescribed(item.m_BaseAttribs);
    expectDescribed(item.m_RequireAttribs);
    expectDescribed(item.m_MagicAttribs);
    expectDescribed(item.m_DarkAttribs);
}

static ItemRecipe Recipe(sample::ItemKind kind, int level) {
    return {.genre = ItemGenre{kind.genre}, .detail = kind.detail, .particular = kind.particular, .level = level};
}

static KItem Built(const ItemRecipe& recipe, GenerationKind generation = GenerationKind::Ordinary) {
    const int index = ItemSet.AddServerItem(generation, recipe);
    const KItem item = Item[index];
    ItemSet.Remove(index);
    return item;
}

TEST(GameTables, EveryItemIsBuiltAtEveryLevel) {
    SampleRig rig;
    using namespace Items;
    const struct {
        std::vector<sample::ItemKind> kinds;
        int levels;
        bool blue = false;
    } rows[] = {
        {{Sword, GreatSword, Staff, Bow, ClothArmor, LeatherArmor, MageArmor, PlateArmor}, 10, true},
        {{ClothHelm, LeatherHelm, MageHelm, PlateHelm, Ring, Amulet, Boots, Belt, Cuff, Pendant}, 10, true},
        {{Mount, Cape, Seal, Ornament}, 10},
        {{LifePotion, ManaPotion}, 5},
        {{Mask, Letter, Book, Ore, Steel}, 1},
    };
    for (const auto& [kinds, levels, blue] : rows) {
        for (const sample::ItemKind kind : kinds) {
            for (int level = 1; level <= levels; level++) {
                ItemRecipe recipe = Recipe(kind, level);
                if (blue) recipe.magicLevels = MagicLevels{level, level, level, level, level, level};
                const KItem item = Built(recipe);
                ExpectWhole(item);
                EXPECT_EQ((sample::ItemKind{int(item.m_Genre), item.m_DetailType, item.m_ParticularType}), kind);
                EXPECT_EQ(item.m_Level, level) << item.m_ImagePath;
                EXPECT_EQ(item.m_MagicAttribs.back().IsSet(), blue) << item.m_ImagePath;
            }
        }
    }
    ExpectWhole(Built(Recipe(TownPortal, 1)));
    EXPECT_EQ(Built(Recipe(Mask, 1)).GetMaskTemplate(), Templates::Goblin);
    EXPECT_EQ(ObjSet.GetDataIDKind(sample::kMoneyObject), ObjKind::Money);

    ASSERT_GT(BuySell.GetGoodsCount(), 0);
    for (int goods = 0; goods < BuySell.GetGoodsCount(); goods++) ExpectWhole(*BuySell.GetItemidx(goods));
}

TEST(GameTables, GoldAndPlatinumPiecesMakeSets) {
    SampleRig rig;
    for (const auto& [generation, pieces] : {std::pair(GenerationKind::Gold, ItemGen.Tables().GetGoldItemNumber()),
                                             {GenerationKind::Platinum, ItemGen.Tables().GetPlatinaNumber()}}) {
        ASSERT_GT(pieces, 1);
        for (int index = 0; index < pieces; index++) {
            const KItem piece = Built({.detail = index, .particular = -1}, generation);
            ExpectWhole(piece);
            EXPECT_TRUE(piece.m_MagicAttribs[0].IsSet()) << index;
            EXPECT_EQ(piece.m_SetPieces, pieces) << index;
        }
    }
}

TEST(GameTables, WhatIsWornHasItsLook) {
    SampleRig rig;
    const KItemChangeRes& looks = g_ItemChangeRes;
    for (const int level : {1, 10}) {
        for (const auto& [weapon, look] : {std::pair(Items::Sword, Looks::Sword),
                                           {Items::GreatSword, Looks::GreatSword},
                                           {Items::Staff, Looks::Staff},
                                           {Items::Bow, Looks::Bow}})
            EXPECT_EQ(looks.GetWeaponRes(EquipmentKind{weapon.detail}, weapon.particular, level), look);
        for (const int set : {Looks::Cloth, Looks::Leather, Looks::Mage, Looks::Plate}) {
            EXPECT_EQ(looks.GetArmorRes(set, level), set);
            EXPECT_EQ(looks.GetHelmRes(set, level), set);
        }
        EXPECT_EQ(looks.GetHorseRes(0, level), Looks::Cloud);
    }
    EXPECT_EQ(looks.GetWeaponRes(EquipmentKind::MeleeWeapon, 0, 0), Looks::NoWeapon);
}

// --- Skills ---

TEST(GameTables, EverySkillIsBuiltAtEveryLevel) {
    SampleRig rig;
    for (const int id : Skills::Learned) EXPECT_GE(g_SkillManager.GetSkillMaxLevel(id), 1) << id;
    for (int id = 1; id <= g_SkillManager.m_nMaxSkillId; id++) {
        for (int level = 1; level <= g_SkillManager.GetSkillMaxLevel(id); level++) {
            const ISkill* skill = g_SkillManager.GetSkill(id, level);
            ASSERT_TRUE(skill) << id;
            EXPECT_EQ(SpriteHead(skill->getIconPath()).width, 32) << id;
        }
    }
    EXPECT_TRUE(g_SkillManager.GetSkill(Skills::Steal, 1));

    const auto description = [](int id, int level) {
        std::string text;
        g_SkillManager.GetTableSkill(id, level)->GetDescAboutLevel(text, true);
        return text;
    };
    for (const int id : Skills::Learned) {
        if (g_SkillManager.GetSkillMaxLevel(id) == 1) continue;
        EXPECT_NE(description(id, 1), description(id, 2)) << id;
    }
    EXPECT_NE(description(Skills::Fireball, 3).find("Hỏa sát: 22 đến 32"), std::string::npos);
    EXPECT_EQ(g_SkillManager.GetTableSkill(Skills::ManyAttack, 1)->GetWeaponLimitDescription(), Tcvn3("Kiếm"));
}

struct SpriteEye : DrawPort {
    std::set<std::string> seen;

    std::optional<SpriteFacts> GetImageParam(std::string_view sprite) override {
        const SPRHEAD head = SpriteHead(sprite);
        return SpriteFacts{head.frames, head.directions};
    }
    void DrawMissle(int, const WorldImage& image) override { See(image); }
    void DrawEffect(const WorldImage& image, int) override { See(image); }

    void See(const WorldImage& image) {
        const auto file = image.sprite.substr(image.sprite.rfind('\\') + 1);
        seen.emplace(file.substr(0, file.find('.')));
    }
};

TEST(GameTables, EachCastAtAGoblinIsSeen) {
    using namespace Skills;
    const struct {
        int skill, distance;
        std::set<std::string> sprites;
    } rows[] = {
        {MeleeAttack, 60, {"cleave", "hit"}},
        {HandAttack, 60, {"cleave", "hit"}},
        {RangeAttack, 300, {"arrow"}},
        {IceWall, 200, {"ice_wall", "hit"}},
        {Fireball, 200, {"fireball", "burst", "hit"}},
        {PiercingIce, 200, {"icicle", "hit"}},
        {ArrowFan, 200, {"arrow"}},
        {ThunderRing, 150, {"lightning", "hit"}},
        {StoneSpikes, 60, {"stone_spike"}},
        {Frost, 200, {"frost"}},
        {Quake, 80, {"quake", "hit"}},
        {ThrownAxe, 300, {"axe", "burst", "hit"}},
        {ReturningAxe, 200, {"axe", "hit"}},
        {JumpAttack, 200, {"cleave", "hit"}},
        {ManyAttack, 60, {"cleave", "hit"}},
        {GhostAttack, 60, {"cleave", "hit"}},
        {Steal, 60, {"stolen"}},
        {Claw, 60, {"cleave", "hit"}},
        {BoneArrow, 280, {"arrow"}},
        {PoisonBite, 60, {"cleave", "hit"}},
        {Smash, 80, {"quake", "hit"}},
    };
    constexpr uint32_t kCaster = 10002, kGoblin = 20001;
    constexpr int kX = 5300, kY = 10700, kCast = 5;
    SampleRig rig;
    rig.Plug<RecordingGameWorld>(g_pGameWorld);
    auto& eye = rig.Plug<SpriteEye>(g_pDraw);
    rig.EnterWorld();
    for (const auto& [skill, distance, sprites] : rows) {
        rig.Meet(ServerSays::OtherPlayer(kCaster, "Bo", kX, kY));
        rig.Receive(ServerSays::Looks(kCaster, true));
        rig.Meet({.id = kGoblin, .x = kX + distance, .y = kY, .row = Templates::Goblin});
        rig.Receive(ServerSays::Action(kCaster, kCast, kAimAtNpc, kGoblin, skill, 1));
        eye.seen.clear();
        for (int frame = 0; frame < 60; frame++) {
            rig.Step();
            for (int i = MissleSet.GetNextIdx(0); i; i = MissleSet.GetNextIdx(i)) Missle[i].Paint();
        }
        EXPECT_EQ(eye.seen, sprites) << skill;
        EXPECT_EQ(MissleSet.GetCount(), 0) << skill;
        for (const uint32_t id : {kCaster, kGoblin}) rig.Receive(ServerSays::Gone(id));
    }
}

TEST(GameTables, ABeginnerWithoutAWeaponCastsAllButTheSwordSkill) {
    constexpr uint32_t kGoblin = 20001;
    std::vector<ServerSays::LearnedSkill> known;
    for (const int id : Skills::Learned) known.push_back({id});

    for (const int id : Skills::Learned) {
        if (id == Skills::Passive || id == Skills::Aura) continue;
        SampleRig rig;
        rig.Plug<RecordingGameWorld>(g_pGameWorld);
        const MapPoint here = Npc[rig.EnterWorld({.level = 1}, known)].GetMpsPos();
        const int goblin = rig.Meet({.id = kGoblin, .x = here.x + 60, .y = here.y, .row = Templates::Goblin});
        if (id == Skills::Jump || id == Skills::Shield)
            g_pCoreShell->UseSkill(here.x - 100, here.y, id, AttackSide::Direct);
        else
            g_pCoreShell->LockSomeoneUseSkill(goblin, id);
        rig.Step(40);
        std::set<int> asked;
        for (const auto& request : rig.Wire(practice::GameRequest::Skill.id))
            asked.insert(request[5] | request[6] << 8);
        EXPECT_EQ(asked.contains(id), id != Skills::ManyAttack) << id;
    }

    SampleRig rig;
    rig.EnterWorld({.level = 1}, known);
    OwnNpc()->SetAuraSkill(Skills::Aura);
    EXPECT_EQ(OwnNpc()->m_nAuraSkill, Skills::Aura);
    EXPECT_EQ(std::ranges::count(OwnNpc()->m_StateSkills, Skills::Passive, &KStateNode::skillId), 1);
}

// --- Characters ---

TEST(GameTables, EveryTemplateHasItsFigureAndItsLife) {
    SampleRig rig;
    rig.EnterWorld();
    using namespace Templates;
    const std::map<int, std::string> kinds = {
        {Elder, "elder"},           {Healer, "healer"},
        {Ferryman, "ferryman"},     {Guide, "guide"},
        {Goblin, "goblin"},         {GoblinElite, "goblin_elite"},
        {Antlion, "antlion"},       {Wyvern, "wyvern"},
        {Zombie, "zombie"},         {SkeletonArcher, "skeleton_archer"},
        {Minotaur, "minotaur"},     {UniformMan, "MainMan"},
        {UniformWoman, "MainLady"},
    };
    for (const auto& [id, kind] : kinds) EXPECT_EQ(g_NpcSetting.GetString(KNpcTemplate::RowOf(id), "NpcResType"), kind);

    constexpr int kLevel = 3;
    for (int id = 0; KNpcTemplate::RowOf(id) <= g_NpcSetting.GetHeight(); id++) {
        const auto cell = [&](const char* title) { return g_NpcSetting.GetInteger(KNpcTemplate::RowOf(id), title); };
        const KNpc& npc = Npc[rig.Meet({.id = 20000u + id, .row = id, .kind = cell("Kind"), .level = kLevel})];
        EXPECT_EQ(g_NpcKindFile.GetString(npc.m_szResKind, 1), npc.m_szResKind) << id;
        EXPECT_EQ(npc.m_nBaseLifeMax, cell("LifeParam1") + kLevel * (cell("LifeParam2") + kLevel * cell("LifeParam3")));
        EXPECT_TRUE(NpcCamp(cell("Camp")) != NpcCamp::Monster || g_SkillManager.GetSkill(cell("Skill"), 1)) << id;
    }
}

TEST(GameTables, TheGuideAnswersEachQuestion) {
    SampleRig rig;
    rig.Plug<RecordingGameWorld>(g_pGameWorld);
    rig.EnterWorld();
    const auto dialogs = [&] { return rig.Changes<CoreDataChangedId::NpcDialog>(); };
    const auto choose = [](int answer) { g_pCoreShell->OperationRequest(OperationKind::SelectMenuOption{answer}); };

    ClientPlayer().ExecuteScriptC(sample::kGuideScript, "OnCall", "");
    ASSERT_EQ(dialogs().size(), 1u);
    const int questions = std::ssize(dialogs()[0].dialog.answers) - 1;
    ASSERT_EQ(questions, 3);
    std::set<std::string> texts;
    for (int question = 0; question < questions; question++) {
        choose(question);
        texts.emplace(dialogs().back().dialog.question.bytes());
        choose(0);
        EXPECT_EQ(dialogs().back().dialog.question, dialogs()[0].dialog.question);
    }
    EXPECT_EQ(texts.size(), 3u);
    choose(questions);
    EXPECT_EQ(dialogs().size(), 7u);
}
