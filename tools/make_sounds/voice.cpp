/*
 * Keeps the table of voices and turns a note into samples. Voice::play first follows the pitch
 * through the note, recording the phase and laying down the noise, then adds each partial as a
 * fading sine on that phase, and last shapes the beginning and the end. hertzOf turns a written
 * pitch into the frequency that play starts from.
 */
#include "voice.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numbers>
#include <random>
#include <stdexcept>

namespace {
// Fading over 1000 seconds is as good as none within a note, so a held voice keeps its level until
// the release, the last 0.12 seconds.
constexpr double pi = std::numbers::pi, endless = 1000, release = 0.12;

const std::map<std::string, Voice> voices{
    {"zither",
     {.partials = {{1, 1, 0.95},
                   {2.001, 0.55, 0.62},
                   {3.004, 0.36, 0.42},
                   {4.009, 0.2, 0.27},
                   {5.02, 0.14, 0.19},
                   {6.03, 0.06, 0.13},
                   {8.07, 0.05, 0.07}},
      .noise = 0.25,
      .noiseFading = 0.008}},
    {"lute",
     {.partials = {{1, 0.8, 0.3},
                   {2, 0.7, 0.2},
                   {3.01, 0.5, 0.14},
                   {4.02, 0.35, 0.1},
                   {5.04, 0.25, 0.07},
                   {7.08, 0.15, 0.04}},
      .noise = 0.4,
      .noiseFading = 0.006}},
    {"flute",
     {.partials = {{1, 1, endless}, {2, 0.2, endless}, {3, 0.09, endless}},
      .attack = 0.11,
      .held = true,
      .noise = 0.1,
      .noiseFading = 1.5}},
    {"chime", {.partials = {{1, 1, 0.35}, {2.76, 0.35, 0.14}, {5.4, 0.15, 0.05}}}},
    {"bell",
     {.partials = {{0.5, 0.6, 1.5},
                   {1, 1, 1.2},
                   {1.004, 0.5, 1.2},
                   {1.5, 0.3, 0.8},
                   {2, 0.5, 0.7},
                   {2.66, 0.3, 0.4},
                   {4.1, 0.2, 0.2}},
      .noise = 0.4,
      .noiseFading = 0.01}},
    {"gong",
     {.partials = {{1, 1, 1.1},
                   {1.48, 0.7, 0.9},
                   {2.13, 0.6, 0.8},
                   {2.91, 0.5, 0.6},
                   {3.77, 0.4, 0.55},
                   {5.23, 0.3, 0.45},
                   {7.1, 0.2, 0.3},
                   {9.4, 0.12, 0.25}},
      .attack = 0.012,
      .drop = 0.05,
      .dropFading = 0.5}},
    {"drum",
     {.partials = {{1, 1.6, 0.16}, {1.59, 0.5, 0.07}, {2.3, 0.4, 0.04}, {4.2, 0.25, 0.02}},
      .noise = 0.8,
      .noiseFading = 0.03,
      .drop = 0.9}},
    {"wood",
     {.partials = {{1, 1, 0.028}, {2.57, 0.4, 0.012}}, .attack = 0.001, .noise = 0.6, .noiseFading = 0.006}},
    {"wind",
     {.attack = 0.09, .held = true, .noise = 1.5, .noiseFading = 0.35, .drop = 1.5, .dropFading = 0.14}},
};

// Of an angle in turns that is not negative.
double sine(double turns) {
    // The table is filled on the first call. Whole turns drop out in the remainder: 1.25 turns
    // give step 10240, which is step 2048 of 8192, a quarter turn, where the sine is 1.
    constexpr int steps = 8192;
    static const auto table = [] {
        std::array<float, steps> values;
        for (int i = 0; i < steps; ++i) values[i] = float(std::sin(2 * pi * i / steps));
        return values;
    }();
    return table[uint64_t(turns * steps) % steps];
}

// Lets through what is near a frequency.
struct Resonance {
    // Carried from one sample to the next, so each note needs a Resonance of its own.
    double low = 0, band = 0;

