#pragma once

#include "core/records/SkillRecords.h"
#include "game/ports/RolePort.h"
#include "ui/common/GameWindow.h"

#include <array>

class CaptionLabel;

/// The learned skills in five rows of ten, each with its level and a button that spends a point on it. A tap on one opens its
/// description.
class KuiskillVN : public GameWindow, public SkillWindow {
public:
    static constexpr int kCells = 50;

    static KuiskillVN* create(OnClose onClose);
    bool init(OnClose onClose);

    void UpdateSkill(const KUiSkillData& skill, int position) override;
    void addSkillPoint(int skill);  ///< whether there is a point to spend is the core's affair

    void update(engine::Seconds) override;
    bool touchBegan(const engine::Touch&) override;

private:
    struct Cell {
        KUiSkillData skill;
        // The frame holds these.
        engine::Sprite* icon = nullptr;
        CaptionLabel* level = nullptr;
        engine::MenuItem* plus = nullptr;  ///< null without its picture
    };

    void addDialogData();
    void AddCell(int index, engine::Texture* standIn);
    void Fill(Cell& cell, const KUiSkillData& skill);
    void updateSkillInfoLabel(const KUiSkillData& skill);
    void Describe(const Cell& cell);

    std::array<Cell, kCells> m_cells;
    CaptionLabel *m_points = nullptr, *m_info = nullptr;
    engine::Sprite* m_mask = nullptr;  ///< on the skill that was tapped last; null without its picture
};
