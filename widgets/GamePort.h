#pragma once

/// What the game's own controls ask of the game scene and the core. Both set their part when they exist; until then there is no
/// game scene and nothing is sent.
struct GamePort {
    virtual ~GamePort() = default;
    virtual bool InGame() const { return false; }
    virtual bool CanOpenUI() const { return true; }  ///< false while too many windows are open
    /// A request to the core by its kind number, as the windows send them.
    virtual int OperationRequest(int /*kind*/, int /*value1*/, int /*value2*/, int /*value3*/) { return 0; }
};
extern GamePort* g_pGamePort;  ///< never null
