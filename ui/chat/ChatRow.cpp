/*
 * Turns an arrived text into a body that lists can share, and builds list rows from it.
 * ReadChatBody does the parsing once; AddTo then lays out picture, name and markup in a ChatText,
 * wraps it in a panel, binds the touches and appends the panel to the list.
 */
#include "ui/chat/ChatRow.h"

#include "base/text/EncodedText.h"
#include "base/text/RichTags.h"
#include "engine/node/Layer.h"
#include "engine/widget/ListView.h"
#include "engine/widget/Panel.h"
#include "scene/text/TextRoutines.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "ui/chat/ChatText.h"
#include "ui/common/GameWindow.h"

#include <algorithm>

using namespace engine;

LinkedText ReadChatBody(std::string_view text) {
    using namespace ServerTextNormalize;
    // The item link is taken out first; the tag passes then rewrite only the remaining text and
    // leave the item alone.
    LinkedText body = BuildChatItemLink(ZqLegacyBitmapText::CanonicalChatTcvn3(EncodedText(text)));
    body.text = ZqChatColorRuns::Normalize(NormalizeRichControlTags(body.text));
    return body;
}

static void AddHead(ChatText& text, const ChatLook& look, std::string_view head) {
    constexpr Size kFittedSize{25, 25};
    constexpr float kAfterPicture = 2, kAfterName = 5;
    if (Sprite* const picture = SprPicture(look.picture)) {
        // The size must be set before Append, which counts the picture's width into the row at
        // once.
        if (look.fitted) picture->setContentSize(kFittedSize);
        text.Append(picture);
        text.AppendGap(kAfterPicture);
    }
    const std::string name = ZqLegacyBitmapText::NameBytesForBitmap(head);
    text.AppendRichTextRuns(name, look.name, {.classic = false});
    if (!name.empty()) text.AppendGap(kAfterName);
}

void ChatRow::AddTo(ListView& list, const ChatRowStyle& style, float width) const {
    constexpr float kRightMargin = 5, kRowGap = 2;
    constexpr Color kHighlight{255, 230, 120, 5};
    // Zero, a negative width or one wider than the list all mean the list's width. With 300 and an
    // indent of 10 the text gets 300 - 10 - 5 = 285.
    if (width <= 0 || width > list.contentSize().width) width = list.contentSize().width;

    auto* const text = ChatText::create(width - style.indent - kRightMargin, kRowGap);
    // Comes before any content, since the indent it sets takes part in how later pieces are
    // wrapped.
    if (!key.empty()) text->HoldTogether();
    AddHead(*text, look, head);
    text->AppendMarkup(body.text, {.color = look.text,
                                   .emoticons = style.emoticons,
                                   .itemName = body.item ? std::string_view(body.item->name()) : "",
                                   .coloursLink = style.coloursLink});

    const Size size{width, std::max(text->contentSize().height, style.leastHeight)};
    auto* const row = Panel::create(size);
    if (style.highlights) {
        auto* const highlight = ColorLayer::create(kHighlight, size);
        highlight->setVisible(false);
        row->add(highlight, 0, ChatRowHighlightTag);
    }
    // Centres a text lower than the row: a height of 20 in a row of 30 starts at 5.
    text->setPosition(style.indent, (size.height - text->contentSize().height) / 2);
    row->add(text, 1, "chat text");
    // The row outlives this call, so the key, which is only a view, is copied into its actions.
    bindMainChatRow(*row, *text, {body.item, longPress, std::string(key)});

    // Room is made before the append, so a full list of 50 goes to 49 and back to 50.
    if (list.count() >= style.mostRows) list.removeRow(0);
    list.append(row);
    list.jumpToBottom();
}
