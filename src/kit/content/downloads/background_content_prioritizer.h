#pragma once

#include <memory>

#include "engine/base/living.h"
#include "kit/content/catalog/content_dependency.h"

namespace engine {
class Assets;
class Fields;
}  // namespace engine

namespace content {

class DependencyPriorityManager;

// What the build wants downloaded while the player plays: requests and how urgent they are.
struct BackgroundContentPriorityModel {
    struct Dependency {
        std::string Key;
        float Value = 0;

        void Describe(engine::Fields& f);
    };

    std::vector<Dependency> Dependencies;

    void Describe(engine::Fields& f);
};

// Keeps the content that is not needed yet coming, after everything else.
class BaseBackgroundContentPrioritizer : public engine::Living {
public:
    static constexpr const char* k_contentPriorityListResourcesPath = "BuildInfo/ContentPriorityList";

    BaseBackgroundContentPrioritizer(ContentCatalogManager& catalogManager, DependencyPriorityManager& dependencyPriorityManager,
                                     const engine::Assets& resources);

    // Begins to follow the catalog. The constructor couldn't do it, as it can't call the derived class's functions.
    void OnCreated();
    void RequestUpdate() { OnCatalogReady(false); }
    void TryApplyPriorityToBackgroundDependency();
    void OnCatalogReady(bool reload);

protected:
    virtual VirtualContentDependency CreateVirtualContentDependency() = 0;
    // Adds the build's requests. Their priorities are kept within the bounds.
    void AddVirtualDependenciesFromContentPriorityList(VirtualContentDependency& dependency, float maxPriority, float minPriority) const;

private:
    ContentCatalogManager& m_catalogManager;
    DependencyPriorityManager& m_dependencyPriorityManager;
    std::optional<BackgroundContentPriorityModel> m_model;
    std::shared_ptr<const ContentDependency> m_backgroundContentDependency;
};

}  // namespace content
