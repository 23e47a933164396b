#pragma once

#include <string_view>

// What several windows offer to do with a player. The name is in the bytes that came from the server.

void BeginWhisper(std::string_view name);  ///< addresses the chat's input line; an empty name leaves it alone
void AskForFriendship(std::string_view name);
void PutOnBlackList(std::string_view name);
