// Draws every panel into a folder of pictures.

#include "Utility/CommonUtility.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/director.h"
#include "engine/files.h"
#include "engine/random.h"
#include "engine/screen.h"
#include "tools/gallery/SampleStage.h"

#include <fmt/format.h>

#include <cstdio>
#include <filesystem>

static constexpr auto help = R"(gallery [--out FOLDER] [--lang en|zh] [--size WxH] [NAME...]
Draws every panel, or those whose name contains a NAME, with a sample player into FOLDER/Name.png.
The folder is "gallery" beside the programs' own unless given.
)";

int main(int argc, char** argv) {
    std::filesystem::path folder = Files::programFolder() + "../gallery";
    Size size{960, 640};
    std::vector<std::string> wanted;
    for (int i = 1; i < argc; ++i) {
        const std::string word = argv[i];
        // An option at the very end has no value. It then falls through to the branch for unknown
        // options, which prints the help and returns 2.
        const bool hasValue = i + 1 < argc;
        if (word == "--out" && hasValue) {
            folder = argv[++i];
        } else if (word == "--lang" && hasValue) {
            // Any value other than "zh" selects English.
            const bool chinese = argv[++i] == std::string_view("zh");
            Device::setLanguage(chinese ? Device::Language::chinese : Device::Language::english);
        } else if (word == "--size" && hasValue &&
                   std::sscanf(argv[i + 1], "%fx%f", &size.width, &size.height) == 2) {
            ++i;
        } else if (word.starts_with('-')) {
            fmt::print("{}", help);
            return word == "--help" ? 0 : 2;
        } else {
            wanted.push_back(word);
        }
    }

    // What the game writes during the run goes into this folder, which is deleted at the end.
    const std::filesystem::path scratch = folder / ".data";
    Files::setWritableFolder(scratch);
    CommonUtility::setSearchpath();
    // With time standing still and a fixed seed, a picture does not depend on how long the ones
    // before it took.
    Clock::stopAt(Clock::now());
    Random::fixSeed(1);
    if (!Screen::openOffscreen(size)) return 1;
    Director::launch(nullptr, size);

    bool allWritten = true;
    for (const auto& [name, sample] : SampleStage::samples()) {
        const auto matches = [&](const std::string& part) { return name.find(part) != name.npos; };
        // Any part of a name will do: "Tip" selects both CCBItemTip and UniqueKungFuTip. If
        // nothing matches, no picture is drawn and the program still returns 0.
        if (!wanted.empty() && std::ranges::none_of(wanted, matches)) continue;
        // Lives for one turn of the loop, so its hooks and panels are gone before the next sample
        // starts, and the last stage before the shutdown.
        SampleStage stage;
        stage.present(sample);
        const std::string file = (folder / (name + ".png")).lexically_normal();
        const bool written = Files::writeSafely(file, Screen::capture(stage.scene).toPng());
        fmt::print("{}{}\n", written ? "" : "cannot write ", file);
        // A failed file does not stop the others, but it makes the program return 1.
        allWritten &= written;
    }
    Director::shutDown();
    Screen::close();
    std::filesystem::remove_all(scratch);
    return allWritten ? 0 : 1;
}
