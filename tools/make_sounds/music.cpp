/*
 * Holds the themes as text and renders them to looping sound files. A theme is a row of parts,
 * each a tune paired with an arrangement; their lengths are added up to size one Recording, and
 * each tune is then played into it bar by bar from its own start time. Time is counted in eighths:
 * a bar's notes, the bass marks and the chord marks share one index, so they must match in number.
 * Echo and level come last, because both are worked out from the finished mix.
 */
#include <utility>
#include <vector>

#include "recording.h"
#include "sounds.h"

namespace sounds {

namespace {

// One bar. The chord's first note is the bass; the tune is written in eighths, with "." for a rest.
struct Bar {
    // The harp picks the second to fourth chord notes by index, so a chord needs four names. The
    // number of words in `notes`, rests included, sets the bar's length.
    std::string chord, notes;
};

// A tune and its accompaniment. `bass` and `chords` tell when in each bar the bass and the ukulele play: R is the root, f its
// fifth, r a soft root, and x a chord.
struct Tune {
    float quartersPerMinute;
    // One mark per eighth, separated by spaces and used again for each bar. Both need at least as
    // many marks as a bar has notes.
    std::string bass, chords;
    // All bars of a tune need the same number of eighths: LengthOf measures only the first, while
    // Perform advances by each bar's own.
    std::vector<Bar> bars;
};

constexpr const char* k_walk = "R . . . . r . .";
// Silence still needs its eight marks, because Perform reads one for each eighth.
constexpr const char* k_none = ". . . . . . . .";

// The game's first three tunes, at a walking pace in C.
const Tune k_verse{92,
                   k_walk,
                   k_none,
                   {{"C3 G3 C4 E4", "E5 . G5 . A5 . G5 ."},
                    {"A2 G3 C4 E4", "E5 . D5 . C5 . . ."},
                    {"F2 A3 C4 E4", "A4 . C5 . D5 . C5 ."},
                    {"G2 G3 B3 D4", "D5 . . . . . G4 ."},
                    {"C3 G3 C4 E4", "E5 . G5 . A5 . G5 ."},
                    {"A2 G3 C4 E4", "C6 . A5 . G5 . . ."},
                    {"F2 A3 C4 D4", "A5 . G5 . E5 . D5 ."},
                    {"C3 G3 C4 E4", "C5 . . . . . . ."}}};
// Eight bars of eight eighths at 92 quarters a minute: 64 * 30 / 92 gives about 20.9 s, the same
// as for the verse and the stroll.
const Tune k_bridge{92,
                    k_walk,
                    k_none,
                    {{"A2 E3 A3 C4", ". A4 C5 E5 . D5 C5 ."},
                     {"E2 G3 B3 D4", ". G4 B4 D5 . C5 B4 ."},
                     {"F2 A3 C4 E4", ". A4 C5 E5 . G5 E5 ."},
                     {"G2 G3 B3 D4", "D5 . . . . . . ."},
                     {"F2 A3 C4 E4", "A5 . . G5 . . E5 ."},
                     {"E2 G3 B3 D4", "G5 . . E5 . . D5 ."},
                     {"D3 A3 C4 F4", "D5 . E5 . F5 . A5 ."},
                     {"G2 G3 B3 D4", "G5 . . . . . . ."}}};
const Tune k_stroll{92,
                    k_walk,
                    k_none,
                    {{"F2 A3 C4 E4", "A4 . C5 . E5 . . ."},
                     {"E2 G3 B3 D4", "D5 . B4 . G4 . . ."},
                     {"D3 A3 C4 F4", "A4 . C5 . D5 . F5 ."},
                     {"G2 G3 B3 D4", "E5 . D5 . B4 . . ."},
                     {"C3 G3 B3 E4", "C5 . E5 . G5 . . E5"},
                     {"A2 G3 C4 E4", "A5 . G5 . E5 . C5 ."},
                     {"D3 A3 C4 F4", "D5 . . F5 . E5 D5 ."},
                     {"G2 G3 B3 D4", "G4 . B4 . D5 . . ."}}};

// Market day: quick steps in G.
constexpr const char* k_step = "R . . . f . . .";
// The strums fall on the second and fourth quarters, between the bass notes on the first and
// third.
constexpr const char* k_backbeat = ". . x . . . x .";
const Tune k_market{112,
                    k_step,
                    k_backbeat,
                    {{"G2 G3 B3 D4", "G4 . B4 D5 . B4 D5 ."},
                     {"E2 G3 B3 E4", "E5 . D5 B4 . G4 . ."},
                     {"C3 G3 C4 E4", "E5 . E5 G5 . E5 C5 ."},
                     {"D3 A3 D4 F#4", "D5 . . . . A4 B4 C5"},
                     {"G2 G3 B3 D4", "D5 . B4 D5 . B4 G5 ."},
                     {"E2 G3 B3 E4", "E5 . D5 B4 . D5 . ."},
                     {"D3 A3 C4 F#4", "C5 . E5 . D5 . A4 ."},
                     {"G2 G3 B3 D4", "G4 . . . . . . ."}}};
const Tune k_stalls{112,
                    k_step,
                    k_backbeat,
                    {{"C3 G3 C4 E4", "G5 . . E5 . . C5 ."},
                     {"B2 G3 B3 D4", "D5 . . B4 . . G4 ."},
                     {"A2 A3 C4 E4", "C5 . . E5 . . A5 ."},
                     {"D3 A3 D4 F#4", "F#5 . . . . E5 D5 ."},
                     {"C3 G3 C4 E4", "G5 . . E5 . . C5 ."},
                     {"B2 G3 B3 D4", "D5 . . G5 . . B5 ."},
                     {"A2 G3 C4 E4", "A5 . G5 . E5 . C5 ."},
                     {"D3 A3 C4 F#4", "D5 . . . . . . ."}}};

// The carousel: a waltz in F.
constexpr const char* k_turn = "R . . . . .";
// Six marks for the six eighths of a waltz bar: strums on the second and third quarters, after the
// bass on the first.
constexpr const char* k_turnChords = ". . x . x .";
// Sixteen bars of six eighths, 96 * 30 / 132, last about 21.8 s.
const Tune k_carousel{132,
                      k_turn,
                      k_turnChords,
                      {{"F2 A3 C4 F4", "A4 . C5 . F5 ."},
                       {"F2 A3 C4 E4", "E5 . . . C5 ."},
                       {"D3 A3 D4 F4", "D5 . F5 . A5 ."},
                       {"D3 A3 D4 F4", "A5 . . . F5 ."},
                       {"Bb2 Bb3 D4 F4", "F5 . . . D5 ."},
                       {"C3 G3 C4 E4", "E5 . . . C5 ."},
                       {"F2 A3 C4 F4", "A4 . C5 . A5 ."},
                       {"C3 G3 Bb3 E4", "G5 . . . . ."},
                       {"F2 A3 C4 F4", "A4 . C5 . F5 ."},
                       {"F2 A3 C4 E4", "E5 . . . C5 ."},
                       {"D3 A3 D4 F4", "D5 . F5 . A5 ."},
                       {"Bb2 Bb3 D4 F4", "D6 . . . Bb5 ."},
                       {"G2 Bb3 D4 G4", "A5 . Bb5 . G5 ."},
                       {"C3 G3 Bb3 E4", "E5 . G5 . E5 ."},
                       {"F2 A3 C4 F4", "F5 . . . A5 ."},
                       {"F2 A3 C4 F4", "F5 . . . . ."}}};
const Tune k_horses{132,
                    k_turn,
                    k_turnChords,
                    {{"Bb2 Bb3 D4 F4", "D5 . . F5 . ."},
                     {"Bb2 Bb3 D4 F4", "Bb5 . . A5 . ."},
                     {"A2 A3 C4 F4", "C5 . . F5 . ."},
                     {"F2 A3 C4 F4", "A5 . . G5 . ."},
                     {"G2 Bb3 D4 G4", "Bb4 . . D5 . ."},
                     {"C3 G3 Bb3 E4", "G5 . . E5 . ."},
                     {"F2 A3 C4 F4", "F5 . A5 . C6 ."},
                     {"F2 A3 C4 F4", "A5 . . . . ."},
                     {"Bb2 Bb3 D4 F4", "D5 . . F5 . ."},
                     {"Bb2 Bb3 D4 F4", "Bb5 . . A5 . ."},
                     {"A2 A3 C4 F4", "C5 . . F5 . ."},
                     {"D3 A3 D4 F4", "A5 . . F5 . ."},
                     {"G2 B3 D4 F4", "G5 . F5 . D5 ."},
                     {"C3 G3 C4 E4", "E5 . . . G5 ."},
                     {"C3 G3 Bb3 E4", "C6 . Bb5 . G5 ."},
                     {"C3 G3 Bb3 E4", "E5 . . . C5 ."}}};

// The lamps are lit: slow, in A minor.
constexpr const char* k_rest = "R . . . . . r .";
const Tune k_dusk{76,
                  k_rest,
                  k_none,
                  {{"A2 E3 A3 C4", "E5 . . . D5 . C5 ."},
                   {"F2 A3 C4 E4", "A4 . . . . C5 D5 ."},
                   {"C3 G3 C4 E4", "E5 . . G5 . E5 . ."},
                   {"G2 G3 B3 D4", "D5 . . . . . . ."},
                   {"A2 E3 A3 C4", "E5 . . . D5 . C5 ."},
                   {"F2 A3 C4 F4", "A4 . C5 . F5 . . ."},
                   {"D3 A3 C4 F4", "F5 . E5 . D5 . C5 ."},
                   {"E2 G3 B3 E4", "B4 . . . . . . ."}}};
const Tune k_lamps{76,
                   k_rest,
                   k_none,
                   {{"F2 A3 C4 F4", "C5 . . A4 . C5 F5 ."},
                    {"G2 G3 B3 D4", "D5 . . B4 . D5 G5 ."},
                    {"E2 G3 B3 E4", "E5 . . . G5 . B5 ."},
                    {"A2 E3 A3 C4", "A5 . . . E5 . . ."},
                    {"F2 A3 C4 F4", "A5 . . F5 . . C5 ."},
                    {"G2 G3 B3 D4", "G5 . . D5 . . B4 ."},
                    {"A2 E3 A3 C4", "C5 . . . E5 . . ."},
                    {"A2 E3 A3 C4", "A4 . . . . . . ."}}};

// Over the roofs: light and syncopated, in F.
constexpr const char* k_hops = "R . . R . . f .";
// All three strums fall on the second eighth of a pair, the one that Perform delays, so they sway
// with the tune.
constexpr const char* k_offbeat = ". x . . . x . x";
const Tune k_roofs{104,
                   k_hops,
                   k_offbeat,
                   {{"F2 A3 C4 F4", "C5 . A4 C5 . . F5 ."},
                    {"D3 A3 D4 F4", "E5 . D5 A4 . . . ."},
                    {"Bb2 Bb3 D4 F4", "D5 . Bb4 D5 . . G5 ."},
                    {"C3 G3 C4 E4", "F5 . E5 C5 . . . ."},
                    {"F2 A3 C4 F4", "C5 . A4 C5 . . A5 ."},
                    {"D3 A3 D4 F4", "G5 . F5 D5 . . . ."},
                    {"G2 Bb3 D4 F4", "D5 . F5 . G5 . Bb5 ."},
                    {"C3 G3 Bb3 E4", "A5 . G5 . E5 . C5 ."}}};
const Tune k_chimneys{104,
                      k_hops,
                      k_offbeat,
                      {{"D3 A3 D4 F4", "F5 . . . E5 . D5 ."},
                       {"A2 A3 C4 E4", "C5 . . . E5 . . ."},
                       {"Bb2 Bb3 D4 F4", "D5 . . . C5 . Bb4 ."},
                       {"F2 A3 C4 F4", "A4 . . . C5 . . ."},
                       {"G2 Bb3 D4 F4", "Bb4 . D5 . G5 . . ."},
                       {"C3 G3 Bb3 E4", "Bb5 . . G5 . . E5 ."},
                       {"F2 A3 C4 F4", "F5 . . C5 . . A4 ."},
                       {"F2 A3 C4 F4", "F4 . . . . . . ."}}};

// Tells how one pass of a tune sounds, so that the same tune can return in another colour. `lead`
// only refers to an instrument, which must outlive the arrangement; the shared instruments do.
struct Arrangement {
    const Instrument& lead;
    float leadVolume = 0.5f;
    bool hasHarp = true;
    bool hasShaker = true;
};

using Part = std::pair<const Tune*, Arrangement>;

// A quarter lasts 60 / quartersPerMinute seconds and an eighth half of that: at 92 it is 30 / 92,
// about 0.33 s.
float EighthOf(const Tune& tune) { return 30 / tune.quartersPerMinute; }

// Multiplies the bars by the eighths of the first one, so a tune needs at least one bar.
float LengthOf(const Tune& tune) { return static_cast<float>(tune.bars.size() * Words(tune.bars.front().notes).size()) * EighthOf(tune); }

// The fifth has 1.5 times the root's frequency: over C3, about 131 Hz, `f` plays about 196 Hz. A
// rest matches none of the marks.
void PlayBass(Recording& recording, const std::string& mark, float root, float time) {
    if (mark == "R") recording.Play(k_bass, root, time, 0.34f);
    if (mark == "r") recording.Play(k_bass, root, time, 0.2f);
    if (mark == "f") recording.Play(k_bass, root * 1.5f, time, 0.24f);
}

// Strums a chord: its strings sound one after another, as a thumb meets them.
void Strum(Recording& recording, const std::vector<std::string>& chord, float time) {
    // Starts at 1 to leave the bass note out. The others sound an octave above their written pitch
    // and 12 ms apart, so the third comes 36 ms after the beat.
    for (std::size_t i = 1; i < chord.size(); ++i)
        recording.Play(k_ukulele, 2 * Frequency(chord[i]), time + 0.012f * static_cast<float>(i), 0.075f, -0.35f);
}

// Adds one pass of the tune from `time` on, which moves forward by a bar after each round. Notes
// may ring past their bar or past the tune, since the recording sums whatever overlaps.
void Perform(Recording& recording, const Tune& tune, const Arrangement& arrangement, float time) {
    const float eighth = EighthOf(tune);
    const std::vector<std::string> bass = Words(tune.bass), chords = Words(tune.chords);
    for (const Bar& bar : tune.bars) {
        const std::vector<std::string> chord = Words(bar.chord), notes = Words(bar.notes);
        const auto length = static_cast<float>(notes.size());
        // A soft pad under the bar: each upper chord note lasts 0.6 eighths longer than the bar,
        // so it still fades while the next chord swells. Three notes sit at -0.4, 0 and 0.4, from
        // left to right.
        for (std::size_t i = 1; i < chord.size(); ++i) {
            recording.Swell(Frequency(chord[i]), time, (length + 0.6f) * eighth, 0.035f, static_cast<float>(i) * 0.4f - 0.8f);
        }
        for (std::size_t i = 0; i < notes.size(); ++i) {
            // The second eighth of each pair comes a little late, which makes it sway.
            const float beat = time + (static_cast<float>(i) + (i % 2 ? 0.12f : 0)) * eighth;
            PlayBass(recording, bass[i], Frequency(chord[0]), beat);
            // Rests are sorted out first, because Frequency throws for a name without a known
            // letter.
            if (notes[i] != ".") recording.Play(arrangement.lead, Frequency(notes[i]), beat, arrangement.leadVolume, 0.15f);
            if (chords[i] == "x") Strum(recording, chord, beat);
            // For i = 0 to 7 the index runs 1, 3, 2, 1, 1, 3, 2, 1: adding i / 4 makes the second
            // half of the bar repeat the first. Each fourth eighth is a little louder.
            if (arrangement.hasHarp)
                recording.Play(k_harp, Frequency(chord[1 + (i * 2 + i / 4) % 3]) * 2, beat, i % 4 ? 0.12f : 0.15f, -0.4f);
            // The late eighths rustle twice as loud as those on the beat, which brings out the
            // sway.
            if (arrangement.hasShaker) recording.Rustle(6500, 9000, beat, 0.07f, i % 2 ? 0.4f : 0.2f, 0.5f);
        }
        // Moves on by the straight length of the bar, so the delays of the late eighths don't add
        // up.
        time += length * eighth;
    }
}

// Measures all parts first, because a recording's size is fixed when it is made. The parts then
// follow one another without a gap, each at its own tempo.
void MakeTheme(const std::string& path, const std::vector<Part>& parts) {
    float length = 0;
    for (const Part& part : parts) length += LengthOf(*part.first);
    Recording recording(length, true);
    float start = 0;
    for (const auto& [tune, arrangement] : parts) {
        Perform(recording, *tune, arrangement, start);
        start += LengthOf(*tune);
    }
    // The room comes after the last part, since it echoes just what the recording holds at that
    // moment, and before Strength, so that the echo counts in the level. A strength of 0.18 gives
    // a factor of 0.5.
    recording.AddRoom(0.35f);
    recording.Save(path, 0.09f / recording.Strength());  // the same strength for all themes
}

}  // namespace

void MakeMusic(const std::string& folder) {
    // The values are lead, volume, harp and shaker. `quiet` drops both accompanying voices, `calm`
    // only the shaker; bass and pad play in each arrangement.
    const Arrangement marimba{k_marimba}, bells{k_bell, 0.3f}, quiet{k_harp, 0.35f, false, false}, calm{k_marimba, 0.4f, true, false};
    // The kalimba leads in three forms: with harp and shaker, without the harp, and without the
    // shaker.
    const Arrangement kalimba{k_kalimba, 0.45f}, plain{k_kalimba, 0.4f, false}, soft{k_kalimba, 0.4f, true, false};
    // On the board one hears some 40 s at a time, so each begins with a tune of its own.
    MakeTheme(folder + "WorldTheme1.ogg", {{&k_verse, marimba}, {&k_stroll, bells}, {&k_bridge, quiet}, {&k_verse, calm}});
    // Four passes of about 17.1 s make 69 s. The harp is missing at first and joins when the tune
    // repeats.
    MakeTheme(folder + "WorldTheme2.ogg", {{&k_market, plain}, {&k_market, marimba}, {&k_stalls, bells}, {&k_market, kalimba}});
    MakeTheme(folder + "WorldTheme3.ogg", {{&k_carousel, bells}, {&k_horses, soft}, {&k_carousel, marimba}, {&k_horses, quiet}});
    // A level lasts two or three minutes; its theme comes round once or twice, and the next level has another one.
    MakeTheme(folder + "PuzzleTheme1.ogg", {{&k_bridge, marimba}, {&k_verse, calm}, {&k_stroll, quiet}, {&k_verse, bells}});
    // Five passes of about 18.5 s, 92 s in all.
    MakeTheme(folder + "PuzzleTheme2.ogg",
              {{&k_roofs, plain}, {&k_roofs, marimba}, {&k_chimneys, bells}, {&k_roofs, kalimba}, {&k_chimneys, quiet}});
    // The slowest and longest theme: four passes of about 25.3 s make 101 s.
    MakeTheme(folder + "PuzzleTheme3.ogg", {{&k_dusk, soft}, {&k_lamps, quiet}, {&k_dusk, bells}, {&k_lamps, kalimba}});
    // Shares its two tunes with WorldTheme2, but begins with the other one.
    MakeTheme(folder + "PuzzleTheme4.ogg", {{&k_stalls, soft}, {&k_market, kalimba}, {&k_stalls, quiet}, {&k_market, bells}});
}

}  // namespace sounds
