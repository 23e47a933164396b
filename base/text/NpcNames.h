#pragma once

#include "base/text/KeyedTexts.h"

/// What characters of the world are called in the client's language, by the name that server and tables give them. The Chinese
/// client shows those names as they are.
class NpcNames : public KeyedTexts {
public:
    bool Load();  ///< in place of what was there; false and unchanged when there is no such table
};
extern NpcNames strNpcInfo;
