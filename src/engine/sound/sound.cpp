#include "engine/sound/sound.h"

#include <AL/alc.h>
#include <AL/alext.h>
#include <cstdlib>
#include <dlfcn.h>

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/base/log.h"
#include "engine/sound/sound_source.h"
#include "engine/sound/voice.h"

namespace engine {

namespace {

using AlsaErrorHandler = void (*)(const char*, int, const char*, int, const char*, ...);
void IgnoreAlsaError(const char*, int, const char*, int, const char*, ...) {}

// The libraries below write down each attempt to find a device. Whether there is one we say ourselves.
void HushLibraries() {
    setenv("ALSOFT_LOGLEVEL", "0", 0);
    void* alsa = dlopen("libasound.so.2", RTLD_LAZY);
    if (!alsa) return;
    if (const auto set = reinterpret_cast<int (*)(AlsaErrorHandler)>(dlsym(alsa, "snd_lib_error_set_handler"))) {
        set(IgnoreAlsaError);
    }
}

ALCdevice* OpenDevice() {
    HushLibraries();
    return alcOpenDevice(nullptr);
}

}  // namespace

class Sound::Device {
public:
    Device() : m_device(OpenDevice()) {
        if (m_device) m_context = alcCreateContext(m_device, nullptr);
        if (m_context) alcMakeContextCurrent(m_context);
    }
    Device(const Device&) = delete;
    Device& operator=(const Device&) = delete;
    ~Device() {
        if (m_context) {
            alcMakeContextCurrent(nullptr);
            alcDestroyContext(m_context);
        }
        if (m_device) alcCloseDevice(m_device);
    }

    bool IsOpen() const { return m_context != nullptr; }
    void SetPaused(bool isPaused) {
        const char* name = isPaused ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT";
        if (const auto change = reinterpret_cast<LPALCDEVICEPAUSESOFT>(alcGetProcAddress(m_device, name))) change(m_device);
    }

private:
    ALCdevice* m_device;
    ALCcontext* m_context = nullptr;
};

Sound::Sound(Engine& engine) {
    const auto read = [](Engine& engine, const std::string&, std::string bytes) {
        return std::make_shared<SoundClip>(std::move(bytes), engine.Options().isSilent ? std::launch::deferred : std::launch::async);
    };
    engine.GetAssets().AddLoader(".wav", read);
    engine.GetAssets().AddLoader(".ogg", read);
    if (engine.Options().isSilent) return;
    m_device = std::make_unique<Device>();
    if (m_device->IsOpen()) return;
    m_device.reset();
    WriteLog(LogLevel::Info, "There is no sound device: the game is silent");
}

Sound::~Sound() { m_fading.clear(); }

void Sound::Advance(float seconds) {
    if (m_isPaused) return;
    // A voice that ends takes itself out.
    const std::vector<Voice*> playing = m_playing;
    for (Voice* voice : playing) voice->Advance(seconds);
    std::erase_if(m_fading, [seconds](const auto& source) { return !source->Feed(seconds); });
}

void Sound::SetPaused(bool isPaused) {
    if (m_isPaused == isPaused) return;
    m_isPaused = isPaused;
    if (m_device) m_device->SetPaused(isPaused);
}

}  // namespace engine
