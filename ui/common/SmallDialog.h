#pragma once

#include "ui/common/GameWindow.h"

#include <string_view>
#include <vector>

namespace engine {
class EditBox;
}

/// The base of the dialogs that ask one thing in the middle of the screen: a sprite with fields or choices on it, a button that
/// confirms and one that cancels. Either way its owner is told once. For choices of which one stays marked there is `ChoiceRow`.
///
///     bool KuiExample::init(OnClose onClose) {
///         if (!SmallDialog::init(kFrame, std::move(onClose))) return false;
///         m_title = AddField({.name = "title", .middle = {72, 56}, .size = {120, 20}, .longest = 64});
///         AddAnswers({-32, 17}, {34, 17});
///         return true;
///     }
class SmallDialog : public GameWindow {
protected:
    /// Sprites in the packs. The buttons are named "confirm" and "cancel"; one without its picture is left out.
    struct Answers {
        std::string_view confirm, cancel;
        bool bothOrNone;
    };
    static constexpr Answers kUsualAnswers{"\\ui\\common\\btn_confirm_2.spr", "\\ui\\common\\btn_cancel_2.spr", false};

    struct Field {
        std::string_view name;
        engine::Vec2 middle;
        engine::Size size;
        int longest = 0;  ///< characters
        float fontSize = 12;
        std::string_view background = "ui/editbg.png";
        std::string_view placeholderKey{};  ///< of `strCoreInfo`
    };

    /// False without the frame's sprite.
    bool init(std::string_view framePath, OnClose, Claims = Claims::Frame);

    engine::EditBox* AddField(const Field&);  ///< never null
    /// Side by side around a point of the frame. Null is left out.
    void AddRow(std::vector<engine::MenuItem*> buttons, engine::Vec2 middle, float gap);
    /// Places count from the middle of the frame's lower edge.
    void AddAnswers(engine::Vec2 confirmAt, engine::Vec2 cancelAt, const Answers& = kUsualAnswers);
    void AddAnswerRow(engine::Vec2 middle, float gap, const Answers& = kUsualAnswers);  ///< placed as by `AddRow`

    /// What the first button does. False: the dialog stays, as it is.
    virtual bool Confirm() { return true; }
    /// Shows a text of `strCoreInfo` in a box over the dialog. Answers false, for `return Refuse("Chest_WrongPass");`.
    bool Refuse(std::string_view key);

private:
    std::vector<engine::MenuItem*> MakeAnswers(const Answers&);
};
