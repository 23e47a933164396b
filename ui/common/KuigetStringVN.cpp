/*
 * Lays out the title and field at fixed places in its own addDialogData, which the base's init
 * calls once the request is stored and before the buttons are added.
 */
#include "ui/common/KuigetStringVN.h"

#include "engine/widget/EditBox.h"
#include "ui/common/Captions.h"

KuigetStringVN* KuigetStringVN::create(const InputRequest& request, OnInput onInput) {
    return engine::make<KuigetStringVN>(request, std::move(onInput));
}

void KuigetStringVN::addDialogData() {
    AddCaption(frame(), {.name = "title",
                         .place = {5, frameSize().height - 20},
                         .size = 12,
                         .text = request().title,
                         .anchor = Caption::kLowerLeft});
    engine::EditBox& field = AddField({112, 24}, {57, 50}, request().maximum);
    // An initial text from the caller wins over the "1".
    if (request().kind < InputRequest::kText && request().initial.empty()) field.setText("1");
}
