#include "engine/widget/EditBox.h"

#include "engine/app/Clock.h"
#include "engine/draw/Renderer.h"
#include "engine/input/TextInput.h"
#include "engine/node/Clip.h"
#include "engine/node/NineSlice.h"
#include "engine/text/Label.h"
#include "engine/text/Utf8.h"

#include <algorithm>
#include <array>

namespace engine {

namespace {

EditBox* s_open = nullptr;

constexpr float kPadding = 4;     // points around the text; above and below only when it wraps
constexpr float kCaretWidth = 2;  // points
constexpr Color kPlaceholderColor{160, 160, 160};
constexpr std::string_view kWatch = "close when hidden";

bool isControl(char32_t c) { return c < ' ' || (c >= 0x7f && c < 0xa0) || c == 0x2028 || c == 0x2029; }

/// The caret, and the line under what an input method is working on. In the space of the text.
class Marks : public Node {
public:
    std::vector<Quad> underline;
    Quad caret;
    Clock::Steady since;  // the caret blinks anew after each change

    void draw(Renderer& renderer) override {
        renderer.quads(nullptr, underline);
        const bool isOn = (clock().frame() - since) % 1000ms < 500ms;
        if (isOn) renderer.quads(nullptr, {&caret, 1});
    }
};

}  // namespace

/// What the box holds, and what the keyboard talks to while it is open.
struct EditBox::Field : TextInput {
    explicit Field(EditBox& box) : box(box) {}

    EditBox& box;
    Ref<Texture> background;
    Callback<void(EditBox&)> onBegin, onReturn;
    Callback<void(EditBox&, const std::string&)> onChange;
    Callback<void(EditBox&, End)> onEnd;

    std::string text;
    int caret = 0;             // characters before it
    std::u32string composing;  // stands at the caret and is not part of the text yet
    int composingCaret = 0;
    bool replaces = false;  // the next digit takes the place of the number that stood there when the box opened
    int maxLength = 0;
    Mode mode = Mode::Any;
    bool isPassword = false, ownPlaceholderFont = false;

    // What one sees, clipped to the field.
    Ref<Clip> view = Clip::create({});
    Ref<Label> label = Label::create(), placeholder = Label::create();
    Ref<Marks> marks = make<Marks>();
    Vec2 scrolled;  // how far the text has moved to the left and up, to keep the caret in view

    void type(std::string_view typed) override;
    void compose(std::string_view text, int caret) override;
    void key(const KeyEvent& event) override;
    void touchBegan(const Touch& touch) override;
    Rect area() const override { return box.worldBounds(); }

    std::array<std::u32string, 2> around() const;
    std::u32string accepted(std::string_view typed) const;
    void change(const std::u32string& before, const std::u32string& behind);
    void placeCaret(int at);
    void moveCaret(int to);
    void moveLine(float lines);
    void close(End why);
    void openNeighbour(int step);
    void letGo();

