// The base of the small popups that describe something: a frame that is filled with rows from the bottom up.
// QzTipsLayer.h shows one.
//
//     QzTips::showItemTip(itemId, QzTips::ownPrice, count, icon, true);
#pragma once

#include "Controlls/Placement.h"
#include "Utility/Records.h"
#include "engine/label.h"
#include "engine/sprite.h"

class QzButton;

// What the tip of an item tells the tip of books, which it knows only by name.
struct BookTip { // "UniqueKungFuTip"
    virtual ~BookTip() = default;
    virtual void showBook(Node* icon, u32 itemId) = 0; // no buttons; the worn one beside it
};

class QzTips : public NinePatch {
public:
    static constexpr int ownPrice = 0, noPrice = -1;
    static constexpr int salePrice = -2;     // what the player gets for one, if he can sell it
    static constexpr int highlightTag = 777; // on the icon that was touched

    QzTips();
    ~QzTips() override;

    // Opens the popup that suits the item, without buttons; none for an unknown item. Any other price than
    // the three above replaces the item's own, and a count of 0 is then what that price buys. The icon may be
    // null.
    static void showItemTip(u32 itemId, int price, int count, Node* icon, bool squareFrame);

    // The same, but books and followers get the tip of plain stuff too.
    static void NEWshowItemTip(u32 itemId, int price, int count, Node* icon);

    void setSelectFrame(Node* icon, bool square); // highlights it for as long as the tip lives
    void setPriceText(int price);
    void hidePrice(); // and closes up its row
    void close();     // with the layer that shows it

    // Both stand on their lower left corner.
    virtual Sprite* addSplitLine(Point position);
    virtual Label* addTextLabel(const std::string& text,
                                Color textColor,
                                Point position,
                                float fontSize = 16,
                                const std::string& font = Fonts::bold);

protected:
    static constexpr float rowHeight = 20, buttonY = 40;

    struct Line {
        std::string text;
        Color color;
    };

    static Color colorOf(u32 itemId); // of its quality; never too dark to read

    // Rows. Each goes on top of those before it.

    void startRows(float width, float margin, bool aboveButtons);
    Label* addRow(const std::string& text, Color textColor, float indent = 0); // a long text wraps
    void addColumns(const std::vector<Line>& lines, float indent = 0);         // two a row, shrunk alike
    void addSplitRow();
    void addDescription(const std::string& text); // with a split line above it; nothing for an empty one
    void addHeader(u32 itemId, const Line& title, const std::string& remark = {}); // beside the item's icon
    void endRows();                                                                // sets the size

    Node* addIcon(const std::string& frame, const std::string& picture, Point lowerLeft);
    QzButton* addButton(const std::string& caption, float x, int priority, Callback<Node*> onTap);

    Node* host(Node* panel); // shows it in the frame's place, around the tip's position; null stays null

    Label* priceLabel = nullptr;
    float width = 0, margin = 0;
    float rowY = 0; // where the next row goes

private:
    Weak<Node> highlight;
};
