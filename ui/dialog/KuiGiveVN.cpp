#include "ui/dialog/KuiGiveVN.h"

#include "engine/widget/ListView.h"
#include "scene/draw/Kgetinidata.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/common/InlineMarkup.h"
#include "ui/common/ScriptText.h"
#include "ui/common/TextRuns.h"

using namespace engine;

static constexpr std::string_view kFrame = "\\ui\\spr\\banggiao.spr", kOk = "\\ui\\task\\btn_confirm_small.spr",
                                  kCancel = "\\ui\\task\\btn_cancel_small.spr";
static constexpr Size kSize{214, 367};
static constexpr WindowStyle kStyle{
    .offset = {-kSize.width / 2, 0}, .claims = Claims::Everything, .dragBy = DragBy::Frame};
static constexpr Caption kTitle{.name = "give title", .place = {kSize.width / 2, kSize.height - 53}, .size = 12};
static constexpr Rect kPromptPlace{{17, 187}, {180, 96}};
static constexpr GridGeometry kBox{KuiGive_New::kColumns, KuiGive_New::kRows, 23, 191, 28, 1};
static constexpr ItemStyle kItemStyle{.inset = 1, .fitMargin = 2};
static constexpr Vec2 kOkPlace{kSize.width / 2 - 47, 35}, kCancelPlace{kSize.width / 2 + 47, 35};

KuiGiveVN* KuiGiveVN::create(const PLAYER_GIVEUI& request, int mode, OnClose onClose) {
    return make<KuiGiveVN>(request, mode, std::move(onClose));
}

bool KuiGiveVN::init(const PLAYER_GIVEUI& request, int mode, OnClose onClose) {
    Texture* const picture = _getinidata.findinidata_one(kFrame, 0);
    if (!picture || !GameWindow::init(Sprite::create(picture, {{}, kSize}), kStyle, std::move(onClose))) return false;
    if (!StartGive(request, mode, kBox, kItemStyle)) return false;
    AddPrompt(request.prompt);
    AddTitle(request.title);
    AddButtons();
    return true;
}

void KuiGiveVN::AddPrompt(std::string_view markup) {
    using enum InlineMarkup::Piece::Kind;
    const float width = kPromptPlace.size.width;
    auto* const text = TextRuns::create(width, 2);
    text->setName("give prompt");
    const std::string script = ScriptText(markup);
    for (const InlineMarkup::Piece& piece : InlineMarkup::Read(script, TextColor::kYellow)) {
        switch (piece.kind) {
            case Text: ZqTalkRichText::Push(*text, piece.text, 12, piece.color, width); break;
            case Picture: text->AppendEmoticon(piece.text); break;
            case LineEnd: text->newLine(); break;
        }
    }
    text->layoutNow();

    auto* const view = ListView::create(kPromptPlace.size);
    view->setPosition(kPromptPlace.origin);
    view->setRowAlign(Align::Center);
    view->append(text);
    frame().add(view, 1);
}

void KuiGiveVN::AddTitle(std::string_view title) {
    AddCaption(frame(), kTitle)->Show(InlineMarkup::PlainText(ScriptText(title)));
}

void KuiGiveVN::AddButtons() {
    AddButton(WindowButton(kOk, [this] { okCallBackFunc(); }), kOkPlace);
    AddButton(WindowButton(kCancel, [this] { Cancel(); }), kCancelPlace);
}
