#pragma once

#include "core/records/RankRecords.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

/// What the progress bar shows, and hands back when it is full.
struct KUiJinDuTiaoInfo {
    std::string title;
    int value = 0;
    int seconds = 0;  ///< below 1: ten
    std::string texts[3];
    std::string repeat;  ///< "1": the bar starts again when it is full
};

namespace CoreDataChangedId {

/// The server has told all that belongs to entering a map.
struct WorldEntered {
    static constexpr int kNumber = 21;
};

struct StoreBoxOpen {
    static constexpr int kNumber = 35;
};

/// The rankings that the server offers.
struct RankIndex {
    static constexpr int kNumber = 52;
    std::vector<KRankIndex> entries;
};

/// The first ten of one ranking.
struct RankData {
    static constexpr int kNumber = 53;
    uint16_t ladder = 0;
    std::vector<KRankMessage> rows;
};

struct CompoundOpen {
    static constexpr int kNumber = 58;
    int kind = 0;
};

struct ProgressBar {
    static constexpr int kNumber = 73;
    std::optional<KUiJinDuTiaoInfo> info;  ///< none: an open bar closes
};

// Nothing calls these yet.

/// The game is to be left.
struct CoreStopped {
    static constexpr int kNumber = 22;
};

struct RewardChooser {
    static constexpr int kNumber = 40;
};

/// Opens the window that strengthens items.
struct WenGamgItemOpen {
    static constexpr int kNumber = 67;
};

struct ForgingOpen {
    static constexpr int kNumber = 74;
    int kind = 0;
};

}  // namespace CoreDataChangedId
