#include "ui/social/KuiTongCreateSheetVN.h"

#include "base/text/ZqTextEncoding.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/TongOperationKind.h"
#include "engine/widget/EditBox.h"
#include "ui/common/Captions.h"

using namespace engine;

static constexpr std::string_view kFrame = "\\ui\\tong\\tongcreate\\bg.spr";
static constexpr std::string_view kConfirm = "\\ui\\tong\\common\\btn_confirm.spr",
                                  kCancel = "\\ui\\tong\\common\\btn_cancel.spr";
static constexpr ChoiceRow::Choice kCamps[] = {
    {"\\ui\\tong\\common\\bt_cam1.spr", 1},
    {"\\ui\\tong\\common\\bt_cam3.spr", 3},
    {"\\ui\\tong\\common\\bt_cam2.spr", 2},
};
static constexpr std::string_view kCampKeys[] = {"TONG_CAMP_JUSTICE", "TONG_CAMP_EVIL", "TONG_CAMP_NEUTRAL"};
static constexpr Vec2 kCampsCorner{83, 67}, kAnswersCorner{4, 4};
static constexpr size_t kShortestName = 8, kLongestName = 16;

KuiTongCreateSheetVN* KuiTongCreateSheetVN::create(OnClose onClose) {
    return make<KuiTongCreateSheetVN>(std::move(onClose));
}

bool KuiTongCreateSheetVN::init(OnClose onClose) {
    if (!SmallDialog::init(kFrame, std::move(onClose))) return false;
    if (g_pCoreShell) addDialogData();
    AddCamps();
    const Node* const cancel = SprPicture(kCancel);
    const Node* const sample = cancel ? cancel : SprPicture(kConfirm);
    const Size button = sample ? sample->contentSize() : Size{};
    AddAnswerRow(kAnswersCorner + Vec2{button.width, button.height / 2}, 0, {kConfirm, kCancel, false});
    return true;
}

void KuiTongCreateSheetVN::addDialogData() {
    const float top = frameSize().height;
    m_description = AddCaption(frame(), {.name = "description",
                                         .place = {20, top - 102},
                                         .size = 12,
                                         .color = TextColor::kYellow,
                                         .text = KeyText("TONG_CAMP_DESC"),
                                         .anchor = Caption::kLowerLeft});
    m_name = AddField({.name = "guild_name",
                       .middle = {130, top - 40},
                       .size = {80, 20},
                       .longest = 64,
                       .placeholderKey = "TONG_PLACE_HOLDER"});
    m_camps.OnChoose([this](int camp) { m_description->Show(KeyText(kCampKeys[camp - 1])); });
}

void KuiTongCreateSheetVN::AddCamps() {
    std::vector<MenuItem*> buttons = m_camps.Make(kCamps);
    std::erase(buttons, nullptr);
    if (buttons.empty()) return;
    Vec2 middle = kCampsCorner + Vec2{0, buttons.front()->contentSize().height / 2};
    for (const MenuItem* button : buttons) middle.x += button->contentSize().width / 2;
    AddRow(buttons, middle, 1);
}

bool KuiTongCreateSheetVN::Confirm() {
    if (!m_name || !g_pCoreShell) return false;
    const std::string name = ZqTextEncoding::Utf8ToTcvn3(m_name->text());  // one byte a letter
    if (name.size() < kShortestName || name.size() > kLongestName) return RefuseInBox("G_TEXT_TONGNAME_ERROR", true);
    if (const auto camp = m_camps.Chosen()) return g_pCoreShell->TongOperation(TongOperationKind::Create{*camp, name});
    m_description->Show(KeyText("TONG_INVALID_CAMP"));
    return false;
}
