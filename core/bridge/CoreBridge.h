#pragma once

/// Makes the core the network client's `g_pBridge`: it answers the translation's questions and takes the server's messages
/// that are not translated.
void ConnectCoreBridge();
