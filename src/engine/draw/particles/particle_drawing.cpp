#include <glm/gtc/constants.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/draw/draw_list.h"
#include "engine/draw/drawing.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/meshes/mesh.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/draw/particles/ribbon.h"
#include "engine/draw/pictures/atlas.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/scene/scene_object.h"

namespace engine {

glm::bvec2 Particle::IsFlipped(glm::vec2 shares) const {
    if (shares.x <= 0 && shares.y <= 0) return {false, false};
    Random chance(randomSeed ^ 0x5bd1e995u);
    const float x = chance.Float(), y = chance.Float();
    return {x < shares.x, y < shares.y};
}

void ParticleSystem::Draw(DrawList& list, const Camera& camera) {
    if (m_isInCanvas) return;
    const glm::vec3 eye = camera.Object().Position();
    const glm::vec3 ahead = eye + camera.Object().Forward();
    const float pixelsPerUnit = camera.PixelsPerUnit(Object().Position());
    const float height = camera.ViewportInPixels().Size().y / camera.PixelsPerUnit(ahead);
    Draw(list, {eye, camera.Object().Rotation(), camera.IsOrthographic(), height, pixelsPerUnit});
}

void ParticleSystem::Draw(DrawList& list, const ParticleView& view) {
    if (!m_settings.renderer.enabled) return;
    if (!m_trails.empty()) DrawTrails(list, view);
    if (m_settings.trails.enabled && m_settings.trails.mode == ParticleTrailMode::Ribbon) DrawRibbons(list, view);
    if (m_particles.empty() || m_settings.renderer.renderMode == ParticleRenderMode::None) return;

    const Material* material = SharedMaterial().get();
    const Sprite* sprite = m_settings.renderer.sprite.get();
    if (!sprite && material) sprite = material->Picture().get();
    if (!sprite) sprite = &GetDrawing().Spot();
    float largest = 0;
    for (const Particle& particle : m_particles) largest = std::max({largest, particle.size.x, particle.size.y});
    const ParticleTextureSheet& sheet = m_settings.textureSheet;
    const float tiles = sheet.enabled ? static_cast<float>(std::max(sheet.numTilesX, 1)) : 1;
    const float scale = largest * Scale() * view.pixelsPerUnit * tiles / sprite->Size().x;
    m_pictureScale.Update(scale, scale);
    const AtlasPicture picture = view.isOrthographic ? sprite->At(m_pictureScale.Value()) : sprite->AsAuthored();

    const glm::mat4 space = SpaceToWorld();
    std::vector<const Particle*> order;
    for (const Particle& particle : m_particles) order.push_back(&particle);
    const auto distance = [&](const Particle* particle) {
        return glm::distance(glm::vec3(space * glm::vec4(particle->position, 1)), view.eye);
    };
    switch (m_settings.renderer.sortMode) {
        case ParticleSortMode::None:
        case ParticleSortMode::YoungestInFront: break;
        case ParticleSortMode::OldestInFront: std::reverse(order.begin(), order.end()); break;
        case ParticleSortMode::Distance:
            std::stable_sort(order.begin(), order.end(), [&](const Particle* a, const Particle* b) { return distance(a) > distance(b); });
            break;
    }
    if (m_settings.renderer.renderMode == ParticleRenderMode::Mesh) {
        for (const Particle* particle : order) DrawMesh(list, *particle, space);
        return;
    }
    m_shape.Clear();
    for (const Particle* particle : order) DrawQuad(m_shape, *particle, space, view, picture);
    list.Add(m_shape, glm::mat4(1), MaterialColour(), material && material->Blend() == BlendMode::Additive);
}

// How far the particle has come through its pictures; 1 is one run through all frames.
static float SheetProgress(const ParticleTextureSheet& sheet, const Particle& particle, int frames, float share) {
    if (sheet.timeMode == ParticleSheetTime::FPS) return particle.Age() * particle.startLifetime * sheet.fps / static_cast<float>(frames);
    if (sheet.timeMode == ParticleSheetTime::Speed) {
        const float speed = glm::length(particle.velocity + particle.animatedVelocity);
        return std::clamp((speed - sheet.speedRange.x) / std::max(sheet.speedRange.y - sheet.speedRange.x, 1e-6f), 0.f, 0.9999f);
    }
    const float time = particle.Age() * static_cast<float>(sheet.cycleCount);
    return sheet.frameOverTime.Evaluate(time - std::floor(time), share);
}

// The part of the sheet that the particle shows now.
Rect ParticleSystem::SheetFrame(const Particle& particle) const {
    const ParticleTextureSheet& sheet = m_settings.textureSheet;
    if (!sheet.enabled) return {{0, 0}, {1, 1}};
    const int columns = std::max(sheet.numTilesX, 1), rows = std::max(sheet.numTilesY, 1);
    const bool isRow = sheet.animation == ParticleSheetAnimation::SingleRow;
    const int frames = isRow ? columns : columns * rows;
    Random chance(particle.randomSeed);
    const float share = chance.Float();
    const float place = sheet.startFrame.Evaluate(0, share) + SheetProgress(sheet, particle, frames, share);
    int frame = static_cast<int>(place * static_cast<float>(frames)) % frames;
    if (frame < 0) frame += frames;
    const int ownRow = sheet.rowMode == ParticleSheetRow::Random ? chance.Int(rows) : std::clamp(sheet.rowIndex, 0, rows - 1);
    const int row = isRow ? ownRow : frame / columns;
    const glm::vec2 tile(1.f / static_cast<float>(columns), 1.f / static_cast<float>(rows));
    const glm::vec2 low = glm::vec2(frame % columns, rows - 1 - row) * tile;
    return {low, low + tile};
}

void ParticleSystem::DrawQuad(Shape& shape, const Particle& particle, const glm::mat4& space, const ParticleView& view,
                              const AtlasPicture& picture) const {
    const ParticleRendering& look = m_settings.renderer;
    const glm::vec3 centre(space * glm::vec4(particle.position, 1));
    const float away = view.isOrthographic ? 1 : glm::dot(centre - view.eye, view.rotation * glm::vec3(0, 0, 1));
    if (away <= 0) return;
    glm::vec2 size = glm::vec2(particle.size) * Scale();
    const float height = view.height * away;
    const float largest = std::max(size.x, size.y);
    if (largest <= 0) return;
    size *= std::clamp(largest, look.minParticleSize * height, std::max(look.maxParticleSize, look.minParticleSize) * height) / largest;

    glm::vec3 right = view.rotation * glm::vec3(1, 0, 0), up = view.rotation * glm::vec3(0, 1, 0);
    const glm::vec3 velocity = glm::mat3(space) * (particle.velocity + particle.animatedVelocity);
    switch (look.renderMode) {
        case ParticleRenderMode::Stretch: {
            const glm::vec3 seen(glm::dot(velocity, right), glm::dot(velocity, up), 0);
            if (glm::length(seen) < 1e-5f) break;
            const glm::vec3 along = glm::normalize(seen);
            const glm::vec3 oldRight = right;
            right = oldRight * along.y - up * along.x;
            up = oldRight * along.x + up * along.y;
            size.y = size.y * look.lengthScale + glm::length(velocity) * look.velocityScale;
            break;
        }
        case ParticleRenderMode::HorizontalBillboard:
            right = {1, 0, 0};
            up = {0, 0, 1};
            break;
        case ParticleRenderMode::VerticalBillboard:
            up = {0, 1, 0};
            right.y = 0;
            if (glm::length(right) > 1e-5f) right = glm::normalize(right);
            break;
        default:
            if (look.alignment == ParticleAlignment::World) {
                right = {1, 0, 0};
                up = {0, 1, 0};
            } else if (look.alignment == ParticleAlignment::Local) {
                right = Object().Rotation() * glm::vec3(1, 0, 0);
                up = Object().Rotation() * glm::vec3(0, 1, 0);
            } else if (look.alignment == ParticleAlignment::Velocity && glm::length(velocity) > 1e-5f) {
                up = glm::normalize(velocity);
                const glm::vec3 across = glm::cross(up, centre - view.eye);
                if (glm::length(across) > 1e-5f) right = glm::normalize(across);
            }
    }

    const glm::quat turn(glm::vec3(particle.rotation.x, particle.rotation.y, -particle.rotation.z));
    const glm::vec3 forward = glm::cross(right, up);
    const auto corner = [&](float x, float y) {
        const glm::vec3 place = turn * glm::vec3((x + look.pivot.x) * size.x, (y + look.pivot.y) * size.y, 0);
        return centre + right * place.x + up * place.y + forward * place.z;
    };
    const glm::bvec2 isFlipped = particle.IsFlipped(look.flip);
    const float x = isFlipped.x ? -0.5f : 0.5f;
    const float y = isFlipped.y ? -0.5f : 0.5f;
    shape.AddQuad({corner(-x, -y), corner(-x, y), corner(x, y), corner(x, -y)}, picture, SheetFrame(particle), PackColour(particle.colour));
}

void ParticleSystem::DrawMesh(DrawList& list, const Particle& particle, const glm::mat4& space) {
    if (!m_settings.renderer.mesh) return;
    const Mesh& mesh = *m_settings.renderer.mesh;
    const AtlasPicture& white = GetDrawing().GetAtlas().White();
    m_shape.Clear();
    for (const glm::vec3& vertex : mesh.vertices) m_shape.vertices.push_back({vertex, white.At({0.5f, 0.5f})});
    m_shape.indices.assign(mesh.triangles.begin(), mesh.triangles.end());
    m_shape.parts = {{white.page, m_shape.indices.size()}};
    const glm::mat4 place = glm::translate(glm::mat4(1), glm::vec3(space * glm::vec4(particle.position, 1)));
    const glm::mat4 turned = place * glm::mat4_cast(Object().Rotation() * glm::quat(particle.rotation));
    list.Add(m_shape, glm::scale(turned, particle.size * Scale()), particle.colour * MaterialColour());
}

void ParticleSystem::DrawTrails(DrawList& list, const ParticleView& view) {
    const ParticleTrails& settings = m_settings.trails;
    const glm::mat4 space = settings.worldSpace ? glm::mat4(1) : SpaceToWorld();
    const glm::vec3 forward = view.isOrthographic ? view.rotation * glm::vec3(0, 0, 1) : glm::vec3(0);
    for (const Trail& trail : m_trails) {
        std::vector<RibbonPoint> ribbon;
        for (const TrailPoint& point : trail.points) {
            const float place = std::clamp(point.age / std::max(trail.lifetime, 1e-6f), 0.f, 1.f);
            ribbon.push_back({glm::vec3(space * glm::vec4(point.position, 1)),
                              settings.widthOverTrail.Evaluate(place, 0.5f) * trail.width * Scale(),
                              settings.colourOverTrail.Evaluate(place, 0.5f) * trail.colour});
        }
        AddRibbon(list, GetDrawing(), m_settings.renderer.trailMaterial.get(), ribbon, view.eye, forward, settings.textureMode);
    }
}

// Draws ribbons through the particles. In the order of their birth they are dealt out to the ribbons in turn.
void ParticleSystem::DrawRibbons(DrawList& list, const ParticleView& view) {
    const ParticleTrails& settings = m_settings.trails;
    const glm::mat4 space = SpaceToWorld();
    const glm::vec3 forward = view.isOrthographic ? view.rotation * glm::vec3(0, 0, 1) : glm::vec3(0);
    std::vector<std::vector<RibbonPoint>> ribbons(static_cast<std::size_t>(std::max(settings.ribbonCount, 1)));
    for (std::size_t i = 0; i < m_particles.size(); ++i) {
        const Particle& particle = m_particles[i];
        const float place = 1 - static_cast<float>(i) / static_cast<float>(m_particles.size());
        const Colour own = settings.colourOverLifetime.Evaluate(particle.Age(), 0.5f) * settings.colourOverTrail.Evaluate(place, 0.5f);
        ribbons[i % ribbons.size()].push_back(
            {glm::vec3(space * glm::vec4(particle.position, 1)),
             settings.widthOverTrail.Evaluate(place, 0.5f) * (settings.sizeAffectsWidth ? particle.size.x : 1) * Scale(),
             settings.inheritParticleColour ? own * particle.colour : own});
    }
    for (const std::vector<RibbonPoint>& ribbon : ribbons) {
        AddRibbon(list, GetDrawing(), m_settings.renderer.trailMaterial.get(), ribbon, view.eye, forward, settings.textureMode);
    }
}

}  // namespace engine
