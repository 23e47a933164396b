#pragma once

#include "game/ports/DialogPort.h"
#include "ui/common/GameWindow.h"

#include <array>
#include <map>

namespace engine {
class ListView;
}

/// A quest that is traced, and the task values that belong to it.
struct nOpenTaskNo {
    std::array<int, 3> valueIds{};
    int questNumber = 0;
    std::array<int, 3> extras{};
};

/// The quest tracker: a small panel with the newest lines that the quests' scripts wrote. The game keeps it hidden, and
/// traces no quest.
class Kuitasktrace : public GameWindow, public TaskTrackerWindow {
public:
    static Kuitasktrace* create(OnClose onClose);
    bool init(OnClose onClose);

    // --- The panel, which stands on its lower left corner ---
    void setCurVisible(bool visible) override { frame().setVisible(visible); }
    void setCurPosition(engine::Vec2 position) override { PlaceFrame(position); }

    // --- Its lines ---
    void addmsgIntolist(const EncodedText& encoded, int questNumber, int flag) override;

    // --- Traced quests ---
    int checkTaskNo(int valueId) const;  ///< the lowest quest that has this value, else 0
    void upTaskdata(int valueId) override;

private:
    void addDialogData();

    engine::ListView* m_lines = nullptr;
    std::map<int, nOpenTaskNo> m_traced;

    // Nothing calls these yet.
public:
    bool getCurVisible() const { return frame().isVisible(); }
    engine::Size getcurSize() const { return frameSize(); }
    engine::Vec2 getcurPosition() const { return frame().position(); }
    void Clear();
    void openTaskNoTrace(const nOpenTaskNo& quest) { m_traced[quest.questNumber] = quest; }
    void closeTaskNoTrace(int questNumber) { m_traced.erase(questNumber); }
};
