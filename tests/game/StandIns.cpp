#include "tests/game/StandIns.h"

#include "base/text/ServerTextNormalize.h"
#include "base/text/ZqTextEncoding.h"
#include "core/changes/CoreDataChanged.h"
#include "engine/widget/ListView.h"
#include "game/chat/ChatPanel.h"
#include "game/chat/ItemLink.h"
#include "game/chat/PendingRequests.h"
#include "game/ports/AssistantWindowPort.h"
#include "game/ports/DialogPort.h"
#include "game/ports/ItemPort.h"
#include "game/ports/RolePort.h"
#include "game/ports/StoragePort.h"
#include "game/ports/TradePort.h"
#include "game/skills/KuiMyMenu.h"
#include "game/skills/SkillButtons.h"
#include "game/windows/WindowKinds.h"
#include "game/windows/WindowRegistry.h"
#include "widgets/MessageBox.h"

#include <algorithm>

using engine::Node;

// --- Arguments in a few words ---

namespace {

std::string Word(std::string_view text) {
    return ServerTextNormalize::IsValidUtf8(text) ? std::string(text) : ZqTextEncoding::Tcvn3ToUtf8(text);
}
template <class T>
requires std::is_arithmetic_v<T> || std::is_enum_v<T> std::string Word(T number) {
    return std::to_string(static_cast<int64_t>(number));
}
template <class T>
std::string Word(std::span<const T> rows) {
    return Word(rows.size()) + " rows";
}
std::string Word(const EncodedText& text) { return std::string(text.bytes()); }
std::string Word(const Node& node) { return node.name(); }
std::string Word(engine::Vec2 point) { return Word(point.x) + "/" + Word(point.y); }
std::string Word(engine::Size size) { return Word(size.width) + "x" + Word(size.height); }
std::string Word(const KUiObjAtRegion& item) { return "#" + Word(item.obj.id); }
std::string Word(const KUiPlayerItem& player) { return player.name + "#" + Word(player.id); }
std::string Word(const KUiPlayerTeam& team) { return Word(team.size); }
std::string Word(const KUiQuestionAndAnswer& dialog) { return Word(dialog.question); }
std::string Word(const KUiNpcSpr& portrait) { return portrait.path; }
std::string Word(const KUiJinDuTiaoInfo& info) { return info.title; }
std::string Word(const KNewsMessage& news) { return Word(news.text); }
std::string Word(const PLAYER_GIVEUI& give) { return give.title; }
std::string Word(const BuySellInfo& offer) { return Word(offer.tabCount) + " tabs"; }
template <class T>
std::string Word(T* record) {
    return record ? Word(*record) : "-";
}

std::string Joined(std::initializer_list<std::string> words, std::string_view between) {
    std::string joined;
    for (const std::string& word : words) joined.append(&word == words.begin() ? "" : between).append(word);
    return joined;
}
std::string Word(const NotifyMessage& m) {
    return Joined({Word(m.text), Word(m.kind), Word(m.value), Word(m.name)}, "|");
}
std::string Word(const ChatListLine& l) {
    const std::string words = Joined({Word(l.head), Word(l.text)}, "|");
    return l.kind == ChatListLine::kSystem ? words : Joined({words, Word(l.kind), Word(l.own), Word(l.partner)}, "|");
}
std::string Word(const InputRequest& r) {
    return Joined({r.title, Word(r.minimum), Word(r.maximum), r.textA, r.textB, Word(r.kind), r.initial, Word(r.mode)},
                  "|");
}

constexpr std::string_view kTitles[] = {"CH_NEARBY", "CH_TEAM",   "CH_WORLD", "CH_FACTION",
                                        "CH_TONG",   "CH_SYSTEM", "CH_CITY",  "CH_GM"};

}  // namespace

void StandInRig::Note(std::string_view what, const auto&... arguments) {
    m_told.append(m_told.empty() ? "" : " ").append(what).append("(" + Joined({Word(arguments)...}, ",") + ")");
}

// --- The stand-ins ---

