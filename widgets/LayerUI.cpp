#include "widgets/LayerUI.h"

#include "widgets/GamePort.h"

bool CCLayerUI::init() { return Layer::init() && g_pGamePort->CanOpenUI(); }
