// A task's talk as a dialogue over the whole screen: the speaker's bust and name, and his line typed out. A
// tap finishes the line, goes on to the next, or ends the clip. Its caller adds it to the top overlay.
// After a fight the last blows are still being struck: there it takes no tap in its first half second.
#pragma once

#include "engine/label.h"
#include "engine/layer.h"

enum class kClipState { inTown, beforeBattle, afterWin }; // the whole talk, or one side of its `overIndex`

// A node that hides its controls while a clip plays.
class MovieOver {
public:
    virtual void onMovieOver(bool finished) = 0; // false when the clip starts

protected:
    virtual ~MovieOver() = default;
};

class MovieClip : public Layer {
public:
    static constexpr int clipTag = 10001;

    // Null for an unknown task; the listener, which may be null, then hears nothing.
    static MovieClip* create(int taskId, kClipState state, MovieOver* listener);

    bool touchBegan(const Touch&) override;

private:
    struct Line {
        int speaker; // 0 is the hero
        std::string text;
    };

    MovieClip(int taskId, std::vector<Line> lines, MovieOver* listener);

    void play();
    void listen() { isListening = true; }
    std::string showSpeaker(int speaker); // answers his name
    void typeNext() { showCharacters(shown + 1); }
    void showCharacters(std::size_t count);
    void addEndMarks();
    void finish();

    const int taskId;
    const std::vector<Line> lines;
    const Weak<MovieOver> listener;

    bool isListening = true;
    Node* page = nullptr; // all that belongs to the current line
    Label* textLabel = nullptr;
    std::size_t nextLine = 0;
    std::size_t length = 0, shown = 0; // of the current line, in characters
};
