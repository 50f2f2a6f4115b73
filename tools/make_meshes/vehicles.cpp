#include "palette.h"
#include "workshop.h"

namespace meshes {

namespace {

// Two axles with wheels. From above one sees little of a wheel, so a dark disc under each end is enough.
Model Axles(float width, float apart, float radius = 0.05f) {
    return Biscuit(Circle(radius, 6), width + 0.02f, k_ink).Yawed(90).At(0, radius * 0.87f, apart / 2).Around(2);
}

Model Headlights(float z) { return Sticker(Rectangle(0.045f, 0.035f), k_lamplight).At(0.055f, 0.085f, z + 0.003f).Paired().As(Kind::Glow); }

Model SmallCar(Colour paint) {
    return Axles(0.22f, 0.25f) + Box(0.22f, 0.095f, 0.42f, paint, 0.02f).Up(0.04f) +
           Hip({0.19f, 0.26f}, {0.16f, 0.16f}, 0.075f, 0xBFEAFA).At(0, 0.135f, -0.025f) +
           Box(0.17f, 0.02f, 0.175f, paint).At(0, 0.205f, -0.025f) + Headlights(0.21f);
}

Model Van(Colour paint) {
    return Axles(0.23f, 0.28f) + Box(0.22f, 0.1f, 0.46f, paint, 0.02f).Up(0.04f) +
           Box(0.24f, 0.2f, 0.29f, k_white, 0.015f).At(0, 0.08f, -0.09f) +
           Hip({0.2f, 0.15f}, {0.19f, 0.08f}, 0.08f, 0xBFEAFA).At(0, 0.14f, 0.11f) + Box(0.2f, 0.02f, 0.11f, paint).At(0, 0.215f, 0.1f) +
           Headlights(0.23f);
}

Model Carriage(Colour paint, Colour roof, float length) {
    return Axles(0.24f, length * 0.6f) + Box(0.25f, 0.11f, length, paint).Up(0.04f) +
           Box(0.235f, 0.075f, length - 0.02f, 0xBFEAFA).Up(0.15f) + Box(0.26f, 0.045f, length + 0.01f, roof, 0.02f).Up(0.225f) +
           Box(0.245f, 0.075f, 0.03f, paint).At(0, 0.15f, length / 6).Around(2);
}

Model Tram() {
    const Model collector = Limb({{0, 0.26f, 0.1f, 0.01f}, {0, 0.35f, -0.03f, 0.01f}, {0, 0.43f, 0.08f, 0.01f}}, k_navy, 4) +
                            Rod({-0.08f, 0.43f, 0.08f}, {0.08f, 0.43f, 0.08f}, 0.012f, k_navy, 4);
    return Carriage(k_blue, k_white, 0.7f) + collector + Box(0.13f, 0.03f, 0.3f, k_gold).Up(0.27f) + Headlights(0.35f);
}

Model RailWheels(float radius, float z) { return Wheel(radius, 0.07f, k_gold).At(0.24f, radius, z).Paired(); }

// The steam engine of the dig, which has more detail because the player sees it from close by.
Model SteamEngine() {
    const auto lying = [](const Model& part, float z) { return part.Turned(90, 0, 0).At(0, 0.45f, z); };
    const Model boiler = lying(Cylinder(0.21f, 0.62f, k_red, 16), -0.15f) + lying(Cylinder(0.222f, 0.05f, k_gold, 16), 0.12f) +
                         lying(Lathe({{0.225f, 0}, {0.225f, 0.08f}, {0.13f, 0.14f}, {0, 0.15f}}, k_navy, 16), 0.44f) +
                         Ball(0.06f, k_lamplight, 8).At(0, 0.47f, 0.6f).As(Kind::Glow) + Ball(0.085f, k_gold, 10).At(0, 0.68f, 0.05f);
    const Model chimney = Lathe({{0.07f, 0}, {0.07f, 0.12f}, {0.14f, 0.27f}, {0.11f, 0.32f}, {0, 0.3f}}, k_navy).At(0, 0.62f, 0.36f);
    const Model cab = Box(0.48f, 0.58f, 0.44f, k_blue, 0.02f).At(0, 0.25f, -0.36f) +
                      Box(0.49f, 0.18f, 0.26f, 0xBFEAFA).At(0, 0.56f, -0.36f) +
                      Box(0.58f, 0.08f, 0.56f, k_cream, 0.04f).At(0, 0.82f, -0.37f);
    return Box(0.46f, 0.1f, 1.16f, k_ink).Up(0.16f) + boiler + chimney + cab +
           Hip({0.5f, 0.26f}, {0.36f, 0.04f}, 0.2f, k_gold).At(0, 0.04f, 0.6f) + RailWheels(0.21f, -0.34f) + RailWheels(0.13f, 0.06f) +
           RailWheels(0.13f, 0.35f);
}

Model GoldWagon() {
    Model load;
    for (const vec3 place :
         {vec3(-0.08f, 0.58f, -0.24f), vec3(0.08f, 0.6f, -0.06f), vec3(-0.07f, 0.65f, 0.06f), vec3(0.05f, 0.58f, 0.25f)}) {
        load += Ball(0.16f, k_yellow, 6).Faceted().At(place);
    }
    return Box(0.12f, 0.06f, 1.3f, k_ink).Up(0.17f) + Hip({0.42f, 0.76f}, {0.5f, 0.9f}, 0.34f, k_teal).Up(0.2f) +
           Box(0.54f, 0.06f, 0.94f, k_navy, 0.015f).Up(0.52f) + load + RailWheels(0.13f, -0.25f) + RailWheels(0.13f, 0.25f);
}

}  // namespace

Model Wheel(float radius, float width, Colour hub, int sides) {
    const float half = width / 2, shoulder = std::min(half, radius) * 0.45f;
    const Model side = Lathe({{radius, 0}, {radius, half - shoulder}, {radius - shoulder, half}, {radius * 0.55f, half}}, 0x2B3048, sides) +
                       Cone(radius * 0.56f, 0.015f, hub, sides).Up(half - 0.001f);
    return side.Turned(0, 0, 90).Paired();
}

void MakeVehicles(const Output& out) {
    out.Mesh("Vehicles/PinkCar", SmallCar(k_pink));
    out.Mesh("Vehicles/BlueCar", SmallCar(k_blue));
    out.Mesh("Vehicles/Taxi", SmallCar(k_yellow) + Box(0.08f, 0.03f, 0.04f, k_white).At(0, 0.225f, -0.025f));
    out.Mesh("Vehicles/MailVan", Van(k_teal));
    out.Mesh("Vehicles/Bus", Carriage(k_orange, k_cream, 0.56f) + Headlights(0.28f));
    out.Mesh("Vehicles/Tram", Tram().Scaled(1.5f));
    out.Mesh("Vehicles/SteamEngine", SteamEngine());
    out.Mesh("Vehicles/GoldWagon", GoldWagon());
    out.Mesh("Vehicles/Coach", Carriage(k_blue, k_white, 0.62f).Scaled(1.5f));
}

}  // namespace meshes
