/*
 * Shows a name and a speech in a picture that is fitted to the text. Show does the work for the
 * first text and for later ones: it leaves early if nothing has changed, or else refills the text,
 * resizes the picture and places it anew.
 */
#include "ui/chat/KuiTopchat.h"

#include "base/ClientState.h"
#include "base/common/KStrBase.h"
#include "base/text/RichTags.h"
#include "scene/text/TextRoutines.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "ui/chat/ChatText.h"
#include "ui/common/Captions.h"

#include <algorithm>
#include <utility>

using namespace engine;

static constexpr float kMargin = 5, kRoomOfARow = 8, kRaiseOfARow = 15;

KuiTopchat* KuiTopchat::create(const EncodedText& text, std::string_view name, Vec2 place) {
    return make<KuiTopchat>(text, name, place);
}

bool KuiTopchat::init(const EncodedText& text, std::string_view name, Vec2 place) {
    m_picture = Sprite::create("img_chat.png");
    if (!m_picture) return false;
    add(m_picture, 0, "bubble");
    m_picture->add(m_text = ChatText::create(m_picture->contentSize().width - 2 * kMargin), 1);
    m_place = place;
    Show(text, name);
    return true;
}

void KuiTopchat::Show(const EncodedText& text, std::string_view name) {
    using namespace ServerTextNormalize;
    // The raw text is compared first, which spares the conversion. Before the first text there is
    // no hash, so even an empty speech gets through.
    if (m_hash && text == m_speech) return;
    m_speech = text;
    const std::string markup = ZqChatColorRuns::Normalize(ToTcvn3RichText(text, ZqSourceEncoding::Tcvn3));
    // The new hash is stored before the comparison. Texts that differ as sent but hash alike once
    // converted leave the bubble as it is.
    if (const uint32_t hash = _ccHash(markup); std::exchange(m_hash, hash) == hash) return;

    m_text->Clear();
    // This has to come before the name, so that the name and the speech count as one text.
    m_text->HoldTogether();
    if (!name.empty()) {
        m_text->AppendRichTextRuns(ZqLegacyBitmapText::NameBytesForBitmap(name) + ":", TextColor::kYellow,
                                   {int(_FontSize), false});
        m_text->AppendGap(kMargin);
    }
    m_text->AppendMarkup(
        markup, {.color = TextColor::kWhite, .font = {.classic = false}, .emoticons = Emoticon::Motion::Animated});

    const float room = kRoomOfARow * float(m_text->rowCount());
    // Three rows add 24 to the height, half of it below the text.
    m_picture->setContentSize({m_picture->contentSize().width, m_text->contentSize().height + room});
    m_text->setPosition(kMargin, room / 2);
    // Three rows raise the bubble by 15 and four by 30. It starts from m_place each time, so the
    // shifts don't add up.
    setChatPosition(m_place + Vec2{0, kRaiseOfARow * float(std::max(m_text->rowCount() - 2, 0))});
}
