// Changes over time, for Node::runAction():
//
//     tip->runAction(Act::sequence({Act::moveBy(1, {0, 80}), Act::fadeOut(0.3), Act::removeSelf()}));
//
// They run while their node is on stage. "By" actions add their share each frame, so several can move one
// node at once. A call may stop or replace the actions of its own node; one that was stopped never calls.
#pragma once

#include "engine/action.h"
#include "engine/node.h"

#include <vector>

struct Animation;

namespace Act {

Action* moveTo(double seconds, Point position);
Action* moveBy(double seconds, Point distance);
Action* curveTo(double seconds, Point firstControl, Point secondControl, Point end); // a cubic Bézier curve
Action* shake(double seconds, Point strength); // at most that far to either side, and back where it was

Action* scaleTo(double seconds, float scale);
Action* scaleTo(double seconds, float x, float y);
Action* rotateTo(double seconds, float degrees); // the shorter way; half a turn goes clockwise
Action* rotateBy(double seconds, float degrees);

Action* fadeIn(double seconds);  // from 0, whatever it was
Action* fadeOut(double seconds); // from 255, whatever it was
Action* fadeTo(double seconds, std::uint8_t opacity);
Action* tintTo(double seconds, Color color);
Action* blink(double seconds, int times); // leaves the node as visible as it was

Action* animate(const Animation& animation);          // of a Sprite
Action* progressTo(double seconds, float percentage); // of a Progress
Action* progressFromTo(double seconds, float from, float to);

Action* delay(double seconds);
Action* show();
Action* hide();
Action* place(Point position);
Action* removeSelf();

// Act::call(this, &Panel::done): the function may take the node that runs the action.
Action* call(Callback<Node*> callback);
template <class T, class Method> Action* call(T* target, Method method) { return call({target, method}); }

// When one of a sequence ends within a frame, the next gets the rest of the time step.
Action* sequence(const std::vector<Action*>& actions);
Action* together(const std::vector<Action*>& actions);
Action* repeat(Action* action, int times);
Action* forever(Action* action);

// Around a single action, or a whole sequence.
Action* easeIn(Action* action, float rate);
Action* easeOut(Action* action, float rate);
Action* easeInOut(Action* action, float rate);
Action* easeSineIn(Action* action);
Action* easeSineOut(Action* action);
Action* easeSineInOut(Action* action);
Action* easeExponentialIn(Action* action);
Action* easeExponentialOut(Action* action);
Action* easeBackOut(Action* action);

} // namespace Act
