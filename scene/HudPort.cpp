#include "scene/HudPort.h"

static HudPort l_noHud;
HudPort* g_pHud = &l_noHud;
