#pragma once

// Each folder of windows has one file, named like its port in game/ports/, that fills the port's makers. A test of one folder
// calls that folder's function alone.

void FillAssistantWindowPort();
void FillChatPort();
void FillDialogPort();
void FillItemPort();
void FillRolePort();
void FillSocialPort();
void FillStoragePort();
void FillTradePort();

/// All of them: from now on the game scene can open every window.
void FillWindowPorts();
