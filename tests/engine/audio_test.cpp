#include "engine/audio.h"
#include "engine/log.h"
#include "tests/support/Mutations.h"
#include "tests/support/Sandbox.h"

#include <gmock/gmock.h>

#include <cstdlib>

using namespace std::string_literals;
using testing::ElementsAre;

namespace {

// 16 samples of 16 bits, mono, 22,050 a second.
const std::string wave =
    "RIFF\x44\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x22\x56\0\0\x44\xAC\0\0\2\0\x10\0data\x20\0\0\0"s +
    std::string(32, '\x11');

// With a device that plays into nothing, and without any.
struct Sound : testing::TestWithParam<bool> {
    void SetUp() override {
        setenv("SDL_AUDIODRIVER", "dummy", true);
        ASSERT_TRUE(!GetParam() || Audio::openDevice());
        writeFile("good.mp3", wave);
    }
    void TearDown() override { Audio::closeDevice(); }

    LogCapture log;
};

TEST_P(Sound, KeepsWhatWouldPlay) {
    Audio::playMusic("good.mp3");
    Audio::pauseMusic();
    EXPECT_FALSE(Audio::isMusicPlaying());
    EXPECT_EQ(Audio::currentMusic(), "good.mp3");
    Audio::resumeMusic();

    const Audio::EffectId looping = Audio::playEffect("good.mp3", true);
    EXPECT_NE(looping, 0u);
    EXPECT_NE(Audio::playEffect("good.mp3"), looping);
    Audio::stopAllEffects();
    EXPECT_THAT(Audio::takePlayedEffects(), ElementsAre("good.mp3", "good.mp3"));
    EXPECT_TRUE(Audio::isMusicPlaying());

    Audio::stopMusic();
    Audio::resumeMusic();
    EXPECT_FALSE(Audio::isMusicPlaying());
}

TEST_P(Sound, AMissingOrDamagedFileIsOneLogLine) {
    writeFile("cut.mp3", wave.substr(0, 20));
    for (const std::string file : {"missing.mp3", "cut.mp3"}) {
        EXPECT_EQ(Audio::playEffect(file), 0u);
        Audio::playMusic(file);
        EXPECT_FALSE(Audio::isMusicPlaying());
        EXPECT_EQ(log.count(file), 1);
    }

    int number = 0;
    for (const std::string& bytes : mutations(wave, 200)) {
        const std::string file = "mutant" + std::to_string(++number) + ".wav";
        writeFile(file, bytes);
        const bool plays = Audio::playEffect(file) != 0;
        EXPECT_EQ(log.count(file), plays ? 0 : 1);
        Audio::playMusic(file);
        EXPECT_EQ(log.count(file), plays && Audio::isMusicPlaying() ? 0 : 1);
    }
}

INSTANTIATE_TEST_SUITE_P(Device, Sound, testing::Bool());

} // namespace
