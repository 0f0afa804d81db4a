// Putting nodes where they belong, for what is built in code.
#pragma once

#include "engine/label.h"

class NinePatch;

// The colours that most texts have.
namespace Colors {
inline constexpr Color title{255, 250, 0};
inline constexpr Color gold{242, 190, 106};
inline constexpr Color lightGreen{150, 255, 0};
inline constexpr Color lightRed{255, 106, 85}; // pure red is hard to read on a window
} // namespace Colors

// Adds the child with its anchor at that place, and answers it. Null stays null.
template <class T> T* place(Node* parent, T* child, Point position, Point anchor = Anchor::centre) {
    if (!child) return nullptr;
    child->anchor = anchor;
    child->ignoresAnchor = false;
    child->position = position;
    return parent->addChild(child);
}

// A label in the game's usual font.
Label* addLabel(Node* parent,
                const std::string& text,
                float size,
                Point position,
                Color color = Colors::white,
                Point anchor = Anchor::centre);

// The same with a thin black outline, for what stands on a picture.
Label* addOutlinedLabel(Node* parent,
                        const std::string& text,
                        float size,
                        Point position,
                        Color color = Colors::white,
                        Point anchor = Anchor::centre);

// The picture stretched to that size, all but `inset` points on each side. Never null.
NinePatch* addNinePatch(Node* parent, const std::string& picture, float inset, Point position, Size size);

// The plate on a window's upper edge, as the styles "titlePlate" and "title" make it. Answers its label.
Label* addTitlePlate(Node* window, const std::string& text);

// The next three work whatever the node's anchor is, and wherever its parent stands.
void putAtScreenPoint(Node* node, Point world); // its anchor
void centre(Node* node);                        // its middle, in that of the screen
void coverScreen(Node* node);                   // centred, and scaled by the larger of the two ratios

// Scales up scenery that a high screen's upper edge lies beyond. It stands on its lower left corner.
void reachTop(Node* scenery);

// Puts the widget where the placeholder stands, lower left corner on lower left corner, with its z-order, tag
// and name, and removes the placeholder. False when that has no parent.
bool replacePlaceholder(Node* placeholder, Node* widget);

// Makes it as large as fits into the room, but never larger than it is.
void shrinkInto(Node* node, Size room);
