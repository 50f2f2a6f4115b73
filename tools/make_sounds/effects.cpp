#include <utility>
#include <vector>

#include "recording.h"
#include "sounds.h"

namespace sounds {

namespace {

// Makes a sound of several notes, one after another at the same distance.
void MakeRun(const std::string& path, const Instrument& instrument, const std::string& notes, float step, float seconds,
             float peak = 0.7f) {
    Recording recording(seconds, false);
    float time = 0;
    for (const std::string& note : Words(notes)) {
        recording.Play(instrument, Frequency(note), time, 0.5f);
        time += step;
    }
    recording.AddRoom(0.2f);
    recording.Save(path, peak / recording.Peak());
}

// Makes several variants of one sound, numbered from 1, so that it doesn't tire.
void MakeRuns(const std::string& path, const Instrument& instrument, const std::vector<std::string>& runs, float step, float seconds,
              float peak = 0.7f) {
    int number = 0;
    for (const std::string& notes : runs) MakeRun(path + std::to_string(++number) + ".ogg", instrument, notes, step, seconds, peak);
}

void MakeRustle(const std::string& path, float from, float to, float seconds, float peak = 0.35f) {
    Recording recording(seconds, false);
    recording.Rustle(from, to, 0, seconds, 0.5f);
    recording.Save(path, peak / recording.Peak());
}

// Something solid gives way: its note, dropping, in a cloud of dust.
struct Break {
    float from, to;          // the pitch of the note, at first and at last
    float dustFrom, dustTo;  // the brightness of the dust, at first and at last
    float seconds, dust, peak;
};

void MakeBreak(const std::string& path, const Break& sound) {
    Recording recording(sound.seconds + 0.1f, false);
    recording.Glide(sound.from, sound.to, 0, sound.seconds, 0.6f);
    recording.Rustle(sound.dustFrom, sound.dustTo, 0, sound.seconds, sound.dust);
    recording.AddRoom(0.15f);
    recording.Save(path, sound.peak / recording.Peak());
}

// Two dice are thrown at once and touch the ground in the moments that their movement shows (assets/WORLD/MESHES/Throws.json).
void MakeThrow(const std::string& path, float pitch) {
    constexpr float k_knocks[] = {0.25f, 0.54f, 0.74f, 0.94f}, k_volumes[] = {0.6f, 0.45f, 0.3f, 0.15f};
    Recording recording(1.3f, false);
    for (int die = 0; die < 2; ++die) {
        for (int knock = 0; knock < 4; ++knock) {
            const float time = k_knocks[knock] + 0.018f * static_cast<float>(die), side = die == 0 ? -0.3f : 0.3f;
            recording.Play(k_wood, pitch * (1 + 0.13f * static_cast<float>((2 * knock + die) % 3)), time, k_volumes[knock], side);
            recording.Rustle(3800, 2200, time, 0.02f, k_volumes[knock] * 0.5f, side);
        }
    }
    recording.AddRoom(0.15f);
    recording.Save(path, 0.55f / recording.Peak());
}

// The rattle of dice in the hand, before they are thrown.
void MakeShake(const std::string& path) {
    Recording recording(0.5f, false);
    float time = 0.01f;
    for (int knock = 0; knock < 8; ++knock) {
        const float side = knock % 2 ? 0.3f : -0.3f;
        recording.Play(k_wood, 1000 * (1 + 0.11f * static_cast<float>(knock * 3 % 5)), time, knock % 3 ? 0.4f : 0.6f, side);
        time += knock % 2 ? 0.052f : 0.04f;
    }
    recording.AddRoom(0.1f);
    recording.Save(path, 0.5f / recording.Peak());
}

// The sounds of the dice, the token, and what stands on the tiles.
void MakeBoardSounds(const std::string& folder) {
    MakeShake(folder + "Shake.ogg");
    MakeThrow(folder + "Throw1.ogg", 760);
    MakeThrow(folder + "Throw2.ogg", 930);
    MakeRuns(folder + "Hop", k_marimba, {"C5", "D5", "E5", "G5"}, 0, 0.45f, 0.45f);
    MakeRun(folder + "Land.ogg", k_marimba, "C4 G4 C5", 0.035f, 0.6f, 0.6f);
    MakeBreak(folder + "Vanish.ogg", {300, 1500, 900, 4200, 0.45f, 0.4f, 0.4f});
    MakeBreak(folder + "Appear.ogg", {1500, 320, 4200, 900, 0.55f, 0.4f, 0.4f});
}

void MakeInterfaceSounds(const std::string& folder) {
    MakeRun(folder + "Tap.ogg", k_wood, "G5 C6", 0.012f, 0.16f, 0.5f);
    MakeRun(folder + "PopupOpen.ogg", k_marimba, "G4 C5 E5", 0.05f, 0.7f);
    MakeRun(folder + "PopupClose.ogg", k_marimba, "E5 C5", 0.06f, 0.6f, 0.6f);
    MakeRun(folder + "Refused.ogg", k_marimba, "E4 D4", 0.09f, 0.5f);

    MakeRuns(folder + "Coin", k_bell, {"E6 A6", "G6 C7", "D6 G6"}, 0.05f, 0.6f, 0.5f);
    MakeRun(folder + "CoinShower.ogg", k_bell, "E6 A6 D6 G6 C7 A6 E6 G6 D7 C7", 0.055f, 1.2f, 0.5f);
    MakeRustle(folder + "Whoosh.ogg", 500, 2600, 0.35f);
    // Each match of a cascade is a step higher.
    MakeRuns(folder + "Chain", k_marimba, {"C5 C6", "D5 D6", "E5 E6", "G5 G6", "A5 A6", "C6 C7", "D6 D7", "E6 E7"}, 0.03f, 0.6f);

    // The guide's voice, and events that call, lead on or sell something.
    MakeRuns(folder + "Speak", k_kalimba, {"G4 E4 G4 C5", "E4 G4 A4 G4", "C5 A4 G4 A4"}, 0.075f, 0.6f, 0.5f);
    MakeRun(folder + "Start.ogg", k_harp, "G4 G4 G4 C5", 0.16f, 1.3f, 0.6f);
    MakeRun(folder + "Climb.ogg", k_kalimba, "C5 D5 E5 G5 A5 C6", 0.05f, 0.9f, 0.5f);
    MakeRun(folder + "Offer.ogg", k_bell, "C6 G5 E6 C6", 0.09f, 1.1f, 0.45f);
}

void MakePuzzleSounds(const std::string& folder) {
    // Specials: one is made, goes off, flies away, or looks for pieces of its colour.
    MakeRuns(folder + "Born", k_bell, {"G5 C6 G6", "A5 D6 A6", "C6 E6 C7"}, 0.05f, 0.6f, 0.45f);
    MakeBreak(folder + "Blast.ogg", {150, 42, 1600, 160, 0.5f, 0.9f, 0.75f});
    MakeBreak(folder + "Rocket.ogg", {260, 900, 700, 5200, 0.45f, 1.2f, 0.5f});
    MakeRuns(folder + "Drone", k_marimba, {"C5 G5 C5 G5 E5 C6", "D5 A5 D5 A5 G5 D6"}, 0.045f, 0.5f, 0.45f);
    MakeRun(folder + "Colours.ogg", k_harp, "C5 E5 G5 A5 C6 E6 G6 A6", 0.045f, 1.1f, 0.5f);

    MakeRuns(folder + "Hint", k_kalimba, {"E6 A6", "D6 G6", "G6 C7"}, 0.4f, 0.9f, 0.3f);

    // Pieces and blockers that are hit or burst.
    MakeBreak(folder + "Pop.ogg", {420, 1050, 3000, 2000, 0.08f, 0.1f, 0.4f});
    MakeBreak(folder + "Wood.ogg", {330, 170, 2600, 500, 0.16f, 0.7f, 0.6f});
    MakeBreak(folder + "Stone.ogg", {170, 85, 1500, 350, 0.24f, 1.3f, 0.6f});
    const Instrument metal{{{1, 0.7f, 0.12f}, {2.32f, 0.5f, 0.1f}, {4.25f, 0.3f, 0.05f}, {6.63f, 0.15f, 0.03f}}, 0.001f};
    MakeRuns(folder + "Metal", metal, {"E4 G5", "D4 A5", "G4 E5"}, 0.03f, 0.5f, 0.45f);
    MakeRustle(folder + "Soft.ogg", 3200, 900, 0.2f, 0.4f);

    MakeRun(folder + "Goal.ogg", k_bell, "G5 C6 E6", 0.06f, 0.9f, 0.5f);
    MakeRun(folder + "OutOfMoves.ogg", k_marimba, "E5 D5 C5 G4", 0.16f, 1.4f, 0.6f);
    MakeRun(folder + "Lost.ogg", k_harp, "E5 C5 A4 E4", 0.13f, 1.4f, 0.5f);

    MakeRun(folder + "Reward.ogg", k_bell, "C5 E5 G5 C6 E6 G6", 0.07f, 1.6f);
    MakeRun(folder + "Fanfare.ogg", k_harp, "C4 G4 E5 G4 C5 G5 C5 E5 C6 C6 E6", 0.11f, 2.8f);
}

}  // namespace

void MakeEffects(const std::string& folder) {
    MakeInterfaceSounds(folder);
    MakePuzzleSounds(folder);
    MakeBoardSounds(folder);
}

}  // namespace sounds
