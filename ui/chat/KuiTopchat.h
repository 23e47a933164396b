#pragma once

#include "base/text/EncodedText.h"
#include "engine/node/Node.h"

#include <optional>
#include <string>
#include <string_view>

class ChatText;

/// The speech bubble over a character: its name and what it says, on a picture that grows with the text. It takes no touch.
class KuiTopchat : public engine::Node {
public:
    /// Null without the picture.
    static KuiTopchat* create(const EncodedText& text, std::string_view name, engine::Vec2 place);
    bool init(const EncodedText& text, std::string_view name, engine::Vec2 place);

    void Show(const EncodedText& text, std::string_view name);  ///< free while the text is the same
    void setChatPosition(engine::Vec2 middle) { m_picture->setPosition(middle); }

private:
    engine::Node* m_picture = nullptr;
    ChatText* m_text = nullptr;
    engine::Vec2 m_place;            ///< as it was made; a text of more than two rows is shown above that
    EncodedText m_speech;            ///< as it came last
    std::optional<uint32_t> m_hash;  ///< of what is shown; it knows no letter case
};
