/*
 * Measures sounds and prints one table row for each: length, loudness, peak, end level, the shares
 * of low and high sound, and clicks. With file names it reads those files; without any it starts a
 * silent engine, looks through the assets for sounds and measures their recordings as the game
 * would play them. Both ways end in the same Print, which reads loudness from all channels but
 * takes the frequency shares and the clicks from the first channel alone.
 */
#include <algorithm>
#include <cmath>
#include <ebur128.h>
#include <fmt/core.h>
#include <fmt/ranges.h>
#include <numbers>
#include <ranges>
#include <set>
#include <sndfile.h>
#include <string>
#include <utility>
#include <vector>

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/base/log.h"
#include "engine/sound/sound_clip.h"
#include "engine/sound/voice.h"
#include "kit/presentation/audio/audio_data.h"

namespace {

constexpr const char* k_help = R"(measure_sound            tells how loud each sound of the game is when it is played
measure_sound FILE...    measures recordings, such as "./play --sound FILE" writes

LUFS is the loudness as people hear it, of the whole and of the loudest 0.4 s; 10 more sound twice as loud. Peaks above 0 dB are
cut off on the device. "End" is how loud the last 30 ms still are beside the loudest: a note that ends above -20 is choked. A phone
plays little of what lies below 250 Hz, and without anything above 2 kHz music is dull. A click is a jump between two samples; the
last column tells the first ones in seconds, and "loop" when the end of music doesn't fit its start.
)";

using Samples = std::vector<float>;

struct Recording {
    SF_INFO info{};
    Samples samples;  // of all channels, interleaved

    // Takes every info.channels-th sample, starting at `number`, which must be below the channel
    // count: channel 0 of a stereo file is samples 0, 2, 4 and so on.
    Samples Channel(int number) const {
        Samples channel;
        for (auto i = static_cast<std::size_t>(number); i < samples.size(); i += static_cast<std::size_t>(info.channels))
            channel.push_back(samples[i]);
        return channel;
    }
};

Recording Read(const std::string& path) {
    Recording recording;
    SNDFILE* file = sf_open(path.c_str(), SFM_READ, &recording.info);
    // There is no handle to ask after a failed open, so the null pointer asks the library for its
    // latest error.
    if (!file) throw engine::Error(path + ": " + sf_strerror(nullptr));
    recording.samples.resize(static_cast<std::size_t>(recording.info.frames * recording.info.channels));
    sf_readf_float(file, recording.samples.data(), recording.info.frames);
    sf_close(file);
    return recording;
}

// Takes a ratio of amplitudes: 0.5 gives about -6 dB. The floor of 1e-5 turns silence into -100 dB
// instead of minus infinity.
float Decibels(double share) { return static_cast<float>(20 * std::log10(std::max(share, 1e-5))); }

struct Loudness {
    double whole = 0, loudest = -HUGE_VAL, peak = 0;
};

Loudness MeasureLoudness(const Recording& recording, float volume, float pitch) {
    const auto channels = static_cast<std::size_t>(recording.info.channels);
    // Pitch is applied as a faster sample rate, without touching the samples: 44100 Hz at pitch
    // 1.5 is measured as 66150 Hz, so the sound is shorter and higher.
    const auto rate = static_cast<std::size_t>(static_cast<float>(recording.info.samplerate) * pitch);
    ebur128_state* meter = ebur128_init(recording.info.channels, rate, EBUR128_MODE_I | EBUR128_MODE_TRUE_PEAK);
    // Silence before and after the sound, so that even the shortest one fills the meter's window.
    Samples samples(rate * channels * 2 / 5);
    for (const float sample : recording.samples) samples.push_back(sample * volume);
    samples.resize(samples.size() + rate * channels * 2 / 5);

    Loudness loudness;
    // Steps of 20 ms, 882 frames at 44100 Hz, catch the loudest moment closely. A remainder
    // shorter than a step lies in the closing silence.
    const std::size_t step = rate / 50;
    for (std::size_t i = 0; (i + step) * channels <= samples.size(); i += step) {
        ebur128_add_frames_float(meter, samples.data() + i * channels, step);
        double now = 0;
        ebur128_loudness_momentary(meter, &now);
        loudness.loudest = std::max(loudness.loudest, now);
    }
    // Read only after all steps, since it covers everything fed in so far. The meter's gate leaves
    // the added silence out.
    ebur128_loudness_global(meter, &loudness.whole);
    for (unsigned channel = 0; channel < channels; ++channel) {
        double peak = 0;
        // The true peak is estimated between the samples, too, so it can exceed the largest
        // sample.
        ebur128_true_peak(meter, channel, &peak);
        loudness.peak = std::max(loudness.peak, peak);
    }
    ebur128_destroy(&meter);
    return loudness;
}

