#pragma once

#include "game/ports/Window.h"

struct KUiJinDuTiaoInfo;
struct KUiPlayerItem;
struct KUiSkillData;

/// The character sheet.
struct RoleWindow {
    static constexpr auto kTag = WorldWindowTag::RoleState;
    virtual ~RoleWindow() = default;

    virtual void RefreshAllEquips() {}
};

struct SkillWindow {
    static constexpr auto kTag = WorldWindowTag::Skills;
    virtual ~SkillWindow() = default;

    virtual void UpdateSkill(const KUiSkillData&, int /*position*/) {}
};

/// Nothing calls this yet: the older choosers of the left and the right skill.
struct SkillSortWindow {
    virtual ~SkillSortWindow() = default;

    virtual void setCurPosition(engine::Vec2) {}
};

struct RoleWindows {
    Maker<OnClose> sheet;                               ///< a RoleWindow
    Maker<const KUiPlayerItem&, OnClose> viewedPlayer;  ///< the record names the viewed character
    Maker<OnClose> skills;                              ///< a SkillWindow
    Maker<OnClose> worldMap;
    Maker<OnClose> huntingGuide;
    Maker<OnClose> settings;
    Maker<const KUiJinDuTiaoInfo&, OnClose> progressBar;

    // Nothing calls these yet.
    Maker<OnClose> leftSkillSort, rightSkillSort;  ///< SkillSortWindows
};
inline RoleWindows g_RoleWindows;
