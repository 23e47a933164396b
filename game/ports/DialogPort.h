#pragma once

#include "core/records/DialogRecords.h"
#include "game/ports/Window.h"

#include <span>
#include <string>
#include <string_view>

struct KRankIndex;
struct KRankMessage;
struct KUiObjAtRegion;

/// Who gets what is typed into an input box.
enum class InputMode {
    Script = 0,
    Local = 1,  ///< the window that opened the box
    AskNumber = 2,
    AskString = 3,
    AnswerNumber = 4,
    AnswerString = 5,
};

/// What an input box asks for. Texts are in the game's encoding.
struct InputRequest {
    static constexpr int kNumber = 1, kText = 2;

    std::string title;
    int minimum = 0, maximum = 0;  ///< of a number, or of a text's bytes
    std::string textA, textB;      ///< only with InputMode::Script
    int kind = 0;
    std::string initial;
    InputMode mode = InputMode::Script;
};

/// The dialog in which the player hands items in.
struct GiveWindow {
    static constexpr auto kTag = WorldWindowTag::Give;
    virtual ~GiveWindow() = default;

    virtual void UpdateGiveItem(const KUiObjAtRegion&, bool /*added*/) {}
    virtual void recoverGiveItemsToInventory() {}
};

/// The quest log.
struct TaskWindow {
    static constexpr auto kTag = WorldWindowTag::TaskInfo;
    virtual ~TaskWindow() = default;

    virtual void addmsgInfo(const EncodedText&, int /*line*/, int /*taskId*/) {}
    virtual void addmsgBtnInfo(const KTaskPathInfo&) {}
};

struct TaskTrackerWindow {
    static constexpr auto kTag = WorldWindowTag::TaskTrace;
    virtual ~TaskTrackerWindow() = default;

    virtual void setCurPosition(engine::Vec2) {}  ///< of its panel
    virtual void setCurVisible(bool) {}
    virtual void addmsgIntolist(const EncodedText&, int /*taskId*/, int /*line*/) {}
    virtual void upTaskdata(int /*valueId*/) {}
};

/// The activity guide; under the tag TongKimRank the battle report.
struct ActivityWindow {
    static constexpr auto kTag = WorldWindowTag::ActivityGuide;
    virtual ~ActivityWindow() = default;

    virtual void showRankPage() {}
    virtual void showTongKimRankPage() {}
    virtual void NewIndexArrive(std::span<const KRankIndex>) {}
    virtual void NewRankArrive(int /*ladder*/, std::span<const KRankMessage>) {}
};

struct DialogWindows {
    /// The portrait may be null. After so many seconds it closes; 0: never.
    Maker<const KUiQuestionAndAnswer&, const KUiNpcSpr*, int /*seconds*/, OnClose> question;
    Maker<const KUiQuestionAndAnswer&, OnClose> taskReward;
    Maker<std::span<const KUiInformationParam>, OnClose> talk;
    Maker<const InputRequest&, OnClose> scriptInput;          ///< for InputMode::Script
    Maker<const InputRequest&, OnClose> input;                ///< for all other modes
    Maker<const PLAYER_GIVEUI&, int /*mode*/, OnClose> give;  ///< a GiveWindow
    Maker<OnClose> taskLog;                                   ///< a TaskWindow
    Maker<OnClose> taskTracker;                               ///< a TaskTrackerWindow
    Maker<OnClose> activityGuide, battleReport;               ///< ActivityWindows
};
inline DialogWindows g_DialogWindows;
