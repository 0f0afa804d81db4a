// Plays what runs in the test's own process, as `--drive` does from outside.
//
//     Player player;
//     player.show(CCBShop::create());
//     player.tap("BtnBuy");
//     EXPECT_TRUE(player.sees("Not enough gold"));
//
// A `what` is a member name or, if no shown node has that name, the whole of a text.
#pragma once

#include "engine/node.h"
#include "host/Driver.h"

#include <gtest/gtest.h>

class Player : public Driver {
public:
    // Puts the node into the running scene; without one, into a new one.
    template <class T> T* show(T* node) { return addToScene(node), node; }

    // Null when nothing of the kind is shown. Good until the next frame.
    template <class T = Node> T* find(const std::string& what) const {
        return dynamic_cast<T*>(lookFor(what));
    }

    testing::AssertionResult sees(const std::string& text) const;       // as the whole of a text
    testing::AssertionResult seesPartly(const std::string& part) const; // within one
    std::vector<std::string> texts() const;                             // all that are shown
    testing::AssertionResult wait(const std::string& what, double seconds = defaultWait);

    // To tap what is not shown fails the test.
    using Driver::tap;
    Taken tap(const std::string& what);
    Taken tap(const Node* node);

    using Driver::press;
    Taken press(int finger, const std::string& what); // it stays down until release(finger)

    Taken fillIn(const std::string& editBox, const std::string& text); // taps it, empties it, types

    using Driver::shot;
    void shot(const std::string& file); // a PNG, to look at

private:
    void addToScene(Node* node);
    Node* lookFor(const std::string& what) const;
    testing::AssertionResult missing(const std::string& what) const;
};
