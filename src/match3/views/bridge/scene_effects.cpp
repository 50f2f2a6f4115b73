/*
 * Makes particle effects from templates, keeps count of their particle systems and destroys the
 * effects that have ended; it also passes requests for darkening and shaking on to the scene's
 * layers. The creating methods of PFXManager end in Register, which either records the effect or
 * destroys it at once, so an effect may be touched afterwards only when Register accepted it. The
 * component creates the manager in OnCreated and steps it in OnUpdate, where the count goes down
 * again.
 */
#include "match3/views/bridge/scene_effects.h"

#include "engine/data/operation.h"
#include "engine/data/type_registry.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"

namespace match3 {

using engine::Keep;
using engine::OperationCall;
using engine::SceneObject;
using engine::Template;

static const engine::Registered<MatchGameSceneEffectsMono> s_sceneEffects;

namespace {

std::shared_ptr<Template> TemplateOf(const OperationCall& event) { return std::dynamic_pointer_cast<Template>(event.asset); }

}  // namespace

// One living system keeps the whole effect. An effect without any particle system counts as ended,
// so the next Update removes it.
bool PFXManager::Effect::IsAlive() const {
    return std::any_of(systems.begin(), systems.end(), [](const auto& system) { return system && system->IsAlive(false); });
}

// The result tells whether the text was known, not whether an effect was made: it is true even
// when the template is missing or the effect was refused. Only the variant with a position uses
// the position.
bool PFXManager::TryHandleAnimationEvent(const OperationCall& event, SceneObject& invokingObject, const glm::vec3& position) {
    if (event.text == "createParticleFX") {
        CreateParticleFX(event, invokingObject);
    } else if (event.text == "createChildParticleFX") {
        CreateChildParticleFX(event, invokingObject);
    } else if (event.text == "createDetachedParticleFX") {
        CreateDetachedParticleFX(event, invokingObject);
    } else if (event.text == "createChildParticleFXWithPosition") {
        CreateChildParticleFXWithPosition(event, invokingObject, position);
    } else {
        return false;
    }
    return true;
}

Maybe<SceneObject> PFXManager::CreateParticleFX(const OperationCall& event, SceneObject& parent) {
    const Maybe<SceneObject> effect = CreateChildParticleFX(event, parent);
    // The effect was made under the parent to get its place. Moving it to the root with its world
    // placement kept lets it stay there when the parent moves or goes.
    if (effect) effect->SetParent(&m_root, Keep::World);
    return effect;
}

Maybe<SceneObject> PFXManager::CreateParticleFX(const std::shared_ptr<Template>& original, const glm::vec3& position) {
    if (!original) return {};
    SceneObject& effect = m_root.GetStage().CreateAt(*original, position);
    // This must come before SetParent, as a refused effect has already been destroyed.
    if (!Register(effect)) return {};
    effect.SetParent(&m_root, Keep::World);
    return effect;
}

Maybe<SceneObject> PFXManager::CreateChildParticleFX(const OperationCall& event, SceneObject& parent) {
    const auto original = TemplateOf(event);
    if (!original) return {};
    SceneObject& effect = m_root.GetStage().Create(*original, &parent);
    return Register(effect) ? &effect : nullptr;
}

void PFXManager::CreateDetachedParticleFX(const OperationCall& event, SceneObject& source) {
    const auto original = TemplateOf(event);
    if (!original) return;
    // Made without a parent, so unlike the others it stands neither under the source nor under
    // m_root, and it takes over only the source's position.
    SceneObject& effect = m_root.GetStage().Create(*original);
    if (Register(effect)) effect.SetPosition(source.Position());
}

void PFXManager::CreateChildParticleFXWithPosition(const OperationCall& event, SceneObject& parent, const glm::vec3& position) {
    const Maybe<SceneObject> effect = CreateChildParticleFX(event, parent);
    if (effect) effect->SetPosition(position);
}

bool PFXManager::Register(SceneObject& effect) {
    Effect made{effect, {}};
    for (engine::ParticleSystem* system : effect.FindAllInChildren<engine::ParticleSystem>()) made.systems.emplace_back(system);
    const int count = static_cast<int>(made.systems.size());
    // The limit itself is never reached: with 990 systems recorded, an effect with 9 is accepted
    // and makes 999, while one with 10 is refused.
    if (m_activeParticlesCount + count >= k_maxParticleNumber) {
        effect.DestroyNow();
        return false;
    }
    m_activeParticlesCount += count;
    m_effects.push_back(std::move(made));
    return true;
}

void PFXManager::Update() {
    std::erase_if(m_effects, [this](const Effect& effect) {
        if (effect.IsAlive()) return false;
        // Gives back what Register added. The list keeps its length even when some of its systems
        // have gone, so the count stays balanced.
        m_activeParticlesCount -= static_cast<int>(effect.systems.size());
        // A child effect may already have gone together with its parent.
        if (effect.object) effect.object->Destroy();
        return true;
    });
}

MatchGameSceneEffectsMono::~MatchGameSceneEffectsMono() = default;

void MatchGameSceneEffectsMono::OnCreated() { m_pfxManager = std::make_unique<PFXManager>(Object()); }

void MatchGameSceneEffectsMono::SetupEffects(engine::Ref<IDarkeningLayer> darkeningLayer, engine::Ref<IScreenshake> screenshakeEffect) {
    m_darkeningLayer = std::move(darkeningLayer);
    m_screenshakeEffect = std::move(screenshakeEffect);
}

void MatchGameSceneEffectsMono::InvokeDarkeningLayerEffect(const void* owner) {
    if (!m_darkeningLayer) return;
    // The depth is set before the owner is added, so that the layer already has it when the
    // darkening starts.
    m_darkeningLayer->SetDefaultZ();
    m_darkeningLayer->AddOwner(owner);
}

void MatchGameSceneEffectsMono::InvokeDarkeningLayerEffect(const void* owner, float z) {
    if (!m_darkeningLayer) return;
    m_darkeningLayer->SetZ(z);
    m_darkeningLayer->AddOwner(owner);
}

void MatchGameSceneEffectsMono::CompleteDarkeningLayerEffect(const void* owner) {
    if (m_darkeningLayer) m_darkeningLayer->RemoveOwner(owner);
}

void MatchGameSceneEffectsMono::InvokeScreenshakeEffect(std::string_view screenshakeType) {
    if (!m_screenshakeEffect) return;
    m_screenshakeEffect->SetScreenshakeSettings(screenshakeType);
    // Shaking ends by itself, so it needs no owner that could later be removed.
    m_screenshakeEffect->AddOwner(nullptr);
}

}  // namespace match3
