#include "engine/audio.h"

#include "engine/files.h"
#include "engine/log_file.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <cstdarg>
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

// The mixer believes any header, and would resample one hertz into gigabytes.
bool isPlayable(const std::string& bytes) {
    SDL_SetHint(SDL_HINT_WAVE_TRUNCATION, "strict");
    SDL_AudioSpec format;
    Uint8* samples = nullptr;
    Uint32 length = 0;
    SDL_RWops* const stream = SDL_RWFromConstMem(bytes.data(), int(bytes.size())); // null for no bytes
    if (!stream || !SDL_LoadWAV_RW(stream, true, &format, &samples, &length)) return false;
    SDL_FreeWAV(samples);
    return length > 0 && format.channels <= 2 && format.freq >= 4000 && format.freq <= 192000;
}

// `open` makes of the file what the device plays.
template <class Sound, class Open> std::optional<Sound> load(const std::string& file, Open open) {
    auto sound = Files::load(file, [&](const std::string& path) -> std::optional<Sound> {
        if (!isPlayable(Files::readPath(path).value_or(""))) return {};
        Sound opened(mixer().hasDevice ? open(SDL_RWFromFile(path.c_str(), "rb")) : nullptr);
        return opened || !mixer().hasDevice ? std::optional(std::move(opened)) : std::nullopt;
    });
    if (!sound && mixer().reported.insert(file).second)
        logFault("The sound %s is %s", file.c_str(), Files::exists(file) ? "damaged" : "missing");
    return sound;
}

void applyVolumes() {
    if (!mixer().hasDevice) return;
    Mix_VolumeMusic(int(mixer().musicVolume * MIX_MAX_VOLUME));
    Mix_Volume(-1, int(mixer().effectsVolume * MIX_MAX_VOLUME));
}

// SDL 3 also opens a device where there is none, and ALSA would tell in eight lines why that fails. What is
// wrong with its settings it has told before.
int openQuietly() {
    using Listener = void (*)(const char*, int, const char*, int, const char*, va_list);
    void* const library = SDL_LoadObject("libasound.so.2");
    void* const setListener = library ? SDL_LoadFunction(library, "snd_lib_error_set_local") : nullptr;
    if (setListener) reinterpret_cast<Listener (*)(Listener)>(setListener)([](auto...) {});
    return Mix_OpenAudioDevice(samplesASecond, AUDIO_S16SYS, 1, 512, nullptr, 0);
}

float asVolume(float value) { return value > 0 ? std::min(value, 1.0f) : 0; }

} // namespace

bool Audio::openDevice() {
    if (mixer().hasDevice) return true;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 ||
        (SDL_GetNumAudioDevices(false) == 0 && SDL_SetError("there is no device")) || openQuietly() != 0) {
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
    auto stream =
        load<Stream>(file, [](SDL_RWops* bytes) { return Mix_LoadMUSType_RW(bytes, MUS_WAV, true); });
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
    if (!mixer().effects.contains(Files::fullPath(file))) {
        auto chunk = load<Chunk>(file, [](SDL_RWops* bytes) { return Mix_LoadWAV_RW(bytes, true); });
        if (!chunk) return 0;
        mixer().effects.emplace(Files::fullPath(file), std::move(*chunk));
    }

    auto& played = mixer().played;
    if (played.size() == rememberedEffects) played.erase(played.begin());
    played.push_back(file);

    const EffectId id = ++mixer().lastEffect;
    if (mixer().hasDevice) {
        const int channel =
            Mix_PlayChannel(-1, mixer().effects.at(Files::fullPath(file)).get(), loops ? -1 : 0);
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
