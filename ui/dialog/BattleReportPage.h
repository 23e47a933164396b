#pragma once

#include "core/records/BattleRecords.h"
#include "engine/node/Node.h"

#include <array>
#include <string>
#include <string_view>

class CaptionLabel;
class KIniFile;

/// The live report of a battle between the two camps: scores and time, the own results, and the table of the ten best.
class BattleReportPage : public engine::Node {
public:
    static BattleReportPage* create(const KIniFile& layout, engine::Size size);
    bool init(const KIniFile& layout, engine::Size size);

    void Refresh();  ///< from the core; only what has changed is laid out anew

private:
    static constexpr int kEvents = 5, kColumns = 10;
    struct TopRow {
        std::array<CaptionLabel*, kColumns> cells{};
        std::string name;  ///< the bytes that `nameNode` shows
        engine::Node* nameNode = nullptr;
    };

    void AddTitleRow(float y);
    void AddOwnResults(float y);
    void AddOwnGrade(float y);
    void AddTopTen(float height);
    engine::Color RowColor(int row) const;

    void ShowOwn(const TMissionLadderSelfInfo&);
    void ShowRow(int row, const TMissionLadderInfo&);
    void ShowName(int row, std::string name);

    int m_rowColourPeriod = 2;

    // Its descendants.
    CaptionLabel *m_battleNameLabel = nullptr, *m_timeLeftLabel = nullptr;
    std::array<CaptionLabel*, 2> m_sideScoreLabels{};
    std::array<CaptionLabel*, kEvents> m_eventCountLabels{}, m_eventPointLabels{};
    CaptionLabel *m_selfGradeLabel = nullptr, *m_selfDeathLabel = nullptr, *m_selfMaxKillLabel = nullptr;
    std::array<TopRow, TMissionLadderInfo::kRows> m_topTen;
};
