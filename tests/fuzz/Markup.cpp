// What other players and the server's scripts write, with its colours, pictures and item links, in each place that shows it.
//
// A piece is one text behind a byte that names the place: an index of `kPlaces`.

#include "base/text/EncodedText.h"
#include "base/text/LineLayout.h"
#include "base/text/RichTags.h"
#include "core/item/KItemSet.h"
#include "engine/app/Alert.h"
#include "game/ports/DialogPort.h"
#include "tests/fuzz/FuzzTarget.h"
#include "tests/ui/chat/ChatRig.h"
#include "ui/chat/ChatRow.h"
#include "ui/common/ScriptText.h"
#include "ui/common/ZqLegacyRichBitmapText.h"
#include "ui/dialog/QuestText.h"
#include "ui/item/ChatItemLink.h"
#include "widgets/CustomRichLabel.h"

namespace {

using engine::Node;
using namespace ServerTextNormalize;

// Shows arbitrary text in the chat, dialog, quest and label code that has to lay it out. The first
// byte of a piece picks a function from `kPlaces`, which gets the rest of the piece. A function
// may return a node, and `Run` then adds it to the scene; the others have done their work when
// they return null. One frame is stepped with all pieces of the input in place, then the nodes are
// removed and the item pool must be empty again. The windows get this empty function as their
// callback.
void StayOpen() {}

// --- The places. What one returns is shown for a frame ---------------------------------------------------------------

Node* Heard(ChatRig& rig, const std::string& text) {
    // The speaker's name is cut from the text as well: "Bo hi" is heard from "Bo". Without a space
    // the whole text is the name.
    rig.Hear(ChatRig::kWorld, text.substr(0, text.find(' ')), text);
    return nullptr;
}

Node* Whispered(ChatRig& rig, const std::string& text) {
    rig.Receive(practice::WhisperLine("Bo", text));
    return nullptr;
}

Node* Typed(ChatRig& rig, const std::string& text) {
    g_pChat->ParseCommand(text);
    // The encoder is told the limit, and the check below holds it to that. What it made is then
    // heard as if it had come back from the channel.
    const std::string wire = g_pChat->EncodeUtf8(text, kLongestOnChannel);
    if (wire.size() > kLongestOnChannel) Fail("a typed line is longer than its message has room for");
    return Heard(rig, wire);
}

Node* Linked(ChatRig&, const std::string& text) {
    // Text without an item link yields no item, and nothing opens.
    if (const auto item = ReadChatBody(text).item) item->OpenTooltip();
    return nullptr;
}

Node* Bubble(ChatRig&, const std::string& text) { return g_pChat->CreateBubble(TEncodeText(text), "Bo", {}); }

Node* News(ChatRig&, const std::string& text) {
    return g_ChatWindows.news({0, FilterTextColor(TEncodeText(text))}, NewsBar::A, StayOpen);
}

Node* Question(ChatRig&, const std::string& text) {
    // The same text serves as the question and as one of its answers, so both layouts meet it.
    return g_DialogWindows.question({TEncodeText(text), {text, "No"}}, nullptr, 0, StayOpen);
}

Node* Reward(ChatRig&, const std::string& text) {
    // The text also becomes part of a path, which tries the picture lookup with odd names.
    return g_DialogWindows.taskReward({TEncodeText(text), {text, "a/" + text, "b/close.spr"}}, StayOpen);
}

Node* Talk(ChatRig&, const std::string& text) {
    const KUiInformationParam pages[] = {{TEncodeText(text)}};
    return g_DialogWindows.talk(pages, StayOpen);
}

Node* QuestLog(ChatRig&, const std::string& text) {
    Node* const log = g_DialogWindows.taskLog(StayOpen);
    // A cast to a reference throws if the window is of another type, so a wrong window cannot go
    // unnoticed.
    dynamic_cast<TaskWindow&>(*log).addmsgInfo(TEncodeText(text), 0, 1);
    return log;
}

Node* Tracker(ChatRig&, const std::string& text) {
    Node* const tracker = g_DialogWindows.taskTracker(StayOpen);
    dynamic_cast<TaskTrackerWindow&>(*tracker).addmsgIntolist(TEncodeText(text), 1, 0);
    return tracker;
}

Node* Description(ChatRig&, const std::string& text) {
    return ZqLegacyRichBitmapText::create(QuestText(EncodedText(text)), 13, {200, 0}, {});
}

Node* Label(ChatRig&, const std::string& text) {
    return CustomRichLabel(ScriptText(text), "", 14, {200, 0}, {}, false);
}

/// As those who have a fixed number of bytes, columns or lines for it.
Node* Cut(ChatRig&, const std::string& text) {
    // Must outlive `encoded`, which is a view of its bytes.
    const EncodedText whole = TEncodeText(text);
    const std::string_view encoded = whole.bytes();
    // Between 1 and 20, by the length of the text: 45 bytes give 6 columns. The same input thus
    // meets the same width each time.
    const int columns = 1 + text.size() % 20;
    // The results of these calls are dropped. They run so that the checkers can watch them cut the
    // text.
    TGetEncodedTextLineCount(encoded, {.columns = columns});
    TGetEncodeStringLineHeadPos(encoded, 2, columns, 12);
    TGetLimitLenEncodedString(encoded, 12, columns, 32, 2);
    TGetLimitLenString(text, 32);
    TSplitEncodedString(encoded, 32, true);
    TRemoveCtrlInEncodedText(TFilterEncodedText(whole));
    // Whatever encoding the bytes are taken for, the outcome must be valid UTF-8.
    for (const auto encoding : {ZqSourceEncoding::Gbk, ZqSourceEncoding::Cp1258, ZqSourceEncoding::Tcvn3})
        if (!IsValidUtf8(DecodeZarvRichText(whole, encoding))) Fail("a decoded text is no UTF-8");
    return nullptr;
}

// The order is part of the input format. A saved input means another place once an entry is moved,
// so new ones belong at the end.
constexpr Node* (*kPlaces[])(ChatRig&, const std::string&) = {
    Heard, Whispered, Typed, Linked, Bubble, News, Question, Reward, Talk, QuestLog, Tracker, Description, Label, Cut};

// --- The target ------------------------------------------------------------------------------------------------------

void AddFiles(GameFolder& folder) {
    for (const std::string frame : {"spr/ui3/talk2", "spr/datau/main", "spr/datau/close", "ui/task/tasklistbox"})
        folder.AddLoose(frame + ".spr", TestSprite{460, 260}.Bytes());
    AddPicture(folder, "ui/textbg.png", 150, 32);
    // Four bytes for each of 200 x 100 pixels, 80,000 in all.
    const engine::Image panel{200, 100, engine::Bytes(4 * 200 * 100, 255)};
    folder.AddLoose(Gbk("ui/main/任务追踪底板_1.png"), engine::asText(engine::writePng(panel)));
    FillDialogPort();
}

std::string LinkTo(int item) {
    // The item lives in the pool just long enough to be written as a link. It must go again, since
    // `Run` fails when it finds one there.
    const std::string link = ChatItemLink(Item[item]);
    ItemSet.Remove(item);
    return link;
}

// One rig serves all runs, so each run has to leave the scene, the pool and the alerts as it found
// them.
class Markup : public FuzzTarget {
public:
    Markup() {
        m_rig.ActivateAll();
        m_rig.recording = false;
        // Layout still happens without painting, and the runs are faster for it.
        m_rig.stage.setPainting(false);
    }

