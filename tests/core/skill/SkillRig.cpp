/*
 * Turns the messages the client has sent into short words, so that tests can compare a whole
 * series of requests with one string. InWords decodes one message, and TakeRequests joins them and
 * empties the queue.
 */
#include "tests/core/skill/SkillRig.h"

#include "base/common/Formatter.h"
#include "net/ClientMessageId.h"
#include "net/PacketReader.h"

static std::string InWords(const CoreRig::Bytes& message) {
    PacketReader in(message);
    const auto kind = ClientMessageId{in.u8()};
    // The three numbers are read for each kind alike; separate declarators guarantee the order of
    // the reads.
    const int a = in.i32(), b = in.i32(), c = in.i32();
    // Only walking and running use this point. A skill's b and c are printed as sent, since they
    // may be a marker and an index.
    const MapPoint point = SkillRig::FromHome({a, b});
    switch (kind) {
        case ClientMessageId::Walk: return t_sprintf("walk %d,%d", point.x, point.y);
        case ClientMessageId::Run: return t_sprintf("run %d,%d", point.x, point.y);
        case ClientMessageId::Skill: return t_sprintf("skill %d at %d,%d", a, b, c);
        case ClientMessageId::Sit: return "sit";
        case ClientMessageId::Ride: return "ride";
        case ClientMessageId::PickUp: return t_sprintf("pick %d", a);
        case ClientMessageId::DialogNpc: return "talk";
        default: return t_sprintf("message %d", message[0]);
    }
}

std::string SkillRig::TakeRequests() {
    std::string words;
    for (const Bytes& message : sent) words += (words.empty() ? "" : " ") + InWords(message);
    // Emptying the queue makes the next call report only newer messages.
    sent.clear();
    Wait(std::chrono::milliseconds(100));
    return words;
}
