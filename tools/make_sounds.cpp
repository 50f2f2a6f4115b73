// Makes the game's sounds and music, all in C major:  build/release/bin/make_sounds assets/Audio/Clips
#include <algorithm>
#include <array>
#include <cmath>
#include <filesystem>
#include <iostream>
#include <iterator>
#include <map>
#include <numbers>
#include <sndfile.h>
#include <sstream>
#include <string>
#include <vector>

#include "engine/base/random.h"

namespace {

constexpr int k_rate = 44100;
constexpr float k_tau = 2 * std::numbers::pi_v<float>;

// "C4" is the middle C.
float Frequency(const std::string& note) {
    static const std::map<char, int> steps{{'C', 0}, {'D', 2}, {'E', 4}, {'F', 5}, {'G', 7}, {'A', 9}, {'B', 11}};
    const int octave = note.back() - '0';
    return 440 * std::pow(2.f, static_cast<float>(steps.at(note[0]) + 12 * (octave - 4) - 9) / 12);
}

// Part of a sound's colour: how high over the note, how loud, and after how many seconds a third is left.
struct Partial {
    float ratio, volume, decay;
};
struct Instrument {
    std::vector<Partial> partials;
    float attack = 0.002f;
};

const Instrument k_marimba{{{1, 1, 0.35f}, {3.93f, 0.22f, 0.08f}, {9.5f, 0.06f, 0.03f}}};
const Instrument k_bell{{{1, 0.8f, 0.5f}, {2.76f, 0.25f, 0.2f}, {5.4f, 0.1f, 0.08f}}};
const Instrument k_harp{{{1, 1, 0.6f}, {2, 0.3f, 0.35f}, {3, 0.12f, 0.2f}, {4, 0.05f, 0.12f}}, 0.004f};
const Instrument k_bass{{{1, 1, 0.5f}, {2, 0.25f, 0.25f}, {3, 0.06f, 0.12f}}, 0.01f};
const Instrument k_wood{{{1, 1, 0.03f}, {2.6f, 0.4f, 0.015f}}, 0.001f};

// Two channels that are filled note by note. In a loop whatever rings beyond the end goes on at the start.
class Recording {
public:
    Recording(float seconds, bool isLoop) : m_size(static_cast<std::size_t>(seconds * k_rate)), m_isLoop(isLoop) {
        for (auto& channel : m_channels) channel.resize(m_size);
    }

    void Play(const Instrument& instrument, float frequency, float time, float volume, float pan = 0) {
        for (const Partial& partial : instrument.partials) {
            if (frequency * partial.ratio > k_rate / 2.5f) continue;
            const auto length = static_cast<std::size_t>(partial.decay * 7 * k_rate);
            for (std::size_t i = 0; i < length; ++i) {
                const float t = static_cast<float>(i) / k_rate;
                const float envelope = std::min(t / instrument.attack, 1.f) * std::exp(-t / partial.decay);
                Add(time, i, volume * partial.volume * envelope * std::sin(k_tau * frequency * partial.ratio * t), pan);
            }
        }
    }

    // A soft chord note that swells and fades.
    void Swell(float frequency, float time, float seconds, float volume, float pan) {
        for (std::size_t i = 0; i < static_cast<std::size_t>(seconds * k_rate); ++i) {
            const float t = static_cast<float>(i) / k_rate;
            const float envelope = std::pow(std::sin(std::numbers::pi_v<float> * t / seconds), 0.7f);
            const float wave =
                std::sin(k_tau * frequency * t) + std::sin(k_tau * frequency * 1.003f * t) + 0.2f * std::sin(k_tau * 2 * frequency * t);
            Add(time, i, volume * envelope * wave, pan);
        }
    }

    // Noise whose brightness glides from one frequency to another.
    void Rustle(float from, float to, float time, float seconds, float volume, float pan = 0) {
        float low = 0, band = 0;
        for (std::size_t i = 0; i < static_cast<std::size_t>(seconds * k_rate); ++i) {
            const float share = static_cast<float>(i) / (seconds * k_rate);
            const float step = 2 * std::sin(std::numbers::pi_v<float> * (from + (to - from) * share) / k_rate);
            low += step * band;
            band += step * (m_random.Float(-1, 1) - low - 0.8f * band);
            Add(time, i, volume * std::pow(std::sin(std::numbers::pi_v<float> * share), 2.f) * band, pan);
        }
    }

