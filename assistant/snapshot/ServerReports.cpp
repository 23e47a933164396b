/*
 * Keeps the latest money report and the last question from the message handlers in globals for
 * others to poll. Each report bumps a revision, so even an identical repeat can be noticed.
 */
#include "assistant/snapshot/ServerReports.h"

#include "assistant/MatchName.h"
#include "core/FreshAtStart.h"
#include "core/Revision.h"
#include "core/records/DialogRecords.h"

uint32_t ZqAutoMoneySyncRevision = 0;
AutoDialogCopy ZqAutoDialogCopy;
static const FreshAtStart l_fresh(ZqAutoMoneySyncRevision, ZqAutoDialogCopy);

void ZqAutoNotifyMoneySync() { Bump(ZqAutoMoneySyncRevision); }

void ZqAutoNotifySelectDialog(const KUiQuestionAndAnswer* dialog) {
    constexpr size_t kLongestText = 127;
    auto& options = ZqAutoDialogCopy.options;
    Bump(ZqAutoDialogCopy.revision);
    options.clear();
    if (!dialog) return;
    for (const std::string& answer : dialog->answers) {
        if (options.size() == KAutoSnapshot::kMaxDialogOptions) break;
        // An option's number is its place in the list, from 0. The match name is cut only after
        // normalizing.
        options.push_back({static_cast<int>(options.size()), answer.substr(0, kLongestText),
                           NormalizeMatchName(answer).substr(0, kLongestText)});
    }
}
