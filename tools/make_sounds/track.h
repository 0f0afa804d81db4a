// One sound while its notes are added up.
#pragma once

#include <string>
#include <vector>

class Track {
public:
    void add(const std::vector<float>& sound, double atSeconds, double gain);
    void reverberate(double amount);

    // Makes it that long; what would ring on is heard at the beginning, so that it repeats without a seam.
    void loop(double seconds);

    void cutSilence(); // at the end, where it would only keep one of the few channels busy

    std::string
    wav(double peak) const; // 16 bits, mono, with its loudest sample at that part of the full range

private:
    float loudest() const;

    std::vector<float> samples;
};
