#pragma once

#include "core/ports/MessageBoxMode.h"
#include "game/ports/ItemPort.h"

#include <cstdint>
#include <span>
#include <string_view>

class KgameWorldVN;
class WindowRegistry;
enum class NewsBar;
struct InputRequest;
struct KNewsMessage;
struct KUiInformationParam;
struct KUiJinDuTiaoInfo;
struct KUiNpcSpr;
struct KUiPlayerItem;
struct KUiPlayerTeam;
struct KUiQuestionAndAnswer;
struct PLAYER_GIVEUI;

/// Opens the windows of the game scene, for the core, for other windows and for the buttons of the HUD: what each checks first,
/// what it closes, and what it brings along. A window that cannot be made stays away, and nothing is locked for it.
class Openers {
public:
    explicit Openers(KgameWorldVN& scene) : m_scene(scene) {}

    // --- OpenDialogs.cpp ---
    void CreatNpcDialog(const KUiQuestionAndAnswer&, const KUiNpcSpr* portrait, int kind);
    void CreatTalkDialog(std::span<const KUiInformationParam> pages);
    void openstringBox(const InputRequest&);
    void openProgressbar(const KUiJinDuTiaoInfo*);  ///< null closes it
    void OpenFlyNewsDialog(NewsBar, const KNewsMessage&);
    /// The reconnect box shows only when the session is down, and gives the world up. No box shows its title.
    void ccMessageBox_new(std::string_view text, std::string_view title = {}, bool replace = true,
                          MessageBoxMode = MessageBoxMode::Modal, int value1 = 0, int value2 = 0);

    // --- OpenItemWindows.cpp ---
    bool openItemsPadForKind(BagKind);  ///< the bag; false: it could not be made
    void OpenPartnerBag();
    void openStorebox();
    void openGive(const PLAYER_GIVEUI&, int mode);
    void OpenComItemDialog(int scheme);  ///< the foundry

    // --- OpenShops.cpp ---
    void openNpcshop(int shop);
    void ShopGoodsArrived();  ///< of the treasure shop, which they open unless a closed one has asked for them
    void OpenPlayerShopDialog(const KUiPlayerItem& seller);
    void ShowPlayerShop(const KUiPlayerItem& seller);  ///< its goods have come: opens its window, or renews it
    void ClosePlayerShop();
    engine::Node* getOrCreateItemsLayer();  ///< the bag; beside a shop or a stall it is made when it is missing
    void OpenPlayerTradeDialog(const KUiPlayerItem& partner);
    void showMarketplace();

    // --- OpenPeople.cpp ---
    void OpenSelNpcDialog(int npc, int mode = -1);  ///< the menu of actions on a character
    void OpenViewStateDialog(const KUiPlayerItem&);
    void UpDataToTeamInfo(const KUiPlayerTeam*);  ///< the party's preview; null takes it away
    void OpenCreatTongSheet();

    // --- ButtonCallbacks.cpp: buttons that open windows ---
    void mRoleStatusCallback();
    void mItemsCallback();
    void mSkillsCallback();
    void mTaskCallback();
    void mTeamCallback();
    void mFriendCallback();
    void mFactionCallback();  ///< the guild
    void huodongCallback();   ///< the activity guide, on its rankings
    void mBxhCallback() { huodongCallback(); }
    void mTongKimRankCallback();  ///< the battle report
    void mChotroiCallback() { showMarketplace(); }
    void mQizCallback();        ///< the treasure shop
    void caveCallback();        ///< the guide to hunting areas
    void maxmapCallBackFunc();  ///< opens or closes the world map
    void openMaxMap() { maxmapCallBackFunc(); }
    void closeMaxMap();
    void autoCallback_(const engine::Node* sender);  ///< the assistant's settings; hidden without a sender

    // --- ActionCallbacks.cpp: buttons that act. `sender` is the button, which gleams, or null ---
    void mianExcCallback(const engine::Node* sender);
    void mianPkCallback(const engine::Node* sender);
    void mianRunCallback(const engine::Node* sender);
    void mianSitCallback(const engine::Node* sender);
    void mianHorseCallback(const engine::Node* sender);
    void mSelectNPCCallback(const engine::Node* sender);
    void useModelCallback(const engine::Node* sender);  ///< starts or stops the assistant
    void pickCallback();
    void mMessageCallback();  ///< the oldest pending request

    // --- SystemMenu.cpp ---
    enum class SystemChoice { Leave = 1, Settings = 2, Offline = 3, Back = 4 };
    void mOptionsCallback();
    void optionMenuCallback(SystemChoice);

private:
    WindowRegistry& windows() const;
    /// The player may be at the assistant's settings while it shops: then both stay behind them.
    void OpenBagBeside(engine::Node& window);
    bool IsShopping() const;
    void Press(const engine::Node* sender);

    KgameWorldVN& m_scene;
    uint32_t m_viewedSeller = 0;  ///< the id of whose stall is shown

    // Nothing calls these yet.
public:
    void open2CloseItemPad(bool reopen);  ///< closes the bag, and opens it in its older form
    void OpenWenItemDialog();             ///< crafting
    void OpenWindow_DuanZhao(int kind);   ///< forging
    void OpenItenLinkDialog(int item);
    bool isItemsLayerOpen() const;  ///< beside a shop or a stall
    void RefreshMarketplace();
    void playerfunCallback();      ///< shows or hides the chat window
    void playerfunCallbackMain();  ///< the same without a sound

private:
    void OpenOlderBag();
};
