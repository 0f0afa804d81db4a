/*
 * Mixes sounds into one buffer of float samples and turns that into the bytes of a WAV file.
 * Levels may go beyond 1 while sounds are added, because wav scales everything by the loudest
 * sample at the end. Reverberation lengthens the buffer, so it belongs before the step that fixes
 * the end, be it loop or cutSilence.
 */
#include "track.h"

#include "voice.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

void Track::add(const std::vector<float>& sound, double atSeconds, double gain) {
    const auto start = size_t(atSeconds * sampleRate);
    // The buffer only grows, and new room is silent, so sounds may be added in any order of time.
    samples.resize(std::max(samples.size(), start + sound.size()));
    for (size_t i = 0; i < sound.size(); ++i) samples[start + i] += float(sound[i] * gain);
}

// Echoes between walls of unrelated distances, each duller than the last, and then smeared.
void Track::reverberate(double amount) {
    // Two seconds of room for the echoes to die away in.
    samples.resize(samples.size() + 2 * sampleRate);
    std::vector<float> hall(samples.size());
    for (const size_t delay : {1013, 1187, 1361, 1553, 1733, 1949}) {
        std::vector<float> echo(samples.size());
        float dulled = 0;
        for (size_t i = delay; i < samples.size(); ++i) {
            // Follows the echo's own earlier output only by 0.6 of the difference, which takes
            // away high tones on each trip. The factor 0.8 below makes each trip weaker, so the
            // echo dies out.
            dulled += 0.6f * (echo[i - delay] - dulled);
            echo[i] = samples[i - delay] + 0.8f * dulled;
            hall[i] += echo[i] / 6;
        }
    }
    for (const size_t delay : {277, 113, 41}) {
        // The loop overwrites hall and needs both its new values and the old input, hence the
        // copy.
        const std::vector<float> before = hall;
        for (size_t i = delay; i < hall.size(); ++i)
            hall[i] = before[i - delay] + 0.6f * (hall[i - delay] - before[i]);
    }
    add(hall, 0, amount);
}

void Track::loop(double seconds) {
    // At least one sample, as the length is a divisor below.
    const size_t length = std::max<size_t>(1, size_t(seconds * sampleRate));
    // With a length of 100, sample 250 is added to sample 50. A shorter buffer is filled up with
    // silence instead.
    for (size_t i = length; i < samples.size(); ++i) samples[i % length] += samples[i];
    samples.resize(length);
}

float Track::loudest() const {
    // Above zero, so that wav can divide by it even when the track is silent or empty.
    float level = 1e-6f;
    for (const float sample : samples) level = std::max(level, std::abs(sample));
    return level;
}

void Track::cutSilence() {
    const float audible = loudest() / 300;
    while (!samples.empty() && std::abs(samples.back()) < audible) samples.pop_back();
}

std::string Track::wav(double peak) const {
    const double scale = std::min(peak, 1.0) * 32767 / loudest();

    std::string bytes;
    const auto put = [&](uint32_t value, int size) {
        for (int i = 0; i < size; ++i) bytes += char(value >> 8 * i);
    };
    const auto dataSize = uint32_t(2 * samples.size());
    bytes += "RIFF";
    // The size counts what follows it: 4 bytes for WAVE, 24 for the format and 8 for the head of
    // the data, then the samples.
    put(36 + dataSize, 4);
    bytes += "WAVEfmt ";
    put(16, 4);
    put(1, 2); // plain samples
    put(1, 2); // one channel
    put(sampleRate, 4);
    put(2 * sampleRate, 4);
    put(2, 2);
    put(16, 2);
    bytes += "data";
    put(dataSize, 4);
    // The conversion to unsigned wraps, so the low two bytes of a negative sample are its two's
    // complement: -1 becomes FF FF.
    for (const float sample : samples) put(uint32_t(std::lround(sample * scale)), 2);
    return bytes;
}
