#pragma once

/// The kinds of windows. The value is the tag under which the game scene holds such a window.
enum class WorldWindowTag {
    Inventory = 5,
    RoleState = 12,
    Skills = 13,
    Team = 15,
    StoreBox = 16,
    PartnerBag = 17,
    NpcDialog = 21,  ///< a question with its answers, or a choice of rewards
    TalkDialog = 22,
    NpcShop = 23,
    StringInput = 24,
    MessageDialog = 28,  ///< asks yes or no
    ProgressBar = 29,
    ActivityGuide = 30,
    SkillSort = 31,
    SkillSortLeft = 32,
    Laotou = 33,  ///< the elder's dialog, which never opens
    Give = 34,
    AutoPlay = 36,
    PlayerFunctions = 37,  ///< the chat window
    ViewRoleState = 38,
    PlayerSell = 39,  ///< the own stall
    PlayerShop = 40,  ///< that of another player
    PlayerTrade = 41,
    DynamicShop = 42,  ///< the treasure shop
    WorldMap = 43,
    ItemLink = 44,
    MoveToMap = 45,  ///< the guide to hunting areas
    TaskInfo = 46,
    TongInfo = 47,
    Options = 48,  ///< the system menu, or the settings
    TongCreate = 50,
    MiniMap = 51,
    QuickUseBar = 52,
    FlyNewsA = 53,
    Compound = 54,     ///< the foundry
    WenGamgItem = 55,  ///< strengthens items
    PlayerSelect = 56,
    NpcTargetInfo = 57,
    MessageBox = 58,
    Forging = 59,
    FlyNewsB = 60,
    TaskTrace = 62,
    FriendList = 63,
    TopControl = 64,  ///< the status bars and the buff strip carry it too; the registry's is the party preview
    Marketplace = 65,
    TongKimRank = 32545,  ///< the battle report
    MapLoadingOverlay = 60001,
};

/// Which window takes the items of the bag: it decides what a tapped item does.
enum class OpenUiState {
    None = 0,
    PartnerBag = 2,
    Give = 4,
    Shop = 7,
    RoleState = 8,
    PlayerSell = 9,
    StoreBox = 10,
    PlayerFunctions = 11,
    Compound = 12,
    WenGamgItem = 13,
};

/// That of the newest open window that takes items; None without the game scene.
OpenUiState nOpenUiState();
