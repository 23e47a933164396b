// The server's answer to a request of the foundry.

#include "core/ports/GameWorldPort.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/send/Foundry.h"

namespace KProtocolProcess {

static bool s2cLinuxFoundryResult(PacketReader in) {
    const int type = in.u8();
    const uint32_t value = in.u32();
    const int code = in.u8();
    if (code <= kLastFoundryResult && CompleteClientFoundryRequest(type))
        g_pGameWorld->OnFoundryResult(type, value, code);
    return true;
}

Rows FoundryRows() {
    static constexpr Row kRows[] = {{ServerMessageId::LinuxFoundryResult, s2cLinuxFoundryResult}};
    return kRows;
}

}  // namespace KProtocolProcess
