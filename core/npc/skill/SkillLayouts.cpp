#include "core/npc/skill/SkillLayouts.h"

#include "base/common/Formatter.h"
#include "core/Wrapping.h"
#include "core/npc/Directions.h"
#include "core/npc/KNpc.h"
#include "core/npc/missile/KMissle.h"
#include "core/npc/skill/CastBudget.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/npc/skill/SkillMissle.h"
#include "engine/io/Log.h"

#include <algorithm>
#include <climits>
#include <optional>

namespace {

constexpr int kQuarterTurn = kDirections / 4;
constexpr int kEast = 3 * kQuarterTurn;  // its vector is (1024, 0)

/// What a cast is aimed at.
struct Aim {
    TOrdinSkillParam param;
    MapPoint start;                  // the launcher's position
    std::optional<MapPoint> target;  // none for a missile's cast and for one in a direction
    int dir = 0;

    MapPoint TargetOrStart() const { return target.value_or(start); }
};

std::optional<Aim> AimOfMissle(int index) {
    if (!IsMissleIndex(index)) return {};
    const KMissle& missle = Missle[index];
    if (!IsNpcIndex(missle.m_nLauncher) || Npc[missle.m_nLauncher].m_dwServerId != missle.m_dwLauncherId) return {};
    return Aim{.param = {.nLauncher = missle.m_nLauncher, .nParent = index, .nTargetIndex = missle.m_nFollowNpc},
               .start = missle.GetMpsPos(),
               .dir = missle.m_Heading.dir};
}

std::optional<Aim> AimOfNpc(int index, int x, int y) {
    if (!IsNpcIndex(index) || (x == kAimAtNpc && !IsNpcIndex(y))) return {};
    Aim aim{.param = {.nLauncher = index}, .start = Npc[index].GetMpsPos()};
    if (x == kAimAtDirection) return aim;

    if (x == kAimAtNpc) aim.param.nTargetIndex = y;
    aim.target = x == kAimAtNpc ? Npc[y].GetMpsPos() : MapPoint{x, y};
    if (aim.target->x < 0 || aim.target->y < 0)
        engine::log(engine::LogLevel::Warning, "skill",
                    t_sprintf("--函数获得参数违法！nParam1 ,nParam2 [%d,%d]--", x, y));
    aim.dir = Heading::Between(aim.start, *aim.target).dir;
    return aim;
}

std::optional<Aim> AimOf(const SkillCast& cast, MissleForm form) {
    std::optional<Aim> aim;
    if (cast.type == eSkillLauncherType::Missle) aim = AimOfMissle(cast.launcher);
    if (cast.type == eSkillLauncherType::Npc) aim = AimOfNpc(cast.launcher, cast.x, cast.y);
    if (!aim) return {};
    aim->param.nWaitTime = cast.waitTime;
    aim->param.nFormArg = cast.formArg;
    if (cast.x != kAimAtDirection) return aim;

    if ((form != MissleForm::Line && form != MissleForm::Spread) || cast.y > kDirections) return {};
    aim->dir = cast.y;
    aim->param.nTargetIndex = 0;
    return aim;
}

int Saturate(int64_t value) { return static_cast<int>(std::clamp<int64_t>(value, INT_MIN, INT_MAX)); }

MapPoint Offset(MapPoint from, Heading heading, int64_t distance) {
    const int64_t length = Saturate(distance);
    return {Saturate(from.x + (length * heading.x >> 10)), Saturate(from.y + (length * heading.y >> 10))};
}

bool IsOnMap(MapPoint point) { return point.x >= 0 && point.y >= 0; }

/// One cast being laid out.
class Layout {
public:
    Layout(const KSkill& skill, const Aim& aim)
        : m_skill(skill), m_data(skill.Data()), m_count(m_data.ChildSkillNum), m_aim(aim) {}

    void Run() {
        if (m_count < 1 || (!m_data.BaseSkill && m_data.ChildSkillId < 1)) return;
        switch (m_data.MisslesForm) {
            case MissleForm::Wall: return CastWall();
            case MissleForm::Line:
                return IsOneShot(MissleMoveKind::Line) || IsOneShot(MissleMoveKind::Thrown) ? CastExtractiveLineMissle()
                                                                                            : CastLine();
            case MissleForm::Spread: return IsOneShot(MissleMoveKind::Line) ? CastExtractiveLineMissle() : CastSpread();
            case MissleForm::Circle: return CastCircle();
            case MissleForm::Zone: return CastZone(m_aim.start, m_aim.dir);
            case MissleForm::FixedZone: return CastFixed();
            case MissleForm::RoundZone: return CastRound();
            default: return;
        }
    }

private:
    bool HasNext(int64_t child, int64_t count) const { return child < count && CastBudget::TakePlace(); }

    // Across the direction, Param1 apart. With Param2 the missiles fly forward, else along the wall.
    void CastWall() {
        const MapPoint centre = m_data.Param1 && m_data.Param2 ? m_aim.start : m_aim.TargetOrStart();
        const Heading across = Heading::Of(m_aim.dir + kQuarterTurn);
        int64_t offset = -(m_data.Param1 * m_count) / 2;
        for (int i = 0; HasNext(i, m_count); i++, offset += m_data.Param1)
            if (!Put(i, Offset(centre, across, offset), m_data.Param2 ? Heading::Of(m_aim.dir) : across)) return;
    }

    // One behind the other, Param1 apart; with Param2 side by side instead.
    void CastLine() {
        const Heading along = Heading::Of(m_aim.dir), across = Heading::Of(m_aim.dir + kQuarterTurn);
        const int64_t gap = Saturate(m_data.Param1 * m_count / 2);
        for (int i = 0; HasNext(i, m_count); i++) {
            const int64_t side = gap * ((i + 1) / 2) * (i % 2 ? 1 : -1), ahead = int64_t{m_data.Param1} * (i + 1);
            Put(i, m_data.Param2 ? Offset(m_aim.start, across, side) : Offset(m_aim.start, along, ahead), along);
        }
    }

