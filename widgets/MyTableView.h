// Nothing calls these yet.

#pragma once

#include "engine/app/Clock.h"
#include "engine/widget/ListView.h"

#include <functional>

/// A list that tells of a quick tap, by one finger alone, on a row that takes touches.
class MyTableView : public engine::ListView {
public:
    static MyTableView* create(engine::Size size, std::function<void(int row)> tableCellTouched);
    bool init(engine::Size size, std::function<void(int row)> tableCellTouched);

    void onExit() override;
    void watchBegan(const engine::Touch&, engine::Node* claimer) override;
    void watchEnded(const engine::Touch&) override;

private:
    bool IsTap() const;

    engine::Clock::Steady m_began;
    int m_fingers = 0;
    bool m_alone = true;  ///< no other finger has come since
};
