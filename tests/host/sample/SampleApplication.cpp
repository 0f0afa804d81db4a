// The smallest game that has something to tap, to drag and to type into, and that waits for a server.

#include "engine/actions.h"
#include "engine/device.h"
#include "engine/director.h"
#include "engine/edit_box.h"
#include "engine/http.h"
#include "engine/random.h"
#include "engine/scroll_view.h"
#include "engine/settings.h"
#include "engine/timers.h"

namespace {

class SampleLayer : public ColorLayer, public EditBoxDelegate {
public:
    SampleLayer() : ColorLayer({0, 0, 80, 255}) {
        status = add(Label::create("Ready"), "Status", {480, 600});
        lamp = add(ColorLayer::create({255, 0, 0, 255}, {100, 100}), "Lamp", {800, 500});
        addButton("BtnLight", "Light the lamp", {480, 500}, {this, &SampleLayer::light});
        addButton("BtnAsk", "Ask", {480, 420}, {this, &SampleLayer::askServer});
        add(EditBox::create({300, 50}, nullptr), "Field", {480, 320})->delegate = this;

        // Yellow below and white above; at first only the yellow half is in the window.
        Node* const content = ColorLayer::create({255, 255, 0, 255}, {200, 400});
        content->name = "Content";
        content->addChild(ColorLayer::create({255, 255, 255, 255}, {200, 200}))->position = {0, 200};
        add(ScrollView::create({200, 200}, content), "List", {50, 50})->direction =
            ScrollView::Direction::vertical;

        Label* const late = add(Label::create("Better late"), "Late", {480, 100});
        late->visible = false;
        late->runAction(Act::sequence({Act::delay(2), Act::show()}));
    }

    bool onBackKey() override {
        say("Back");
        return true;
    }

    void editBoxReturned(EditBox* box) override { say("Hello, " + box->text); }

private:
    template <class T> T* add(T* node, const std::string& name, Point position) {
        node->name = name;
        node->position = position;
        return addChild(node);
    }

    void
    addButton(const std::string& name, const std::string& title, Point position, Callback<Node*> handler) {
        ControlButton* const button = add(ControlButton::create(title, ""), name, position);
        button->setContentSize({200, 60});
        button->setHandler(handler);
    }

    void say(const std::string& text) {
        status->text = text;
        logLine("%s", text.c_str());
    }

    void light() {
        lamp->color = Colors::green;
        say("Lit");
    }

    void askServer() {
        Http::send({.url = Device::launchOption("server"), .completion = {this, &SampleLayer::answered}});
        schedule(this, &SampleLayer::giveUp, after(1));
    }

    void answered(const HttpResponse& response) {
        unschedule(this, &SampleLayer::giveUp);
        say(response.bytes);
    }

    void giveUp() { say("Too late"); }

    Label* status;
    Node* lamp;
};

class SampleApplication : public Application {
    void launched() override {
        Settings::setInt("launches", Settings::getInt("launches") + 1);
        logLine("Launch %d, %s, chance %d",
                Settings::getInt("launches"),
                Device::language() == Device::Language::chinese ? "Chinese" : "not Chinese",
                Random::next());
        Director::replaceScene(Scene::create());
        Director::nextScene()->addChild(new SampleLayer);
    }

    void enteredBackground() override { logLine("Background"); }
    void enteredForeground() override { logLine("Foreground"); }
};

} // namespace

Application* createApplication() {
    static SampleApplication application;
    return &application;
}