    void show();
    void showMarks();
    void scroll(Size shown);
};

// --- Making it ------------------------------------------------------------------------------------------------------------

EditBox* EditBox::create(Size size, Texture* background) { return make<EditBox>(size, background); }
EditBox* EditBox::create(Size size, std::string_view backgroundFile) {
    return create(size, textures().load(backgroundFile));
}

EditBox::EditBox() : m_field(std::make_unique<Field>(*this)) {}
EditBox::~EditBox() { m_field->letGo(); }

bool EditBox::init(Size size, Texture* background) {
    if (!Widget::init()) return false;
    setAnchor({0.5f, 0.5f});
    Field& field = *m_field;
    field.background = background;
    for (Label* label : {field.label.get(), field.placeholder.get()}) {
        label->setAnchor({0, 0});
        field.view->add(label);
    }
    field.label->add(field.marks);
    field.placeholder->setColor(kPlaceholderColor);
    add(field.view);
    setContentSize(size);
    setFont("", std::min(20.f, size.height * 0.75f));
    return true;
}

const std::string& EditBox::text() const { return m_field->text; }

void EditBox::setText(std::string_view text) {
    Field& field = *m_field;
    if (text == field.text) return;
    auto characters = charactersOf(composed(text));
    if (field.maxLength > 0 && int(characters.size()) > field.maxLength) characters.resize(size_t(field.maxLength));
    field.text = toUtf8(characters);
    field.caret = int(characters.size());
    field.show();
}

void EditBox::setFont(std::string_view font, float size, Color color) {
    m_field->label->setFont(font, size);
    m_field->label->setColor(color);
    m_field->label->setOpacity(color.a);
    m_field->marks->setColor(color);
    if (!m_field->ownPlaceholderFont) m_field->placeholder->setFont(font, size);
    m_field->show();
}

void EditBox::setPlaceholder(std::string_view text) {
    m_field->placeholder->setText(text);
    m_field->show();
}

void EditBox::setPlaceholderFont(std::string_view font, float size, Color color) {
    m_field->ownPlaceholderFont = true;
    m_field->placeholder->setFont(font, size);
    m_field->placeholder->setColor(color);
    m_field->placeholder->setOpacity(color.a);
    m_field->show();
}

void EditBox::setMaxLength(int characters) { m_field->maxLength = characters; }
void EditBox::setSuggestions(bool) {}

void EditBox::setMode(Mode mode) {
    m_field->mode = mode;
    m_field->show();
}

void EditBox::setPassword(bool password) {
    m_field->isPassword = password;
    m_field->show();
}

void EditBox::setContentSize(Size size) {
    Widget::setContentSize(size);
    m_field->show();
}

void EditBox::onBegin(std::function<void(EditBox&)> fn) { m_field->onBegin = std::move(fn); }
void EditBox::onChange(std::function<void(EditBox&, const std::string&)> fn) { m_field->onChange = std::move(fn); }
void EditBox::onEnd(std::function<void(EditBox&, End)> fn) { m_field->onEnd = std::move(fn); }
void EditBox::onReturn(std::function<void(EditBox&)> fn) { m_field->onReturn = std::move(fn); }

// --- Opening and closing --------------------------------------------------------------------------------------------------

EditBox* EditBox::openBox() { return s_open; }
bool EditBox::isOpen() const { return s_open == this; }

void EditBox::open() {
    if (isOpen() || !isEnabled()) return;
    if (s_open) s_open->close();
    if (s_open) return;  // the farewell of the other one has opened another
    s_open = this;
    setTextInput(m_field.get());
    every(kWatch, Seconds{}, [this](Seconds) {
        if (!isShown()) close();
    });
    m_field->placeCaret(int(charactersOf(text()).size()));
    m_field->replaces = m_field->mode == Mode::Numeric;
    m_field->onBegin(*this);
}

void EditBox::close() { m_field->close(End::Closed); }

void EditBox::Field::close(End why) {
    if (!box.isOpen()) return;
    if (!composing.empty()) type(toUtf8(composing));
    if (!box.isOpen()) return;  // the listener has closed it
    letGo();
    onEnd(box, why);
    if (why == End::Return && box.isRunning()) onReturn(box);
}

static void collectUsableBoxes(Node& node, std::vector<EditBox*>& boxes) {
    if (!node.isVisible()) return;
    if (auto* const box = dynamic_cast<EditBox*>(&node); box && box->isEnabled()) boxes.push_back(box);
    for (Node* child : node.children()) collectUsableBoxes(*child, boxes);
}

/// The next or the previous box in reading order, round and round. Boxes that a view clips away are left out.
void EditBox::Field::openNeighbour(int step) {
    Node* root = &box;
    while (root->parent()) root = root->parent();
    std::vector<EditBox*> boxes;
    collectUsableBoxes(*root, boxes);
    std::erase_if(boxes,
                  [&](EditBox* each) { return each != &box && !each->insideClips(each->worldBounds().center()); });
    std::ranges::stable_sort(boxes, {}, [](EditBox* each) {
        return std::pair(-each->worldBounds().center().y, each->worldBounds().left());
    });
    const auto own = std::ranges::find(boxes, &box);
    if (own != boxes.end()) Ref<EditBox>(boxes[(own - boxes.begin() + boxes.size() + step) % boxes.size()])->open();
}

void EditBox::Field::letGo() {
    if (!box.isOpen()) return;
    s_open = nullptr;
    setTextInput(nullptr);
    box.cancel(kWatch);
    composing.clear();
    show();
}

void EditBox::Field::touchBegan(const Touch& touch) {
    if (!box.hit(touch.point) || !box.insideClips(touch.point)) close(End::TouchElsewhere);
}

void EditBox::setEnabled(bool enabled) {
    Widget::setEnabled(enabled);
    if (!enabled) close();
}

void EditBox::onExit() {
    Widget::onExit();
    m_field->letGo();
}

void EditBox::clicked(const Touch& touch) {
    const int gap = m_field->label->gapNear(m_field->label->toLocal(touch.point));
    open();
    if (isOpen() && m_field->composing.empty()) m_field->placeCaret(gap);
}

// --- Typing ---------------------------------------------------------------------------------------------------------------

void EditBox::type(std::string_view text) { m_field->type(text); }
void EditBox::key(const KeyEvent& event) { m_field->key(event); }

/// What will stand before and behind a typed text.
std::array<std::u32string, 2> EditBox::Field::around() const {
    if (replaces) return {};
    const auto characters = charactersOf(text);
    return {characters.substr(0, size_t(caret)), characters.substr(size_t(caret))};
}

/// What of a typed text may stand at the caret.
std::u32string EditBox::Field::accepted(std::string_view typed) const {
    const auto [before, behind] = around();
    const bool isBeforeMinus = before.empty() && behind.starts_with('-');
    std::u32string accepted;
    for (const char32_t c : charactersOf(composed(typed))) {
        const bool isFirst = before.empty() && accepted.empty();
        const bool isNumeric = !isBeforeMinus && ((c >= '0' && c <= '9') || (c == '-' && isFirst));
        if (!isControl(c) && (mode != Mode::Numeric || isNumeric)) accepted += c;
    }
    return accepted;
}

void EditBox::Field::type(std::string_view typed) {
    composing.clear();
    const std::u32string fresh = accepted(typed);
    if (fresh.empty()) return show();
    const auto [before, behind] = around();
    // A mark joins the letter before it, also when that was typed long ago.
    auto joined = charactersOf(composed(toUtf8(before + fresh)));
    const size_t room = size_t(std::max(0, maxLength - int(behind.size())));
    if (maxLength > 0) joined.resize(std::min(joined.size(), std::max(room, before.size())));
    change(joined, behind);
}

void EditBox::Field::compose(std::string_view working, int at) {
    composing = accepted(working);
    composingCaret = std::clamp(at, 0, int(composing.size()));
    show();
}

/// The text as changed by hand, with the caret between its two parts.
void EditBox::Field::change(const std::u32string& before, const std::u32string& behind) {
    const std::string old = std::exchange(text, toUtf8(before + behind));
    replaces = false;
    caret = int(before.size());
    show();
    if (text != old) onChange(box, text);
}

void EditBox::Field::key(const KeyEvent& event) {
    if (!event.down) return;
    if (event.key == Key::Return) return close(End::Return);
    if (event.key == Key::Back) return close(End::Escape);
    if (event.key == Key::Tab) return openNeighbour(event.shift ? -1 : 1);
    if (!composing.empty()) return;  // the rest belongs to the input method
    const auto characters = charactersOf(text);
    const auto at = size_t(caret);
    switch (event.key) {
        case Key::Backspace:
            if (at > 0) change(characters.substr(0, at - 1), characters.substr(at));
            break;
        case Key::Delete:
            if (at < characters.size()) change(characters.substr(0, at), characters.substr(at + 1));
            break;
        case Key::Left: return moveCaret(caret - 1);
        case Key::Right: return moveCaret(caret + 1);
        case Key::Home: return moveCaret(0);
        case Key::End: return moveCaret(int(characters.size()));
        case Key::Up: return moveLine(1);
        case Key::Down: return moveLine(-1);
        default: break;
    }
}

void EditBox::Field::placeCaret(int at) {
    caret = std::clamp(at, 0, int(charactersOf(text).size()));
    show();
}

/// By its keys, as who edits what is there.
void EditBox::Field::moveCaret(int to) {
    replaces = false;
    placeCaret(to);
}

void EditBox::Field::moveLine(float lines) {
    if (label->lineCount() < 2) return;
    const float line = label->lineHeight();
    moveCaret(label->gapNear(label->gapAt(caret) + Vec2{0, (lines + 0.5f) * line}));
}

// --- Looks ----------------------------------------------------------------------------------------------------------------

void EditBox::Field::show() {
    const Size size = box.contentSize();
    const bool wraps = mode == Mode::Any && size.height >= 2 * label->lineHeight();
    const Vec2 padding{kPadding, wraps ? std::min(kPadding, (size.height - 2 * label->lineHeight()) / 2) : 0};
    const Size shown{std::max(0.f, size.width - 2 * padding.x), size.height - 2 * padding.y};
    view->setPosition(padding);
    view->setContentSize(shown);

    auto characters = charactersOf(text);
    characters.insert(size_t(caret), composing);
    if (isPassword) characters.assign(characters.size(), U'*');
    for (Label* each : {label.get(), placeholder.get()}) each->setBox({wraps ? shown.width : 0, 0});
    label->setText(toUtf8(characters));
    placeholder->setVisible(characters.empty());
    showMarks();

    scroll(shown);
    for (Label* each : {label.get(), placeholder.get()}) {
        const float free = shown.height - each->contentSize().height;
        each->setPosition(Vec2{0, wraps ? free : free / 2} + Vec2{-scrolled.x, scrolled.y});
    }
}

void EditBox::Field::showMarks() {
    marks->setVisible(box.isOpen());
    if (!box.isOpen()) return;
    const Vec2 at = label->gapAt(caret + (composing.empty() ? 0 : composingCaret));
    marks->caret = {{at, {kCaretWidth, label->lineHeight()}}, {}, {}};
    marks->since = clock().frame();
    marks->underline.clear();
    for (int i = 0; i < int(composing.size()); ++i) {
        const Vec2 from = label->gapAt(caret + i), to = label->gapAt(caret + i + 1);
        if (from.y == to.y) marks->underline.push_back({{from, {to.x - from.x, 1}}, {}, {}});
    }
}

/// A closed box shows the beginning of its text, an open one the part around the caret.
void EditBox::Field::scroll(Size shown) {
    if (!box.isOpen()) {
        scrolled = {};
        return;
    }
    const Size whole = label->contentSize();
    const auto keep = [](float scrolled, float from, float to, float shown, float whole) {
        scrolled = std::clamp(scrolled, std::min(to - shown, from), std::max(to - shown, from));
        return std::clamp(scrolled, 0.f, std::max(0.f, whole - shown));
    };
    const Rect& caret = marks->caret.place;
    scrolled.x = keep(scrolled.x, caret.left(), caret.right(), shown.width, whole.width + kCaretWidth);
    scrolled.y = label->lineCount() < 2 ? 0
                                        : keep(scrolled.y, whole.height - caret.top(), whole.height - caret.bottom(),
                                               shown.height, whole.height);
}

void EditBox::draw(Renderer& renderer) {
    if (!m_field->background) return;
    renderer.quads(m_field->background, nineSliceQuads(*m_field->background, {}, {{}, contentSize()}));
}

}  // namespace engine
