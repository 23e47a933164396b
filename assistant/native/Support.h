#pragma once

#include "assistant/native/Session.h"

struct RUAutoSupportSettings;

namespace native {

std::optional<Company> FindCompany(const Session&, const RUAutoSupportSettings&);

bool ProcessSupport(Session&, const RUAutoSupportSettings&);  ///< follows a player, and casts the buffs

bool IsPartyNameAllowed(const RUAutoSupportSettings&, std::string_view name);  ///< any, while the list is empty

/// Founds a party and invites to it. Applications and invitations are answered by the core, whose options this keeps set.
class Party {
public:
    bool ProcessParty(Session&, const RUAutoSupportSettings&);
    void ReleasePartyOwnership(Session&);  ///< switches those options off

private:
    struct Options {
        bool isOn = false, leads = false, acceptsAnybody = false;
        bool operator==(const Options&) const = default;
    };
    void Send(Options);

    std::optional<Options> m_sent;

    // Nothing calls these yet.
public:
    bool NeedsPartyMaintenance() const { return m_sent && m_sent->isOn; }
};

// Nothing calls these yet.
bool IsSelfTargetSkill(int skill);               ///< or an aura
int FindFallbackSelfBuffSkill(const KNpc& npc);  ///< the first of those that it has learned; 0: none

}  // namespace native
