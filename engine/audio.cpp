#include "engine/audio.h"

#include "engine/files.h"
#include "engine/log_file.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <map>
#include <memory>
#include <set>
#include <utility>

namespace {

constexpr int channelCount = 24;
// Sounds are held in the mixer's form. One that differs from their files' would cost each of them time when
// it is loaded, and several times its size.
constexpr int samplesASecond = 22050;
constexpr std::size_t rememberedEffects = 256;

// Without a device there is nothing to keep of a sound but that it is good.
using Chunk = std::unique_ptr<Mix_Chunk, decltype([](Mix_Chunk* chunk) { Mix_FreeChunk(chunk); })>;

// Music is read from its file while it plays.
using Stream = std::unique_ptr<Mix_Music, decltype([](Mix_Music* music) { Mix_FreeMusic(music); })>;

struct Mixer {
    bool hasDevice = false;
    std::set<std::string> reported;

    std::string music;
    Stream musicStream;
    bool musicPaused = false;
    float musicVolume = 1;

    std::map<std::string, Chunk>
        effects; // by full path, so that a download takes the place of what was shipped
    std::array<Audio::EffectId, channelCount> onChannel{};
    Audio::EffectId lastEffect = 0;
    std::vector<std::string> played;
    float effectsVolume = 1;
};

Mixer& mixer() {
    static auto& one = *new Mixer;
    return one;
}

SDL_RWops* streamOf(const std::string& bytes) { return SDL_RWFromConstMem(bytes.data(), int(bytes.size())); }

// The mixer believes any header, and would resample one hertz into gigabytes.
bool isPlayable(const std::string& bytes) {
    SDL_AudioSpec format;
    Uint8* samples = nullptr;
    Uint32 length = 0;
    if (bytes.empty() || !SDL_LoadWAV_RW(streamOf(bytes), true, &format, &samples, &length)) return false;
    SDL_FreeWAV(samples);
    return length > 0 && format.channels <= 2 && format.freq >= 4000 && format.freq <= 192000;
}

// `open` gets the file's bytes, and makes of them what the device plays.
template <class Sound, class Open> std::optional<Sound> load(const std::string& file, Open open) {
    const auto bytes = Files::read(file);
    if (bytes && isPlayable(*bytes)) {
        if (!mixer().hasDevice) return Sound();
        if (Sound sound{open(*bytes)}) return sound;
    }
    if (mixer().reported.insert(file).second)
        logFault("The sound %s is %s", file.c_str(), bytes ? "damaged" : "missing");
    return std::nullopt;
}

void applyVolumes() {
    if (!mixer().hasDevice) return;
    Mix_VolumeMusic(int(mixer().musicVolume * MIX_MAX_VOLUME));
    Mix_Volume(-1, int(mixer().effectsVolume * MIX_MAX_VOLUME));
}

float asVolume(float value) { return value > 0 ? std::min(value, 1.0f) : 0; }

} // namespace

bool Audio::openDevice() {
    if (mixer().hasDevice) return true;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 ||
        Mix_OpenAudioDevice(samplesASecond, AUDIO_S16SYS, 1, 512, nullptr, 0) != 0) {
        logFault("No sound: %s", SDL_GetError());
        return false;
    }
    Mix_AllocateChannels(channelCount);
    mixer().hasDevice = true;
    mixer().effects.clear();
    applyVolumes();
    return true;
}

void Audio::closeDevice() {
    if (!mixer().hasDevice) return;
    stopMusic();
    mixer().effects.clear();
    mixer().hasDevice = false;
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

// Music

void Audio::playMusic(const std::string& file) {
    stopMusic();
    auto stream = load<Stream>(file, [&](const std::string&) {
        return Mix_LoadMUSType_RW(SDL_RWFromFile(Files::fullPath(file).c_str(), "rb"), MUS_WAV, true);
    });
    if (!stream) return;
    mixer().music = file;
    mixer().musicStream = std::move(*stream);
    if (mixer().hasDevice) Mix_PlayMusic(mixer().musicStream.get(), -1);
}

void Audio::pauseMusic() {
    mixer().musicPaused = true;
    if (mixer().hasDevice) Mix_PauseMusic();
}

void Audio::resumeMusic() {
    mixer().musicPaused = false;
    if (mixer().hasDevice) Mix_ResumeMusic();
}

void Audio::stopMusic() {
    mixer().musicStream.reset(); // which halts it
    mixer().music.clear();
    mixer().musicPaused = false;
}

void Audio::setMusicVolume(float volume) {
    mixer().musicVolume = asVolume(volume);
    applyVolumes();
}

std::string Audio::currentMusic() { return mixer().music; }
bool Audio::isMusicPlaying() { return !mixer().music.empty() && !mixer().musicPaused; }

// Effects

Audio::EffectId Audio::playEffect(const std::string& file, bool loops) {
    const std::string path = Files::fullPath(file);
    if (!mixer().effects.contains(path)) {
        auto chunk =
            load<Chunk>(file, [](const std::string& bytes) { return Mix_LoadWAV_RW(streamOf(bytes), true); });
        if (!chunk) return 0;
        mixer().effects.emplace(path, std::move(*chunk));
    }

    auto& played = mixer().played;
    if (played.size() == rememberedEffects) played.erase(played.begin());
    played.push_back(file);

    const EffectId id = ++mixer().lastEffect;
    if (mixer().hasDevice) {
        const int channel = Mix_PlayChannel(-1, mixer().effects.at(path).get(), loops ? -1 : 0);
        if (channel >= 0) mixer().onChannel[channel] = id; // among two dozen, one more would not be heard
    }
    return id;
}

void Audio::stopEffect(EffectId id) {
    for (int channel = 0; mixer().hasDevice && channel < channelCount; ++channel) {
        if (mixer().onChannel[channel] == id) Mix_HaltChannel(channel);
    }
}

void Audio::stopAllEffects() {
    for (const EffectId id : mixer().onChannel) stopEffect(id);
}

void Audio::setEffectsVolume(float volume) {
    mixer().effectsVolume = asVolume(volume);
    applyVolumes();
}

std::vector<std::string> Audio::takePlayedEffects() { return std::exchange(mixer().played, {}); }
