#pragma once

#include <memory>
#include <vector>

#include "engine/base/living.h"

struct ALCdevice;
struct ALCcontext;

namespace engine {

class SoundSource;
class Voice;

// The device that all voices are heard on. Without one the game is silent and otherwise the same.
class Sound : public Living {
public:
    explicit Sound(bool isSilent);
    ~Sound() override;

    bool HasDevice() const { return m_context != nullptr; }

    // Once a frame, with the unscaled time that passed.
    void Advance(float seconds);
    // While the system has put the game aside. What plays goes on from there.
    void SetPaused(bool isPaused);

private:
    friend class Voice;

    void OpenDevice();

    ALCdevice* m_device = nullptr;
    ALCcontext* m_context = nullptr;
    bool m_isPaused = false;
    std::vector<Voice*> m_playing;
    std::vector<std::unique_ptr<SoundSource>> m_fading;  // stopped or at their end, until nothing of them can be heard
};

}  // namespace engine