double Energy(const Samples& samples) {
    double sum = 0;
    for (const float sample : samples) sum += sample * sample;
    return sum;
}

// What a sound has above the frequency, or below it.
Samples Filter(Samples samples, double frequency, int rate, bool isAbove) {
    // The coefficients of a second-order Butterworth filter. Low and high pass differ only in
    // `edge` and in the sign of `side`.
    const double turn = 2 * std::numbers::pi * frequency / rate, slope = std::sin(turn) / std::numbers::sqrt2;
    const double edge = isAbove ? 1 + std::cos(turn) : 1 - std::cos(turn), side = isAbove ? -edge : edge;
    // Two passes make the slope twice as steep, 24 dB per octave, and leave the turning frequency
    // itself 6 dB down.
    for (int pass = 0; pass < 2; ++pass) {
        double in1 = 0, in2 = 0, out1 = 0, out2 = 0;
        for (float& sample : samples) {
            const double in = sample;
            const double out = (edge / 2 * (in + in2) + side * in1 + 2 * std::cos(turn) * out1 - (1 - slope) * out2) / (1 + slope);
            // Each exchange stores the newest value and hands the former one on, so the history
            // moves by one sample.
            in2 = std::exchange(in1, in);
            out2 = std::exchange(out1, out);
            sample = static_cast<float>(out);
        }
    }
    return samples;
}

float EndLevel(const Recording& recording) {
    // A part is 30 ms of all channels together: 2646 samples for stereo at 44100 Hz.
    const auto part = static_cast<std::size_t>(0.03 * recording.info.samplerate * recording.info.channels);
    double loudest = 0, last = 0;
    // The remainder is skipped at the start, so that the last part ends exactly with the sound:
    // 10000 samples give parts from 2062, 4708 and 7354. A sound shorter than one part gives none,
    // and the result is 0.
    for (std::size_t i = recording.samples.size() % part; i + part <= recording.samples.size(); i += part) {
        last = Energy({recording.samples.begin() + static_cast<std::ptrdiff_t>(i),
                       recording.samples.begin() + static_cast<std::ptrdiff_t>(i + part)});
        loudest = std::max(loudest, last);
    }
    // The root turns energies into amplitudes: a last part with a hundredth of the loudest energy
    // gives 0.1, which is -20 dB.
    return loudest > 0 ? Decibels(std::sqrt(last / loudest)) : 0;
}

// Finds the places where a sound clicks. Sounds are smooth or, where they hiss, rough all around; so a jump that stands alone is a
// click. In a loop the seam between its end and its start counts, too.
std::vector<std::string> FindClicks(const Samples& samples, int rate, bool isLoop) {
    constexpr float k_softest = 0.01f, k_timesRougher = 10;
    constexpr std::size_t k_near = 6, k_around = 96;
    // Without a loop the first and last 96 samples are left out, because they lack neighbours on
    // one side to compare with.
    const std::size_t size = samples.size(), edge = isLoop ? 0 : k_around;
    const auto at = [&](std::size_t i) { return samples[i % size]; };
    Samples rough(size);
    // The third difference is zero for straight lines and parabolas and small for smooth waves,
    // but a step of 0.1 gives 0.1, 0.2 and 0.1. Adding size - 1 instead of subtracting 1 keeps the
    // unsigned index from going below zero.
    for (std::size_t i = 0; i < size; ++i) rough[i] = std::abs(at(i + 2) - 3 * at(i + 1) + 3 * at(i) - at(i + size - 1));

    std::vector<std::string> clicks;
    for (std::size_t i = edge; i + edge < size; ++i) {
        if (rough[i] < k_softest) continue;
        // The nearest five samples on each side don't count, since one jump roughens several in a
        // row and would hide itself.
        float around = 0;
        for (std::size_t away = k_near; away < k_around; ++away)
            around = std::max({around, rough[(i + away) % size], rough[(i + size - away) % size]});
        if (rough[i] < k_timesRougher * around) continue;
        const bool isSeam = i < k_near || i + k_near > size;
        // The time counts from the start of the file at its own rate, not at the played pitch.
        clicks.push_back(isSeam ? "loop" : fmt::format("{:.2f}", static_cast<double>(i) / rate));
    }
    // One jump can be found at several neighbouring samples; entries with the same text in a row
    // become one.
    clicks.erase(std::ranges::unique(clicks).begin(), clicks.end());
    return clicks;
}

