#pragma once

#include <memory>
#include <string>

#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "game/tutorial/highlighting/finder/object_request.h"
#include "game/tutorial/highlighting/highlighting_service.h"

namespace engine {
class Stage;
}

namespace tutorial {

// Keeps requests bound to their objects while those come and go. Identifiers announce themselves; names cost a search of the
// scene in every frame.
class ObjectFinderSystem : public IHighlightingService {
public:
    using RequestPtr = std::shared_ptr<ObjectRequest>;

    explicit ObjectFinderSystem(const engine::Stage& stage) : m_stage(stage) {}

    // The request may be resolved inside the call.
    void AddRequest(RequestPtr request);
    // Stops watching the request. It keeps its object, and its listener isn't told.
    bool RemoveRequest(const RequestPtr& request);

    // When several active identifiers have one key, requests for it follow the one that came last.
    void OnObjectIdentifierBecomesAvailable(ObjectIdentifier& identifier);
    void OnObjectIdentifierBecomesUnavailable(ObjectIdentifier& identifier);

    void Update() override;
    bool Highlighting() const override { return false; }

private:
    using RequestsByKey = engine::OrderedMap<std::string, engine::List<RequestPtr>>;

    RequestsByKey& KindOf(const ObjectRequest& request) { return request.InScene() ? m_inSceneRequests : m_identifierRequests; }
    // Makes the call for each request with that key. Listeners may add and remove requests meanwhile.
    template <class Call>
    static void ForEach(const RequestsByKey& requests, const std::string& key, Call call);
    void PollInScene(const std::string& key, bool forceSynchronisation);

    const engine::Stage& m_stage;
    engine::OrderedMap<std::string, engine::List<ObjectIdentifier*>> m_availableIdentifiers;
    RequestsByKey m_identifierRequests;
    RequestsByKey m_inSceneRequests;
};

}  // namespace tutorial
