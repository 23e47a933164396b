#pragma once

#include "ui/common/GameWindow.h"

#include <string_view>

struct KUiQuestionAndAnswer;

/// The player picks one of a quest's three rewards, or closes the window without one. Modal.
class KuiTaskRewardVN : public GameWindow {
public:
    /// Each answer is "label/picture", and its button is named by the label. Null unless there are three.
    static KuiTaskRewardVN* create(const KUiQuestionAndAnswer& question, OnClose onClose);
    bool init(const KUiQuestionAndAnswer& question, OnClose onClose);

private:
    void FitSafeArea();
    engine::MenuItem* RewardButton(int index, std::string_view answer);
    void choose(int index);
};