// clang-format off
class StandInRig::Window : public engine::Layer, public MovableWindow, public BagWindow, public PartnerBagWindow,
    public QuickUseBarWindow, public RoleWindow, public SkillWindow, public GiveWindow, public TaskWindow,
    public TaskTrackerWindow, public ActivityWindow, public TreasureShopWindow, public StallViewWindow,
    public OwnStallWindow, public TradeWindow, public StoreBoxWindow, public FoundryWindow, public TeamWindow,
    public TongWindow, public AutoPlayWindow, public ChatPadWindow, public ChatListWindow, public NewsWindow {
public:
    using Item = const KUiObjAtRegion&;
    using Text = std::string_view;

    StandInRig* rig = nullptr;
    OnClose onClose;

    void setCanMove(bool can) override { Note("setCanMove", can); }

    void UpdateData() override { Note("UpdateData"); }
    void UpdateItem(Item item, bool added) override { Note("UpdateItem", item, added); }
    void UpdateHeldItem(const KUiObjAtContRegion& item, bool held) override { Note("UpdateHeldItem", item, held); }
    void UpdateItemStack(int item, int count) override { Note("UpdateItemStack", item, count); }
    void UpdateItemOrDer(Item item, bool locked) override { Note("UpdateItemOrDer", item, locked); }
    void clearContextItemAction() override { Note("clearContextItemAction"); }
    void PlaceBesideInventory(Node* bag) override { Note("PlaceBesideInventory", bag); }
    void UpdateExtensionItem(Item item, bool added) override { Note("UpdateExtensionItem", item, added); }
    void UpdateImmediaItem(int column, const KUiObjRef& item) override { Note("UpdateImmediaItem", column, item.id); }
    void UpdateShortcut(int slot) override { Note("UpdateShortcut", slot); }
    void TempUpdataImmediacy() override { Note("TempUpdataImmediacy"); }
    void clearItemData() override { Note("clearItemData"); }
    bool CheckImmediacyBox(ItemGenre genre, int detail, int particular) const override {
        return rig->Note("bar.CheckImmediacyBox", genre, detail, particular), rig->accepts;
    }

    void RefreshAllEquips() override { Note("RefreshAllEquips"); }
    void UpdateSkill(const KUiSkillData& skill, int at) override { Note("UpdateSkill", skill.obj.id, at); }

    void UpdateGiveItem(Item item, bool added) override { Note("UpdateGiveItem", item, added); }
    void recoverGiveItemsToInventory() override { Note("recoverGiveItemsToInventory"); }
    void addmsgInfo(const EncodedText& text, int line, int task) override { Note("addmsgInfo", text, line, task); }
    void addmsgBtnInfo(const KTaskPathInfo& path) override { Note("addmsgBtnInfo", path.mapId); }
    void setCurVisible(bool visible) override { Note("setCurVisible", visible); }
    void addmsgIntolist(const EncodedText& text, int task, int line) override { Note("addmsgIntolist", text, task, line); }
    void upTaskdata(int value) override { Note("upTaskdata", value); }
    void showRankPage() override { Note("showRankPage"); }
    void showTongKimRankPage() override { Note("showTongKimRankPage"); }
    void NewIndexArrive(std::span<const KRankIndex> rows) override { Note("NewIndexArrive", rows); }
    void NewRankArrive(int ladder, std::span<const KRankMessage> rows) override { Note("NewRankArrive", ladder, rows); }

    void GoodsArrived() override { Note("GoodsArrived"); }
    void UpdateItem() override { Note("UpdateItem"); }
    void RefreshTypedSeller(const KUiPlayerItem& seller) override { Note("RefreshTypedSeller", seller); }
    void UpdateTarGiveItem(Item item, bool added) override { Note("UpdateTarGiveItem", item, added); }
    void UpdateTradeOperData() override { Note("UpdateTradeOperData"); }
    void ClosePad() override { Note("ClosePad"); }

    void UpdateItem(const KUiObjAtRegion* item, bool added) override { Note("UpdateItem", item, added); }
    void UpdateExItem(Item item, bool added, ItemContainerKind box) override { Note("UpdateExItem", item, added, box); }
    bool getPadCondition(int item, bool tell) override { return Note("getPadCondition", item, tell), rig->accepts; }
    int getPadTargetSlot(int, bool) override { return rig->accepts ? 3 : -1; }
    void UpdateCurComItem(Item item, bool added) override { Note("UpdateCurComItem", item, added); }
    void ForceClearFoundryItems() override { Note("ForceClearFoundryItems"); }
    bool OnFoundryResult(int type, uint32_t, int code) override { return Note("OnFoundryResult", type, code), rig->accepts; }

    void UpdateData(const KUiPlayerTeam* team) override { Note("UpdateData", team); }
    void UpdateInfo(const KClientTongInfo& info) override { Note("UpdateInfo", info.name); }
    void UpdateMemberList(int start, std::span<const KTongMemberItem> rows, TongFigure figure, int sort) override {
        Note("UpdateMemberList", start, rows, figure, sort);
    }
    void RefeshTongInfo() override { Note("RefeshTongInfo"); }
    void UpdateTongAnnounce(Text text) override { Note("UpdateTongAnnounce", text); }
    void UpdateMemberPower(uint32_t member, const TongRightFlags&) override { Note("UpdateMemberPower", member); }
    void UpdatePlayerPower(const TongRightFlags&) override { Note("UpdatePlayerPower"); }

    void syncAutoStateFromCore() override { Note("syncAutoStateFromCore"); }
    void commitAutoDraftToCore(bool save) override { Note("commitAutoDraftToCore", save); }
    void _removeDelegate(bool touches) override { Note("_removeDelegate", touches); }

    void AddMessage(const KNewsMessage& news) override { Note("AddMessage", news); }
    void addmsg(const ChatListLine& line) override { Note("addmsg", line); }
    void NewChannelMessageArrival(uint32_t id, const ChannelSpeaker& speaker, Text text) override {
        Note("NewChannelMessageArrival", id, speaker.name, text);
    }
    void ShowPrivateMessage(const ChatListLine& line) override { Note("ShowPrivateMessage", line); }
    void setIuPitText(Text text) override { Note("setIuPitText", text); }
    bool setIuPitText_(Text text) override { return Note("setIuPitText_", text), rig->accepts; }

    // --- The chat window's channels and its queue ---
    void QueryAllChannel() override { Note("QueryAllChannel"); }
    int EnsureActivateChannel(Text title) override { return Note("EnsureActivateChannel", title), -1; }
    void CheckChannel(int index, bool on) override { Note("CheckChannel", index, on); }
    int GetChannelCount() const override { return int(rig->channels.size()); }
    int GetChannelIndex(uint32_t id) const override { return IndexOf(rig->channels, id, &Channel::id); }
    uint32_t GetChannelID(int index) const override { return At(index).id; }
    ChannelResource GetChannelResourceIndex(int index) const override {
        return ChannelResource(IndexOf(kTitles, At(index).title, std::identity()));
    }
    bool IsChannelType(int index, SelfChannel type) const override {
        return At(index).title == (type == SelfChannel::GM ? "CH_GM" : "CH_NEARBY");
    }
    int PushChannelData(uint32_t id, Text text) override {
        m_queue.push_back({id, At(GetChannelIndex(id)).costKind, std::string(text)});
        return 0;
    }
    std::optional<QueuedChatLine> GetChannelData() const override {
        return m_queue.empty() ? std::nullopt : std::optional(m_queue.front());
    }
    void PopChannelData(uint32_t) override { m_queue.pop_front(); }
    // clang-format on

    static int IndexOf(const auto& rows, const auto& key, auto field) {
        const auto found = std::ranges::find(rows, key, field);
        return found == std::end(rows) ? -1 : int(found - std::begin(rows));
    }

private:
    void Note(std::string_view what, const auto&... arguments) {
        rig->Note(name() + "." + std::string(what), arguments...);
    }
    Channel At(int index) const {
        return index >= 0 && index < GetChannelCount() ? rig->channels[size_t(index)] : Channel{"", kNoChannelId};
    }

    std::deque<QueuedChatLine> m_queue;
};

