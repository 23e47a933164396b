#pragma once

#include "assistant/snapshot/KAutoSnapshot.h"

struct KUiQuestionAndAnswer;

// What the message handlers tell the assistant, whether it runs or not. The reports of pickups are in PickupObservation.h.

extern uint32_t ZqAutoMoneySyncRevision;  ///< counts the server's statements of the player's money
void ZqAutoNotifyMoneySync();

/// The answers of the last question.
struct AutoDialogCopy {
    uint32_t revision = 0;
    std::vector<AutoSnapshotDialogOption> options;
};
extern AutoDialogCopy ZqAutoDialogCopy;
void ZqAutoNotifySelectDialog(const KUiQuestionAndAnswer*);  ///< null: one without answers
