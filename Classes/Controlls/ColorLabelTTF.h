// A text in several colours. "$" separates its segments: every second one takes the next colour of a list,
// and "GOLD_ICON" or "YXB_ICON" stands for the icon of gold or of silver.
//
//     ColorLabelTTF::createParagraph("Pay $20$ $GOLD_ICON$?", 22, Colors::white, {Colors::yellow}, 400);
//     <ColorLabelTTF string="@key" fontSize="20" color="$paper" highlight="$yellow" width="400"/>
//
// Its children are the pieces, tagged 0, 1, 2 … in reading order; a segment that wraps makes one for each
// line.
#pragma once

#include "engine/label.h"

class ColorLabelTTF : public Node {
public:
    static ColorLabelTTF* create() { return new ColorLabelTTF; }

    // The first line stands on the origin and the others hang below it, the second half a line apart; the
    // node is as wide as its last line. Only the width of `dimensions` counts, and the font is always the
    // bold one.
    static ColorLabelTTF* create(const std::string& text,
                                 const std::string& separator,
                                 Color defaultColor,
                                 const std::vector<Color>& colors,
                                 const std::string& font = Fonts::bold,
                                 float size = 24,
                                 bool rich = false,
                                 Size dimensions = {},
                                 float iconScale = 0.5f);

    // With even lines that fill its box, so that any anchor works. A width of 0 does not wrap.
    static ColorLabelTTF* createParagraph(const std::string& text,
                                          float size,
                                          Color defaultColor,
                                          const std::vector<Color>& colors,
                                          float width = 0);

    void setText(const std::string& text); // in the colours, size and width that it was made with
    void setText(const std::string& text, float height); // in smaller letters where it would be higher

    // All in white at size 24, and no segment is cut. `secondBox` is the box of the second segment.
    void setString(const std::string& text, Size secondBox = {});

    void setColor(Color textColor);
    void setColor(const std::vector<Color>& colorsByTag);
    void setFontSize(float size);
    void setStroke(Color strokeColor, float width);
    void setShadow(Color shadowColor, Point offset); // black, unless it is rich

    // A tag that is no text is logged.
    void setStringWithNodeTag(const std::string& text, int tag);
    void setColorWithNodeTag(Color textColor, int tag);
    void setFontSizeWithNodeTag(float size, int tag);

    Align align = Align::left; // of a paragraph's lines; like all that is set later, with refresh()
    void refresh();            // lays the pieces out
    int getLineCount() const { return lineCount; }
    std::string shownText() const override; // without markers and icons

private:
    Label* addText(std::string_view text, float size, Color textColor);
    Node* addIcon(const std::string& segment, float scale);
    void addWrapped(std::string_view text, Color textColor, float& lineWidth);
    void clear();
    std::vector<Label*> texts() const;
    Label* textWithTag(int tag, const char* caller) const;

    std::string separator = "$";
    Color defaultColor;
    std::vector<Color> colors;
    float fontSize = 24;
    bool rich = false;
    bool paragraph = false;
    float iconScale = 0.5f;
    int wrapWidth = 0;

    std::vector<Ref<Node>> pieces;
    int lineCount = 1;
};
