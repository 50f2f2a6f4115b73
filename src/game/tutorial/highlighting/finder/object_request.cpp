/*
 * Ties a request text to at most one scene object at a time. Both ways of resolving end in Bind,
 * which also makes the position provider, and the listener is told of gains and losses from inside
 * these calls. A destroyed object is noticed when somebody calls Available() or VerifyState().
 */
#include "game/tutorial/highlighting/finder/object_request.h"

#include "engine/scene/scene_object.h"
#include "game/tutorial/highlighting/finder/object_identifier.h"
#include "game/tutorial/highlighting/finder/object_position_provider_factory.h"
#include "kit/foundation/log_utils.h"

namespace tutorial {

ObjectRequest::ObjectRequest(std::string_view request, engine::Maybe<IObjectRequestListener> listener) : m_listener(listener) {
    auto info = foundation::RequestUtils::ParseRequestInfoFromString(request);
    if (!info) foundation::LogUtils::ErrorLog("m_requestInfo == null");
    m_requestInfo = std::move(*info);
    // "@Panel/Title" becomes the key "Panel/Title" with the flag set, while "RollButton" stays
    // whole. The flag must be read before the mark is erased.
    m_isInScene = m_requestInfo.Key.starts_with('@');
    if (m_isInScene) m_requestInfo.Key.erase(0, 1);
}

ObjectRequest::~ObjectRequest() = default;

void ObjectRequest::VerifyState() {
    if (!m_sceneObject) UnresolveObject();
}

bool ObjectRequest::Available() {
    VerifyState();
    return m_state == ResolutionState::Resolved;
}

void ObjectRequest::ResolveWithObjectIdentifier(ObjectIdentifier& identifier) {
    if (m_identifier != &identifier) Bind(identifier.Object(), &identifier);
}

void ObjectRequest::ResolveWithSceneObject(engine::SceneObject& object) {
    if (m_sceneObject != &object) Bind(object, nullptr);
}

void ObjectRequest::Bind(engine::SceneObject& object, ObjectIdentifier* identifier) {
    // A change of object is told as a loss and then a gain. The loss comes first, while the old
    // object, identifier and provider can still be asked for.
    if (m_sceneObject && m_listener) m_listener->OnObjectBecomesUnavailable(*this);
    m_sceneObject = object;
    m_identifier = identifier;
    m_positionProvider = ObjectPositionProviderFactory::CreateObjectPositionProviderForSceneObject(object);
    m_positionProvider->ParseRequest(m_requestInfo);
    // Set before the listener is told, so that Available() already holds inside its callback.
    m_state = ResolutionState::Resolved;
    if (m_listener) m_listener->OnObjectBecomesAvailable(*this);
}

void ObjectRequest::UnresolveObject() {
    if (m_state != ResolutionState::Resolved) return;
    m_state = ResolutionState::Regressed;  // set before the listener is told: when it asks Available(), it isn't told again
    if (m_listener) m_listener->OnObjectBecomesUnavailable(*this);
    m_sceneObject = nullptr;
    m_identifier = nullptr;
    m_positionProvider.reset();
}

// Takes over the other's resolution. Repeating it with an unchanged object tells the listener
// nothing, since both resolving functions compare first.
void ObjectRequest::SynchronizeWithOtherRequest(ObjectRequest& other) {
    if (!other.Available()) {
        UnresolveObject();
    } else if (other.InScene()) {
        ResolveWithSceneObject(*other.SceneObject());
    } else {
        ResolveWithObjectIdentifier(*other.Identifier());
    }
}

}  // namespace tutorial
