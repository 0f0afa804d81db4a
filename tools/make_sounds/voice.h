// The instruments: each is a handful of partials that die away, and some breath or noise.
#pragma once

#include <string>
#include <vector>

constexpr int sampleRate = 22050;

struct Note {
    double hertz = 440;
    double seconds = 1;  // how long it is held; what is struck or plucked rings as long as it likes
    bool slides = false; // up from a whole tone below, as a zither's string is pressed
    bool wavers = false;
};

struct Voice {
    struct Partial {
        double ratio, gain, fading; // seconds in which it falls to a third
    };
    std::vector<Partial> partials;
    double attack = 0.002;
    bool held = false; // blown, so it ends with the note
    double noise = 0;  // around the note's pitch
    double noiseFading = 1;
    double drop = 0; // how much higher it begins, like a drum's skin
    double dropFading = 0.04;

    static const Voice& named(const std::string& name); // throws when there is none

    std::vector<float> play(const Note& note) const;
};

// "A4" is 440; "F#3" and "Bb5" are what one expects. Throws for anything else.
double hertzOf(const std::string& pitch);
