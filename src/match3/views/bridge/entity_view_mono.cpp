/*
 * Shows an entity's state on a scene object: its place, scale, angle, colour, depth and animation.
 * Setup comes first and decides for each output whether an override, this component or nothing
 * receives the values. Layer and order meet in UpdateSortZ, which turns them into one depth.
 * UpdateAnimation makes the state machine follow the given animation instance, either letting the
 * clip run or placing it by the instance's progress. The effect methods take the calls that clips
 * make, and keep most of what they create by asset name, so that later calls can find or destroy
 * it.
 */
#include "match3/views/bridge/entity_view_mono.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/animation/animation_utils.h"
#include "match3/views/bridge/mono_based_entity_view.h"
#include "match3/views/bridge/scene_effects.h"
#include "match3/views/bridge/view_animation.h"

namespace match3 {

using engine::OperationCall;
using engine::SceneObject;
using presentation::AnimationEventUtils;

static const engine::Registered<EntityViewMono> s_view;
static const engine::Registered<EntityViewOutputOverrides> s_overrides;
static const engine::Registered<EntityViewParentNodeMono> s_parentNode;

namespace {

// The clip's speed. At 1 the clip lasts as long as the rules have it last.
float PlaybackSpeed(const EntityViewAnimationInstance& instance, const EntityViewAnimation& animation) {
    // Without autoplay the speed is 0, because UpdateAnimation then sets the clip's time from the
    // instance's progress, and a running clip would add its own movement to that.
    return instance.Autoplay() ? animation.ConvertNormalisedRateToTimeRate(instance.Rate()) : 0;
}

// Gives the key under which effects are kept. A call that destroys an effect finds it by naming
// the same asset as the call that made it.
std::string TemplateName(const OperationCall& event) {
    const auto* asset = dynamic_cast<const engine::Asset*>(event.asset.get());
    return asset ? asset->Name() : std::string();
}

SceneObject* ObjectOf(IEntityView& view) {
    auto* const shown = dynamic_cast<MonoBasedEntityView*>(&view);
    return shown ? shown->GameObject().Get() : nullptr;
}

}  // namespace

void EntityViewOutputOverrides::Describe(engine::Fields& f) {
    f("Position", position)("Scale", scale)("Angle", angle)("Color", color)("MainAnimation", mainAnimation);
    f("Layer", layer)("Order", order)("Text", text)("MessageListener", messageListener);
}

bool EntityViewParentNodeMono::TryAddChild(IEntityView& view) {
    SceneObject* const child = ObjectOf(view);
    if (!child) return false;
    // Keeping the local values makes the child's position count from this node from now on, as
    // UpdatePosition writes local positions too.
    child->SetParent(&Object(), engine::Keep::Local);
    return true;
}

bool EntityViewParentNodeMono::TryRemoveChild(IEntityView& view) {
    SceneObject* const child = ObjectOf(view);
    // A view that has meanwhile moved to another parent is left there.
    if (!child || child->Parent().Get() != &Object()) return false;
    // Keeping the world values leaves the picture where it was seen when it comes off the node.
    child->SetParent(nullptr, engine::Keep::World);
    return true;
}

void EntityViewMono::Describe(engine::Fields& f) {
    f("UsePosition", m_usePosition)("UseScale", m_useScale)("UseAngle", m_useAngle)("UseMainAnimation", m_useMainAnimation);
    f("UseColor", m_useColor)("UseLayer", m_useLayer)("UseOrder", m_useOrder)("UseText", m_useText);
    f("UseMessageListener", m_useMessageListener)("Nodes", m_nodes)("ShadowGameObject", m_shadowGameObject);
    f("AnimationChangeReset", m_animationChangeReset)("Overrides", m_overrides)("Sprite", m_sprite);
    f("MainAnimationFSM", m_mainAnimationFSM)("ShowsProgress", m_showsProgress);
    // From here on the entries are methods instead of values. They take an OperationCall, the same
    // type as a clip's events.
    f("TriggerEvent", &EntityViewMono::TriggerEvent)("PlayPFX", &EntityViewMono::PlayPFX)("PlayPFXOnce", &EntityViewMono::PlayPFXOnce);
    f("CreateChildPFX", &EntityViewMono::CreateChildPFX)("CreateChildPFXOnce", &EntityViewMono::CreateChildPFXOnce);
    f("InstantiateVFXPrefab", &EntityViewMono::InstantiateVFXPrefab)("DestroyManagedPFX", &EntityViewMono::DestroyManagedPFX);
    f("TriggerScreenshake", &EntityViewMono::TriggerScreenshake)("StartShowGlow", &EntityViewMono::StartShowGlow);
    f("PlayMatchAnimation", &EntityViewMono::PlayMatchAnimation);
}

void EntityViewMono::Setup(Maybe<MatchGameSceneEffectsMono> sceneEffects) {
    m_sceneEffects = sceneEffects;
    // An empty set stands in for absent overrides, so the choices below need no null check.
    const EntityViewOutputOverrides none;
    const EntityViewOutputOverrides& overrides = m_overrides ? *m_overrides : none;
    // The use flag comes first, then the override, then this component. With m_useScale off, the
    // scale output is null even if an override for it is set.
    const auto choose = [](bool isUsed, const auto& other, auto own) { return !isUsed ? nullptr : other ? other.Get() : own; };

    m_position = choose(m_usePosition, overrides.position, static_cast<IEntityViewPositionOutput*>(this));
    m_scale = choose(m_useScale, overrides.scale, static_cast<IEntityViewScaleOutput*>(this));
    m_angle = choose(m_useAngle, overrides.angle, static_cast<IEntityViewAngleOutput*>(this));
    // This component offers itself for animations only with a state machine, which UpdateAnimation
    // uses without a check.
    m_mainAnimation =
        choose(m_useMainAnimation, overrides.mainAnimation, m_mainAnimationFSM ? static_cast<IEntityViewAnimationOutput*>(this) : nullptr);
    m_color = choose(m_useColor, overrides.color, static_cast<IEntityViewColorOutput*>(this));
    m_layerOutput = choose(m_useLayer, overrides.layer, static_cast<IEntityViewLayerOutput*>(this));
    m_orderOutput = choose(m_useOrder, overrides.order, static_cast<IEntityViewOrderOutput*>(this));
    // This component can't show text itself, so without an override there is no text output.
    m_text = choose(m_useText, overrides.text, static_cast<IEntityViewTextOutput*>(nullptr));
    m_messageListener = choose(m_useMessageListener, overrides.messageListener, static_cast<IEntityViewMessageListener*>(this));
}

// The given z is dropped: z belongs to the sorting, and writing position.z here would undo what
// UpdateSortZ has set.
void EntityViewMono::UpdatePosition(const NumberVector3& position) { Object().SetLocalPosition({position.x, position.y, m_sortZ}); }
void EntityViewMono::UpdateScale(const NumberVector3& scale) { Object().SetLocalScale(scale); }
void EntityViewMono::UpdateAngle(float degrees) { Object().SetLocalEuler({0, 0, degrees}); }

void EntityViewMono::UpdateColor(const engine::Colour& colour) {
    if (m_sprite) m_sprite->SetColour(colour);
}

void EntityViewMono::UpdateLayer(Maybe<IViewLayer> layer) {
    // No layer means no change: the view keeps the last layer it had.
    if (!layer || layer == m_layer) return;
    m_layer = layer;
    UpdateSortZ();
}

void EntityViewMono::UpdateOrder(int order) {
    m_order = order;
    UpdateSortZ();
}

void EntityViewMono::UpdateSortZ() {
    // Until a layer is known an order can't be turned into a depth. It waits in m_order and takes
    // effect with the first layer.
    if (!m_layer) return;
    const float sortZ = m_layer->GetValueForOrderIndex(m_order);
    if (sortZ == m_sortZ) return;
    m_sortZ = sortZ;
    // The depth is written at once, with x and y kept, so it doesn't have to wait for the next
    // position update.
    const glm::vec3& position = Object().LocalPosition();
    Object().SetLocalPosition({position.x, position.y, sortZ});
}

void EntityViewMono::UpdateAnimation(Maybe<EntityViewAnimationInstance> instance) {
    const EntityViewAnimation* const animation = instance ? instance->Animation() : nullptr;
    if (!animation) {
        // The state machine is left as it is, but the mark makes the next animation start afresh,
        // even one of the same name.
        m_isMainAnimationOver = true;
        return;
    }
    const bool isForced = instance->TakeForcedPosition();
    // An animation of the same name goes on undisturbed, so calling this on each update doesn't
    // restart the clip. A forced position or an animation marked as over does restart it.
    if (isForced || m_isMainAnimationOver || m_mainAnimationFSM->GetCurrentState() != animation->Name()) {
        StartAnimation(*instance, *animation);
    }
    engine::ClipPlayback* const playback = m_mainAnimationState.Get();
    if (!playback) return;
    // Set on each update and not just at the start, so that a changed rate or autoplay reaches the
    // running clip.
    playback->speed = PlaybackSpeed(*instance, *animation);
    if (instance->Autoplay()) return;
    playback->SetNormalisedTime(instance->Progress());
    // A clip that is placed by hand has its events triggered here. The index carries over from one
    // update to the next, so the search goes on from where the last one ended.
    m_animationEventIndex = AnimationEventUtils::TriggerAnimationEvents(playback->GetClip(), m_mainAnimationFSM->Object(), playback->time,
                                                                        m_animationEventIndex);
}

void EntityViewMono::StartAnimation(const EntityViewAnimationInstance& instance, const EntityViewAnimation& animation) {
    // Speed 0 is what PlaybackSpeed gives a clip that is stepped from outside. It has to be read
    // before the state machine leaves the old state.
    const bool isHeld = m_mainAnimationState && m_mainAnimationState->speed == 0;
    if (m_showsProgress && isHeld) {
        m_mainAnimationFSM->Stop();
    } else {
        m_mainAnimationFSM->SkipCurrentState();
    }
    if (m_animationChangeReset) {
        // The reset pose comes before the new state, since sampling it afterwards would overwrite
        // what the new clip has set.
        if (const auto player = m_mainAnimationFSM->Object().Find<engine::ClipPlayer>()) player->Sample(m_animationChangeReset, 0);
    }
    // Starting at the instance's progress lets a view join an animation midway: at progress 0.5
    // the clip begins at its half.
    m_mainAnimationState =
        m_mainAnimationFSM->TryGoToState(animation.Name(), PlaybackSpeed(instance, animation), instance.Progress()).Get();
    // A state that the machine doesn't know gives no playback. The animation then counts as over,
    // so the next UpdateAnimation tries to start it again.
    m_isMainAnimationOver = !m_mainAnimationState;
    // The index belongs to one clip's list of events, so a new clip has to count from its own
    // first one.
    m_animationEventIndex = 0;
}

EntityViewMessageResponseEnum EntityViewMono::ProcessMessage(std::string_view message) {
    return m_messageListener ? m_messageListener->ReceiveMessage(message) : EntityViewMessageResponseEnum::NoListener;
}

// Passes the message on to the other components of the same object and answers with the strongest
// response. The maximum relies on the order of the enum's values, with NoListener as the lowest. A
// component that consumes the message ends the round, so those after it don't hear it.
EntityViewMessageResponseEnum EntityViewMono::ReceiveMessage(std::string_view message) {
    auto response = EntityViewMessageResponseEnum::NoListener;
    for (const auto& component : Object().Components()) {
        // This component is a listener as well and would otherwise call itself without end.
        auto* const listener = component.get() == this ? nullptr : dynamic_cast<IEntityViewMessageListener*>(component.get());
        if (!listener) continue;
        response = std::max(response, listener->ReceiveMessage(message));
        if (response == EntityViewMessageResponseEnum::RespondedAndConsumed) break;
    }
    return response;
}

std::vector<OperationCall> EntityViewMono::GetAnimationEvents(std::string_view stateName) {
    // Without a state machine or a clip for the state the answer is an empty list, so callers can
    // loop over it unchecked.
    const auto clip = m_mainAnimationFSM ? m_mainAnimationFSM->TryGetClipForState(stateName) : nullptr;
    return clip ? std::vector<OperationCall>(clip->Events().begin(), clip->Events().end()) : std::vector<OperationCall>();
}

void EntityViewMono::FireAnimationEvent(const OperationCall& event) {
    // The call goes to the state machine's object, as in UpdateAnimation, so an event fired by
    // hand reaches the same components as one from a stepped clip.
    if (m_mainAnimationFSM) AnimationEventUtils::TryTriggerAnimationEvent(event, m_mainAnimationFSM->Object());
}

void EntityViewMono::Keep(const OperationCall& event, Maybe<SceneObject> effect) {
    // A failed creation leaves no entry, so a Once method may try again at the next call.
    if (effect) m_managedPFXObjects.Set(TemplateName(event), effect.Get());
}

// Asks for the entry, not for the effect behind it. An effect that has ended by itself still
// counts until DestroyManagedPFX removes its entry, so the Once methods don't repeat it before
// that.
bool EntityViewMono::IsKept(const OperationCall& event) const { return m_managedPFXObjects.Contains(TemplateName(event)); }

void EntityViewMono::TriggerEvent(const OperationCall& event) {
    // Without scene effects the call is dropped silently, as in the other effect methods here.
    if (m_sceneEffects) m_sceneEffects->PfxManager().TryHandleAnimationEvent(event, Object(), {0, 0, 0});
}

void EntityViewMono::PlayPFX(const OperationCall& event) { PlayPFXAtLocation(event, Object()); }

void EntityViewMono::PlayPFXOnce(const OperationCall& event) {
    if (!IsKept(event)) PlayPFX(event);
}

void EntityViewMono::PlayPFXAtLocation(const OperationCall& event, SceneObject& place) {
    if (m_sceneEffects) Keep(event, m_sceneEffects->PfxManager().CreateParticleFX(event, place));
}

void EntityViewMono::CreateChildPFX(const OperationCall& event) {
    if (m_sceneEffects) Keep(event, m_sceneEffects->PfxManager().CreateChildParticleFX(event, Object()));
}

void EntityViewMono::CreateChildPFXOnce(const OperationCall& event) {
    if (!IsKept(event)) CreateChildPFX(event);
}

void EntityViewMono::InstantiateVFXPrefab(const OperationCall& event) {
    const auto original = std::dynamic_pointer_cast<engine::Template>(event.asset);
    if (!m_sceneEffects || !original) return;
    SceneObject& made = Object().GetStage().Create(*original);
    const glm::vec3 place = Object().Position();
    // The new object takes x and y from the view but keeps the z it was created with, so its
    // template decides its depth.
    made.SetPosition({place.x, place.y, made.Position().z});
    Keep(event, made);
}

void EntityViewMono::DestroyManagedPFX(const OperationCall& event) {
    const std::string name = TemplateName(event);
    const auto* effect = m_managedPFXObjects.Find(name);
    if (!effect) return;
    // The effect may already be gone. The entry is removed in either case, which lets the Once
    // methods play it again.
    if (*effect) (*effect)->Destroy();
    m_managedPFXObjects.Remove(name);
}

void EntityViewMono::TriggerScreenshake(const OperationCall& event) {
    if (m_sceneEffects) m_sceneEffects->InvokeScreenshakeEffect(event.text);
}

}  // namespace match3
