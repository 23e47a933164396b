#pragma once

/// The windows of the game scene that the assistant cares about. The values are the scene's tags.
enum class ServiceWindow {
    StoreBox = 16,
    NpcDialog = 21,  ///< a question with its answers
    NpcShop = 23,
    MessageDialog = 28,  ///< asks yes or no
    PlayerTrade = 41,
    DynamicShop = 42,
};

/// What the assistant asks of the game scene. While there is none, nothing is open and nobody steers.
struct ScreenPort {
    virtual ~ScreenPort() = default;
    virtual bool Exists() const { return false; }
    virtual bool PlayerSteers() const { return false; }  ///< a finger holds the stick

    virtual bool CheckOpenUI(ServiceWindow) const { return false; }
    virtual void CloseOpenUI(ServiceWindow) {}  ///< if it is open
    virtual void CloseShopUI() {}               ///< every shop, box and dialog, and the bag

    bool IsShopWindowOpen() const {
        return CheckOpenUI(ServiceWindow::NpcShop) || CheckOpenUI(ServiceWindow::DynamicShop);
    }
};
extern ScreenPort* g_pScreen;  ///< never null
