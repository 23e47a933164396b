#pragma once

#include "core/npc/KNpc.h"
#include "core/npc/NpcPlace.h"
#include "core/npc/missile/KMissle.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/ports/DrawPort.h"
#include "core/ports/SoundPort.h"
#include "tests/core/CoreRig.h"
#include "tests/core/SkillTables.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <ostream>

inline void PrintTo(MapPoint point, std::ostream* out) { *out << '(' << point.x << ", " << point.y << ')'; }

/// Every sprite but "missing.spr" is there, with 2 directions of 8 frames. What is drawn is written down.
struct Drawings : DrawPort {
    struct Image {
        std::string sprite;
        int frame = 0;
        MapPoint point;
        int height = 0;
        int npc = 0;
    };
    std::vector<Image> images;

    std::optional<SpriteFacts> GetImageParam(std::string_view sprite) override {
        return sprite == "missing.spr" ? std::nullopt : std::optional(SpriteFacts{16, 2});
    }
    void DrawMissle(int, const WorldImage& image) override { DrawEffect(image, 0); }
    void DrawEffect(const WorldImage& image, int npc) override {
        images.push_back({std::string(image.sprite), image.frame, image.point, image.height, npc});
    }
};

struct Sounds : SoundPort {
    std::vector<std::string> played;
    void PlayFileSound(std::string_view path, bool) override { played.emplace_back(path); }
};

/// The own character in the fight stance, at the corner of a cell in the middle of the window. Tests count points from there.
struct SkillRig : CoreRig {
    static constexpr MapPoint kHome{5376, 10752};
    static MapPoint At(int x, int y) { return {kHome.x + x, kHome.y + y}; }
    static MapPoint FromHome(MapPoint point) { return {point.x - kHome.x, point.y - kHome.y}; }

    explicit SkillRig(const SkillTables& tables = SkillTables::Usual(),
                      const std::vector<ServerSays::LearnedSkill>& skills = {})
        : CoreRig(tables), index(EnterWorld({}, skills)), own(Npc[index]) {}

    KNpc& Add(ServerSays::Npc npc, int x, int y) {
        npc.id = ++m_lastId;
        npc.x = kHome.x + x;
        npc.y = kHome.y + y;
        return Npc[Meet(npc)];
    }
    KNpc& Monster(int x, int y) { return Add({}, x, y); }
    KNpc& OtherPlayer(int x, int y) { return Add(ServerSays::OtherPlayer(0, "Bob"), x, y); }
    static void Put(const KNpc& npc, int x, int y) { PlaceNpc(npc.m_nPoolIndex, Place::At(At(x, y))); }

    /// What was sent since the last call, such as "walk 40,0 sit". Then the senders' pause between equal moves passes.
    std::string TakeRequests();

    static KSkill& Skill(int id, int level = 1) { return *g_SkillManager.GetTableSkill(id, level); }
    bool Cast(int skill, int x, int y, int wait = 0) {
        return Skill(skill).Cast(index, kHome.x + x, kHome.y + y, wait);
    }
    bool CastAt(int skill, const KNpc& target) { return Skill(skill).Cast(index, kAimAtNpc, target.m_nPoolIndex); }

    static std::vector<KMissle*> Missles() {  ///< the oldest first
        std::vector<KMissle*> all;
        for (int i = MissleSet.GetNextIdx(0); i; i = MissleSet.GetNextIdx(i)) all.push_back(&Missle[i]);
        std::ranges::reverse(all);
        return all;
    }
    static KMissle& Newest() { return Missle[MissleSet.GetNextIdx(0)]; }
    static void ClearMissles() {
        while (MissleSet.GetCount()) Newest().DoVanish();
    }

    const int index;
    KNpc& own;

private:
    uint32_t m_lastId = 20000;
};

/// A skill that shoots one missile, whose template has the skill's number. It flies at 10 pixels a frame for 50 frames
/// and hits nobody, unless the rows say otherwise.
inline void AddShot(SkillTables& tables, int id, const SkillTables::Row& missle = {},
                    const SkillTables::Row& skill = {}) {
    tables.Missle(id, {{"MoveKind", 8}, {"Speed", 10}, {"LifeTime", 50}, {"MissleHeight", 10}, {"CollidRange", -1}});
    tables.Skill(
        id, {{"MisslesForm", 1}, {"BaseSkill", 1}, {"ChildSkillId", id}, {"ChildSkillNum", 1}, {"TargetEnemy", 1}});
    tables.Missle(id, missle).Skill(id, skill);
}