    std::vector<Pieces> Seeds() override {
        // The same kinds of markup in several encodings, and chat lines with real item links,
        // which random changes would hardly hit upon.
        const std::string texts[] = {
            Tcvn3("Chào <color=red>bạn<color> (:2)<enter>đi <c=255,128,0>đâu</c><pic=1>? <link=there>"),
            "Được <c=#ff8000>thôi<c>\\n<bclr=blue>x<bclr> (:1|\\spr\\ui3\\secret.spr)",
            Gbk("<link=image[0,3]:\\spr\\ui3\\secret.spr>结束，对话<link><spr=3>"),
            "/Bo see " + LinkTo(ItemSet.AddCilentItem(TestItems::kBlade)),
            LinkTo(ItemSet.AddGold(TestItems::kGoldHelm)) + LinkTo(ItemSet.AddCilentItem(TestItems::kLifePotion)),
        };
        std::vector<Pieces> seeds;
        // Each text in each place: 14 places by 5 texts make 70 seeds of one piece.
        for (char place = 0; place < std::ssize(kPlaces); place++)
            for (const std::string& text : texts) seeds.push_back({place + text});
        return seeds;
    }
    std::vector<std::string> Words() override {
        // Openings and endings of tags stand apart, so that changes also make unclosed and wrongly
        // nested ones. The numbers include both ends of a 32-bit integer.
        return {"<",      ">",       "<c>",          "<c=",         "<color=", "</c>", "<bclr=",
                "<pic=",  "<enter>", "<link=",       "<item=",      "<spr=",   "(:",   ")",
                "|",      "\\n",     "\n",           ".spr",        "image[",  "]:",   "0x",
                "#",      "metal",   "2147483647",   "-2147483648", "-1",      ",",    "\2abc",
                "\6\1\1", "\7\3",    "\xEF\xBB\xBF", "ệ",           "，"};
    }
    size_t MostPieces() const override { return 4; }

    void Run(const Pieces& pieces) override {
        Node& scene = *engine::app().scene();
        // Whatever stands behind this count at the end was added during the run and is removed.
        const size_t before = scene.children().size();
        for (const std::string& piece : pieces) {
            // There is no byte to name a place.
            if (piece.empty()) continue;
            // The cast keeps bytes above 127 from becoming negative indices. Byte 200, for
            // example, gives 200 % 14 = 4, the bubble.
            if (Node* const node = kPlaces[uint8_t(piece[0]) % std::size(kPlaces)](m_rig, piece.substr(1)))
                scene.add(node, kAboveAll);
        }
        m_rig.stage.step(std::chrono::milliseconds(0));  // time stands still, or the silent server would be given up

        while (scene.children().size() > before) scene.children().back()->remove();
        if (ItemSet.GetCount() != 0) Fail("a link has left an item in the pool");
        // Alerts raised by this run would otherwise pile up over the following ones.
        engine::alerts().clear();
    }

private:
    static constexpr int kAboveAll = 100;

    ChatRig m_rig{AddFiles};
};

}  // namespace

std::unique_ptr<FuzzTarget> MakeFuzzTarget() { return std::make_unique<Markup>(); }
