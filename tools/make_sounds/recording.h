#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/base/random.h"

namespace sounds {

// The frequency of a note in hertz. "C4" is the middle C, "F#4" and "Bb3" are black keys.
float Frequency(const std::string& note);

std::vector<std::string> Words(const std::string& text);

// One partial of an instrument's notes: its frequency as a multiple of the note's, its volume, and the seconds after which a third
// of it is left.
struct Partial {
    float ratio, volume, decay;
};
struct Instrument {
    std::vector<Partial> partials;
    float attack = 0.002f;
};

extern const Instrument k_marimba, k_bell, k_harp, k_bass, k_wood, k_ukulele, k_kalimba;

// Two channels that are filled note by note. In a loop whatever rings beyond the end goes on at the start.
class Recording {
public:
    Recording(float seconds, bool isLoop);

    void Play(const Instrument& instrument, float frequency, float time, float volume, float pan = 0);
    // A soft chord note that swells and fades.
    void Swell(float frequency, float time, float seconds, float volume, float pan);
    // Noise whose brightness glides from one frequency to another.
    void Rustle(float from, float to, float time, float seconds, float volume, float pan = 0);
    // A tone whose pitch glides from one frequency to another while it fades.
    void Glide(float from, float to, float time, float seconds, float volume);
    // Adds the echo of a small room.
    void AddRoom(float amount);

    // The loudest sample, and the strength of the whole recording.
    float Peak() const;
    float Strength() const;
    // Writes the recording to a file. Its last third fades out, unless it is a loop.
    void Save(const std::string& path, float volume) const;

private:
    void Add(float time, std::size_t i, float sample, float pan);

    std::size_t m_size;
    bool m_isLoop;
    std::array<std::vector<float>, 2> m_channels;
    engine::Random m_random{7};
};

}  // namespace sounds
