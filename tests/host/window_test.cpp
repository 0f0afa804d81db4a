#include "host/Window.h"

#include "engine/clock.h"
#include "engine/director.h"
#include "engine/edit_box.h"
#include "engine/layer.h"
#include "engine/main_thread.h"
#include "engine/screen.h"
#include "tests/support/Player.h"

// A display in the place of SDL's own, which without a screen has one size, and may not place a window.
static SDL_Rect display{0, 0, 1024, 768}, leftByPanels = display;
static int windowTop = 0;

int SDL_GetDisplayBounds(int, SDL_Rect* answer) {
    *answer = display;
    return 0;
}

int SDL_GetDisplayUsableBounds(int, SDL_Rect* answer) {
    *answer = leftByPanels;
    return 0;
}

void SDL_SetWindowPosition(SDL_Window*, int, int y) { windowTop = y; }

namespace {

// No window comes up, whatever SDL_VIDEODRIVER says.
const bool isHidden = SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);

TEST(WindowSize, SuitsTheDisplay) {
    const struct {
        SDL_Rect display, left;
        Size size;
    } desktops[] = {{{0, 0, 1920, 1080}, {0, 0, 1920, 1040}, {960, 640}},
                    {{0, 0, 2560, 1440}, {0, 0, 2560, 1400}, {960, 640}},
                    {{1920, 0, 3840, 2160}, {1920, 0, 3840, 1040}, {1920, 1280}}, // beside the first
                    {{0, 0, 2160, 3840}, {0, 0, 2160, 3800}, {1920, 1280}},
                    {{0, 0, 1280, 720}, {0, 40, 1280, 680}, {960, 640}},
                    {{0, 0, 1024, 600}, {0, 40, 1024, 560}, {780, 520}},
                    {{0, 0, 1024, 600}, {}, {840, 560}}};
    for (const auto& [whole, left, size] : desktops) {
        display = whole;
        leftByPanels = left;
        windowTop = 0;
        const Window window("Test", {}, false);
        EXPECT_EQ(Screen::size(), size);
        EXPECT_EQ(window.sizeAtLaunch(), (Size{960, 640})) << "the shape";
        EXPECT_TRUE(whole.h > 800 || windowTop >= left.y + 40) << "its title bar lies under the panel";
    }
}

// Closes at a tap, and the frame takes its time over it.
struct Door : Layer {
    Door() { setTouchEnabled(true); }
    bool touchBegan(const Touch&) override { return true; }
    void touchEnded(const Touch&) override {
        removeFromParent();
        postToMain([] { Clock::advance(0.4); });
    }
};

void click() {
    for (const Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
        SDL_Event event{.button = {.type = type, .button = SDL_BUTTON_LEFT}};
        event.button.state = type == SDL_MOUSEBUTTONDOWN ? SDL_PRESSED : SDL_RELEASED;
        event.button.x = event.button.y = 30;
        SDL_PushEvent(&event);
    }
}

// However slow a frame is: what a player taps twice he taps twice.
TEST(Mouse, DoesNotReachThroughWhatItsDoubleClickCloses) {
    Window window("Test", {96, 64}, false);
    Clock::stopAt(0);
    const auto frame = [&] { Director::frame(Director::frameInterval, [&] { window.forwardInput(); }); };

    Player player;
    for (const bool together : {true, false}) {
        const Ref<Node> behind = player.show(new Door);
        player.show(new Door)->setTouchPriority(-1);
        Clock::advance(1);
        frame();
        click();
        if (!together) frame();
        click();
        frame();
        frame();
        EXPECT_TRUE(behind->isOnStage());

        Clock::advance(0.3);
        frame();
        click();
        frame();
        EXPECT_FALSE(behind->isOnStage());
    }
}

TEST(Mouse, PressesNothingWithTheClickThatBringsTheGameBack) {
    Window window("Test", {96, 64}, false);
    const Ref<Node> door = Player().show(new Door);
    SDL_Event lost{.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}};
    SDL_PushEvent(&lost);
    for (const bool staysClosed : {true, false}) {
        click();
        Director::frame(Director::frameInterval, [&] { window.forwardInput(); });
        EXPECT_EQ(door->isOnStage(), staysClosed);
    }
}

