#include "widgets/GamePort.h"

static GamePort s_noGame;
GamePort* g_pGamePort = &s_noGame;
