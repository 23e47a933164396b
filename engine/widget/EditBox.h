#pragma once

#include "engine/draw/Texture.h"
#include "engine/widget/Widget.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

/// A field in which the player types. `text()` is UTF-8, and always there. The first digit typed into a numeric one after it was
/// opened replaces its number; who wants to keep that edits it with the keys.
class EditBox : public Widget {
public:
    enum class Mode : uint8_t { Any, SingleLine, Email, Phone, Numeric };
    enum class End : uint8_t { Return, Escape, TouchElsewhere, Closed };

    static EditBox* create(Size size, Texture* background = nullptr);  ///< the background is a nine-slice
    static EditBox* create(Size size, std::string_view backgroundFile);
    EditBox();
    ~EditBox() override;
    bool init(Size size, Texture* background);

    const std::string& text() const;
    void setText(std::string_view text);
    void setFont(std::string_view font, float size, Color color = {});
    void setPlaceholder(std::string_view text);
    void setPlaceholderFont(std::string_view font, float size, Color color);
    void setMaxLength(int characters);  ///< 0: no limit
    void setMode(Mode mode);
    void setPassword(bool password);
    void setSuggestions(bool suggestions);  ///< off: keyboards that offer whole words shall not; a desktop has none

    void open();  ///< also with its touch off; one box is open at a time
    void close();
    bool isOpen() const;

    void onBegin(std::function<void(EditBox&)> fn);
    void onChange(std::function<void(EditBox&, const std::string&)> fn);
    void onEnd(std::function<void(EditBox&, End)> fn);
    void onReturn(std::function<void(EditBox&)> fn);  ///< last; may open the next box

    static EditBox* openBox();  ///< null when none is

    /// For tests. As if it came from the keyboard: filtered, composed, cut, and told to the listener.
    void type(std::string_view text);
    void key(const KeyEvent& event);

    void setEnabled(bool enabled) override;
    void setContentSize(Size size) override;
    void onExit() override;
    void draw(Renderer&) override;
    std::string shownText() const override { return text(); }

protected:
    void clicked(const Touch&) override;

private:
    struct Field;
    std::unique_ptr<Field> m_field;
};

}  // namespace engine
