/*
 * Synthesizes sound by adding waves and filtered noise to two float channels, and writes the
 * result as an Ogg Vorbis file. The voices compute one sample after another and hand each to Add,
 * which settles its place, wrapping and panning. Room, peak and strength work on whatever has been
 * added so far, so they belong after the last voice. Save scales a copy and leaves the recording
 * as it was.
 */
#include "recording.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>
#include <numbers>
#include <numeric>
#include <ogg/ogg.h>
#include <sndfile.h>
#include <sstream>

namespace sounds {

namespace {

constexpr int k_rate = 44100;
constexpr float k_tau = 2 * std::numbers::pi_v<float>;

// Gives the file's stream a fixed number. The encoder numbers streams by the time of day, and the same sound is to make the same
// file.
void NumberPages(const std::string& path) {
    // In an Ogg page header the stream's serial number fills bytes 14 to 17.
    constexpr std::size_t k_numberPlace = 14, k_numberSize = 4;
    std::ifstream encoded(path, std::ios::binary);
    // The whole file must be in memory before the same path is opened for writing below, which
    // empties it.
    const std::string bytes(std::istreambuf_iterator<char>(encoded), {});
    ogg_sync_state pages{};
    std::ranges::copy(bytes, ogg_sync_buffer(&pages, static_cast<long>(bytes.size())));
    ogg_sync_wrote(&pages, static_cast<long>(bytes.size()));
    std::ofstream file(path, std::ios::binary);
    // Each page points into the sync buffer, so its header is changed in place, and the buffer is
    // cleared only after the last write.
    for (ogg_page page; ogg_sync_pageout(&pages, &page) == 1;) {
        std::fill_n(page.header + k_numberPlace, k_numberSize, 0);
        // The checksum covers the header too; with the old one a decoder would reject the page.
        ogg_page_checksum_set(&page);
        file.write(reinterpret_cast<const char*>(page.header), page.header_len);
        file.write(reinterpret_cast<const char*>(page.body), page.body_len);
    }
    ogg_sync_clear(&pages);
}

}  // namespace

const Instrument k_marimba{{{1, 1, 0.35f}, {3.93f, 0.25f, 0.08f}, {9.5f, 0.08f, 0.03f}}};
// Partials that are no whole multiples of the note give the metallic ring.
const Instrument k_bell{{{1, 0.8f, 0.5f}, {2.76f, 0.25f, 0.2f}, {5.4f, 0.1f, 0.08f}}};
const Instrument k_harp{{{1, 1, 0.6f}, {2, 0.4f, 0.4f}, {3, 0.28f, 0.28f}, {4, 0.2f, 0.2f}, {5, 0.12f, 0.14f}, {7, 0.08f, 0.1f}}, 0.004f};
// A phone's speaker plays nothing of the lowest octaves. The bass has strong upper partials, by which the ear adds them.
const Instrument k_bass{{{1, 1, 0.5f}, {2, 0.5f, 0.3f}, {3, 0.3f, 0.2f}, {4, 0.16f, 0.12f}, {5, 0.08f, 0.08f}}, 0.006f};
const Instrument k_wood{{{1, 1, 0.03f}, {2.6f, 0.4f, 0.015f}}, 0.001f};
const Instrument k_ukulele{{{1, 0.8f, 0.3f}, {2, 0.6f, 0.22f}, {3, 0.45f, 0.16f}, {4, 0.3f, 0.11f}, {5, 0.2f, 0.08f}, {7, 0.12f, 0.05f}},
                           0.002f};
const Instrument k_kalimba{{{1, 1, 0.5f}, {2, 0.12f, 0.25f}, {5.9f, 0.2f, 0.06f}, {9.1f, 0.08f, 0.03f}}};

// Counts half steps from A4, which is 440 Hz; twelve of them double the frequency. For Bb3 that is
// 11 - 1 - 12 - 9 = -11, about 233 Hz. The octave must be a single last digit, and an unknown
// letter throws.
float Frequency(const std::string& note) {
    static const std::map<char, int> steps{{'C', 0}, {'D', 2}, {'E', 4}, {'F', 5}, {'G', 7}, {'A', 9}, {'B', 11}};
    const int octave = note.back() - '0', black = note[1] == '#' ? 1 : note[1] == 'b' ? -1 : 0;
    return 440 * std::pow(2.f, static_cast<float>(steps.at(note[0]) + black + 12 * (octave - 4) - 9) / 12);
}

std::vector<std::string> Words(const std::string& text) {
    std::istringstream stream(text);
    return {std::istream_iterator<std::string>(stream), {}};
}

Recording::Recording(float seconds, bool isLoop) : m_size(static_cast<std::size_t>(seconds * k_rate)), m_isLoop(isLoop) {
    // Both channels start as silence, because the voices add to what is there.
    for (auto& channel : m_channels) channel.resize(m_size);
}

void Recording::Play(const Instrument& instrument, float frequency, float time, float volume, float pan) {
    for (const Partial& partial : instrument.partials) {
        // Partials above 17640 Hz are left out: beyond half the sample rate, 22050 Hz, they would
        // fold back as false lower tones.
        if (frequency * partial.ratio > k_rate / 2.5f) continue;
        // After seven decay times less than a thousandth is left, so the cut isn't heard. A decay
        // of 0.5 s gives 3.5 s.
        const auto length = static_cast<std::size_t>(partial.decay * 7 * k_rate);
        for (std::size_t i = 0; i < length; ++i) {
            const float t = static_cast<float>(i) / k_rate;
            const float envelope = std::min(t / instrument.attack, 1.f) * std::exp(-t / partial.decay);
            Add(time, i, volume * partial.volume * envelope * std::sin(k_tau * frequency * partial.ratio * t), pan);
        }
    }
}

void Recording::Swell(float frequency, float time, float seconds, float volume, float pan) {
    for (std::size_t i = 0; i < static_cast<std::size_t>(seconds * k_rate); ++i) {
        const float t = static_cast<float>(i) / k_rate;
        const float envelope = std::pow(std::sin(std::numbers::pi_v<float> * t / seconds), 0.7f);
        // The second wave is 0.3 % higher, so the two drift in and out of step: at 200 Hz they
        // beat 0.6 times a second.
        const float wave =
            std::sin(k_tau * frequency * t) + std::sin(k_tau * frequency * 1.003f * t) + 0.2f * std::sin(k_tau * 2 * frequency * t);
        Add(time, i, volume * envelope * wave, pan);
    }
}

void Recording::Rustle(float from, float to, float time, float seconds, float volume, float pan) {
    float low = 0, band = 0;
    for (std::size_t i = 0; i < static_cast<std::size_t>(seconds * k_rate); ++i) {
        const float share = static_cast<float>(i) / (seconds * k_rate);
        // The filter's coefficient follows the gliding frequency, while `low` and `band` carry its
        // state from sample to sample.
        const float step = 2 * std::sin(std::numbers::pi_v<float> * (from + (to - from) * share) / k_rate);
        low += step * band;
        band += step * (m_random.Float(-1, 1) - low - 0.8f * band);
        Add(time, i, volume * std::pow(std::sin(std::numbers::pi_v<float> * share), 2.f) * band, pan);
    }
}

void Recording::Glide(float from, float to, float time, float seconds, float volume) {
    float phase = 0;
    for (std::size_t i = 0; i < static_cast<std::size_t>(seconds * k_rate); ++i) {
        const float share = static_cast<float>(i) / (seconds * k_rate);
        // The phase is summed step by step, because the pitch keeps changing. It glides by equal
        // ratios: from 200 to 800 Hz it passes 400 halfway. Both frequencies must be above zero.
        phase += k_tau * from * std::pow(to / from, share) / k_rate;
        Add(time, i, volume * std::min(share * 40, 1.f) * std::pow(1 - share, 2.f) * std::sin(phase), 0);
    }
}

void Recording::AddRoom(float amount) {
    // The delays last about 35 to 50 ms and differ, so that the echoes don't pile up. Those on the
    // right are 23 samples longer, which widens the room.
    constexpr std::array<int, 4> delays{1557, 1747, 1949, 2203};
    for (std::size_t side = 0; side < 2; ++side) {
        // A copy, because echoes are added to the channel while its dry sound is still needed.
        const std::vector<float> dry = m_channels[side];
        for (const int delay : delays) {
            std::vector<float> line(static_cast<std::size_t>(delay) + side * 23);
            float damped = 0;
            // The echo of a loop is computed in two rounds, so that the loop's start has the echo of its end.
            for (std::size_t i = 0; i < (m_isLoop ? 2 : 1) * m_size; ++i) {
                float& place = line[i % line.size()];
                const float echo = place;
                damped += 0.45f * (echo - damped);
                // Each return is duller and, by the factor 0.78, quieter than the one before; a
                // factor of 1 or more would keep the echo from dying out.
                place = dry[i % m_size] + 0.78f * damped;
                if (!m_isLoop || i >= m_size) m_channels[side][i % m_size] += amount * echo / 4;
            }
        }
    }
}

float Recording::Peak() const {
    float loudest = 0;
    for (const auto& channel : m_channels) {
        for (const float sample : channel) loudest = std::max(loudest, std::abs(sample));
    }
    return loudest;
}

float Recording::Strength() const {
    double sum = 0;
    // Starting from 0.0 makes the sum a double; a float would lose small squares among millions of
    // samples.
    for (const auto& channel : m_channels) sum += std::inner_product(channel.begin(), channel.end(), channel.begin(), 0.0);
    return static_cast<float>(std::sqrt(sum / static_cast<double>(2 * m_size)));
}

void Recording::Save(const std::string& path, float volume) const {
    std::vector<float> samples;
    for (std::size_t i = 0; i < m_size; ++i) {
        // In one second of sound the fade is at about a half 1/6 s before the end, and it reaches
        // zero on the last sample.
        const float end = m_isLoop ? 1 : std::min(3 * static_cast<float>(m_size - 1 - i) / static_cast<float>(m_size), 1.f);
        for (const auto& channel : m_channels) samples.push_back(channel[i] * volume * end);
    }
    SF_INFO info{.samplerate = k_rate, .channels = 2, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    double quality = 0.3;
    // The quality must be set before the first samples are written.
    sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    // The file is written in portions, because the encoder copies each portion onto the stack.
    for (std::size_t i = 0; i < m_size; i += 4096) {
        // Two floats make a frame; 10000 frames go out as 4096, 4096 and 1808.
        sf_writef_float(file, samples.data() + 2 * i, static_cast<sf_count_t>(std::min<std::size_t>(4096, m_size - i)));
    }
    // Closing writes the last pages, so they can be renumbered only afterwards.
    sf_close(file);
    NumberPages(path);
    std::cout << path << '\n';
}

void Recording::Add(float time, std::size_t i, float sample, float pan) {
    // A short silence at the start: the encoder smears a little sound before each note, and at the very start of a file that would
    // click.
    constexpr float k_lead = 0.004f;
    std::size_t place = static_cast<std::size_t>((time + (m_isLoop ? 0 : k_lead)) * k_rate) + i;
    // After this the check below drops samples only from recordings that aren't loops.
    if (m_isLoop) place %= m_size;
    if (place >= m_size) return;
    // Panning only turns the farther side down: 0.5 gives 0.5 left and 1 right, and 0 leaves both
    // full.
    m_channels[0][place] += sample * std::min(1 - pan, 1.f);
    m_channels[1][place] += sample * std::min(1 + pan, 1.f);
}

}  // namespace sounds
