#pragma once

#include <functional>
#include <glm/glm.hpp>
#include <vector>

// A kit for toys. Y is up and the front is +Z; angles are degrees. Unless it says otherwise, a shape stands on the origin.
namespace meshes {

using glm::vec2;
using glm::vec3;
using Outline = std::vector<vec2>;

struct Colour {
    vec3 rgb{1};

    Colour() = default;
    Colour(int hex) : rgb(vec3(hex >> 16, hex >> 8 & 0xFF, hex & 0xFF) / 255.f) {}
    explicit Colour(const vec3& rgb) : rgb(rgb) {}

    Colour Mixed(Colour other, float share) const { return Colour(glm::mix(rgb, other.rgb, share)); }
    // Shade is never grey: it deepens the colour, and leans to the night blue of the levels' outlines.
    Colour Darker(float share) const { return Mixed(Colour(rgb * rgb * vec3(0.3f, 0.24f, 0.42f)), share); }
    Colour Lighter(float share) const { return Mixed(0xFFFDF2, share); }
};

struct Corner {
    vec3 place;
    Colour colour;
};

// How the engine draws a face: a body casts a shadow, a flat thing casts none, and a glowing one isn't lit either.
enum class Kind { Body, Flat, Glow };

struct Face {
    std::vector<Corner> corners;  // clockwise from outside, convex
    int surface = 0;              // faces of one surface are shaded as a curve; 0 is none
    Kind kind = Kind::Body;

    vec3 Centre() const;
    vec3 Normal() const;
};

// Every operation gives a changed copy, so that one expression builds a toy.
struct Model {
    std::vector<Face> faces;

    Model At(float x, float y, float z) const { return At({x, y, z}); }
    Model At(const vec3& place) const;
    Model Up(float y) const { return At(0, y, 0); }
    Model Turned(float x, float y, float z) const;
    Model Yawed(float y) const { return Turned(0, y, 0); }
    Model Scaled(float x, float y, float z) const;
    Model Scaled(float all) const { return Scaled(all, all, all); }
    // The model together with its mirror image, left and right.
    Model Paired() const;
    // `count` copies of the model, evenly round the y axis.
    Model Around(int count) const;

    // Gives the colour to those faces for which the test holds.
    Model Painted(Colour colour, const std::function<bool(const Face&)>& test) const;
    // Colours every other of `slices` slices round the y axis; several colours take turns.
    Model Striped(int slices, const std::vector<Colour>& colours) const;
    // Darkens the model towards the ground, from that height down.
    Model Footed(float height, float darkness = 0.3f) const;
    Model Faceted() const;
    Model As(Kind kind) const;
    // Makes flat things of the model's bodies, which then cast no shadow.
    Model WithoutShadow() const;

    Model& operator+=(const Model& other);
    friend Model operator+(Model a, const Model& b) { return a += b; }
};

Outline Circle(float radius, int corners);
// A rectangle with round corners: arcs of `steps` steps, of which one makes a bevel.
Outline Rectangle(float width, float depth, float radius = 0, int steps = 1);
Outline Star(float outer, float inner, int points);
// Cuts off all corners of an outline, `times` times over.
Outline Rounded(Outline outline, int times = 1);

// Raises an outline that lies on the ground, in x and z; the upper edge is bevelled.
Model Prism(const Outline& plan, float height, Colour colour, float bevel = 0);
// A prism without its top.
Model Wall(const Outline& plan, float height, Colour colour);
Model Box(float width, float height, float depth, Colour colour, float bevel = 0);
// Gives an outline in x and y a thickness, like a biscuit's: bevelled on both sides, with its middle at z = 0.
Model Biscuit(const Outline& outline, float thickness, Colour colour, float bevel = 0);
// Turns a profile on a lathe. The profile goes from the foot up, as pairs of radius and height.
Model Lathe(const Outline& profile, Colour colour, int sides = 12);
Model Cylinder(float radius, float height, Colour colour, int sides = 12);
Model Cone(float radius, float height, Colour colour, int sides = 12);
// A body that narrows from one rectangle up to another, which may be a ridge or a point.
Model Hip(vec2 foot, vec2 top, float height, Colour colour);

// The next shapes have their middle at the origin.
Model Ball(float radius, Colour colour, int sides = 12);
Model Egg(float x, float y, float z, Colour colour, int sides = 12);
Model Cushion(float width, float height, float depth, float radius, Colour colour);
Model Hoop(float radius, float thickness, Colour colour, int sides = 16);

// A limb through the joints: x, y and z of each, and its radius.
Model Limb(const std::vector<glm::vec4>& joints, Colour colour, int sides = 8);
Model Rod(const vec3& from, const vec3& to, float radius, Colour colour, int sides = 6);

// Shapes with one side only: a patch lies on the ground, a sticker stands and faces the front.
Model Patch(const Outline& plan, Colour colour);
Model Sticker(const Outline& outline, Colour colour);
// The ground between two outlines that have the same number of corners.
Model Band(const Outline& outer, const Outline& inner, Colour outerColour, Colour innerColour);

}  // namespace meshes
