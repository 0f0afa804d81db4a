// A window onto a larger container, which a finger drags.
#pragma once

#include "engine/layer.h"

class ScrollView;

// An Object, so that it can be held weakly.
class ScrollViewDelegate {
public:
    virtual ~ScrollViewDelegate() = default;
    virtual void scrollViewDidScroll(ScrollView* view) = 0;
};

// Its own content size is that of the window. While shown, it claims a touch that begins there, without
// swallowing it: rows stand at a later priority than their view. setTouchEnabled(false) switches dragging
// off. What the container holds gets no touches outside the window.
class ScrollView : public Layer {
public:
    enum class Direction { horizontal, vertical, both };
    static constexpr float decelerationRate = 0.95f; // a frame

    ScrollView();
    static ScrollView* create(Size viewSize = {}, Node* container = nullptr);

    Direction direction = Direction::both;
    bool clips = true;
    bool bounces = true;
    Weak<ScrollViewDelegate> delegate;

    // There is always one. Setting another removes the old, and anchors the new one at its lower left.
    Node* getContainer() const { return container; }
    void setContainer(Node* container);

    // The offset is the container's position: either may be set, without clamping, or moved by actions.
    Point getOffset() const { return container->position; }
    void setOffset(Point offset, bool animated = false);
    Point getMinOffset() const; // the view's size less the container's: shows its top and its right end
    Point getMaxOffset() const { return {}; }
    bool isWithinBounds() const;

    bool touchBegan(const Touch& touch) override;
    void touchMoved(const Touch& touch) override;
    void touchEnded(const Touch& touch) override;
    void touchCancelled(const Touch& touch) override;

protected:
    // For subclasses that replace touchEnded(): forgets the finger, and answers whether that ended a drag or
    // a press.
    bool release(const Touch& touch);
    void startDecelerating(); // decelerate() each frame, until it is stopped or a finger comes
    void stopDecelerating();

    virtual void decelerate(); // moves on by scrollDistance, which shrinks; in the end, settle()
    virtual void settle();     // glides back within the bounds

    void drawBranch(Canvas& canvas) override;
    void onExit() override;

    std::vector<int> heldFingers;
    Point scrollDistance; // of the last move

private:
    struct Glide;

    Point withinBounds(Point offset) const;
    void scrollBy(Point distance);
    void moveContainer(Point offset);

    Ref<Node> container;
    double lastMoveTime = 0;
};
