#pragma once

#include "base/text/KeyedTexts.h"

/// Messages to the player by key, such as "MSG_NPC_DEATH", in the client's language: `translate` makes them ready to show,
/// and FormatText fills in names and numbers.
class CoreStrings : public KeyedTexts {
public:
    bool Load();  ///< the table of the client's language; texts that are there already stay. False: no such table
};
extern CoreStrings strCoreInfo;