TEST(Keys, InAnotherWindowStopOnlyWhatNeedsThem) {
    Window window("Test", {96, 64}, false);
    const auto isStoppedAfter = [&](SDL_Event event) {
        SDL_PushEvent(&event);
        Director::frame(Director::frameInterval, [&] { window.forwardInput(); });
        return Director::isInBackground();
    };
    const SDL_Event lost{.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}};
    const SDL_Event gained{.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_GAINED}};
    const SDL_Event restored{.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_RESTORED}};
    const SDL_Event minimised{.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_MINIMIZED}};
    const SDL_Event click{
        .button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .state = SDL_PRESSED}};

    EXPECT_FALSE(isStoppedAfter(lost));
    Director::needsKeys = [] { return true; };
    EXPECT_TRUE(isStoppedAfter({})) << "a fight that has begun meanwhile";
    EXPECT_TRUE(isStoppedAfter(restored));
    EXPECT_FALSE(isStoppedAfter(gained));
    EXPECT_TRUE(isStoppedAfter(lost));
    EXPECT_FALSE(isStoppedAfter(click));

    const auto waitsForTheDisplay = [] {
        SDL_RendererInfo info{};
        SDL_GetRendererInfo(Screen::renderer(), &info);
        return (info.flags & SDL_RENDERER_PRESENTVSYNC) != 0;
    };
    bool isFought = true;
    Director::needsKeys = [] { return false; };
    Director::goesOnUnseen = [&] { return isFought; };
    EXPECT_FALSE(isStoppedAfter(lost));
    EXPECT_FALSE(waitsForTheDisplay()) << "which may show nothing of it";
    EXPECT_FALSE(isStoppedAfter(minimised));
    isFought = false;
    EXPECT_TRUE(isStoppedAfter({})) << "a fight that has ended meanwhile";
    EXPECT_FALSE(isStoppedAfter(restored));
    EXPECT_FALSE(isStoppedAfter({})) << "its result is in sight";
    EXPECT_FALSE(isStoppedAfter(gained));
    EXPECT_TRUE(waitsForTheDisplay());
    Director::needsKeys = Director::goesOnUnseen = {};
    EXPECT_TRUE(isStoppedAfter(minimised)) << "the town";
    EXPECT_FALSE(isStoppedAfter(gained)) << "though no loss was told";
}

TEST(Keys, APhonesBackKeyClosesWhatEscapeCloses) {
    Window window("Test", {96, 64}, false);
    Player player;
    for (const SDL_Keysym key :
         {SDL_Keysym{SDL_SCANCODE_ESCAPE, SDLK_ESCAPE}, {SDL_SCANCODE_AC_BACK, SDLK_AC_BACK}}) {
        const Ref<Node> door = player.show(new Door);
        door->name = "WayOut";
        player.show(EditBox::create())->open();
        for (const bool isTyping : {true, false}) {
            for (const Uint32 type : {SDL_KEYDOWN, SDL_KEYUP}) {
                SDL_Event event{.key = {.type = type, .keysym = key}};
                SDL_PushEvent(&event);
            }
            Director::frame(Director::frameInterval, [&] { window.forwardInput(); });
            EXPECT_FALSE(EditBox::opened());
            EXPECT_EQ(door->isOnStage(), isTyping);
        }
    }
}

// SDL 3, where it answers for SDL 2, takes no typed text from a program.
bool canType() {
    SDL_version version;
    SDL_GetVersion(&version);
    return version.patch < 50;
}

TEST(Keys, AndNoInputMethodWriteAPassword) {
    if (!canType()) GTEST_SKIP();
    Window window("Test", {96, 64}, false);
    Player player;
    EditBox* const box = player.show(EditBox::create());
    const auto type = [&](std::initializer_list<const char*> texts) {
        box->text.clear();
        box->open();
        for (const std::string text : texts) {
            SDL_Event event{.text = {.type = SDL_TEXTINPUT}};
            text.copy(event.text.text, text.size());
            SDL_PushEvent(&event);
        }
        window.forwardInput();
        return box->text;
    };
    EXPECT_EQ(type({"l", "我爱你", "yogini"}), "l我爱你yogini");

    box->password = true;
    EXPECT_EQ(type({"l", "é", "я", "€", "·", "\uFEFB", "\u0644\u0627", "8"}), "léя€·\uFEFB\u0644\u06278");
    EXPECT_EQ(box->placeholder, "");
    for (const char* const composed : {"我", "yogini", "——", "“"})
        EXPECT_EQ(type({"1", composed, "8"}), "") << composed;
    EXPECT_NE(box->placeholder, "") << "it says why it is empty";
}

TEST(Keys, CtrlAndVPasteOnEveryKeyboard) {
    if (!canType()) GTEST_SKIP();
    Window window("Test", {96, 64}, false);
    SDL_SetClipboardText("1");
    EditBox* const box = Player().show(EditBox::create());
    box->open();

    const struct {
        SDL_Scancode place;
        SDL_Keycode letter;
        SDL_TextInputEvent typed; // by the same key
        const char* text;
    } keys[] = {{SDL_SCANCODE_V, SDLK_v, {}, "12"},
                {SDL_SCANCODE_PERIOD, SDLK_v, {}, "12"}, // Dvorak
                {SDL_SCANCODE_V, SDLK_k, {}, "2"},
                {SDL_SCANCODE_V, 0x43C, {.type = SDL_TEXTINPUT, .text = "м"}, "12"}}; // Russian
    for (const auto& [place, letter, typed, text] : keys) {
        box->text = "";
        SDL_Event press{.key = {.type = SDL_KEYDOWN, .keysym = {place, letter, KMOD_LCTRL}}};
        SDL_Event input{.text = typed}, release{.key = {.type = SDL_KEYUP}},
            next{.text = {.type = SDL_TEXTINPUT, .text = "2"}};
        for (SDL_Event* const event : {&press, &input, &release, &next}) SDL_PushEvent(event);
        window.forwardInput();
        EXPECT_EQ(box->text, text) << place << ' ' << letter;
    }
}

} // namespace
