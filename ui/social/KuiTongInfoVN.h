#pragma once

#include "game/ports/SocialPort.h"
#include "ui/common/GameWindow.h"
#include "ui/social/TongButtons.h"
#include "ui/social/TongMemberList.h"
#include "ui/social/TongSummary.h"

class TongAnnouncement;

/// The guild window: the own guild with the buttons that run it, or another one that was picked from the list of guilds. It
/// asks through the player's guild part, and the scene hands it the answers.
class KuiTongInfoVN : public GameWindow, public TongWindow {
public:
    static KuiTongInfoVN* create(OnClose);
    bool init(OnClose);

    void RefeshTongInfo() override;  ///< which also returns to the own guild
    void UpdateInfo(const KClientTongInfo&) override;
    void UpdateTongAnnounce(std::string_view) override;
    void UpdateMemberList(int first, std::span<const KTongMemberItem>, TongFigure kind, int sortType) override;
    void UpdatePlayerPower(const TongRightFlags&) override;
    void UpdateMemberPower(uint32_t memberId, const TongRightFlags&) override;

    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;

private:
    enum Tag { kGuildList = 47, kSmallDialog = 1000, kRightsDialog = 1001, kMoneyInput = 1005 };

    void addDialogData();
    void AddBottomMenu();

    // --- The shown guild ---
    void ApplyCachedSelfTongInfo();
    void RequestTongDetailPages();
    void RequestHead() const;
    void RequestOwnRights();
    void SetShownGuild(uint32_t nameId, bool isOwn);
    void ClearInfo();
    void LoadTongFunc();

    // --- What the buttons do: TongFunctions.cpp ---
    bool HasDialog() const;
    void Use(TongFunction);
    void UseOnMember(TongFunction, const KTongMemberItem&);
    void SaveMoneyCallback();
    void EnterMapCallback();
    void RefeshListCallback();
    void OpenListCallBackFunc();
    void CloseListCallBackFunc(const std::string& guildName);

    TongSummary m_summary;
    TongAnnouncement* m_announcement = nullptr;
    TongMemberList m_members;
    TongButtons m_buttons;

    KClientTongInfo m_guild;  ///< the last record
    uint32_t m_guildId = 0;   ///< 0: none is shown
    bool m_ownGuildShown = true;
    TongRightFlags m_ownRights;
    bool m_ownRightsAsked = false;

    struct Grip {
        int finger;
        engine::Vec2 toFrame;
    };
    std::optional<Grip> m_grip;  ///< of the last finger that came down on the title band
};
