/*
 * Shows one text as a chain of labels and icons, so that parts of it can have their own colour,
 * and sets them in lines. setText splits the text at the separator, makes an icon or wrapped
 * labels of each segment, and calls refresh to place them. Both steps measure with advanceOf, and
 * the cutting tells the placing about line starts and hanging marks through userValue. A piece's
 * tag is its index in pieces, counted from 0 with icons included. Only setText cuts text into
 * lines; refresh just moves existing pieces.
 */
#include "Controlls/ColorLabelTTF.h"

#include "Controlls/HRichLabelTTF.h"
#include "Utility/CommonUtility.h"
#include "engine/layout.h"
#include "engine/pictures.h"
#include "engine/sprite.h"

#include <algorithm>
#include <cmath>

namespace {

// The user values of a piece that was cut off the one before it, and of a mark that ends a full line.
constexpr int beginsLine = 1, hangs = 2;

// The constant exists so that its initializer registers the kind. Eight equal colours highlight
// the segments 1, 3 and so on up to 15.
const bool colorLabelTTFIsAKind = Layouts::addKind("ColorLabelTTF", [](LayoutProperties& from) {
    constexpr int highlights = 8;
    std::string text;
    from.readText("string", text);
    ColorLabelTTF* const label =
        ColorLabelTTF::createParagraph(text,
                                       from.get("fontSize", 24.f),
                                       from.get("color", Colors::white),
                                       std::vector(highlights, from.get("highlight", Colors::yellow)),
                                       from.get("width", 0.f));
    // The paragraph has already been laid out by now, so a new alignment needs another refresh.
    from.read("align", label->align, {"left", "centre", "right"});
    label->refresh();
    return label;
});

// Outlines overlap, so that a text does not spread when it gets one.
float advanceOf(const Node* piece) {
    const auto* const label = dynamic_cast<const Label*>(piece);
    // An outline of 2 takes 4 off the width, before scaling. An empty label is left out, so that
    // its advance does not become negative.
    const float outline = label && !label->text.empty() ? 2 * label->outline.width : 0;
    return (piece->getContentSize().width - outline) * piece->scaleX;
}

// The start of the text that goes into the room: nothing, rather than a part of what a fresh line would keep
// whole.
std::string_view headThatFits(std::string_view text, float size, float room, bool freshLine) {
    const auto widthOf = [&](std::string_view part) { return Fonts::measure(part, Fonts::bold, size).width; };
    if (text.find('\n') == text.npos && widthOf(text) <= room) return text;

    // At least 1, because the room left on a line can be zero or negative.
    const auto lines = Fonts::breakLines(text, Fonts::bold, size, std::max(std::floor(room), 1.f));
    if (lines.empty()) return {};
    const std::string_view head = lines.front().text;
    // A fresh line takes even part of a word, since no later line would offer more room.
    if (head.empty() || freshLine) return head;

    // Printable ASCII without the space. The bytes of Chinese characters fail this test, so a line
    // may end between two of them.
    const auto inWord = [&](std::size_t at) { return at < text.size() && text[at] > ' ' && text[at] <= '~'; };
    const bool cutsWord = inWord(head.size() - 1) && head.back() != '-' && inWord(head.size());
    // "hel" cut from "hello" is refused and the word waits for the next line, but a cut right
    // after a hyphen is accepted. The width is measured again because breakLines may have been
    // given more than the real room.
    return cutsWord || widthOf(head) > room ? std::string_view() : head;
}

// The mark with which the text begins, and which may not begin a line; empty for any other text.
std::string_view closingMark(std::string_view text) {
    for (const std::string_view mark : {"。", "，", "、", "！", "？", "：", "；", "）"})
        if (text.starts_with(mark)) return text.substr(0, mark.size());
    // An ASCII mark counts only at the end or before a space: ", then" gives ",", while ".5" gives
    // nothing.
    const bool closes = !text.empty() && std::string_view(".,!?:;)").find(text[0]) != text.npos;
    return closes && (text.size() == 1 || text[1] == ' ') ? text.substr(0, 1) : std::string_view();
}

} // namespace

ColorLabelTTF* ColorLabelTTF::create(const std::string& text,
                                     const std::string& separator,
                                     Color defaultColor,
                                     const std::vector<Color>& colors,
                                     const std::string&,
                                     float size,
                                     bool rich,
                                     Size dimensions,
                                     float iconScale) {
    // The fields are set first because setText reads them. The width loses its fraction, and 0
    // turns wrapping off.
    ColorLabelTTF* const label = create();
    label->separator = separator;
    label->defaultColor = defaultColor;
    label->colors = colors;
    label->fontSize = size;
    label->rich = rich;
    label->wrapWidth = int(dimensions.width);
    label->iconScale = iconScale;
    label->setText(text);
    return label;
}

