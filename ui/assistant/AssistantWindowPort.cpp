/*
 * Hands over `KuiAutoPlayVN::create` uncalled, so no window is built yet.
 */
#include "game/ports/AssistantWindowPort.h"

#include "ui/WindowPorts.h"
#include "ui/assistant/KuiAutoPlayVN.h"

void FillAssistantWindowPort() { g_AssistantWindows.settings = KuiAutoPlayVN::create; }
