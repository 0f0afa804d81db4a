/*
 * Checks that the music and sound-effect switches silence playback and are stored in the settings,
 * and that switching music on starts the music of the player's current town. Both tests act on the
 * one shared AudioResource and read the outcome back from Audio.
 */
#include "AudioResource.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/GameData.h"
#include "UserData.h"
#include "engine/control.h"
#include "engine/settings.h"

#include <gmock/gmock.h>

TEST(AudioResource, SwitchedOffItIsSilentAndRemembersThat) {
    AudioResource* const audio = AudioResource::shareAudioResource();
    EXPECT_TRUE(audio->playBgSound("music/first.mp3"));
    post(Control::clickNote);
    EXPECT_THAT(Audio::takePlayedEffects(), testing::ElementsAre("music/click.mp3"));

    audio->setIsBgMusicOpen(false);
    audio->setIsSoundEffectOpen(false);
    EXPECT_FALSE(audio->playBgSound("music/second.mp3"));
    post(Control::clickNote);
    EXPECT_EQ(Audio::currentMusic(), "");
    EXPECT_THAT(Audio::takePlayedEffects(), testing::IsEmpty());
    // The refused second file does not replace the remembered name, so first.mp3 is still answered
    // although nothing is playing.
    EXPECT_EQ(audio->getBgMusicFile(), "music/first.mp3");

    Settings::reload();
    // The default passed here is true, so a false answer can only come from the stored value.
    EXPECT_FALSE(Settings::getBool("bg_music", true));
    EXPECT_FALSE(Settings::getBool("sound_effect", true));
}

TEST(AudioResource, SwitchedOnItPlaysTheTownsMusic) {
    ASSERT_TRUE(GameData::loadAllConf());
    AudioResource::shareAudioResource()->setIsBgMusicOpen(true);
    EXPECT_EQ(Audio::currentMusic(), "") << "the player is in no town";

    const CommunitymapConf_t* const town = GameData::getCmdMapConfByLevel(1).at(0);
    UserData::sharedInstance()->setCurCommunityID(town->ID, UserData::inTown);
    AudioResource::shareAudioResource()->setIsBgMusicOpen(true);
    EXPECT_EQ(Audio::currentMusic(), "music/" + town->music);
}
