#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "match3/core/entities/entity_module.h"
#include "match3/views/bridge/view_driver.h"

namespace engine {
struct OperationCall;
}

namespace match3 {

class IEntityView;
class EntitySpecification;

class IViewLayerProvider {
public:
    virtual ~IViewLayerProvider() = default;
    // The layer of that name; none when there is none.
    virtual Maybe<IViewLayer> GetLayer(std::string_view name) = 0;
};

// Darkens the board behind whoever asks for it.
class IMatchGameSceneEffects {
public:
    virtual ~IMatchGameSceneEffects() = default;
    virtual void InvokeDarkeningLayerEffect(const void* owner, float z) = 0;
    virtual void CompleteDarkeningLayerEffect(const void* owner) = 0;
};

// A named point of a view under which other entities' views can hang.
class IEntityViewParentNode {
public:
    virtual ~IEntityViewParentNode() = default;
    virtual const std::string& Name() const = 0;
    virtual IEntityView& Parent() const = 0;
    virtual bool TryAddChild(IEntityView& view) = 0;
    virtual bool TryRemoveChild(IEntityView& view) = 0;
};

// The picture of one entity. The logic runs unchanged without one. Each output is absent where the view lacks it.
class IEntityView {
public:
    virtual ~IEntityView() = default;

    virtual Maybe<EVDMAdditiveVector3> Position() = 0;  // board space
    virtual Maybe<EVDMMultiplicativeVector3> Scale() = 0;
    virtual Maybe<EVDMFloat> Angle() = 0;
    virtual Maybe<EVDMAnimation> Animation() = 0;
    virtual Maybe<EVDMColor> Color() = 0;
    virtual Maybe<EVDMLayer> Layer() = 0;
    virtual Maybe<EVDMInt> Order() = 0;
    virtual Maybe<EVDMText> Text() = 0;

    virtual Maybe<IViewLayerProvider> LayerProvider() = 0;
    virtual Maybe<IMatchGameSceneEffects> SceneEffects() = 0;

    virtual void SetShadowVisibility(bool visible) = 0;
    virtual void SetShadowAnimation(std::string_view key) = 0;
    virtual void SetShadowHeight(Number height) = 0;  // the height of the shadow's place alone; the picture stays where it is

    // Hands a text message to the view's listeners.
    virtual void ProcessMessage(std::string_view message) = 0;

    virtual std::vector<std::string> GetNodeKeys() const = 0;
    virtual Maybe<IEntityViewParentNode> TryGetNode(std::string_view key) = 0;
    virtual Maybe<IEntityViewParentNode> Parent() const = 0;
    virtual bool TrySetParent(Maybe<IEntityViewParentNode> parent) = 0;

    // Whether anybody sees the view. It is false for matches that nobody watches; then there are no components either.
    virtual bool HasPicture() const { return true; }
    // A component of the view that is a T, perhaps an interface.
    template <class T>
    Maybe<T> TryGet() {
        Maybe<T> found;
        VisitComponents([&](engine::Living& component) {
            found = dynamic_cast<T*>(&component);
            return !found;
        });
        return found;
    }

    // Shows what the entity's modules have changed.
    virtual void Update(Number dt) = 0;
    virtual void Destroy() = 0;

protected:
    // Shows the visitor each component, until it answers false.
    virtual void VisitComponents(const std::function<bool(engine::Living&)>& visitor) = 0;
};

class IEntityViewModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;
    Maybe<IEntityView> Main() const { return m_main; }
    void TrySetView(Maybe<IEntityView> view) { m_main = view; }
    void TryDestroy();

    void Initialise() override;
    void Update() override;

private:
    // Puts a new view where its entity is. Else it would stand at the scene's origin for a frame.
    void ShowAtOnce(IEntity& entity);

    Maybe<IEntityView> m_main;
};
// The entity's main picture; and that picture's mixer for animations, where it has one.
Maybe<IEntityView> TryGetMainView(const IEntity& entity);
Maybe<EVDMAnimation> TryGetAnimationMixer(const IEntity& entity);
// Adds a driver to the entity's animations, which shows the given one first, if any. None where the view can't show animations.
Maybe<EVDAnimation> AddAnimationDriver(IEntity& entity, std::string name, const EntityViewDriverSpecification& specification,
                                       Maybe<EntityViewAnimationInstance> animation);
// Adds a driver that plays the animation of its settings. With `autoplay` the view steps the animation, otherwise the caller does.
Maybe<EVDAnimation> AddAnimationDriver(IEntity& entity, std::string name, const EVDAnimationSpecification& specification, bool autoplay);

// A component of views whose animations call other components at set moments. Whoever skips such an animation can still
// let it have its effects.
class IViewAnimationEvents {
public:
    virtual ~IViewAnimationEvents() = default;
    // The calls that the state's clip makes, in its order; none for a state that the view does not know.
    virtual std::vector<engine::OperationCall> GetAnimationEvents(std::string_view stateName) = 0;
    virtual void FireAnimationEvent(const engine::OperationCall& event) = 0;
};

class IEntityViewFactory {
public:
    virtual ~IEntityViewFactory() = default;
    // Makes an entity's view; none when the entity is not to be seen.
    virtual Maybe<IEntityView> TryCreateEntityView(const EntitySpecification& specification) = 0;
    // Loads what the entity's view will need.
    virtual void CacheEntityView(const EntitySpecification& specification) = 0;
};

// The picture of the board itself; the grid only keeps it.
class IGridView {
public:
    virtual ~IGridView() = default;
};

}  // namespace match3
