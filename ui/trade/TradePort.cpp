#include "game/ports/TradePort.h"

#include "ui/WindowPorts.h"

void FillTradePort() {}
