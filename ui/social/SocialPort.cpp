/*
 * Enters the create functions of the social windows in g_SocialWindows, so that code can open them
 * through the table without knowing their classes. It also makes the relation lists reachable
 * through g_pFriendList.
 */
#include "game/ports/SocialPort.h"

#include "ui/WindowPorts.h"
#include "ui/social/KuiFriendListVN.h"
#include "ui/social/KuiPlayerSelFunVN.h"
#include "ui/social/KuiSelPKStateVN.h"
#include "ui/social/KuiTalkDialog1VN.h"
#include "ui/social/KuiTeamInfo.h"
#include "ui/social/KuiTeamVN.h"
#include "ui/social/KuiTongCreateSheetVN.h"
#include "ui/social/KuiTongInfoVN.h"

void FillSocialPort() {
    g_SocialWindows.request = KuiTalkDialog1VN::createVN;
    g_SocialWindows.actionMenu = KuiPlayerSelFunVN::create;
    g_SocialWindows.pkSwitch = KuiSelPKStateVN::create;
    g_SocialWindows.friends = KuiFriendListVN::create;
    g_SocialWindows.team = KuiTeamVN::create;
    g_SocialWindows.teamPreview = KuiTeamInfo::create_;
    g_SocialWindows.tong = KuiTongInfoVN::create;
    g_SocialWindows.tongCreateSheet = KuiTongCreateSheetVN::create;
    // The lists are global and outlive a single filling, so names from before are dropped before
    // the port points to them.
    g_RelationLists.Clear();
    g_pFriendList = &g_RelationLists;
}
