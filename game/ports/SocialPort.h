#pragma once

#include "core/records/TongRecords.h"
#include "game/ports/Window.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

struct KUiPlayerTeam;

/// What the player is to answer with yes or no.
enum class NotifyMessageKind {
    None = -1,
    DeathReturn = 3,
    TeamInvite = 7,
    TeamApply = 8,
    FriendApply = 11,
    TradeInvite = 12,
    TongApply = 17,
    Ott = 0x4F5454,  ///< an invitation to a wager
};

/// A question that waits for the player.
struct NotifyMessage {
    std::string text;  ///< in the game's encoding, or in its display form already
    NotifyMessageKind kind = NotifyMessageKind::None;
    uint32_t value = 0;  ///< the number that the answer must give
    std::string name;    ///< of who asks, where the answer needs it

    bool operator==(const NotifyMessage&) const = default;
};

/// The party window; under the tag TopControl the party's preview.
struct TeamWindow {
    static constexpr auto kTag = WorldWindowTag::Team;
    virtual ~TeamWindow() = default;

    virtual void UpdateData(const KUiPlayerTeam* /*null: in no party*/) {}
};

/// The guild window.
struct TongWindow {
    static constexpr auto kTag = WorldWindowTag::TongInfo;
    static constexpr int kUnsorted = -1;
    virtual ~TongWindow() = default;

    virtual void UpdateInfo(const KClientTongInfo&) {}
    virtual void UpdateMemberList(int /*start*/, std::span<const KTongMemberItem>, TongFigure, int /*sortType*/) {}
    virtual void RefeshTongInfo() {}  ///< it is to ask for everything again
    virtual void UpdateTongAnnounce(std::string_view) {}
    virtual void UpdateMemberPower(uint32_t /*memberId*/, const TongRightFlags&) {}
    virtual void UpdatePlayerPower(const TongRightFlags&) {}
};

/// The list of guilds, which the guild window opens.
struct TongListWindow {
    virtual ~TongListWindow() = default;

    virtual void UpdateMemberList(std::span<const KTongMemberItem>) {}
};
inline TongListWindow* g_TongList = nullptr;  ///< it sets this itself while it is open

struct SocialWindows {
    /// The captions of its two buttons may be in any encoding.
    Maker<const NotifyMessage&, std::string_view /*agree*/, std::string_view /*refuse*/, OnClose> request;
    Maker<std::string_view /*name*/, int /*npc*/, int /*mode*/, OnClose> actionMenu;
    Maker<engine::Vec2> pkSwitch;  ///< at a point of the screen
    Maker<OnClose> friends;
    Maker<OnClose> team;  ///< a TeamWindow
    Maker<> teamPreview;  ///< a TeamWindow
    Maker<OnClose> tong;  ///< a TongWindow
    Maker<OnClose> tongCreateSheet;
};
inline SocialWindows g_SocialWindows;
