/*
 * Provides the default BridgePort that answers until g_pBridge is pointed elsewhere.
 */
#include "net/BridgePort.h"

static BridgePort s_nobody;
BridgePort* g_pBridge = &s_nobody;
