// What the server's scripts ask the client to show or to run.

#include "core/player/KPlayer.h"
#include "core/protocol/KProtocolProcess.h"

#include <algorithm>

namespace KProtocolProcess {

static bool SyncScriptAction(PacketReader in) {
    using Action = PLAYER_SCRIPTACTION_SYNC;
    // The data start at this fixed offset, not directly behind the header fields.
    constexpr size_t kDataOffset = 1224;
    constexpr Action::Form kDroppedForm{19};

    // Values in a braced list are evaluated from left to right, so this order is also the byte
    // order of the message; the fields cannot be rearranged freely.
    Action action{.kind = Action::Kind{in.at(3).u8()},
                  .form = Action::Form{in.u8()},
                  .count = in.u8(),
                  .stringId = in.u8(),
                  .toServer = in.u8(),
                  .boundWord = in.i32(),
                  .parameter = in.i32(),
                  .alternateBound = in.i32()};
    const int32_t length = in.i32();
    // Moves the reader to the data, so the length has to be read before it. A negative length must
    // go here, as it would become a huge size below.
    if (!in.at(kDataOffset).ok() || length < 0) return false;
    if (action.kind == Action::Kind::Interface && action.form == kDroppedForm) return true;

    // The stated length is capped by what has arrived: 500 with 200 bytes left takes 200.
    const auto data = in.bytes(std::min<size_t>(length, in.left()));
    action.data.assign(data.begin(), data.end());
    ClientPlayer().OnScriptAction(action);
    return true;
}

Rows ScriptRows() {
    static constexpr Row kRows[] = {
        {ServerMessageId::SyncScriptAction, SyncScriptAction},
        {ServerMessageId::SyncRoleList, Ignore},
    };
    return kRows;
}

}  // namespace KProtocolProcess
