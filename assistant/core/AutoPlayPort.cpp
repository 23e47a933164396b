/*
 * Passes what the rest of the client asks or reports on to the assistant. Control and questions
 * about its state go to the single KAutoPlayCore, pickup and money reports to free functions of
 * the same names. No answer is kept here: settings are read from the core at each call, so a
 * change shows at the next question.
 */
#include "assistant/core/AutoPlayPort.h"

#include "assistant/MatchName.h"
#include "assistant/core/KAutoPlayCore.h"
#include "assistant/snapshot/PickupObservation.h"
#include "assistant/snapshot/ServerReports.h"

static KAutoPlayCore& Core() { return KAutoPlayCore::getInstance(); }

void AutoPlayPort::SetCharacterProfile(std::string_view path, std::string_view name) {
    Core().SetCharacterProfile(path, name);
}
void AutoPlayPort::SaveSettings() { Core().SaveSettings(); }
void AutoPlayPort::StartAuto() { Core().StartAuto(); }
void AutoPlayPort::StopAuto() { Core().StopAuto(); }
void AutoPlayPort::Update(float seconds) { Core().Update(seconds); }
void AutoPlayPort::OnWorldLeave() { Core().OnWorldLeave(); }

bool AutoPlayPort::IsRunning() const { return Core().IsRunning(); }
// The core's session epoch serves as the revision, converted to the int that the port promises.
int AutoPlayPort::StateRevision() const { return static_cast<int>(Core().SessionEpoch()); }
int AutoPlayPort::FightMode() const { return Core().Settings().Fight.FightMode; }
int AutoPlayPort::RightHandSkill() const { return Core().Settings().Fight.RightHandSkill0; }
std::optional<AssistantRoute> AutoPlayPort::GetRoutePreview(int mapId) const { return Core().GetRoutePreview(mapId); }

// Gathers the party switches and whether the inviter is on the list, but decides nothing: the
// caller weighs them. isNamed is worked out even when onlyNamed is off, and is false for an empty
// list.
AssistantPartyOrders AutoPlayPort::GetPartyOrders(std::string_view inviter) const {
    const RUAutoSupportSettings& party = Core().Settings().RU.Support;
    return {.autoParty = party.AutoParty,
            .rejectInvites = party.RejectPartyInvite,
            .acceptInvites = party.AcceptPartyInvite,
            .onlyNamed = party.AcceptPartyByName,
            .isNamed = PlayerNameEqualsAny(inviter, party.PartyNames)};
}

// The leading :: in these methods picks the free function; without it the method would call itself
// without end.
void AutoPlayPort::ZqAutoObservePickupRequest(uint32_t objectId, int place, int x, int y) {
    ::ZqAutoObservePickupRequest(objectId, place, x, y);
}
void AutoPlayPort::ZqAutoObservePickupGround(int object, uint32_t objectId, bool marked) {
    ::ZqAutoObservePickupGround(object, objectId, marked);
}
void AutoPlayPort::ZqAutoObservePickupRemoval(uint32_t objectId) { ::ZqAutoObservePickupRemoval(objectId); }
void AutoPlayPort::ZqAutoObservePickupReceipt(uint32_t itemId, int result) {
    ::ZqAutoObservePickupReceipt(itemId, result);
}
void AutoPlayPort::ZqAutoObservePickupItemAdded(uint32_t itemId, int place, int x, int y) {
    ::ZqAutoObservePickupItemAdded(itemId, place, x, y);
}
void AutoPlayPort::ZqAutoNotifyMoneySync() { ::ZqAutoNotifyMoneySync(); }
void AutoPlayPort::NotifySelectDialog(const KUiQuestionAndAnswer& dialog) { Core().NotifySelectDialog(dialog); }
