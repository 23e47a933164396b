/*
 * Turns one page section of the layout into nodes. Build first gathers the controls of the modules
 * that are shown, each with its place and its disabled state worked out, and only then creates the
 * page node and passes the visible controls to Add. The nodes in m_page and m_buttons belong to
 * the latest page built.
 */
#include "ui/assistant/PageBuilder.h"

#include "ui/assistant/AutoTags.h"
#include "ui/assistant/Toggles.h"

using namespace engine;

static bool IsModuleShown(const AutoSection& module, bool detailView) {
    // Without SupportView the value is -1 and the module is in both views; 0 keeps it to the main
    // view, 1 to the details.
    const int view = module.Int("SupportView", -1);
    return module.Int("Visible") && module.Int("Enabled") && (view < 0 || view == int{detailView});
}

static Vec2 PlaceIn(const AutoSection& module, const AutoSection& control) {
    const Vec2 offset = module.Point("OffsetX", "OffsetY");
    // Free placement needs only the offset and X, Y. In a "Rows" module, Row 2 with RowHeight 30
    // and RowGap 4 lies 2 * 34 = 68 below the top padding; y grows upwards, hence the minus signs.
    if (module.Text("Layout") != "Rows" || !control.Has("Row")) return offset + control.Point("X", "Y");
    const float pitch = module.Float("RowHeight") + module.Float("RowGap");
    const Vec2 cell{module.Float("PaddingLeft") + control.Float("ColumnX"),
                    -module.Float("PaddingTop") - pitch * static_cast<float>(control.Int("Row"))};
    return module.Point("OriginX", "OriginY") + offset + cell + control.Point("CellOffsetX", "CellOffsetY");
}

static bool AutoLayoutIsControlDisabled(const AutoSection& control) {
    // A key that no toggle has becomes id 0, which reads as off, so the control is disabled. Build
    // asks once, so a later switch shows only on a page built anew.
    return control.Int("Disabled") ||
           (control.HasText("EnabledWhen") && !ruAutoToggleState(ZqRuAutoToggleIdForKey(control.Text("EnabledWhen"))));
}

Node* PageBuilder::Build(const AutoSection& page, bool detailView) {
    // All are counted before the first is made: no edit box of a page that is given up may stay bound.
    std::vector<Control> controls;
    for (int number = 0; number < page.Int("ModuleCount"); number++) {
        const AutoSection module = *page.Indexed("Module", number);
        if (!IsModuleShown(module, detailView)) continue;
        for (int index = 0; index < module.Int("ControlCount"); index++) {
            const AutoSection control = *module.Indexed("Control", index);
            controls.push_back({control, PlaceIn(module, control), AutoLayoutIsControlDisabled(control)});
        }
    }
    // Invisible controls count too: 256 pass, 257 give null.
    if (controls.size() > kMostControls) return nullptr;

    m_page = Node::create();
    m_page->setContentSize(kAutoPanelSize);
    m_page->setName(page.name() + (detailView ? ":details" : ":main"));
    m_page->add(m_buttons = Node::create(), 2, AutoTag::Controls);
    for (const Control& control : controls)
        if (control.Int("Visible")) Add(control);
    return m_page;
}
