#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/clip_player.h"
#include "engine/base/colour.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/scene/scene_object.h"
#include "match3/views/bridge/entity_view.h"

namespace engine {
class SpriteRenderer;
}
namespace presentation {
class AnimationFSMMono;
}

namespace match3 {

class MatchGameSceneEffectsMono;

// What shows one output of an entity's view. The view itself does, unless its template names another component.
class IEntityViewPositionOutput {
public:
    virtual ~IEntityViewPositionOutput() = default;
    virtual void UpdatePosition(const NumberVector3& position) = 0;
};
class IEntityViewScaleOutput {
public:
    virtual ~IEntityViewScaleOutput() = default;
    virtual void UpdateScale(const NumberVector3& scale) = 0;
};
class IEntityViewAngleOutput {
public:
    virtual ~IEntityViewAngleOutput() = default;
    virtual void UpdateAngle(float degrees) = 0;
};
class IEntityViewAnimationOutput {
public:
    virtual ~IEntityViewAnimationOutput() = default;
    virtual void UpdateAnimation(Maybe<EntityViewAnimationInstance> instance) = 0;
};
class IEntityViewColorOutput {
public:
    virtual ~IEntityViewColorOutput() = default;
    virtual void UpdateColor(const engine::Colour& colour) = 0;
};
class IEntityViewLayerOutput {
public:
    virtual ~IEntityViewLayerOutput() = default;
    virtual void UpdateLayer(Maybe<IViewLayer> layer) = 0;
};
class IEntityViewOrderOutput {
public:
    virtual ~IEntityViewOrderOutput() = default;
    virtual void UpdateOrder(int order) = 0;
};
class IEntityViewTextOutput {
public:
    virtual ~IEntityViewTextOutput() = default;
    virtual void UpdateText(const std::string& text) = 0;
};

// How a listener answers a message. The greater answer counts when several listen.
enum class EntityViewMessageResponseEnum { NoListener, Ignored, Responded, RespondedAndConsumed };

// A component of a view that reacts to messages from the logic, such as "MatchChain3".
class IEntityViewMessageListener {
public:
    virtual ~IEntityViewMessageListener() = default;
    virtual EntityViewMessageResponseEnum ReceiveMessage(std::string_view message) = 0;
};

// Names other components of a view's template that show some of its outputs; text is shown in no other way.
class EntityViewOutputOverrides : public engine::Component {
public:
    engine::Ref<IEntityViewPositionOutput> position;
    engine::Ref<IEntityViewScaleOutput> scale;
    engine::Ref<IEntityViewAngleOutput> angle;
    engine::Ref<IEntityViewColorOutput> color;
    engine::Ref<IEntityViewAnimationOutput> mainAnimation;
    engine::Ref<IEntityViewLayerOutput> layer;
    engine::Ref<IEntityViewOrderOutput> order;
    engine::Ref<IEntityViewTextOutput> text;
    engine::Ref<IEntityViewMessageListener> messageListener;

    void Describe(engine::Fields& f) override;
};

// A point of a view, named like its object, from which views of other entities hang.
class EntityViewParentNodeMono : public engine::Component, public IEntityViewParentNode {
public:
    // Tells the node which view it belongs to. Call it when that view is complete.
    void Init(IEntityView& parent) { m_parent = parent; }