ColorLabelTTF* ColorLabelTTF::createParagraph(
    const std::string& text, float size, Color defaultColor, const std::vector<Color>& colors, float width) {
    constexpr float iconHeight = 74;
    // Created with an empty text, because the paragraph flag has to be set before the real text is
    // laid out. The scale fits icons to the line: a line height of 37 gives 37 / 74 = 0.5.
    ColorLabelTTF* const label = create("",
                                        "$",
                                        defaultColor,
                                        colors,
                                        Fonts::bold,
                                        size,
                                        false,
                                        {width, 0},
                                        Fonts::lineHeight(size) / iconHeight);
    label->paragraph = true;
    label->setText(text);
    return label;
}

// Building

void ColorLabelTTF::setText(const std::string& text) {
    clear();
    float lineWidth = 0;
    std::size_t index = 0;
    for (const std::string& segment : split(text, separator)) {
        // Segments with an odd index are highlighted: in "a$b$c$d", b takes colors[0] and d takes
        // colors[1]. Once the colours run out, the default is used.
        const bool highlighted = index % 2 == 1 && index / 2 < colors.size();
        if (const Node* icon = addIcon(segment, iconScale)) {
            lineWidth += advanceOf(icon);
            // An icon that does not fit starts the next line, so only its own width counts from
            // here. refresh makes the same choice when it places the icon.
            if (lineWidth > float(wrapWidth)) lineWidth = advanceOf(icon);
        } else {
            addWrapped(segment, highlighted ? colors[index / 2] : defaultColor, lineWidth);
        }
        ++index;
    }
    refresh();
}

void ColorLabelTTF::setText(const std::string& text, float height) {
    constexpr float smallest = 10;
    const float usual = fontSize;
    // Builds the text again two sizes smaller until it fits or the size is 10 or less. From 24 it
    // goes through 22, 20 and so on to 10; from 25 it can end at 9.
    for (setText(text); getContentSize().height > height && fontSize > smallest; setText(text)) fontSize -= 2;
    // The pieces keep the smaller size, while the next setText starts from the usual one.
    fontSize = usual;
}

// Cuts off one head per pass and leaves in lineWidth where the next segment goes on. With a wrap
// width of 200 and 150 used, the first pass has 50 of room; if nothing fits, the next pass has the
// full 200.
void ColorLabelTTF::addWrapped(std::string_view text, Color textColor, float& lineWidth) {
    for (bool cutOff = false; !text.empty(); cutOff = true) {
        if (cutOff) lineWidth = 0;
        std::string_view head =
            wrapWidth > 0 ? headThatFits(text, fontSize, float(wrapWidth) - lineWidth, lineWidth == 0) : text;
        // Nothing fits on a line already begun. A closing mark is then still put on it, past the
        // edge, rather than at the start of the next line.
        const bool isFull = head.empty() && lineWidth > 0;
        if (isFull) head = closingMark(text);
        if (!head.empty()) {
            Label* const piece = addText(head, fontSize, textColor);
            piece->userValue = isFull ? hangs : cutOff ? beginsLine : 0;
            lineWidth += advanceOf(piece);
        }
        text.remove_prefix(head.size());
        // Drops blanks and line breaks at the cut, so that the next piece starts with visible
        // text. If nothing else is left, the text becomes empty and the loop ends.
        text.remove_prefix(std::min(text.find_first_not_of(" \r\n"), text.size()));
        if (cutOff && head.empty()) return; // not even a fresh line takes any of it
    }
}

void ColorLabelTTF::setString(const std::string& text, Size secondBox) {
    clear();
    int index = 0;
    for (const std::string& segment : split(text, "$")) {
        // Only the second segment can get the box. Empty segments and icons count as well, as the
        // index moves on before they are skipped.
        const bool boxed = index++ == 1 && secondBox != Size{};
        if (segment.empty() || addIcon(segment, 0.5f)) continue;
        Label* const piece = addText(segment, 24, Colors::white);
        if (!boxed) continue;
        piece->box = secondBox;
        piece->anchor = {0, 0.9f};
    }
    refresh();
}

void ColorLabelTTF::clear() {
    removeAllChildren();
    // Has to go together with the children, because the next tags are counted from the size of
    // this list.
    pieces.clear();
}

Label* ColorLabelTTF::addText(std::string_view text, float size, Color textColor) {
    Label* const piece = rich ? HRichLabelTTF::create() : Label::create();
    piece->text = text;
    piece->fontSize = size;
    piece->color = textColor;
    piece->anchor = Anchor::left;
    piece->align = Align::left;
    // The size is read before the piece is appended, so the first piece gets tag 0.
    pieces.emplace_back(addChild(piece, 0, int(pieces.size())));
    return piece;
}

// Null for a segment that names no icon.
Node* ColorLabelTTF::addIcon(const std::string& segment, float scale) {
    if (segment != "GOLD_ICON" && segment != "YXB_ICON") return nullptr;
    const char* const picture = segment == "GOLD_ICON" ? "item_2.png" : "item_0.png";
    // The sheet is loaded only when its picture is not yet known.
    if (!Pictures::findInSheets(picture)) Pictures::loadSheet("item/items.plist");

    Sprite* const icon = Sprite::create();
    icon->setPicture(picture);
    icon->anchor = Anchor::left;
    icon->setScale(scale);
    pieces.emplace_back(addChild(icon, 0, int(pieces.size())));
    return icon;
}

// Laying out

