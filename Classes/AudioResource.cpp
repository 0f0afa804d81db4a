/*
 * Puts two stored switches in front of the engine's audio: a request to play looks at its own flag
 * first, and a change of a flag is written to the settings and flushed at once. Clicks of the
 * controls arrive through the observer set up in the constructor and go through playEffect, so
 * they obey the effects switch too.
 */
#include "AudioResource.h"

#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/GameData.h"
#include "UserData.h"
#include "engine/control.h"
#include "engine/settings.h"

static constexpr auto musicKey = "bg_music";
static constexpr auto effectsKey = "sound_effect";

AudioResource* AudioResource::shareAudioResource() {
    static auto* const instance = forever(new AudioResource);
    return instance;
}

AudioResource::AudioResource()
    : musicOn(Settings::getBool(musicKey, true)), effectsOn(Settings::getBool(effectsKey, true)),
      clicks(Control::clickNote, this, &AudioResource::playClickSound) {
    Audio::setMusicVolume(0.5f);
    Audio::setEffectsVolume(1);
}

bool AudioResource::playBgSound(const std::string& file) {
    // This comes before the file is remembered, so a refused request leaves resumeBgSound with the
    // earlier track.
    if (file.empty() || !musicOn) return false;
    bgMusicFile = file;
    Audio::playMusic(file);
    return true;
}

void AudioResource::stopBgSound() { Audio::stopMusic(); }

Audio::EffectId AudioResource::playEffect(const std::string& file, bool loops) {
    return effectsOn && !file.empty() ? Audio::playEffect(file, loops) : 1;
}

void AudioResource::stopEffect(Audio::EffectId) { Audio::stopAllEffects(); }

void AudioResource::playClickSound() { playEffect("music/click.mp3"); }

void AudioResource::setIsBgMusicOpen(bool on) {
    // Must precede playBgSound below, which refuses while the flag is still off.
    musicOn = on;
    if (!on) {
        stopBgSound();
    } else if (const auto* town = GameData::getCmdMapConf(UserData::sharedInstance()->getCurCommunityID())) {
        if (!town->music.empty()) playBgSound("music/" + town->music);
    }
    Settings::setBool(musicKey, on);
    Settings::flush();
}

void AudioResource::setIsSoundEffectOpen(bool on) {
    effectsOn = on;
    Settings::setBool(effectsKey, on);
    Settings::flush();
}
