// The windows about other characters, the party and the guild.

#include "core/npc/KNpc.h"
#include "game/ports/RolePort.h"
#include "game/ports/SocialPort.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"

using enum WorldWindowTag;

// Opens the windows about another character, the party and the guild from what the caller hands
// over. The action menu and the guild sheet clear the dialogs through `closeDialog` first, while
// the view of a player closes three windows by name. The party preview is opened once and then
// refilled in place.
void Openers::OpenSelNpcDialog(int npc, int mode) {
    if (!IsNpcIndex(npc)) return;
    windows().closeDialog(false);
    windows().Open(PlayerSelect, g_SocialWindows.actionMenu, Npc[npc].m_szName, npc, mode);
}

void Openers::OpenViewStateDialog(const KUiPlayerItem& player) {
    windows().Close({NpcDialog, TalkDialog, NpcShop});
    windows().Open(ViewRoleState, g_RoleWindows.viewedPlayer, player);
}

void Openers::UpDataToTeamInfo(const KUiPlayerTeam* team) {
    if (!team) return windows().Remove(TopControl);
    if (!windows().IsOpen(TopControl))
        windows().Open(TopControl, [](OnClose) { return g_SocialWindows.teamPreview(); });
    // The maker of the preview takes no team, so a window opened just now gets its data here, the
    // same way as one that was already open.
    windows().Get<TeamWindow>(TopControl).UpdateData(team);
}

void Openers::OpenCreatTongSheet() {
    windows().closeDialog(false);
    windows().Open(TongCreate, g_SocialWindows.tongCreateSheet);
}