void PrintHeader() {
    fmt::print("{:>7} {:>6} {:>7} {:>6} {:>6} {:>7} {:>7}\n", "seconds", "LUFS", "loudest", "peak", "end", "<250 Hz", ">2 kHz");
}

// Volume and pitch change only the loudness, the peak and the printed length; the other columns
// describe the recording as it is stored.
void Print(const std::string& name, const Recording& recording, float volume = 1, float pitch = 1, bool isLoop = false) {
    const Loudness loudness = MeasureLoudness(recording, volume, pitch);
    const Samples left = recording.Channel(0);
    const int rate = recording.info.samplerate;
    // The floor keeps a silent recording from dividing by zero below.
    const double energy = std::max(Energy(left), 1e-9);
    const std::vector<std::string> clicks = FindClicks(left, rate, isLoop);
    // A recording of 3 s at pitch 1.5 is printed as 2.00 s.
    fmt::print("{:7.2f} {:6.1f} {:7.1f} {:6.1f} {:6.0f} {:5.0f} % {:5.1f} %  {}", static_cast<double>(recording.info.frames) / rate / pitch,
               loudness.whole, loudness.loudest, Decibels(loudness.peak), EndLevel(recording),
               100 * Energy(Filter(left, 250, rate, false)) / energy, 100 * Energy(Filter(left, 2000, rate, true)) / energy, name);
    constexpr std::size_t k_most = 5;
    if (!clicks.empty()) fmt::print("  {} clicks: {}", clicks.size(), fmt::join(clicks | std::views::take(k_most), " "));
    fmt::print("\n");
}

// Measures each recording of a game's sound, at the sound's own pitch and at the volumes of the sound and its channel.
void Print(engine::Engine& engine, presentation::AudioData& sound) {
    // Clips are drawn, not listed, so there are more draws than a sound is likely to have clips.
    // One that no draw yields doesn't appear.
    constexpr int k_mostRecordings = 20;
    const auto group = engine.GetAssets().Load<presentation::AudioGroupData>("Audio/Groups/" + sound.GroupId());
    const float channel = group && group->Group() ? group->Group()->Volume() : 1;
    std::set<std::string> printed;
    for (int i = 0; i < k_mostRecordings; ++i) {
        const auto clip = sound.NextClip(engine.Random());
        // The null check must come first, because the path is read right after it. A clip drawn
        // before is passed over.
        if (!clip || !printed.insert(clip->Path()).second) continue;
        // Volume and pitch are drawn once per clip, so the row shows one possible playing.
        Print(sound.Path() + " " + clip->Name(), Read(engine.Options().assetFolder + "/" + clip->Path() + ".ogg"),
              sound.DrawVolume(engine.Random()) * channel, sound.DrawPitch(engine.Random()), sound.IsLooping());
    }
}

void PrintGameSounds() {
    engine::Engine engine({.isOffscreen = true, .isSilent = true});
    for (const std::string& path : engine.GetAssets().List("")) {
        const auto text = engine.GetAssets().ReadText(path);
        // Looks only at the start of the text, so that other assets needn't be loaded. The match
        // is exact: a file with other spacing or another first key is passed over.
        if (!text || !text->starts_with(R"({"Type": "AudioData")")) continue;
        if (const auto sound = engine.GetAssets().Load<presentation::AudioData>(path)) Print(engine, *sound);
    }
}

}  // namespace

int main(int count, char** files) {
    if (count > 1 && files[1][0] == '-') {
        fmt::print(stderr, "{}", k_help);
        return 2;
    }
    try {
        PrintHeader();
        if (count == 1) PrintGameSounds();
        // Given files are measured at full volume and their own pitch, and not as loops. The first
        // one that can't be read ends the run with 1, after the rows already printed.
        for (int i = 1; i < count; ++i) Print(files[i], Read(files[i]));
        return 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
