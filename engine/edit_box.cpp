#include "engine/edit_box.h"

#include "engine/clock.h"
#include "engine/utf8.h"

#include <algorithm>
#include <climits>
#include <cmath>

namespace {

constexpr float margin = 10;

Weak<EditBox>& openBox() {
    static auto& box = *new Weak<EditBox>;
    return box;
}

// Is asked before anybody can swallow a touch, and claims none.
class TouchElsewhere : public Node {
public:
    static Node* instance() {
        static auto* const one = forever(new TouchElsewhere);
        return one;
    }

    bool touchBegan(const Touch& touch) override {
        EditBox* const box = EditBox::opened();
        if (box && !(box->isShown() && box->getWorldBox().contains(touch.location))) box->close();
        return false;
    }
};

} // namespace

EditBox::EditBox() : textLabel(Label::create()) { zoomsOnPress = false; }

EditBox* EditBox::create(Size size, NinePatch* background) {
    EditBox* const box = create();
    box->setContentSize(size);
    box->setBackground(background);
    return box;
}

template <class News, class... Args> void EditBox::tell(News news, const Args&... args) {
    if (EditBoxDelegate* const listener = delegate) contained([&] { (listener->*news)(this, args...); });
}

EditBox* EditBox::opened() { return openBox(); }

void EditBox::open() {
    if (opened() == this) return;
    if (EditBox* const other = opened()) other->close();
    openBox() = this;
    Touches::addTargeted(TouchElsewhere::instance(), INT_MIN, false);
    tell(&EditBoxDelegate::editBoxBegan);
}

void EditBox::close() {
    if (opened() != this) return;
    openBox() = nullptr;
    Touches::remove(TouchElsewhere::instance());
    tell(&EditBoxDelegate::editBoxEnded);
}

void EditBox::tap() {
    if (enabled) open();
}

void EditBox::onExit() {
    close();
    ControlButton::onExit();
}

void EditBox::type(std::string_view characters) {
    const std::size_t sizeBefore = text.size();
    std::size_t length = Utf8::length(text);
    while (!characters.empty() && (maxLength <= 0 || length < std::size_t(maxLength))) {
        const std::string_view bytes = Utf8::first(characters, 1);
        const char32_t character = Utf8::take(characters);
        const bool printable = character >= ' ' && character != 0x7F && character != Utf8::broken &&
                               (password || Fonts::has(character));
        if (!printable && (character != '\n' || singleLine)) continue;
        text += bytes;
        ++length;
    }
    if (text.size() != sizeBefore) tell(&EditBoxDelegate::editBoxChanged, std::string(text));
}

void EditBox::pressBackspace() {
    if (text.empty()) return;
    text.resize(Utf8::first(text, Utf8::length(text) - 1).size());
    tell(&EditBoxDelegate::editBoxChanged, std::string(text));
}

void EditBox::pressReturn() {
    if (!singleLine && returnType == ReturnType::done) return type("\n");
    close();
    tell(&EditBoxDelegate::editBoxReturned);
    if (hasHandlers()) Control::tap();
}

std::string EditBox::shownText() const {
    if (!password) return text;
    std::string dots;
    for (std::size_t left = Utf8::length(text); left > 0; --left) dots += "•";
    return dots;
}

void EditBox::draw(Canvas& canvas) {
    drawBackground(canvas);
    const Size size = getContentSize();
    const float room = std::max(size.width - 2 * margin, 1.0f);
    const bool isOpen = opened() == this;

    const std::string shown = shownText();
    textLabel->font = font;
    textLabel->fontSize = fontSize;
    textLabel->text = text.empty() ? placeholder : shown;
    textLabel->color = text.empty() ? placeholderColor : textColor;
    textLabel->opacity = opacity;
    textLabel->align = align;
    textLabel->box = {singleLine ? 0 : room, 0};
    textLabel->anchor = Anchor::bottomLeft;
    const Size written = textLabel->getContentSize();

    // Of a text that is too long, the end is shown while it is being typed, else the beginning.
    const float share = align == Align::left ? 0 : align == Align::centre ? 0.5f : 1;
    const float spare = room - written.width;
    const float x = margin + (spare >= 0 ? spare * share : isOpen && !text.empty() ? spare : 0);
    const float top = size.height - margin - written.height;
    const float y = singleLine ? (size.height - written.height) / 2 : isOpen ? std::max(top, 0.0f) : top;
    textLabel->position = {x, y};

    const Canvas::Clip clip(canvas, getBounds());
    textLabel->visit(canvas);
    if (!isOpen) return;

    if (singleLine)
        return drawCaret(canvas, {text.empty() ? margin + room * share : x + written.width, size.height / 2});
    const std::vector<Fonts::Line> lines = Fonts::breakLines(shown, font, fontSize, room);
    const float lastLine = lines.empty() ? 0 : lines.back().width;
    const float halfLine = Fonts::lineHeight(fontSize) / 2;
    drawCaret(canvas,
              {margin + (room - lastLine) * share + lastLine,
               lines.empty() ? size.height - margin - halfLine : y + halfLine});
}

void EditBox::drawCaret(Canvas& canvas, Point middle) {
    const bool lit = std::fmod(Clock::elapsed(), 1) < 0.6;
    if (lit) canvas.fill({middle.x, middle.y - fontSize / 2, 2, fontSize}, Rgba::of(textColor, opacity));
}
