// The scene graph. Here and in all of the 2D layer, what is only a value is a public member, and what has
// consequences is a function.
#pragma once

#include "engine/callback.h"
#include "engine/geometry.h"

#include <string>
#include <vector>

class Action;
class Canvas;
struct Touch;

// Whether a removal stops the actions and timers of the whole branch, or lets them wait for its return.
enum class Cleanup { no, yes };

class Node : public Object {
public:
    static Node* create() { return new Node; }
    ~Node() override;

    // Where it is

    Point position;             // of the anchor, from the parent's lower left corner
    Point anchor;               // in fractions of the size; scaling and rotation are about it
    bool ignoresAnchor = false; // then the position is that of the lower left corner
    float scaleX = 1, scaleY = 1;
    float rotation = 0; // degrees, clockwise

    void setScale(float scale) { scaleX = scaleY = scale; }
    virtual Size getContentSize() const { return contentSize; }
    virtual void setContentSize(Size size) { contentSize = size; }

    Rect getBounds() const { return Rect::of(getContentSize()); } // in its own space
    Rect getBoundingBox() const;                                  // in the parent's
    Rect getWorldBox() const;
    Point toWorld(Point own) const;
    Point fromWorld(Point world) const;
    Point toSpaceOf(const Node* other, Point own) const;
    Transform toParentTransform() const;
    Transform toWorldTransform() const;

    // How it looks. Visibility is inherited; opacity and colour are not.

    bool visible = true;
    std::uint8_t opacity = 255;
    Color color;

    bool isShown() const; // visible, and so are all above it

    // Who it is

    std::int32_t tag = -1;
    std::string name; // the member name that its layout gave it
    Ref<Object> userObject;
    std::int64_t userValue = 0;

    // Its family. Children stand by z, then in the order of adding; a negative z lies behind the node's own
    // picture.

    // Answers the child. Null is no child, so a factory's answer can be added. One that has a parent moves.
    //
    //     addChild(child)   addChild(child, z)   addChild(child, z, tag)
    template <class Pointer, class... ZAndTag> auto* addChild(const Pointer& child, ZAndTag... zAndTag) {
        auto* const node = std::to_address(child);
        adopt(node, zAndTag...);
        return node;
    }

    virtual void removeFromParent() { detach(); } // a panel may close in a way of its own
    void detach(Cleanup cleanup = Cleanup::yes);  // the plain removal, which the next two use
    void removeChildByTag(std::int32_t tag, Cleanup cleanup = Cleanup::yes);
    void removeAllChildren(Cleanup cleanup = Cleanup::yes);
    void cleanUp();

    Node* getParent() const { return parent; }
    std::vector<Node*> getChildren() const;      // a copy: the loop may add and remove
    Node* getChildByTag(std::int32_t tag) const; // the first, or null
    template <class T> T* getChildByTag(std::int32_t tag) const {
        return dynamic_cast<T*>(getChildByTag(tag));
    }
    int getZOrder() const { return z; }
    void setZOrder(int z);

    // The stage is the running scene with all below it. Only there do actions and timers run, and touches
    // come.

    bool isOnStage() const { return onStage; }
    void enterStage(); // for the director and for tests: a child follows its parent by itself
    void leaveStage();
    bool paused = false; // holds this node's own actions and timers

    // Actions (actions.h). An action that is in use elsewhere is copied; the answer is the one that runs.

    Action* runAction(Action* action);
    Action* runAction(Action* action, std::uint32_t tag);
    Action* getActionByTag(std::uint32_t tag) const;
    bool hasActions() const { return !actions.empty(); }
    void stopAction(const Action* action);
    void stopActionByTag(std::uint32_t tag); // the first
    void stopAllActions();

    // Touches (touches.h). A lower priority is asked first; a change counts at once, as a new registration.

    bool swallowsTouches = true; // read when it registers
    bool isSwitch = false;       // a second quick tap would undo the first, or spoil it: it does not count
    bool paysAnew = false;       // each tap buys one more, but a double click only one
    bool isHarmless = false;     // it costs nothing: the second of two quick taps may meet it somewhat sooner
    bool takesEachPress = false; // it is held, or struck in haste: the second may meet it at once

    // Of its children the topmost is asked first, with all below it, at this node's own priority: among them
    // theirs do not count.
    bool asksTopmostFirst = false;

    bool isTouchEnabled() const { return touchEnabled; }
    void setTouchEnabled(bool enabled);
    int getTouchPriority() const { return touchPriority; }
    void setTouchPriority(int priority);

    virtual Rect getTouchRect() const { return getBounds(); } // where it takes them, in its own space

    virtual bool touchBegan(const Touch&) {
        return false;
    } // true claims the touch: only then come the others
    virtual void touchMoved(const Touch&) {}
    virtual void touchEnded(const Touch&) {}
    virtual void touchCancelled(const Touch&) {}

    // Drawing (canvas.h)

    void visit(Canvas& canvas); // this node with all below it, if it is visible

    // What those are told who look at the tree from outside: tests, and --drive.

    virtual std::string shownText() const { return {}; }
    virtual bool acceptsInput() const { return true; }

    bool isClosed() const override;

protected:
    // Both come again at every re-adding, and may add and remove nodes. An override calls its base's: first
    // when entering, last when leaving.
    virtual void onEnter() {} // before the children enter
    virtual void onExit() {}  // after the children have left

    virtual void registerForTouches(); // called while touches are enabled: on entering, and after a change

    virtual void draw(Canvas&) {}            // the node's own picture, in its own space
    virtual void drawBranch(Canvas& canvas); // that and the children: what a node overrides to clip them

private:
    friend class Action;

    void adopt(Node* child);
    void adopt(Node* child, int z);
    void adopt(Node* child, int z, std::int32_t tag);
    const std::vector<Ref<Node>>& sortedChildren() const;
    void renewTouches();

    Node* parent = nullptr;
    mutable std::vector<Ref<Node>> children;
    mutable bool sorted = true;
    int z = 0;
    std::uint64_t arrival = 0;
    Size contentSize;
    bool onStage = false;
    std::vector<Action*> actions;
    bool touchEnabled = false;
    int touchPriority = 0;
};

// create() of any node class, as layouts and the list of panels keep it.
template <class T> Node* make() { return T::create(); }
