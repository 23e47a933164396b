#include "ui/dialog/Kuitasktrace.h"

#include "base/ClientState.h"
#include "base/common/Formatter.h"
#include "base/text/Literals.h"
#include "core/item/KItemList.h"
#include "core/shell/KCoreShell.h"
#include "engine/app/App.h"
#include "engine/widget/ListView.h"
#include "engine/widget/RichText.h"
#include "scene/draw/Kgetinidata.h"
#include "ui/common/InlineMarkup.h"
#include "ui/common/InlinePicture.h"
#include "ui/dialog/QuestText.h"

using namespace engine;

static const std::string kFrame = Gbk("\\ui\\main\\任务追踪底板_1.png");
static constexpr float kTitleHeight = 25;
static constexpr int kMostLines = 80;
static constexpr std::chrono::milliseconds kTimeOfAFrame{100};

Kuitasktrace* Kuitasktrace::create(OnClose onClose) { return make<Kuitasktrace>(std::move(onClose)); }

bool Kuitasktrace::init(OnClose onClose) {
    if (!GameWindow::init(Sprite::create(_getinidata.getpicPath(kFrame)),
                          {.dragBy = DragBy::Frame, .returnsHome = false}, std::move(onClose)))
        return false;
    frame().setName("quest tracker");
    frame().setAnchor({0, 0});
    PlaceFrame({screen().visible.left() + 10, screen().visible.center().y + 30});
    if (g_pCoreShell) addDialogData();
    return true;
}

void Kuitasktrace::addDialogData() {
    m_lines = ListView::create({frameSize().width, frameSize().height - kTitleHeight});
    m_lines->setPosition(5, 1);
    frame().add(m_lines, 1, "tracked lines");
}

// --- Lines -----------------------------------------------------------------------------------------------------------

static void AddMovingEmoticon(RichText& line, std::string_view name) {
    const std::string path = InlinePicture::EmoticonPath(name);
    int count = 0;
    if (path.empty() || !_getinidata.findinidata_new(path, &count)) return;
    std::vector<Frame> frames;
    for (int frame = 0; frame < count; frame++) frames.push_back({SprFrame(path, frame)});
    line.addPicture(frames, kTimeOfAFrame);
}

void Kuitasktrace::addmsgIntolist(const EncodedText& encoded, int /*questNumber*/, int /*flag*/) {
    using enum InlineMarkup::Piece::Kind;
    if (!m_lines) return;
    auto* const line = RichText::create(frameSize().width - 5);
    line->setRowGap(2);
    line->setTouch(true);
    const std::string text = QuestText(encoded);
    for (const InlineMarkup::Piece& piece : InlineMarkup::Read(text)) {
        switch (piece.kind) {
            case Text: line->addText(translate(piece.text), _language_FontPath, _FontSize, piece.color); break;
            case Picture: AddMovingEmoticon(*line, piece.text); break;
            case LineEnd: line->newLine(); break;
        }
    }
    line->layoutNow();
    if (m_lines->count() >= kMostLines) m_lines->removeRow(0);
    m_lines->append(line);
    m_lines->jumpToBottom();
}

// --- Traced quests ---------------------------------------------------------------------------------------------------

int Kuitasktrace::checkTaskNo(int valueId) const {
    for (const auto& [number, quest] : m_traced)
        if (std::ranges::count(quest.valueIds, valueId)) return number;
    return 0;
}

void Kuitasktrace::upTaskdata(int valueId) {
    if (const int quest = checkTaskNo(valueId))
        KItemList::ClientShowMsg(FormatText("--updata--:%d %d", quest, valueId));
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void Kuitasktrace::Clear() {
    if (m_lines) m_lines->clear();
}