struct StandInRig::Chat : ChatPort {
    using Text = std::string_view;
    StandInRig* rig = nullptr;

    void QueryAllChannel() override { rig->Note("QueryAllChannel"); }
    int GetChannelIndex(Text title) const override { return Window::IndexOf(rig->channels, title, &Channel::title); }
    std::string ReplaceSpecialName(Text name) const override { return std::string(name == "w" ? "CH_WORLD" : name); }

    std::optional<Whisper> ParseCommand(Text line) const override {
        const size_t end = line.find(" : ");
        if (end == line.npos) return {};
        return Whisper{std::string(line.substr(1, end - 1)), std::string(line.substr(end + 3))};
    }
    std::string MakeInputPrefix(Text name) const override { return "/" + std::string(name) + " : "; }
    std::string EncodeUtf8(Text typed, size_t limit) const override {
        return std::string(rig->accepts ? typed.substr(0, limit) : "");
    }
    void OnSendChannelMessage(uint32_t id, Text text) override { rig->world().chat().pad().PushChannelData(id, text); }
    void OnDirectSendChannelMessage(const QueuedChatLine& line) override {
        rig->Note("send", line.channelId, line.text);
    }
    void OnSendSomeoneMessage(Text name, Text text) override { rig->Note("whisper", name, text); }
    int AddRecentPlayer(Text) override { return 7; }

    void addmsgmain(const ChatListLine& line, int width) override { rig->Note("addmsgmain", line, width); }
    void addchatmsgmain(const ChatListLine& line, engine::ListView& list) override {
        rig->Note("addchatmsgmain", line, list.tag());
    }
};

/// Fits every maker.
struct StandInMaker {
    StandInRig* rig;
    std::string name;

    Node* operator()(const auto&... arguments) const {
        if (rig->failing == name) return nullptr;
        auto* const window = engine::make<StandInRig::Window>();
        window->rig = rig;
        window->setName(name);
        std::string words;
        (Take(*window, words, arguments), ...);
        rig->Note(name, words);
        return window;
    }