    // A tone whose pitch glides from one frequency to another while it fades.
    void Glide(float from, float to, float time, float seconds, float volume) {
        float phase = 0;
        for (std::size_t i = 0; i < static_cast<std::size_t>(seconds * k_rate); ++i) {
            const float share = static_cast<float>(i) / (seconds * k_rate);
            phase += k_tau * from * std::pow(to / from, share) / k_rate;
            Add(time, i, volume * std::min(share * 40, 1.f) * std::pow(1 - share, 2.f) * std::sin(phase), 0);
        }
    }

    // The air of a small room.
    void AddRoom(float amount) {
        constexpr std::array<int, 4> delays{1557, 1747, 1949, 2203};
        for (std::size_t side = 0; side < 2; ++side) {
            const std::vector<float> dry = m_channels[side];
            for (const int delay : delays) {
                std::vector<float> line(static_cast<std::size_t>(delay) + side * 23);
                float damped = 0;
                // A loop is gone through twice, so that its start hears its end.
                for (std::size_t i = 0; i < (m_isLoop ? 2 : 1) * m_size; ++i) {
                    float& place = line[i % line.size()];
                    const float echo = place;
                    damped += 0.45f * (echo - damped);
                    place = dry[i % m_size] + 0.78f * damped;
                    if (!m_isLoop || i >= m_size) m_channels[side][i % m_size] += amount * echo / 4;
                }
            }
        }
    }

