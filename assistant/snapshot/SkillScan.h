#pragma once

#include "assistant/snapshot/KAutoSnapshot.h"
#include "assistant/snapshot/Scan.h"

#include <optional>

class ISkill;
struct AutoSettings;
struct KSkillListItem;

int CastLevelOf(const KSkillListItem&);           ///< 1 to 63
bool IsUsableBy(const KNpc& own, const ISkill&);  ///< by the character's level

/// The skills that the settings name, and a few that a script may always want.
class SkillScan {
public:
    void Update(uint32_t now, uint32_t configRevision, const AutoSettings&, const KNpc& own);
    void Publish(KAutoSnapshot&) const;

private:
    std::vector<AutoSnapshotSkill> m_skills;
    RefreshTime m_time;
    std::optional<uint32_t> m_configRevision;
};
