#pragma once

#include "game/ports/DialogPort.h"
#include "ui/common/GameWindow.h"

#include <functional>
#include <optional>
#include <string>

namespace engine {
class EditBox;
}

/// The small modal box in which the player types a number or a text, for the server or for another window.
///
///     OpenDialog(kCountTag, KuigetStringVN::create({.title = title, .minimum = 1, .maximum = 4, .kind = InputRequest::kNumber,
///                                                   .mode = InputMode::Local},
///                                                  [this](const auto& typed) { if (typed) Split(TypedNumber(*typed)); }));
class KuigetStringInUI : public GameWindow {
public:
    /// Runs once, before the box leaves. It gets the accepted text in InputMode::Local, else nothing, as after cancelling.
    using OnInput = std::function<void(const std::optional<std::string>&)>;

    static KuigetStringInUI* create(const InputRequest& request, OnInput onInput);
    bool init(const InputRequest& request, OnInput onInput);

    // For InputMode::Local, in which the bounds are those of the length, also for a number.
    bool allowInnerBlanks = false;  ///< the text may hold blanks, but not only blanks
    bool convertToTcvn3 = false;    ///< else it stays UTF-8

protected:
    const InputRequest& request() const { return m_request; }
    virtual void addDialogData();  ///< the title and the field
    engine::EditBox& AddField(engine::Size size, engine::Vec2 middle, int longest);

private:
    void AddButtons();
    bool AsksForValue() const;
    bool AsksForText() const;
    std::string TypedText() const;
    std::string_view Objection(const std::string& text) const;
    void Confirm();
    void SendAnswer(const std::string& text) const;
    void finishInput(const std::optional<std::string>& result);

    InputRequest m_request;
    OnInput m_onInput;
    engine::EditBox* m_field = nullptr;
};
