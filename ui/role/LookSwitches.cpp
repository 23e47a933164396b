/*
 * Puts two check boxes on a sheet and keeps them in line with the state held by
 * ZqExtensionFeatures. The tag given to a box is its link back to the piece, both when it is
 * synced and when it is touched. AddTo() must come before the first sync, which walks the boxes
 * stored there.
 */
#include "ui/role/LookSwitches.h"

#include "core/feature/ZqExtensionFeatures.h"
#include "ui/common/Buttons.h"

using namespace engine;
using namespace ZqExtensionFeatures;

static constexpr std::string_view kSprite = "ui\\common\\check_box_3.spr";
static constexpr int kMaskTag = 19019, kMantleTag = 19020;
static constexpr float kScale = 0.95f;

static Visual VisualOf(int tag) { return tag == kMantleTag ? Visual::Mantle : Visual::Mask; }
static Vec2 Beside(Rect box) { return {box.right() + 22, box.center().y}; }

void LookSwitches::AddTo(Node& controls, Rect maskBox, Rect mantleBox) {
    Add(controls, kMaskTag, "role-mask-check", Beside(maskBox) + Vec2{0, 2.5f});
    Add(controls, kMantleTag, "role-mantle-check", Beside(mantleBox));
}

void LookSwitches::Add(Node& controls, int tag, const char* name, Vec2 middle) {
    CheckBox* const box =
        SprCheckBox(kSprite, false, [this, tag](bool checked) { CheckBoxCallBackFunc(tag, checked); }, {.disabled = 2});
    // A missing box is not stored, so the sync loop needs no null test.
    if (!box) return;
    box->setTag(tag);
    box->setScale(kScale);
    box->setPosition(middle);
    controls.add(box, 0, name);
    m_boxes.push_back(box);
}

void LookSwitches::SyncVisualCheckBoxes() {
    for (CheckBox* const box : m_boxes) {
        const Visual visual = VisualOf(box->tag());
        const bool worn = HasVisualEquipment(visual);
        box->setSelected(worn && !VisualHidden(visual));
        box->setEnabled(worn && !VisualPending(visual));
    }
}

void LookSwitches::CheckBoxCallBackFunc(int tag, bool checked) {
    // Checked means shown, hence the negation. The sync then replaces the state that the touch
    // gave the box with the recorded one.
    RequestVisualHidden(VisualOf(tag), !checked);
    SyncVisualCheckBoxes();
}
