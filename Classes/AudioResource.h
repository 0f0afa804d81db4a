// The one way to play sound, behind the two switches of the settings panel. Once it exists, it also clicks
// for every control button and menu item.
#pragma once

#include "engine/audio.h"
#include "engine/notifications.h"

class AudioResource : public Object {
public:
    static AudioResource* shareAudioResource();

    // False, and nothing changes, without a file or with the music switched off.
    bool playBgSound(const std::string& file);
    bool resumeBgSound() { return playBgSound(bgMusicFile); }
    void stopBgSound();
    const std::string& getBgMusicFile() const { return bgMusicFile; }
    void setBgMusicFile(const std::string& file) { bgMusicFile = file; }

    Audio::EffectId playEffect(const std::string& file, bool loops = false); // 1 when nothing is played
    void stopEffect(Audio::EffectId = 0);                                    // all of them
    void playClickSound();

    // Both outlast the program.
    bool getIsBgMusicOpen() const { return musicOn; }
    void setIsBgMusicOpen(bool on); // on: the music of the player's town begins
    bool getIsSoundEffectOpen() const { return effectsOn; }
    void setIsSoundEffectOpen(bool on);

private:
    AudioResource();

    std::string bgMusicFile;
    bool musicOn, effectsOn;
    Observer clicks;
};