    // A single missile flies exactly at its target point, not in the nearest of the 64 directions.
    bool IsOneShot(MissleMoveKind kind) const {
        return m_count == 1 && m_aim.target && IsMissleTemplateId(m_data.ChildSkillId) &&
               g_MisslesLib[m_data.ChildSkillId].rules.MoveKind == kind;
    }

    void CastExtractiveLineMissle() {
        constexpr int kUsualThrowSpeed = 4;
        if (!CastBudget::TakePlace()) return;
        if (!m_data.BaseSkill) return CastChild(0, *m_aim.target);

        KMissle* missle =
            CreateMissle(m_skill, m_aim.param, 0, m_aim.start, Heading::Between(m_aim.start, *m_aim.target));
        if (!missle || missle->m_Rules.MoveKind != MissleMoveKind::Thrown) return;
        MissleRules& rules = missle->m_Rules;
        if (rules.Speed < 1) rules.Speed = kUsualThrowSpeed;
        const int frames = Distance(m_aim.start, *m_aim.target) / rules.Speed;
        rules.Zspeed = Wrap(int64_t{rules.Zacc} * (frames - 1) / 2);  // it comes down at the target
    }

    // A fan, Param1 directions apart and Param2 pixels out. At a character it opens around the exact way there.
    void CastSpread() {
        const KNpc* target = FindNpc(m_aim.param.nTargetIndex);
        std::optional<Heading> middle;
        if (target && target->IsPlaced()) middle = Heading::Between(m_aim.start, target->GetMpsPos());
        if (!middle) m_aim.param.nTargetIndex = 0;
        if (middle && !IsOnMap(Offset(m_aim.start, *middle, m_data.Param2))) return;

        for (int i = 0; HasNext(i, m_count); i++) {
            const int turn = WrapDir(Wrap(m_data.Param1 * (m_count / 2 - i)));
            Heading heading = Heading::Of(m_aim.dir - turn);
            if (middle) {
                const Heading by = Heading::Of(kEast + turn);
                heading.x = (middle->x * by.x + middle->y * by.y) >> 10;
                heading.y = (middle->y * by.x - middle->x * by.y) >> 10;
            }
            const MapPoint point = Offset(m_aim.start, heading, m_data.Param2);
            if (!IsOnMap(point) || !Put(i, m_data.BaseSkill ? point : m_aim.start, heading)) return;
        }
    }

    // Param2 pixels around the launcher; with Param1 around the target.
    void CastCircle() {
        const MapPoint centre = m_data.Param1 ? m_aim.TargetOrStart() : m_aim.start;
        const int step = static_cast<int>(kDirections / m_count);
        for (int i = 0; HasNext(i, m_count); i++) {
            const Heading heading = Heading::Of(m_aim.dir + i * step);
            Put(i, Offset(centre, heading, m_data.Param2), heading);
        }
    }

    // These two take their direction from the line to the map's corner, not from the aim.
    void CastFixed() {
        if (!m_aim.target) return CastZone(m_aim.start, m_aim.dir);
        CastZone(*m_aim.target, Heading::Between({}, *m_aim.target).dir);
    }

    void CastRound() {
        if (!m_aim.target) return CastZone(m_aim.start, m_aim.dir);
        m_aim.param.nTargetIndex = 0;
        CastZone(m_aim.start, Heading::Between(m_aim.start, {}).dir);
    }

    // A square of n by n cells. With a Param1 of 1 missiles fill only its disc.
    void CastZone(MapPoint centre, int dir) {
        const int64_t n = m_count, toCorner = n == 1 ? 0 : n * kCellSize / 2;
        const bool disc = m_data.BaseSkill && m_data.Param1 == 1;
        if (!m_data.BaseSkill) m_aim.param.nParent = 0;  // a zone's further casts are the character's
        for (int i = 0; HasNext(i, n * n); i++) {
            const int64_t column = i % n, row = i / n, dx = column - n / 2, dy = row - n / 2;
            if (disc && dx * dx + dy * dy > n * n / 4) continue;
            Put(i,
                {Saturate(centre.x - toCorner + column * kCellSize), Saturate(centre.y - toCorner + row * kCellSize)},
                Heading::Of(dir));
        }
    }

    // False: the place is lost. Wall and spread would try that same place for all their further children, so they end.
    bool Put(int child, MapPoint point, Heading heading) {
        if (!IsOnMap(point)) return false;
        if (m_data.BaseSkill) return CreateMissle(m_skill, m_aim.param, child, point, heading);
        CastChild(child, point);
        return true;
    }

    void CastChild(int child, MapPoint point) {
        const int level = m_data.ChildSkillLevel > 0 ? m_data.ChildSkillLevel : m_data.Level;
        const KSkill* skill = g_SkillManager.GetTableSkill(m_data.ChildSkillId, level);
        if (!skill) return;
        const TOrdinSkillParam& param = m_aim.param;
        skill->Cast(param.nParent ? param.nParent : param.nLauncher, point.x, point.y, param.StartFrame(m_skill, child),
                    param.nParent ? eSkillLauncherType::Missle : eSkillLauncherType::Npc, param.nFormArg);
    }

    const KSkill& m_skill;
    const SkillData& m_data;
    const int64_t m_count;
    Aim m_aim;
};

}  // namespace

void LayOutChildren(const KSkill& skill, const SkillCast& cast) {
    if (const auto aim = AimOf(cast, skill.Data().MisslesForm)) Layout(skill, *aim).Run();
}
