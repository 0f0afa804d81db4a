// One looping music track, and effects. Files are WAV data, whatever their ending. Without a device
// all is silent, and still keeps its state: tests see what would play. A missing or damaged file is one log
// line.
#pragma once

#include <string>
#include <vector>

namespace Audio {

bool openDevice(); // for a host with a window
void closeDevice();

void playMusic(const std::string& file);
void pauseMusic();
void resumeMusic();
void stopMusic();
void setMusicVolume(float volume); // 0 to 1
std::string currentMusic();        // also while paused; empty when stopped
bool isMusicPlaying();

using EffectId = unsigned; // 0 is none
EffectId playEffect(const std::string& file, bool loops = false);
void stopEffect(EffectId id);
void stopAllEffects();
void setEffectsVolume(float volume);
std::vector<std::string> takePlayedEffects(); // the latest ones since the last call

} // namespace Audio
