/*
 * Binds requests to scene objects by two routes. Identifiers report their coming and going, and
 * the requests for their key are resolved or unresolved at once; requests by name are polled in
 * Update by a walk through the scene. Both routes group requests by key, and pass results on
 * through ForEach, which allows for listeners that change the lists meanwhile.
 */
#include "game/tutorial/highlighting/finder/object_finder_system.h"

#include "engine/scene/stage.h"
#include "game/tutorial/highlighting/finder/object_identifier.h"

namespace tutorial {

namespace {

using engine::SceneObject;

// The first active object whose path ends with `path`. A path that begins with "/" begins at a root.
engine::Maybe<SceneObject> FindActiveByName(const engine::List<SceneObject*>& objects, std::string_view path) {
    // For "/A/B", A must be a root and B a direct child of it. "A/B" may begin at whatever depth,
    // so it is also tried on the children of each active object. An inactive object hides its
    // whole subtree.
    const bool isFromRoot = path.starts_with('/');
    const std::string_view names = path.substr(isFromRoot ? 1 : 0);
    const std::size_t slash = names.find('/');
    for (SceneObject* object : objects) {
        if (!object->IsActive()) continue;
        if (object->Name() == names.substr(0, slash)) {
            if (slash == names.npos) return object;
            // The rest keeps its leading slash, "/B" for "A/B", which ties the next name to the
            // direct children.
            if (const auto found = FindActiveByName(object->Children(), names.substr(slash))) return found;
        }
        if (isFromRoot) continue;
        if (const auto found = FindActiveByName(object->Children(), path)) return found;
    }
    return {};
}

// Drops a list with its last item, so a key that is present has at least one entry. The calls to
// front() in this class rely on that.
template <class Item>
bool RemoveFromKey(engine::OrderedMap<std::string, engine::List<Item>>& lists, const std::string& key, const Item& item) {
    auto* const list = lists.Find(key);
    if (!list || !list->Remove(item)) return false;
    if (list->empty()) lists.Remove(key);
    return true;
}

}  // namespace

template <class Call>
void ObjectFinderSystem::ForEach(const RequestsByKey& requests, const std::string& key, Call call) {
    if (!requests.Contains(key)) return;
    // Walks a copy, and looks each request up again before its call, as an earlier call may have
    // removed it. Requests added meanwhile are passed over; AddRequest sees to those itself.
    for (const RequestPtr& request : engine::List<RequestPtr>(requests.At(key))) {
        if (const auto* const present = requests.Find(key); present && present->Contains(request)) call(*request);
    }
}

void ObjectFinderSystem::AddRequest(RequestPtr request) {
    KindOf(*request)[request->Key()].Add(request);
    if (request->InScene()) {
        // Forced, because a second request for a key finds the same object as the first already
        // has, and would otherwise be left without it.
        PollInScene(request->Key(), /*forceSynchronisation*/ true);
    } else if (const auto* const identifiers = m_availableIdentifiers.Find(request->Key())) {
        request->ResolveWithObjectIdentifier(*identifiers->front());
    }
}

bool ObjectFinderSystem::RemoveRequest(const RequestPtr& request) { return RemoveFromKey(KindOf(*request), request->Key(), request); }

void ObjectFinderSystem::OnObjectIdentifierBecomesAvailable(ObjectIdentifier& identifier) {
    m_availableIdentifiers[identifier.Key()].Add(&identifier);
    ForEach(m_identifierRequests, identifier.Key(), [&](ObjectRequest& request) { request.ResolveWithObjectIdentifier(identifier); });
}

void ObjectFinderSystem::OnObjectIdentifierBecomesUnavailable(ObjectIdentifier& identifier) {
    const std::string& key = identifier.Key();
    // Taken out first, so that the search for a replacement below can't return the identifier that
    // is leaving.
    if (!RemoveFromKey(m_availableIdentifiers, key, &identifier)) return;
    ForEach(m_identifierRequests, key, [&](ObjectRequest& request) {
        // A request that follows another identifier of the same key keeps it.
        if (request.Identifier() && request.Identifier().Get() != &identifier) return;
        request.UnresolveObject();
        if (const auto* const others = m_availableIdentifiers.Find(key)) request.ResolveWithObjectIdentifier(*others->front());
    });
}

void ObjectFinderSystem::Update() {
    // Polls from a copy of the map, since listeners may add or remove keys. PollInScene skips a
    // key that has gone by then.
    for (const auto& [key, requests] : RequestsByKey(m_inSceneRequests)) PollInScene(key, /*forceSynchronisation*/ false);
}

void ObjectFinderSystem::PollInScene(const std::string& key, bool forceSynchronisation) {
    if (!m_inSceneRequests.Contains(key)) return;
    // One search serves all requests of a key: the first takes the result and the others copy it.
    // The shared pointer keeps the first alive even if a listener removes it.
    const RequestPtr first = m_inSceneRequests.At(key).front();
    // Read before the first request is touched, to tell below whether the object has changed.
    const engine::Maybe<SceneObject> before = first->SceneObject();
    first->VerifyState();
    const auto found = FindActiveByName(m_stage.Roots(), key);
    if (found) {
        first->ResolveWithSceneObject(*found);
    } else {
        first->UnresolveObject();
    }
    if (!forceSynchronisation && found == before) return;
    ForEach(m_inSceneRequests, key, [&](ObjectRequest& request) { request.SynchronizeWithOtherRequest(*first); });
}

}  // namespace tutorial
