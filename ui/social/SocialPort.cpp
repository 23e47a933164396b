#include "game/ports/SocialPort.h"

#include "ui/WindowPorts.h"
#include "ui/social/KuiSelPKStateVN.h"
#include "ui/social/KuiTalkDialog1VN.h"

void FillSocialPort() {
    g_SocialWindows.request = KuiTalkDialog1VN::createVN;
    g_SocialWindows.pkSwitch = KuiSelPKStateVN::create;
}
