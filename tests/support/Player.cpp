#include "tests/support/Player.h"

#include "engine/director.h"
#include "engine/edit_box.h"
#include "engine/files.h"
#include "engine/layer.h"

void Player::addToScene(Node* node) {
    if (!Director::nextScene()) Director::replaceScene(Scene::create());
    Director::nextScene()->addChild(node);
    Director::frame(0);
}

Node* Player::lookFor(const std::string& what) const {
    Node* const named = Driver::find(Name{what});
    return named ? named : Driver::find(Text{what});
}

std::vector<std::string> Player::texts() const {
    std::vector<std::string> shown;
    for (const Node* node : nodes()) {
        if (node->isShown() && !node->shownText().empty()) shown.push_back(node->shownText());
    }
    return shown;
}

testing::AssertionResult Player::missing(const std::string& what) const {
    auto failure = testing::AssertionFailure() << '"' << what << "\" is not shown; these are:";
    for (const std::string& text : texts()) failure << " \"" << text << '"';
    return failure;
}

testing::AssertionResult Player::sees(const std::string& text) const {
    return Driver::find(Text{text}) ? testing::AssertionSuccess() << '"' << text << "\" is shown"
                                    : missing(text);
}

testing::AssertionResult Player::seesPartly(const std::string& part) const {
    for (const std::string& text : texts()) {
        if (text.find(part) != text.npos) return testing::AssertionSuccess() << '"' << text << "\" is shown";
    }
    return missing(part);
}

testing::AssertionResult Player::wait(const std::string& what, double seconds) {
    const bool came = waitUntil([&] { return lookFor(what) != nullptr; }, seconds);
    return came ? testing::AssertionSuccess() << '"' << what << "\" has come" : missing(what);
}

Driver::Taken Player::tap(const std::string& what) {
    if (const Node* const node = lookFor(what)) return tap(node);
    ADD_FAILURE() << missing(what).message();
    return {};
}

Driver::Taken Player::tap(const Node* node) {
    if (node && node->isShown()) return tap(node->getWorldBox().centre());
    ADD_FAILURE() << "The node to tap is not shown";
    return {};
}

Driver::Taken Player::press(int finger, const std::string& what) {
    if (const Node* const node = lookFor(what)) return press(finger, node->getWorldBox().centre());
    ADD_FAILURE() << missing(what).message();
    return {};
}

Driver::Taken Player::fillIn(const std::string& editBox, const std::string& text) {
    tap(editBox);
    EXPECT_TRUE(EditBox::opened()) << "A tap on " << editBox << " opens no edit box";
    if (EditBox* const box = EditBox::opened()) box->text.clear();
    return type(text);
}

void Player::shot(const std::string& file) { EXPECT_TRUE(Files::writeSafely(file, shot().toPng())) << file; }
