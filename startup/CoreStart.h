#pragma once

/// Makes what every scene from the front one on relies on: the network client, the list of servers, the texts by key, and the
/// start of the game's random sequence. Once in a process; later calls do nothing.
void StartCore();
