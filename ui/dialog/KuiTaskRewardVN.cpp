#include "ui/dialog/KuiTaskRewardVN.h"

#include "base/data/KIniFile.h"
#include "base/file/Path.h"
#include "core/records/DialogRecords.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "engine/widget/Menu.h"
#include "ui/common/Captions.h"
#include "ui/common/InlineMarkup.h"
#include "ui/common/ScriptText.h"

#include <algorithm>

using namespace engine;

static constexpr std::string_view kFrame = "\\spr\\datau\\mainreward.spr", kOtherFrame = "\\spr\\datau\\main.spr",
                                  kClose = "\\spr\\datau\\close.spr", kPictureFolder = "\\spr\\datau\\",
                                  kPictureList = "\\ui\\picturelist.ini";
static constexpr Size kSize{433, 286}, kPictureSize{48, 48}, kLabelSize{65, 48};
static constexpr Vec2 kRewardPlaces[] = {{92, 69}, {213, 69}, {341, 69}}, kClosePlace{216.5f, 10};
static constexpr Caption kQuestion{.name = "reward question",
                                   .place = {216.5f, 190},
                                   .color = {255, 235, 128},
                                   .box = {377, 122},
                                   .vertical = VerticalAlign::Middle};
static constexpr Color kPressedTint{180, 180, 180};

// --- The answers -----------------------------------------------------------------------------------------------------

namespace ZqTaskReward {

struct Option {
    std::string_view label, picture;
};

static Option Split(std::string_view answer) {
    const size_t slash = answer.find('/');
    if (slash == answer.npos) return {{}, answer};
    return {answer.substr(0, slash), answer.substr(slash + 1)};
}

/// A picture is named by its path, or by its number in the list.
static std::string NamedPath(std::string_view picture) {
    constexpr size_t kMostDigits = 9;
    if (picture.size() > kMostDigits || !ExactNumber(picture)) return std::string(picture);
    KIniFile list;
    list.Load(kPictureList);
    return list.GetString("Picture", picture);
}

/// The named sprite, else the one with its file name in the window's own folder; empty when neither is there.
static std::string FindPicture(std::string_view picture) {
    const std::string named = NamedPath(picture), file = named.substr(named.find_last_of("\\/") + 1);
    for (const std::string& name : {named, file.find(".spr") == file.npos ? "" : std::string(kPictureFolder) + file})
        if (const auto path = g_GetOutsidePath(name); !name.empty() && path && SprPicture(*path)) return *path;
    return {};
}

}  // namespace ZqTaskReward

// --- The window ------------------------------------------------------------------------------------------------------

KuiTaskRewardVN* KuiTaskRewardVN::create(const KUiQuestionAndAnswer& question, OnClose onClose) {
    return make<KuiTaskRewardVN>(question, std::move(onClose));
}

bool KuiTaskRewardVN::init(const KUiQuestionAndAnswer& question, OnClose onClose) {
    if (question.answers.size() != std::size(kRewardPlaces)) return false;
    Node* picture = SprPicture(kFrame);
    if (!picture) picture = SprPicture(kOtherFrame);
    if (!GameWindow::init(picture, {.claims = Claims::Everything}, std::move(onClose))) return false;
    frame().setContentSize(kSize);
    FitSafeArea();

    AddCaption(frame(), kQuestion)->Show(InlineMarkup::PlainText(ScriptText(question.question)));
    for (int index = 0; index < std::ssize(kRewardPlaces); index++)
        AddButton(RewardButton(index, question.answers[index]), kRewardPlaces[index]);
    AddCloseButton(kClose, kClosePlace);
    return true;
}

void KuiTaskRewardVN::FitSafeArea() {
    constexpr float kMargins = 24;
    const Rect& area = screen().safe.size.width > 0 && screen().safe.size.height > 0 ? screen().safe : screen().visible;
    frame().setScale(
        std::min({(area.size.width - kMargins) / kSize.width, (area.size.height - kMargins) / kSize.height, 1.f}));
    PlaceFrame(area.center());
}

MenuItem* KuiTaskRewardVN::RewardButton(int index, std::string_view answer) {
    const auto [label, picture] = ZqTaskReward::Split(answer);
    Node *normal = nullptr, *pressed = nullptr;
    if (const std::string path = ZqTaskReward::FindPicture(picture); !path.empty()) {
        normal = SprPicture(path);
        pressed = SprPicture(path, 1);
        if (!pressed) (pressed = SprPicture(path))->setColor(kPressedTint);
        for (Node* const face : {normal, pressed}) face->setContentSize(kPictureSize);
    } else {
        normal = ZqLegacyBitmapText::CreateLabel(label.empty() ? std::to_string(index + 1) : std::string(label), 12,
                                                 kLabelSize, Align::Center, VerticalAlign::Middle);
    }
    auto* const button = MenuItem::create(normal, pressed, nullptr, [this, index](MenuItem&) { choose(index); });
    button->setName(label);
    return button;
}

void KuiTaskRewardVN::choose(int index) {
    if (IsClosed() || !g_pCoreShell) return;
    buttonCallBackFunc();  // first: a script of the client's own may open its next dialog at once
    g_pCoreShell->OperationRequest(OperationKind::SelectMenuOption{index});
}
