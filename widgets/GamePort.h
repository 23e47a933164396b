#pragma once

/// What the game's own controls ask of the game scene, which sets the port for as long as it exists.
struct GamePort {
    virtual ~GamePort() = default;
    virtual bool InGame() const { return false; }
    virtual bool CanOpenUI() const { return true; }  ///< false while too many windows are open
    /// The player confirms the meridian point that a box asked about, with the box's two values. The core has no use for it.
    virtual void ConfirmMeridian(int /*value1*/, int /*value2*/) {}
};
extern GamePort* g_pGamePort;  ///< never null
