/*
 * Starts the screen pointer on an object that answers no, so it can be asked before a game scene
 * exists.
 */
#include "assistant/ScreenPort.h"

static ScreenPort l_noScreen;
ScreenPort* g_pScreen = &l_noScreen;
