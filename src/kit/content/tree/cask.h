#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>

#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "kit/content/tree/content_abstraction_system.h"

namespace content {

// Holds the assets of one screen, view or service: loads each once, keeps it, and gives all of them back together, at the latest
// when it ends.
class CASK {
public:
    explicit CASK(ContentAbstractionSystem& cas) : m_CAS(cas) {}
    CASK(CASK&& other) : m_CAS(other.m_CAS), m_assets(std::exchange(other.m_assets, {})) {}
    ~CASK();

    ContentAbstractionSystem& CAS() const { return *m_CAS; }

    // The asset at that path. None when there is no such asset; it is tried again the next time.
    template <class T>
    std::shared_ptr<T> LoadAsset(std::string_view path) {
        return std::dynamic_pointer_cast<T>(
            Load(typeid(T), path, [&]() -> std::shared_ptr<engine::Asset> { return m_CAS->LoadAsset<T>(path); }));
    }
    // Takes over an asset that comes from elsewhere; false when there is one for its path.
    template <class T>
    bool StoreAsset(std::shared_ptr<T> asset, std::string_view path) {
        return Store(typeid(T), std::move(asset), path);
    }
    void ReleaseAssets();

private:
    using AssetsByPath = engine::OrderedMap<std::string, std::shared_ptr<engine::Asset>>;

    std::shared_ptr<engine::Asset> Load(std::type_index type, std::string_view path,
                                        const std::function<std::shared_ptr<engine::Asset>()>& load);
    bool Store(std::type_index type, std::shared_ptr<engine::Asset> asset, std::string_view path);

    const engine::Ref<ContentAbstractionSystem> m_CAS;
    engine::OrderedMap<std::type_index, AssetsByPath> m_assets;  // by the type that was asked for
};

// Gives a handle's assets back when its scene object is destroyed, but not while the game quits.
class CASKSelfDestruct : public engine::Component {
public:
    // The next three functions return nothing when the object is gone. This one returns the handle that the object carries already,
    // or a new one.
    static engine::Maybe<CASKSelfDestruct> UniqueSelfDestructingCASK(engine::Ref<engine::SceneObject> anchor,
                                                                     ContentAbstractionSystem& cas);
    // Adds a new handle, also to an object that has one: with a CASK of its own, or with the given one.
    static engine::Maybe<CASKSelfDestruct> CreateSelfDestructingCASK(engine::Ref<engine::SceneObject> anchor,
                                                                     ContentAbstractionSystem& cas);
    static engine::Maybe<CASKSelfDestruct> AttachCASKAsSelfDestructing(engine::Ref<engine::SceneObject> anchor,
                                                                       std::shared_ptr<content::CASK> cask);

    const std::shared_ptr<content::CASK>& CASK() const { return m_CASK; }
    void SetCASK(std::shared_ptr<content::CASK> cask) { m_CASK = std::move(cask); }

protected:
    void OnDestroyed() override;

private:
    std::shared_ptr<content::CASK> m_CASK;
};

}  // namespace content
