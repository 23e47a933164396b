#pragma once

#include "sample/server/Message.h"

namespace practice {

/// What a script action is to do with its data, in the server's numbers.
struct ScriptHead {
    enum Kind : uint8_t { Interface = 0, ClientScript = 1 };
    enum Form : uint8_t { Question = 0, Pages = 2, News = 5, GuildSheet = 7, HandIn = 11, Reward = 13, Foundry = 15 };

    uint8_t kind = Interface, form = Question;
    uint8_t count = 0;  ///< of answers or pages; of news the bar
    bool isStringId = false, answerGoesToServer = false;
    int32_t parameter = 0;
};

/// Any script action, also one that makes no sense: `player.Send(ScriptAction({.form = 99}, bytes))`.
Message ScriptAction(const ScriptHead&, std::string_view data = {});

}  // namespace practice
