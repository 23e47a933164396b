#pragma once

#include "core/changes/MessageChanges.h"
#include "core/ports/MessageBoxMode.h"

#include <string>
#include <string_view>

// How the core speaks to the player. Nothing of it does anything while nobody listens. Markup is cut to 259 bytes and
// encoded.

KSystemMessage MakeSystemMessage(std::string_view markup, MessageHead head = MessageHead::System);
void ShowSystemMessage(std::string_view markup, MessageHead head = MessageHead::System);

/// The answer comes back as an operation that names the `value`.
void AskPlayer(QuestionKind, std::string_view markup, std::string_view asker, uint32_t value);

/// A box over the game scene, beside one that is open unless it is to `replace` that. The values are those of the mode.
void ccMessageBox_new(std::string_view text, std::string_view title = {}, bool replace = false,
                      MessageBoxMode mode = MessageBoxMode::Modal, int value1 = 0, int value2 = 0);
