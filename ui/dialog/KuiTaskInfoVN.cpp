#include "ui/dialog/KuiTaskInfoVN.h"

#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/widget/Panel.h"
#include "scene/draw/Kgetinidata.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/common/RowList.h"
#include "ui/common/ZqLegacyRichBitmapText.h"
#include "ui/dialog/QuestText.h"

using namespace engine;

static constexpr std::string_view kFrame = "\\ui\\task\\tasklistbox.spr", kClose = "\\ui\\common\\btn_close_1.spr",
                                  kCategory = "\\ui\\common\\bg_btn_1.png",
                                  kCategoryPressed = "\\ui\\common\\bg_btn_2.png";
static constexpr Rect kIndexPlace{{20, 26}, {120, 232}}, kDetailsPlace{{153, 56}, {370, 204}};
static constexpr ButtonSkin kCategorySkin{.size = {100, 28}, .color = TextColor::kYellow, .nineSlice = true};
static constexpr ButtonSkin kQuestSkin{
    "ui/textbg_1.png", "ui/state/life_pk.png", {100, 16}, 12, TextColor::kWhite, true};
static constexpr float kLineWidth = 365;
static constexpr size_t kLongestLine = 1023;  // bytes
static constexpr int kQuestRowTag = 1;
static constexpr int kPathKeys = 512, kNoPath = -1;

KuiTaskInfoVN* KuiTaskInfoVN::create(OnClose onClose) { return make<KuiTaskInfoVN>(std::move(onClose)); }

bool KuiTaskInfoVN::init(OnClose onClose) {
    if (!GameWindow::init(SprPicture(kFrame), {.dragBy = DragBy::Frame}, std::move(onClose))) return false;
    if (g_pCoreShell) addDialogData();
    if (Node* const close = AddCloseButton(kClose, {frameSize().width / 2 - 9, 13})) close->setAnchor({0, 0});
    return true;
}

void KuiTaskInfoVN::addDialogData() {
    m_index = AddList("quests", kIndexPlace);
    m_index->OnTap([this](int row, Vec2) { selectedMainListItemEvent(row); });
    m_details = AddList("quest details", kDetailsPlace);
    m_details->OnTap([this](int row, Vec2) { selectedMsgListItemEvent(row); });
    AddTaskIndex();
}

RowList* KuiTaskInfoVN::AddList(std::string_view name, Rect place) {
    auto* const list = RowList::create(place.size);
    list->setPosition(place.origin);
    list->setRowAlign(Align::Center);
    frame().add(list, 1, name);
    return list;
}

// --- Categories and quests -------------------------------------------------------------------------------------------

static Button* IndexRow(const KTaskIndexNode& entry, int number, const ButtonSkin& skin) {
    Button* const row = CaptionedWidget(translate2(entry.name), skin);
    row->setName("TextButton");
    row->setNumber(number);
    return row;
}

void KuiTaskInfoVN::AddTaskIndex() {
    m_entries = ReadQuestIndex();
    Texture* const normal = _getinidata.getpicPath(kCategory);
    Texture* const pressed = _getinidata.getpicPath(kCategoryPressed);
    if (!normal || !pressed) return;
    for (int number = 0; number < std::ssize(m_entries); number++) {
        if (m_entries[number].taskId != KTaskIndexNode::kCategory) continue;
        Button* const row = IndexRow(m_entries[number], number, kCategorySkin);
        row->setTextures(normal, pressed, normal);
        m_index->append(row);
    }
    m_index->jumpToBottom();
}

void KuiTaskInfoVN::Unfold(int row) {
    Node& category = *m_index->row(row);
    const int first = int(category.number()), count = m_entries[first].count;
    int last = row;
    for (int k = 1; k <= count && first + k < std::ssize(m_entries); k++) {
        Button* const quest = IndexRow(m_entries[first + k], first + k, kQuestSkin);
        quest->setTag(kQuestRowTag);
        m_index->insert(++last, quest);
    }
    m_index->show(row, last);
    category.setMark(true);
}

/// Folds all categories.
void KuiTaskInfoVN::removeitems() {
    for (int row = m_index->count() - 1; row >= 0; row--) {
        m_index->row(row)->setMark(false);
        if (m_index->row(row)->tag() == kQuestRowTag) m_index->removeRow(row);
    }
}

void KuiTaskInfoVN::selectedMainListItemEvent(int row) {
    m_details->clear();
    const Node& button = *m_index->row(row);
    const KTaskIndexNode& entry = m_entries[button.number()];
    if (entry.taskId >= 1 && g_pCoreShell) g_pCoreShell->GetGameData(GameDataKind::TaskDetails{entry.taskId});
    if (entry.taskId != KTaskIndexNode::kCategory) return;
    if (entry.count < 1 || button.mark())
        removeitems();
    else
        Unfold(row);
}

// --- Details ---------------------------------------------------------------------------------------------------------

void KuiTaskInfoVN::addmsgInfo(const EncodedText& encoded, int hasTarget, int key) {
    if (!m_details) return;
    auto* const text = ZqLegacyRichBitmapText::create(QuestText(encoded).substr(0, kLongestLine), 12, {kLineWidth, 0},
                                                      TextColor::kYellow);
    auto* const row = Panel::create(text->contentSize());
    row->add(text, 2, "quest line");
    row->setTouch(hasTarget != 0);
    row->setNumber(hasTarget ? key : kNoPath);
    m_details->append(row);
    m_details->jumpToBottom();
}

void KuiTaskInfoVN::addmsgBtnInfo(const KTaskPathInfo& path) {
    if (!m_details) return;
    if (path.key >= 0 && path.key < kPathKeys)
        m_paths[path.key] = path;
    else
        RefuseInBox("Task_Data_Error");
}

void KuiTaskInfoVN::selectedMsgListItemEvent(int row) {
    const auto found = m_paths.find(int(m_details->row(row)->number()));
    if (found == m_paths.end() || found->second.mapId < 1 || !g_pCoreShell) return;
    const KTaskPathInfo& path = found->second;
    g_pCoreShell->OperationRequest(OperationKind::GotoMapPosition{path.mapId, path.x, path.y});
}
