// Nothing calls these yet.

#include "widgets/ComboBox.h"

#include "engine/app/App.h"
#include "engine/node/NineSlice.h"
#include "engine/widget/Panel.h"
#include "scene/text/LegacyBitmapLabel.h"
#include "widgets/MyTableView.h"

#include <algorithm>

using namespace engine;

// Returns null and adds nothing if the picture cannot be loaded. The inset is the border kept
// unstretched on each side: 8 in a picture of 40 by 30 leaves a middle of 24 by 14.
static Node* AddStretched(Node& parent, std::string_view file, std::optional<float> inset, const Rect& place, int z) {
    Texture* picture = textures().load(file);
    if (!picture) return nullptr;
    std::optional<Rect> middle;
    if (inset) middle = {{*inset, *inset}, {picture->size().width - 2 * *inset, picture->size().height - 2 * *inset}};
    Node* node = NineSlice::create(picture, middle);
    node->setContentSize(place.size);
    node->setPosition(place.center());
    parent.add(node, z);
    return node;
}

ComboBox* ComboBox::create(std::string_view text, const ComboBoxLook& look) { return make<ComboBox>(text, look); }

bool ComboBox::init(std::string_view text, const ComboBoxLook& look) {
    if (!Widget::init()) return false;
    m_look = look;
    m_label = ZqLegacyBitmapText::CreateLabel(text, float(look.fontSize));
    const auto [width, height] = m_label->contentSize();
    m_label->setPosition(width / 2, height / 2);
    add(m_label, 1);

    // A square as high as the text, 3 to its right: a text of 50 by 20 puts it from 53 to 73, and
    // the whole control is 73 wide.
    const Rect button{{width + 3, 0}, {height, height}};
    m_normal = AddStretched(*this, look.buttonNormal, look.inset, button, 1);
    m_pressed = AddStretched(*this, look.buttonPressed, look.inset, button, 1);
    if (m_pressed) m_pressed->setVisible(false);

    setAnchor({0.5f, 0.5f});
    setContentSize({button.right(), height});
    // Comes after the size is set, which it fills; its z of 0 keeps it beneath label and button.
    AddStretched(*this, look.background, {}, {{}, contentSize()}, 0);
    return true;
}

const std::string& ComboBox::getLabel() const { return m_label->text(); }
void ComboBox::setLabel(std::string_view text) { m_label->setText(text); }

void ComboBox::setComboBoxDataFromContinuousInt(int from, int to, int step) {
    // Counts in 64 bits, so a step past the largest int ends the loop instead of overflowing. 1 to
    // 10 by 4 appends 1, 5 and 9; a step of 0 or less appends nothing.
    for (int64_t value = from; step > 0 && value <= to; value += step) m_list.push_back(std::to_string(value));
}

void ComboBox::setComboBoxDataFromContinuousFloat(float from, float to, float step) {
    for (float value = from; step > 0 && value <= to; value += step) {
        m_list.push_back(std::to_string(value));
        // From 16777216 on, for instance, adding 1 to a float changes nothing, and the loop would
        // never end.
        if (value + step == value) break;  // too small a step for so large a number
    }
}

void ComboBox::touched(TouchPhase, const Touch&) {
    // Without a pressed picture the normal one must stay visible.
    if (!m_pressed) return;
    m_pressed->setVisible(isPressed());
    if (m_normal) m_normal->setVisible(!isPressed());
}

// --- The list ---

static Node* CreateRow(std::string_view text, const ComboBoxLook& look, float width) {
    // Half the control's font size, but at least 16: 40 gives 20 and a row 35 high.
    const float fontSize = std::max(float(look.fontSize) / 2, 16.f);
    Panel* row = Panel::create({width, fontSize + 15});
    row->setTouch(true);
    AddStretched(*row, look.listBackground, look.inset, {{}, row->contentSize()}, 0);
    Node* label = ZqLegacyBitmapText::CreateLabel(text, fontSize);
    label->setAnchor({0, 0});
    row->add(label, 1);
    return row;
}

void ComboBox::touchUpInside() {
    Node* scene = app().scene();
    if (!scene || m_list.empty()) return;  // only a row closes the list
    const Size window = screen().size, size = window * 0.9f;
    Node* layer = Node::create();
    // The list hangs on the scene and may outlive this control, hence the weak owner. It copies
    // the texts, so row numbers still fit if m_list changes while it is open.
    MyTableView* table = MyTableView::create(size, [layer, owner = Weak(this), texts = m_list](int row) {
        if (owner) owner->setLabel(texts[row]);
        // Last, since the layer holds the table whose callback is running.
        layer->remove();
    });
    for (const std::string& text : m_list) table->append(CreateRow(text, m_look, size.width));
    layer->add(table, 0, "comboBoxList");
    layer->setPosition((window.width - size.width) / 2, (window.height - size.height) / 2);
    scene->add(layer, int(scene->children().size()) + 15);
}