    double pass(double sample, double hertz) {
        // Limited to 3150 Hz, which keeps the rate below 0.9; the feedback would run away with
        // much larger steps.
        const double rate = 2 * pi * std::min(hertz, sampleRate / 7.0) / sampleRate;
        low += rate * band;
        band += rate * (sample - low - 0.6 * band);
        return band;
    }
};
} // namespace

// The reference points into the constant table, so it stays valid while the program runs.
const Voice& Voice::named(const std::string& name) {
    const auto found = voices.find(name);
    if (found == voices.end()) throw std::runtime_error("there is no voice \"" + name + "\"");
    return found->second;
}

std::vector<float> Voice::play(const Note& note) const {
    // What is not held ignores the note's length and rings for five fadings, after which its first
    // partial is below one hundredth.
    const double seconds = held ? note.seconds + release : 5 * partials.front().fading;
    std::vector<float> samples(size_t(seconds * sampleRate));

    // The pitch changes during a note, so the phase is summed sample by sample; time multiplied by
    // the current pitch would jump.
    std::vector<double> turns(samples.size()); // of the lowest partial, from the note's beginning
    // Starts from the same default seed in every call, so the same score gives the same noise.
    std::minstd_rand chance;
    Resonance resonance;
    double turned = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const double time = double(i) / sampleRate;
        double hertz = note.hertz;
        if (drop > 0) hertz *= 1 + drop * std::exp(-time / dropFading);
        // Begins at 0.891 of the pitch, two semitones below, is halfway up after 0.16 seconds and
        // then settles on the pitch.
        if (note.slides) hertz *= 1 - 0.109 / (1 + std::pow(time / 0.16, 4));
        // Sways by up to 0.8 percent, 5.2 times a second, and takes half a second to reach that
        // depth.
        if (note.wavers) hertz *= 1 + 0.008 * std::min(1.0, time / 0.5) * sine(time * 5.2);
        turns[i] = turned += hertz / sampleRate;
        // After eight fadings the noise is down to about 0.03 percent and is left out. Its
        // resonance lies at twice the current pitch, so it moves with a drop or a slide.
        if (time < 8 * noiseFading)
            samples[i] = float(noise * std::exp(-time / noiseFading) *
                               resonance.pass(2.0 * chance() / chance.max() - 1, 2 * hertz));
    }

    // A copy, as the gain is used up below while the voice itself is constant.
    for (auto [ratio, gain, fading] : partials) {
        // Above half the sample rate a partial would fold back as a wrong, lower tone; the limit
        // of 9922 Hz stays clear of that.
        if (ratio * note.hertz > sampleRate * 0.45) continue;
        // Multiplying by this once per sample brings the gain to 1/e after the fading time, with
        // no exponential in the inner loop.
        const double remaining = std::exp(-1 / (fading * sampleRate));
        for (size_t i = 0; i < samples.size() && gain > 1e-4; ++i, gain *= remaining)
            samples[i] += float(gain * sine(turns[i] * ratio));
    }

    for (size_t i = 0; i < samples.size(); ++i) {
        const double time = double(i) / sampleRate;
        // The smallest ramp wins. A flute note of 0.5 seconds has 0.62 seconds of samples: it
        // rises over 0.11 and starts to fall at 0.5, just where the note ends.
        samples[i] *= float(std::min({1.0, time / attack, (seconds - time) / release}));
    }
    return samples;
}

double hertzOf(const std::string& pitch) {
    // The place of a letter in this string is its distance from C in semitones, with blanks for
    // the black keys: E is 4, F is 5, A is 9.
    const size_t step = pitch.empty() ? std::string::npos : std::string_view("C D EF G A B").find(pitch[0]);
    const std::string sign = pitch.size() > 2 ? pitch.substr(1, pitch.size() - 2) : "";
    if (step == std::string::npos || pitch.back() < '0' || pitch.back() > '9' ||
        (sign != "" && sign != "#" && sign != "b"))
        throw std::runtime_error("\"" + pitch + "\" is no pitch");
    // For "F#3" this is 5 - 9 + 1 - 12 = -15, which gives 185 Hz.
    const int aboveA4 = int(step) - 9 + (sign == "#") - (sign == "b") + 12 * (pitch.back() - '4');
    return 440 * std::exp2(aboveA4 / 12.0);
}
