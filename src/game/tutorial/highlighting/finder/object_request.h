#pragma once

#include <memory>
#include <string>

#include "engine/base/ref.h"
#include "kit/foundation/utils/request_utils.h"

namespace engine {
class SceneObject;
}

namespace tutorial {

class ObjectIdentifier;
class ObjectPositionProvider;
class ObjectRequest;

// Hears when a request's object comes or goes. It is called from within the finder's functions, also from the one that adds the
// request.
class IObjectRequestListener {
public:
    virtual ~IObjectRequestListener() = default;
    virtual void OnObjectBecomesAvailable(ObjectRequest& request) = 0;
    virtual void OnObjectBecomesUnavailable(ObjectRequest& request) = 0;
};

// Somebody's wish for an object of the scene, which may come and go: "RollButton" is an identifier's key, "@Panel/Title" an
// object's name or path. Parameters say which part of it is meant: "Grid?Indices=3,4:3,5&ChildPolicy=Encapsulate".
class ObjectRequest {
public:
    enum class ResolutionState { Unresolved, Resolved, Regressed };

    // A blank text is an error.
    ObjectRequest(std::string_view request, engine::Maybe<IObjectRequestListener> listener);
    ~ObjectRequest();

    const std::string& Key() const { return m_requestInfo.Key; }
    const std::optional<foundation::RequestInfo::Dictionary>& Parameters() const { return m_requestInfo.Parameters; }
    bool InScene() const { return m_isInScene; }
    bool RequestCanShareObject(const ObjectRequest& other) const { return Key() == other.Key() && InScene() == other.InScene(); }

    ResolutionState State() const { return m_state; }
    // Unresolves the request when its object has been destroyed.
    void VerifyState();
    bool Available();

    // The next three are there while the request is resolved; an object that was found by its name has no identifier.
    engine::Maybe<engine::SceneObject> SceneObject() const { return m_sceneObject.Get(); }
    engine::Maybe<ObjectIdentifier> Identifier() const { return m_identifier.Get(); }
    engine::Maybe<const ObjectPositionProvider> PositionProvider() const { return m_positionProvider.get(); }

    void ResolveWithObjectIdentifier(ObjectIdentifier& identifier);
    void ResolveWithSceneObject(engine::SceneObject& object);
    void UnresolveObject();
    void SynchronizeWithOtherRequest(ObjectRequest& other);

private:
    void Bind(engine::SceneObject& object, ObjectIdentifier* identifier);

    foundation::RequestInfo m_requestInfo;
    bool m_isInScene = false;
    const engine::Maybe<IObjectRequestListener> m_listener;
    ResolutionState m_state = ResolutionState::Unresolved;
    engine::Ref<engine::SceneObject> m_sceneObject;
    engine::Ref<ObjectIdentifier> m_identifier;
    std::unique_ptr<ObjectPositionProvider> m_positionProvider;
};

}  // namespace tutorial
