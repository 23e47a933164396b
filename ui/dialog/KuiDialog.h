#pragma once

#include "ui/common/GameWindow.h"

#include <cstdint>
#include <optional>

class CaptionLabel;
struct KUiNpcSpr;
class EncodedText;
struct KUiQuestionAndAnswer;

/// Somebody asks the player a question and offers answers. Modal; a double tap beside the answers closes it without one.
class KuiDialog : public GameWindow {
public:
    /// The portrait may be null. From an `autoClose` of 2 on it closes by itself, after 18 times as many drawn frames.
    static KuiDialog* create(const KUiQuestionAndAnswer& dialog, const KUiNpcSpr* portrait, int autoClose,
                             OnClose onClose);
    bool init(const KUiQuestionAndAnswer& dialog, const KUiNpcSpr* portrait, int autoClose, OnClose onClose);

    void update(engine::Seconds) override;
    bool touchBegan(const engine::Touch&) override;

private:
    void addDialogData(const KUiQuestionAndAnswer& dialog);
    void AddQuestion(const EncodedText& question);
    void AddPortrait(const KUiNpcSpr& portrait);
    void StartCountdown(int64_t frames);
    void ShowCountdown();
    void chooseAnswer(int index, engine::Node& cell);
    bool isTouchInsideAnswerList(engine::Vec2 point) const;

    engine::Node* m_answers = nullptr;
    std::optional<uint32_t> m_lastOutsideTouch;  ///< its logic frame
    int64_t m_countdown = 0;                     ///< drawn frames
    CaptionLabel* m_countdownLabel = nullptr;
};
