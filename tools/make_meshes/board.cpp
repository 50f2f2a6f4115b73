#include "engine/base/random.h"
#include "engine/base/rotation.h"
#include "palette.h"
#include "workshop.h"

namespace meshes {

namespace {

constexpr float k_tileHeight = 0.16f;
constexpr float k_dieEdge = 0.6f;

// White, as the board tints them.
Model Tile(float width) {
    return Prism(Rectangle(width - 0.045f, 1.455f, 0.1f, 2), k_tileHeight, 0xFFFFFF, 0.03f).Footed(k_tileHeight - 0.03f, 0.4f);
}

Model TileBand() {
    return Prism(Rectangle(0.87f, 0.32f, 0.07f, 2), 0.045f, 0xFFFFFF, 0.02f).Footed(0.03f).At(0, k_tileHeight - 0.01f, 0.53f);
}

Model Deed(Colour group) {
    Model card =
        Prism(Rectangle(0.7f, 0.66f, 0.07f), 0.03f, group).Footed(0.03f) + Patch(Rectangle(0.56f, 0.52f, 0.03f), k_white).Up(0.034f);
    for (const float z : {-0.02f, -0.1f, -0.18f}) card += Patch(Rectangle(0.24f, 0.035f), 0xD9B27C).At(-0.09f, 0.038f, z);
    card += Prism(Star(0.11f, 0.08f, 6), 0.025f, k_gold).At(0.16f, 0.03f, -0.13f);
    return card.Yawed(-5).At(0, 0.065f, -0.86f);
}

// A house whose roof has a ridge along z.
Model Gabled(float width, float height, float depth, Colour wall, Colour roof) {
    const float half = width / 2, eaves = half + 0.04f, peak = height + half * 0.8f;
    return Biscuit({{-half, 0}, {half, 0}, {half, height}, {0, peak}, {-half, height}}, depth, wall).Footed(height, 0.2f) +
           Biscuit({{-eaves, height - 0.04f},
                    {0, peak - 0.005f},
                    {eaves, height - 0.04f},
                    {eaves, height + 0.01f},
                    {0, peak + 0.05f},
                    {-eaves, height + 0.01f}},
                   depth + 0.06f, roof);
}

// The house of the levels' plots: sand, with a coral roof and a teal door. Both show their door to the outside of the ring.
Model House() {
    const Model front =
        Sticker(Rectangle(0.1f, 0.15f, 0.03f), k_teal).At(0, 0.075f, 0.134f) + Sticker(Circle(0.03f, 8), k_sky).At(0, 0.23f, 0.134f);
    return Gabled(0.32f, 0.2f, 0.26f, 0xFFDFA6, k_coral) + front.Around(2) + Box(0.06f, 0.14f, 0.06f, k_white).At(0.09f, 0.26f, 0.04f);
}

// The hotel, which stands beside the house.
Model Hotel() {
    Model front =
        Sticker(Rectangle(0.11f, 0.15f, 0.03f), k_ink).At(0, 0.075f, 0.144f) + Box(0.22f, 0.03f, 0.08f, k_gold).At(0, 0.16f, 0.17f);
    for (const float y : {0.27f, 0.41f}) {
        for (const float x : {-0.12f, 0.f, 0.12f}) front += Sticker(Rectangle(0.07f, 0.09f), k_blue).At(x, y, 0.144f);
    }
    return Box(0.4f, 0.52f, 0.28f, k_white, 0.015f).Footed(0.4f, 0.15f) + Hip({0.47f, 0.35f}, {0.26f, 0.1f}, 0.16f, k_violet).Up(0.51f) +
           front.Around(2) + Biscuit(Star(0.11f, 0.055f, 5), 0.04f, k_gold).Up(0.76f);
}

// The jail: roadworks with barriers all round, low enough to see who is stuck between them.
Model Jail() {
    Model barrier = (Box(0.05f, 0.4f, 0.05f, k_blue) + Ball(0.05f, k_yellow, 8).Up(0.44f).As(Kind::Glow)).At(0.3f, 0, 0).Paired();
    for (int i = 0; i < 5; ++i) {
        const Outline stripe{{-0.11f, 0}, {0.05f, 0}, {0.11f, 0.15f}, {-0.05f, 0.15f}};
        barrier += Biscuit(stripe, 0.07f, i % 2 ? k_white : k_red).At(0.16f * (i - 2), 0.19f, 0);
    }
    const Model cone =
        Box(0.2f, 0.025f, 0.2f, k_orange) + Cone(0.08f, 0.3f, k_orange, 8) + Lathe({{0.058f, 0.1f}, {0.04f, 0.17f}}, k_white, 8);
    return (barrier.At(0, 0, 0.6f) + cone.At(0.58f, 0, 0.58f)).Around(4).Up(k_tileHeight);
}

Model Pouch() {
    const Model sack =
        Lathe({{0.12f, 0}, {0.22f, 0.07f}, {0.245f, 0.18f}, {0.19f, 0.3f}, {0.08f, 0.39f}, {0.15f, 0.49f}, {0, 0.45f}}, k_violet, 14);
    const Model star = Biscuit(Star(0.11f, 0.055f, 5), 0.04f, k_gold).Turned(-15, 0, 0).At(0, 0.2f, 0.235f);
    return sack.Footed(0.25f) + Hoop(0.09f, 0.028f, k_gold, 10).Up(0.385f) + star.Around(2);
}

Model Die(Colour body, Colour pip, Colour one) {
    // The turns that bring each face to the top, from 1 to 6. The dice's templates list the same ones.
    const vec3 turns[] = {{0, 0, 0}, {-90, 0, 0}, {0, 0, 90}, {0, 0, -90}, {90, 0, 0}, {180, 0, 0}};
    Model die = Cushion(k_dieEdge, k_dieEdge, k_dieEdge, 0.085f, body);
    for (int value = 1; value <= 6; ++value) {
        Model pips;
        if (value % 2) pips += value == 1 ? Patch(Circle(0.095f, 16), one) : Patch(Circle(0.055f, 12), pip);
        const vec2 pairs[] = {{1, 1}, {1, -1}, {1, 0}};
        for (int i = 0; i < value / 2; ++i)
            pips += Patch(Circle(0.055f, 12), pip).At(pairs[i].x * 0.135f, 0, pairs[i].y * 0.135f).Around(2);
        const vec3 back = -turns[value - 1];
        die += pips.Up(k_dieEdge / 2 + 0.003f).Turned(back.x, back.y, back.z);
    }
    return die;
}

// Makes the clip of one throw. A die comes in from -z, bounces three times, ever lower, and tips onto its face at the origin.
std::string Throw(engine::Random& random) {
    constexpr int k_frames = 44;
    // When the die lands, in shares of the clip's time; the first landing lies before the clip begins.
    constexpr float k_landings[] = {-0.2f, 0.22f, 0.5f, 0.68f, 0.78f};
    constexpr float k_heights[] = {1.7f, 0.62f, 0.22f, 0.05f};
    const vec3 start(random.Float(-0.35f, 0.35f), 0, random.Float(-3.f, -2.4f));
    const float rolls = 90.f * random.Int(7, 11), twist = random.Float(-160, 160), heading = random.Float(-35, 35);
    const float wobble = random.Float(50, 110) * (random.Int(2) ? 1 : -1);
    std::string frames;
    for (int frame = 0; frame < k_frames; ++frame) {
        const float time = static_cast<float>(frame) / (k_frames - 1);
        const float left = std::pow(std::max(1 - time / 0.86f, 0.f), 1.5f);
        const float rock = time > 0.86f ? 5 * std::sin((time - 0.86f) / 0.14f * glm::pi<float>()) : 0;
        const glm::quat turn = engine::RotationFromDegrees({0, heading + twist * left * left, 0}) *
                               engine::RotationFromDegrees({rock - rolls * left, 0, wobble * left * left});
        // Lifts the turned die so far that its lowest corner touches the ground.
        const vec3 up = glm::abs(glm::conjugate(turn) * vec3(0, 1, 0));
        float height = (up.x + up.y + up.z - 1) * (k_dieEdge / 2 - 0.085f);
        for (int hop = 0; hop < 4; ++hop) {
            const float share = (time - k_landings[hop]) / (k_landings[hop + 1] - k_landings[hop]);
            height += k_heights[hop] * std::max(4 * share * (1 - share), 0.f);
        }
        const vec3 place = start * left + vec3(0, height, 0), degrees = glm::mod(engine::DegreesOf(turn) + 180.f, 360.f) - 180.f;
        frames += std::string(frame == 0 ? "" : ",") + "\n    {\"Position\": [" + Numbers({place.x, place.y, place.z}, 3, ", ") +
                  "], \"Rotation\": [" + Numbers({degrees.x, degrees.y, degrees.z}, 1, ", ") + "]}";
    }
    return "\n  {\"Frames\": [" + frames + "]}";
}

}  // namespace

void MakeBoard(const Output& out) {
    out.Mesh("Tile", Tile(1));
    out.Mesh("CornerTile", Tile(1.5f));
    out.Mesh("TileBand", TileBand());
    const std::pair<std::string, int> groups[] = {{"Brown", 0xA9693B}, {"Cyan", 0x4CC3F0},   {"Magenta", 0xE858B4}, {"Orange", 0xFF962E},
                                                  {"Red", 0xF0453F},   {"Yellow", 0xF7C61E}, {"Green", 0x3FBF5A},   {"Blue", 0x3F62E0}};
    for (const auto& [name, colour] : groups) out.Mesh("Deeds/" + name, Deed(colour));
    out.Mesh("House", House());
    out.Mesh("Hotel", Hotel());
    out.Mesh("Jail", Jail());
    out.Mesh("Pouch", Pouch());
    out.Mesh("Die", Die(k_white, k_ink, k_pink));
    out.Mesh("DieGold", Die(k_gold, 0x7A3B08, k_violet));
}

void MakeThrows(const Output& out) {
    engine::Random random(6);
    std::string throws = Throw(random);
    for (int i = 1; i < 6; ++i) throws += "," + Throw(random);
    out.Text("Throws.json", R"({"Type": "PhysicsDicePlaybackData", "Data": {"Recordings": [)" + throws + "]}}\n");
}

}  // namespace meshes