    // As loud as that at its loudest, and silent at both ends unless it is a loop.
    void Save(const std::string& path, float peak) {
        float loudest = 0;
        for (const auto& channel : m_channels) {
            for (const float sample : channel) loudest = std::max(loudest, std::abs(sample));
        }
        std::vector<float> samples;
        for (std::size_t i = 0; i < m_size; ++i) {
            const float end = m_isLoop ? 1 : std::min(static_cast<float>(m_size - 1 - i) / (0.03f * k_rate), 1.f);
            for (const auto& channel : m_channels) samples.push_back(channel[i] / loudest * peak * end);
        }
        SF_INFO info{.samplerate = k_rate, .channels = 2, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
        SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
        double quality = 0.3;
        sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
        // In portions: the encoder keeps what it is given on the stack.
        for (std::size_t i = 0; i < m_size; i += 4096) {
            sf_writef_float(file, samples.data() + 2 * i, static_cast<sf_count_t>(std::min<std::size_t>(4096, m_size - i)));
        }
        sf_close(file);
        std::cout << path << '\n';
    }

private:
    void Add(float time, std::size_t i, float sample, float pan) {
        std::size_t place = static_cast<std::size_t>(time * k_rate) + i;
        if (m_isLoop) place %= m_size;
        if (place >= m_size) return;
        m_channels[0][place] += sample * std::min(1 - pan, 1.f);
        m_channels[1][place] += sample * std::min(1 + pan, 1.f);
    }

    std::size_t m_size;
    bool m_isLoop;
    std::array<std::vector<float>, 2> m_channels;
    engine::Random m_random{7};
};

// One bar: its chord, bass first, and eight eighths of the tune; "." is none.
struct Bar {
    std::string chord, tune;
};
using Tune = std::vector<Bar>;

const Tune k_verse{{"C3 G3 C4 E4", "E5 . G5 . A5 . G5 ."}, {"A2 G3 C4 E4", "E5 . D5 . C5 . . ."},  {"F2 A3 C4 E4", "A4 . C5 . D5 . C5 ."},
                   {"G2 G3 B3 D4", "D5 . . . . . G4 ."},   {"C3 G3 C4 E4", "E5 . G5 . A5 . G5 ."}, {"A2 G3 C4 E4", "C6 . A5 . G5 . . ."},
                   {"F2 A3 C4 D4", "A5 . G5 . E5 . D5 ."}, {"C3 G3 C4 E4", "C5 . . . . . . ."}};
const Tune k_bridge{{"A2 E3 A3 C4", ". A4 C5 E5 . D5 C5 ."}, {"E2 G3 B3 D4", ". G4 B4 D5 . C5 B4 ."},
                    {"F2 A3 C4 E4", ". A4 C5 E5 . G5 E5 ."}, {"G2 G3 B3 D4", "D5 . . . . . . ."},
                    {"F2 A3 C4 E4", "A5 . . G5 . . E5 ."},   {"E2 G3 B3 D4", "G5 . . E5 . . D5 ."},
                    {"D3 A3 C4 F4", "D5 . E5 . F5 . A5 ."},  {"G2 G3 B3 D4", "G5 . . . . . . ."}};
const Tune k_stroll{{"F2 A3 C4 E4", "A4 . C5 . E5 . . ."},  {"E2 G3 B3 D4", "D5 . B4 . G4 . . ."},  {"D3 A3 C4 F4", "A4 . C5 . D5 . F5 ."},
                    {"G2 G3 B3 D4", "E5 . D5 . B4 . . ."},  {"C3 G3 B3 E4", "C5 . E5 . G5 . . E5"}, {"A2 G3 C4 E4", "A5 . G5 . E5 . C5 ."},
                    {"D3 A3 C4 F4", "D5 . . F5 . E5 D5 ."}, {"G2 G3 B3 D4", "G4 . B4 . D5 . . ."}};

std::vector<std::string> Words(const std::string& text) {
    std::istringstream stream(text);
    return {std::istream_iterator<std::string>(stream), {}};
}

struct Arrangement {
    const Instrument& lead;
    float leadVolume = 0.5f;
    bool hasHarp = true;
    bool hasShaker = true;
};

constexpr float k_eighth = 60.f / 92 / 2;

void Perform(Recording& recording, const Tune& tune, const Arrangement& arrangement, float start) {
    for (std::size_t bar = 0; bar < tune.size(); ++bar) {
        const float time = start + static_cast<float>(bar) * 8 * k_eighth;
        const std::vector<std::string> chord = Words(tune[bar].chord);
        recording.Play(k_bass, Frequency(chord[0]), time, 0.42f);
        recording.Play(k_bass, Frequency(chord[0]), time + 5 * k_eighth, 0.25f);
        for (std::size_t i = 1; i < chord.size(); ++i) {
            recording.Swell(Frequency(chord[i]), time, 8.6f * k_eighth, 0.035f, static_cast<float>(i) * 0.4f - 0.8f);
        }
        const std::vector<std::string> notes = Words(tune[bar].tune);
        for (std::size_t i = 0; i < 8; ++i) {
            // The second eighth of each pair comes a little late, which makes it sway.
            const float beat = time + (static_cast<float>(i) + (i % 2 ? 0.12f : 0)) * k_eighth;
            if (notes[i] != ".") recording.Play(arrangement.lead, Frequency(notes[i]), beat, arrangement.leadVolume, 0.15f);
            if (arrangement.hasHarp)
                recording.Play(k_harp, Frequency(chord[1 + (i * 2 + i / 4) % 3]) * 2, beat, i % 4 ? 0.07f : 0.1f, -0.4f);
            if (arrangement.hasShaker) recording.Rustle(7000, 8000, beat, 0.06f, i % 2 ? 0.05f : 0.025f, 0.5f);
        }
    }
}

void MakeMusic(const std::string& path, const std::vector<std::pair<const Tune*, Arrangement>>& parts) {
    constexpr float k_partSeconds = 64 * k_eighth;
    Recording recording(static_cast<float>(parts.size()) * k_partSeconds, true);
    float start = 0;
    for (const auto& [tune, arrangement] : parts) {
        Perform(recording, *tune, arrangement, start);
        start += k_partSeconds;
    }
    recording.AddRoom(0.35f);
    recording.Save(path, 0.6f);
}

// One after another at the same distance.
void MakeRun(const std::string& path, const Instrument& instrument, const std::string& notes, float step, float seconds,
             float peak = 0.7f) {
    Recording recording(seconds, false);
    float time = 0;
    for (const std::string& note : Words(notes)) {
        recording.Play(instrument, Frequency(note), time, 0.5f);
        time += step;
    }
    recording.AddRoom(0.2f);
    recording.Save(path, peak);
}

void MakeRustle(const std::string& path, float from, float to, float seconds, float peak = 0.35f) {
    Recording recording(seconds, false);
    recording.Rustle(from, to, 0, seconds, 0.5f);
    recording.Save(path, peak);
}

// Something solid gives way: its note, dropping, in a cloud of dust.
struct Break {
    float from, to;          // of the note
    float dustFrom, dustTo;  // how bright the dust is
    float seconds, dust, peak;
};

void MakeBreak(const std::string& path, const Break& sound) {
    Recording recording(sound.seconds + 0.1f, false);
    recording.Glide(sound.from, sound.to, 0, sound.seconds, 0.6f);
    recording.Rustle(sound.dustFrom, sound.dustTo, 0, sound.seconds, sound.dust);
    recording.AddRoom(0.15f);
    recording.Save(path, sound.peak);
}

// A die bounces ever lower and rattles to rest.
void MakeThrow(const std::string& path, float pitch) {
    Recording recording(1.2f, false);
    float time = 0.2f, gap = 0.23f, volume = 0.6f;
    for (int bounce = 0; bounce < 9; ++bounce) {
        recording.Play(k_wood, pitch * (1 + 0.13f * static_cast<float>(bounce * 2 % 3)), time, volume, bounce % 2 ? 0.3f : -0.3f);
        recording.Rustle(3800, 2200, time, 0.02f, volume * 0.5f);
        time += gap;
        gap *= 0.72f;
        volume *= 0.8f;
    }
    recording.AddRoom(0.15f);
    recording.Save(path, 0.55f);
}

// Dice, the token, and what stands on the tiles.
void MakeBoardSounds(const std::string& folder) {
    MakeThrow(folder + "Throw1.ogg", 760);
    MakeThrow(folder + "Throw2.ogg", 930);
    int hop = 0;
    for (const std::string& note : Words("C5 D5 E5 G5"))
        MakeRun(folder + "Hop" + std::to_string(++hop) + ".ogg", k_marimba, note, 0, 0.3f, 0.45f);
    MakeRun(folder + "Land.ogg", k_marimba, "C4 G4 C5", 0.035f, 0.6f, 0.6f);
    MakeBreak(folder + "Vanish.ogg", {300, 1500, 900, 4200, 0.45f, 0.4f, 0.4f});
    MakeBreak(folder + "Appear.ogg", {1500, 320, 4200, 900, 0.55f, 0.4f, 0.4f});
}

void MakeInterfaceSounds(const std::string& folder) {
    MakeRun(folder + "Tap.ogg", k_wood, "G5 C6", 0.012f, 0.16f, 0.5f);
    MakeRun(folder + "PopupOpen.ogg", k_marimba, "G4 C5 E5", 0.05f, 0.7f);
    MakeRun(folder + "PopupClose.ogg", k_marimba, "E5 C5", 0.06f, 0.6f, 0.6f);
    MakeRun(folder + "Refused.ogg", k_marimba, "E4 D4", 0.09f, 0.5f);

    MakeRun(folder + "Coin1.ogg", k_bell, "E6 A6", 0.05f, 0.6f, 0.5f);
    MakeRun(folder + "Coin2.ogg", k_bell, "G6 C7", 0.05f, 0.6f, 0.5f);
    MakeRun(folder + "Coin3.ogg", k_bell, "D6 G6", 0.05f, 0.6f, 0.5f);
    MakeRustle(folder + "Whoosh.ogg", 500, 2600, 0.35f);
    const std::vector<std::string> scale = Words("C5 D5 E5 G5 A5 C6 D6 E6");
    for (std::size_t i = 0; i < scale.size(); ++i) {
        const std::string octave = scale[i].substr(0, 1) + std::to_string(scale[i].back() - '0' + 1);
        MakeRun(folder + "Chain" + std::to_string(i + 1) + ".ogg", k_marimba, scale[i] + " " + octave, 0.03f, 0.6f);
    }
}

void MakePuzzleSounds(const std::string& folder) {
    // Specials: one is born, goes off, flies away or looks for its colour.
    MakeRun(folder + "Born.ogg", k_bell, "G5 C6 G6", 0.05f, 0.6f, 0.45f);
    MakeBreak(folder + "Blast.ogg", {150, 42, 1600, 160, 0.5f, 0.9f, 0.75f});
    MakeBreak(folder + "Rocket.ogg", {260, 900, 700, 5200, 0.45f, 1.2f, 0.5f});
    MakeRun(folder + "Drone.ogg", k_marimba, "C5 G5 C5 G5 E5 C6", 0.045f, 0.5f, 0.45f);
    MakeRun(folder + "Colours.ogg", k_harp, "C5 E5 G5 A5 C6 E6 G6 A6", 0.045f, 1.1f, 0.5f);

    // What is hit or bursts.
    MakeBreak(folder + "Pop.ogg", {420, 1050, 3000, 2000, 0.08f, 0.1f, 0.4f});
    MakeBreak(folder + "Wood.ogg", {330, 170, 2600, 500, 0.16f, 0.7f, 0.6f});
    MakeBreak(folder + "Stone.ogg", {170, 85, 1500, 350, 0.24f, 1.3f, 0.6f});
    MakeRun(folder + "Metal.ogg", Instrument{{{1, 0.7f, 0.12f}, {2.32f, 0.5f, 0.1f}, {4.25f, 0.3f, 0.05f}, {6.63f, 0.15f, 0.03f}}, 0.001f},
            "E4 G5", 0.03f, 0.5f, 0.45f);
    MakeRustle(folder + "Soft.ogg", 3200, 900, 0.2f, 0.4f);

    MakeRun(folder + "Goal.ogg", k_bell, "G5 C6 E6", 0.06f, 0.9f, 0.5f);
    MakeRun(folder + "OutOfMoves.ogg", k_marimba, "E5 D5 C5 G4", 0.16f, 1.4f, 0.6f);

    MakeRun(folder + "Reward.ogg", k_bell, "C5 E5 G5 C6 E6 G6", 0.07f, 1.6f);
    MakeRun(folder + "Fanfare.ogg", k_harp, "C4 G4 E5 G4 C5 G5 C5 E5 C6 C6 E6", 0.11f, 2.8f);
}

void MakeThemes(const std::string& folder) {
    const Arrangement marimba{k_marimba}, bells{k_bell, 0.3f}, quiet{k_harp, 0.35f, false, false}, calm{k_marimba, 0.4f, true, false};
    // A level lasts two or three minutes; its theme comes round once or twice, and the next level has another one.
    MakeMusic(folder + "WorldTheme.ogg", {{&k_verse, marimba}, {&k_stroll, bells}, {&k_bridge, quiet}, {&k_verse, calm}});
    MakeMusic(folder + "PuzzleTheme1.ogg", {{&k_verse, calm}, {&k_bridge, marimba}, {&k_stroll, quiet}, {&k_verse, bells}});
    MakeMusic(folder + "PuzzleTheme2.ogg", {{&k_bridge, bells}, {&k_verse, quiet}, {&k_stroll, marimba}, {&k_verse, calm}});
    MakeMusic(folder + "PuzzleTheme3.ogg", {{&k_stroll, calm}, {&k_verse, bells}, {&k_bridge, quiet}, {&k_stroll, marimba}});
}

}  // namespace

int main(int count, char** texts) {
    if (count != 2) {
        std::cerr << "Name the folder for the sounds.\n";
        return 2;
    }
    const std::string folder = texts[1] + std::string("/");
    std::filesystem::create_directories(folder);
    MakeInterfaceSounds(folder);
    MakePuzzleSounds(folder);
    MakeBoardSounds(folder);
    MakeThemes(folder);
    return 0;
}