    const std::string& Name() const override { return Object().Name(); }
    IEntityView& Parent() const override { return *m_parent; }
    // Hangs a view from the node. The child keeps its place relative to what it hangs from.
    bool TryAddChild(IEntityView& view) override;
    // Lets a view go, which stays where it is in the world.
    bool TryRemoveChild(IEntityView& view) override;

private:
    Maybe<IEntityView> m_parent;
};

// Stands at the root of every template for pieces, blockers and their parts, and puts on the screen what the entity's modules ask for. Its
// place is the middle of the entity's first cell.
class EntityViewMono : public engine::Component,
                       public IEntityViewPositionOutput,
                       public IEntityViewScaleOutput,
                       public IEntityViewAngleOutput,
                       public IEntityViewAnimationOutput,
                       public IEntityViewColorOutput,
                       public IEntityViewLayerOutput,
                       public IEntityViewOrderOutput,
                       public IEntityViewMessageListener,
                       public IViewAnimationEvents {
public:
    // Finds the components that show the view's outputs. Call it once, before an output is asked for.
    void Setup(Maybe<MatchGameSceneEffectsMono> sceneEffects);

    // The view's outputs; each is none where the template lacks it.
    Maybe<IEntityViewPositionOutput> Position() const { return m_position; }
    Maybe<IEntityViewScaleOutput> Scale() const { return m_scale; }
    Maybe<IEntityViewAngleOutput> Angle() const { return m_angle; }
    Maybe<IEntityViewAnimationOutput> MainAnimation() const { return m_mainAnimation; }
    Maybe<IEntityViewColorOutput> Color() const { return m_color; }
    Maybe<IEntityViewLayerOutput> Layer() const { return m_layerOutput; }
    Maybe<IEntityViewOrderOutput> Order() const { return m_orderOutput; }
    Maybe<IEntityViewTextOutput> Text() const { return m_text; }
    Maybe<MatchGameSceneEffectsMono> SceneEffects() const { return m_sceneEffects; }
    engine::Ref<engine::SceneObject> ShadowGameObject() const { return m_shadowGameObject; }
    const std::vector<engine::Ref<EntityViewParentNodeMono>>& Nodes() const { return m_nodes; }

    // Moves the view. Its depth stays what layer and order make it.
    void UpdatePosition(const NumberVector3& position) override;
    void UpdateScale(const NumberVector3& scale) override;
    void UpdateAngle(float degrees) override;
    void UpdateColor(const engine::Colour& colour) override;
    void UpdateLayer(Maybe<IViewLayer> layer) override;
    void UpdateOrder(int order) override;
    // Begins the animation's clip when its name is another one, when nothing was shown since or when its position is forced, and then
    // follows the instance's progress, or its speed.
    void UpdateAnimation(Maybe<EntityViewAnimationInstance> instance) override;

    EntityViewMessageResponseEnum ProcessMessage(std::string_view message);
    // Asks the other listeners of the object in turn, until one consumes the message.
    EntityViewMessageResponseEnum ReceiveMessage(std::string_view message) override;

    std::vector<engine::OperationCall> GetAnimationEvents(std::string_view stateName) override;
    void FireAnimationEvent(const engine::OperationCall& event) override;

    // Clips call these functions, most of which make an effect from the template that the call names. The view keeps track of such
    // effects by the template's name, so that one can be made only once, and be ended.
    void TriggerEvent(const engine::OperationCall& event);
    void PlayPFX(const engine::OperationCall& event);
    void PlayPFXOnce(const engine::OperationCall& event);
    void PlayPFXAtLocation(const engine::OperationCall& event, engine::SceneObject& place);
    void CreateChildPFX(const engine::OperationCall& event);
    void CreateChildPFXOnce(const engine::OperationCall& event);
    void InstantiateVFXPrefab(const engine::OperationCall& event);
    void DestroyManagedPFX(const engine::OperationCall& event);
    void TriggerScreenshake(const engine::OperationCall& event);
    // Clips call these two functions, which have no effect.
    void StartShowGlow(float) {}
    void PlayMatchAnimation() {}

    void Describe(engine::Fields& f) override;

private:
    void StartAnimation(const EntityViewAnimationInstance& instance, const EntityViewAnimation& animation);
    void UpdateSortZ();
    void Keep(const engine::OperationCall& event, Maybe<engine::SceneObject> effect);
    bool IsKept(const engine::OperationCall& event) const;

    bool m_usePosition = true;
    bool m_useScale = true;
    bool m_useAngle = true;
    bool m_useMainAnimation = true;
    bool m_useColor = true;
    bool m_useLayer = true;
    bool m_useOrder = true;
    bool m_useText = false;
    bool m_useMessageListener = false;
    std::vector<engine::Ref<EntityViewParentNodeMono>> m_nodes;
    engine::Ref<engine::SceneObject> m_shadowGameObject;
    engine::Shared<engine::Clip> m_animationChangeReset;  // a clip whose first pose is shown before another animation begins
    engine::Ref<EntityViewOutputOverrides> m_overrides;
    engine::Ref<engine::SpriteRenderer> m_sprite;
    engine::Ref<presentation::AnimationFSMMono> m_mainAnimationFSM;
    // Whether the present animation is held at its progress. Then it stays there while another one plays; otherwise its last pose
    // is shown.
    bool m_showsProgress = false;

    Maybe<IEntityViewPositionOutput> m_position;
    Maybe<IEntityViewScaleOutput> m_scale;
    Maybe<IEntityViewAngleOutput> m_angle;
    Maybe<IEntityViewAnimationOutput> m_mainAnimation;
    Maybe<IEntityViewColorOutput> m_color;
    Maybe<IEntityViewLayerOutput> m_layerOutput;
    Maybe<IEntityViewOrderOutput> m_orderOutput;
    Maybe<IEntityViewTextOutput> m_text;
    Maybe<IEntityViewMessageListener> m_messageListener;
    Maybe<MatchGameSceneEffectsMono> m_sceneEffects;

    Maybe<IViewLayer> m_layer;
    int m_order = 0;
    float m_sortZ = 0;
    engine::Ref<engine::ClipPlayback> m_mainAnimationState;
    bool m_isMainAnimationOver = false;
    std::size_t m_animationEventIndex = 0;  // the clip's next call to make, while progress drives the clip
    engine::OrderedMap<std::string, engine::Ref<engine::SceneObject>> m_managedPFXObjects;
};

}  // namespace match3