    static void Take(StandInRig::Window& window, std::string&, const OnClose& onClose) { window.onClose = onClose; }
    static void Take(StandInRig::Window& window, std::string&, const std::function<void(int)>& onChoice) {
        window.onClose = [onChoice] { onChoice(7); };
    }
    static void Take(StandInRig::Window&, std::string& words, const auto& argument) {
        words.append(words.empty() ? "" : ",").append(Word(argument));
    }
};

void StandInRig::FillMakers() {
    const auto a = [this](const char* name) { return StandInMaker{this, name}; };
    g_ItemWindows = {a("bag"), a("partnerBag"), a("bar"), a("gridBag"), a("listBag"), a("linkTooltip")};
    g_RoleWindows = {a("sheet"),          a("viewedPlayer"), a("skillWindow"),   a("worldMap"),      a("huntingGuide"),
                     a("settingsWindow"), a("progressBar"),  a("leftSkillSort"), a("rightSkillSort")};
    g_ChatWindows = {a("pad"), a("list"), a("facePicker"), a("news")};
    g_DialogWindows = {a("question"), a("taskReward"), a("talk"),    a("scriptInput"),   a("input"),
                       a("give"),     a("taskLog"),    a("tracker"), a("activityGuide"), a("battleReport")};
    g_TradeWindows = {a("npcShop"), a("treasureShop"), a("stallView"), a("trade"), a("marketplace")};
    g_TradeWindows.ownStall = a("ownStall");
    g_StorageWindows = {a("storeBox"),       a("foundry"),  a("gridPartnerBag"),
                        a("listPartnerBag"), a("crafting"), a("forging")};
    g_SocialWindows = {a("request"), a("actionMenu"),  a("pkSwitch"), a("friends"),
                       a("party"),   a("teamPreview"), a("tong"),     a("tongCreateSheet")};
    g_AssistantWindows = {a("autoPlay")};
}

// --- The rig ---

StandInRig::StandInRig(const std::function<void(GameFolder&)>& addFiles) : GameRig(addFiles) {
    Plug<Chat>(g_pChat).rig = this;
    FillMakers();
    Play({.fightStance = false});
    Told();
}

StandInRig::~StandInRig() {
    stage.show(engine::Scene::create());  // the stand-ins go while they can still be heard
    g_ItemWindows = {};
    g_RoleWindows = {};
    g_ChatWindows = {};
    g_DialogWindows = {};
    g_TradeWindows = {};
    g_StorageWindows = {};
    g_SocialWindows = {};
    g_AssistantWindows = {};
    nlinkItemData.clear();
}

void StandInRig::Raise(const CoreChange& change) { l_pDataChangedNotifyFunc->CoreDataChanged(change); }

void StandInRig::PressClose(std::string_view name) {
    auto* const window = dynamic_cast<Window*>(stage.find(name));
    if (!window) return Note("missing", name);
    window->onClose();
}

static bool IsStanding(const Node& node) {
    return node.name() == "bar" || node.name() == "tracker" || node.name() == "pad";
}

void StandInRig::Reset() {
    const std::vector<Node*> children(world().children().begin(), world().children().end());
    for (Node* const child : children)
        if (dynamic_cast<KuiWarnInfo*>(child) || (dynamic_cast<Window*>(child) && !IsStanding(*child))) child->remove();
    world().windows().Remove(WorldWindowTag::Options);
    world().chat().ShowPad(false);
    if (world().chat().IsListShown()) world().chat().hidechatCallback();
    world().requests().Clear();
    failing.clear();
    accepts = true;
    Forget();
    Told();
}

std::string StandInRig::Told() { return std::exchange(m_told, {}); }

std::string StandInRig::Shown() const {
    std::string shown;
    for (const Node* const child : world().children()) {
        const bool isBox = dynamic_cast<const KuiWarnInfo*>(child);
        const bool isNew = !IsStanding(*child) || (child->name() == "pad" && child->isVisible());
        if (isBox || (dynamic_cast<const Window*>(child) && isNew))
            shown +=
                (isBox ? "box" : child->name()) + ":" + (child->z() == kMarketplaceZ ? "top" : Word(child->z())) + " ";
    }
    if (nOpenUiState() != OpenUiState::None) shown += "state " + Word(nOpenUiState()) + " ";
    if (!dynamic_cast<engine::Menu&>(*stage.find("top_bar_1")).isEnabled()) shown += "no menus ";
    if (!world().skills().menu().takesTouches()) shown += "no skills ";
    if (!shown.empty()) shown.pop_back();
    return shown;
}