void ColorLabelTTF::refresh() {
    struct Line {
        std::vector<Node*> pieces;
        Size size;
    };
    // There is at least one line, even without pieces, so front() and back() are valid below.
    std::vector<Line> lines(1);
    for (Node* piece : pieces) {
        const float advance = advanceOf(piece);
        // A hanging mark never overflows, or it would begin the very line it was kept from.
        const bool overflows = wrapWidth > 0 && piece->userValue != hangs &&
                               lines.back().size.width + advance > float(wrapWidth);
        // A line without pieces is not left behind, so a piece wider than the wrap width gets no
        // empty line above it.
        if ((overflows || piece->userValue == beginsLine) && !lines.back().pieces.empty())
            lines.emplace_back();

        Line& line = lines.back();
        piece->position.x = line.size.width;
        line.pieces.push_back(piece);
        line.size = {line.size.width + advance,
                     std::max(line.size.height, piece->getContentSize().height * piece->scaleY)};
    }
    lineCount = int(lines.size());

    Size whole;
    // The heights add up. A paragraph is as wide as its widest line, any other label as wide as
    // its last.
    for (const Line& line : lines)
        whole = {paragraph ? std::max(whole.width, line.size.width) : line.size.width,
                 whole.height + line.size.height};
    setContentSize(whole);

    // A paragraph fills its box from the top down. Otherwise the first line stands on y = 0 and
    // later ones go below it.
    float top = paragraph ? whole.height : lines.front().size.height;
    for (const Line& line : lines) {
        // The alignment value 0, 1 or 2 shifts a line by none, half or all of the spare width: 40
        // gives 0, 20 or 40.
        const float spare = paragraph ? whole.width - line.size.width : 0;
        for (Node* piece : line.pieces)
            piece->position = {piece->position.x + std::round(spare * float(align) / 2),
                               top - line.size.height / 2};
        top -= line.size.height;
        if (!paragraph && &line == &lines.front()) top -= std::trunc(line.size.height / 2);
    }
}

// Changing the pieces

std::vector<Label*> ColorLabelTTF::texts() const {
    std::vector<Label*> labels;
    for (Node* piece : pieces) {
        if (auto* label = dynamic_cast<Label*>(piece)) labels.push_back(label);
    }
    return labels;
}

Label* ColorLabelTTF::textWithTag(int pieceTag, const char* caller) const {
    auto* const label = getChildByTag<Label>(pieceTag);
    if (!label) logLine("%s : %s", caller, "no text label has that tag");
    return label;
}

std::string ColorLabelTTF::shownText() const {
    const std::vector<Label*> labels = texts();
    if (labels.size() < 2) return {}; // the piece speaks for itself

    const auto isLatin = [](char letter) { return letter > ' ' && letter <= '~'; };
    std::string whole;
    for (const Label* label : labels) {
        // Puts back the blank that wrapping dropped: "big" and "red" become "big red". After a
        // Chinese character none is added.
        if (label->userValue == beginsLine && !whole.empty() && isLatin(whole.back())) whole += ' ';
        whole += label->text;
    }
    return whole;
}

void ColorLabelTTF::setColor(Color textColor) {
    for (Label* label : texts()) label->color = textColor;
}

void ColorLabelTTF::setColor(const std::vector<Color>& colorsByTag) {
    for (Label* label : texts()) {
        // Icons use up tags too, so the list needs a place for them. A negative tag turns into a
        // huge index and is skipped.
        if (std::size_t(label->tag) < colorsByTag.size()) label->color = colorsByTag[label->tag];
    }
}

// The cuts stay where they were. Larger pieces may move to another line as a whole, but are not
// split again.
void ColorLabelTTF::setFontSize(float size) {
    fontSize = size;
    for (Label* label : texts()) label->fontSize = size;
    refresh();
}

// Needs no refresh, because advanceOf takes the outline off the width again.
void ColorLabelTTF::setStroke(Color strokeColor, float width) {
    for (Label* label : texts()) {
        if (auto* richLabel = dynamic_cast<HRichLabelTTF*>(label)) richLabel->setStroke(strokeColor, width);
        else label->outline = {width, Rgba::of(strokeColor)};
    }
}

void ColorLabelTTF::setShadow(Color shadowColor, Point offset) {
    // The colour counts only for rich labels; others get a black shadow.
    for (Label* label : texts()) label->shadow = {offset, Rgba::of(rich ? shadowColor : Colors::black)};
}

void ColorLabelTTF::setStringWithNodeTag(const std::string& text, int pieceTag) {
    // The new text stays a single piece and is not wrapped, so the refresh moves the pieces after
    // it.
    if (Label* label = textWithTag(pieceTag, __func__)) label->text = text;
    refresh();
}

void ColorLabelTTF::setColorWithNodeTag(Color textColor, int pieceTag) {
    if (Label* label = textWithTag(pieceTag, __func__)) label->color = textColor;
}

void ColorLabelTTF::setFontSizeWithNodeTag(float size, int pieceTag) {
    if (Label* label = textWithTag(pieceTag, __func__)) label->fontSize = size;
    refresh();
}
