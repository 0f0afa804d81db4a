// Plays the scores of assets/sounds into files.
#include "track.h"
#include "voice.h"

#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>
#include <tinyxml2.h>

namespace fs = std::filesystem;
using Element = tinyxml2::XMLElement;

namespace {
constexpr auto usage = R"(Usage: make_sounds RESOURCES SCORE.xml...
Synthesises each sound of the scores into the folder RESOURCES, as WAV data whatever its name ends in.
assets/sounds/README.md explains how a score is written.
)";

// The stream keeps its own copy of the text and splits it at white space. An attribute that is
// there but empty gives a stream without words; only a missing one throws.
std::istringstream wordsOf(const Element* element, const char* attribute) {
    const char* text = element->Attribute(attribute);
    if (!text) throw std::runtime_error(std::string("\"") + attribute + "\" is missing");
    return std::istringstream(text);
}

// Answers when the part ends.
double playPart(Track& track, const Element* part, double beat) {
    // Takes the whole attribute rather than its first word, so stray spaces in it would make the
    // name unknown.
    const Voice& voice = Voice::named(wordsOf(part, "voice").str());
    double time = 0;
    for (int round = 0; round < part->IntAttribute("times", 1); ++round) {
        // Reading uses the stream up, so each round needs a new one. With times at 0 no round runs
        // and the part ends at 0.
        auto words = wordsOf(part, "notes");
        for (std::string word; words >> word;) {
            if (word == "|") continue;
            const size_t colon = word.find(':');
            // A length counts in beats and is 1 if left out: with a beat of 0.1, "A4:3" lasts 0.3
            // seconds and "A4" lasts 0.1.
            const double seconds =
                beat * (colon == std::string::npos ? 1 : std::stod(word.substr(colon + 1)));
            // Written as a negation so that NaN, which std::stod accepts, is refused along with
            // negative lengths. Zero passes.
            if (!(seconds >= 0)) throw std::runtime_error("\"" + word + "\" has no length");

            // The marks may stand anywhere before the colon. Each erase takes its mark out, so
            // "/A4~'" is down to "A4" by the time hertzOf reads it.
            std::string pitch = word.substr(0, colon);
            Note note{.seconds = seconds,
                      .slides = std::erase(pitch, '/') > 0,
                      .wavers = std::erase(pitch, '~') > 0};
            const double touch = std::erase(pitch, '\'') > 0 ? 0.5 : 1;
            if (pitch != "-") {
                note.hertz = hertzOf(pitch);
                track.add(voice.play(note), time, touch * part->DoubleAttribute("gain", 1));
            }
            // Advances by the written length, not by that of the samples, so a note may ring on
            // under the next ones. A rest does nothing but this.
            time += seconds;
        }
    }
    return time;
}

// Every part starts at time 0 on the same track, and the longest one sets the length of a loop.
void makeSound(const Element* sound, const fs::path& resources) {
    Track track;
    double length = 0;
    for (const Element* part = sound->FirstChildElement(); part; part = part->NextSiblingElement())
        length = std::max(length, playPart(track, part, sound->DoubleAttribute("beat", 0.1)));
    // Comes before the loop is closed, so that the echoes too are folded back to its beginning.
    if (sound->Attribute("hall")) track.reverberate(sound->DoubleAttribute("hall"));
    // Only the presence of the attribute counts; its value is not read.
    if (sound->Attribute("loop")) track.loop(length);
    else track.cutSilence();

    const std::string bytes = track.wav(sound->DoubleAttribute("peak", 0.7));
    auto names = wordsOf(sound, "name");
    for (std::string name; names >> name;) {
        fs::create_directories((resources / name).parent_path());
        // Flushing before the stream is tested brings out a write that fails only when the buffer
        // is emptied.
        if (!(std::ofstream(resources / name, std::ios::binary) << bytes << std::flush))
            throw std::runtime_error(name + " cannot be written");
    }
}

// Stops at the first sound that fails and names the line where that sound begins. Files written
// before it stay.
bool makeSounds(const char* score, const fs::path& resources) {
    tinyxml2::XMLDocument document;
    if (document.LoadFile(score) != tinyxml2::XML_SUCCESS || !document.RootElement()) {
        std::cerr << score << ": " << document.ErrorStr() << '\n';
        return false;
    }
    for (const Element* sound = document.RootElement()->FirstChildElement(); sound;
         sound = sound->NextSiblingElement()) {
        try {
            makeSound(sound, resources);
        } catch (const std::exception& error) {
            std::cerr << score << ':' << sound->GetLineNum() << ": " << error.what() << '\n';
            return false;
        }
    }
    return true;
}
} // namespace

int main(int count, char** words) {
    if (count == 2 && words[1] == std::string("--help")) {
        std::cout << usage;
        return 0;
    }
    if (count < 3) {
        std::cerr << usage;
        return 2;
    }
    // The first word is the folder, so the scores begin at 2. A failing score keeps the later ones
    // from being read.
    for (int i = 2; i < count; ++i)
        if (!makeSounds(words[i], words[1])) return 1;
    return 0;
}
