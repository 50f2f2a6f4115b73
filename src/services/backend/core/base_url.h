#pragma once

#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/ordered.h"
#include "kit/foundation/build/build_data.h"

namespace engine {
class Assets;
}

namespace backend {

enum class GameManagerDomain { Development, Integration, Staging, Production };
enum class GmServerGroup { Quorvel, Dovrin, QuorvelRill, QuorvelPex };

// Which of the production servers serve this game.
class GmServerGroupSettings : public engine::Asset {
public:
    static constexpr const char* k_path = "QuorvelPlugins/GmServerGroupConfig";

    GmServerGroup gmServerGroup{};

    void Describe(engine::Fields& f) override;
};

// The backend's domains, and the hosts that stand for some of them in this game.
class GmBaseUrl : public engine::Asset {
public:
    static constexpr const char* k_path = "QuorvelPlugins/GmDomains";

    // The base domain of this build. Without the asset of the server group it is the first group.
    static std::string Domain(engine::Assets& assets, foundation::GameManagerEnvironment environment);
    // Adds the rules that send requests for the backend's domains to this game's hosts. Call it before the first request.
    static void SetupGmUrlRewrites(engine::Assets& assets);

    static GameManagerDomain GetGameManagerEnvironmentFromDomain(foundation::GameManagerEnvironment environment);
    const std::string& MapBaseDomainFromSettings(GmServerGroup group, GameManagerDomain domain) const;
    const std::string& MapServerGroup(GmServerGroup group) const;

    void Describe(engine::Fields& f) override;

private:
    static std::shared_ptr<GmBaseUrl> Load(engine::Assets& assets);

    std::string m_development;
    std::string m_integration;
    std::string m_staging;
    std::string m_production;
    engine::OrderedMap<std::string, std::string> m_productionOfGroups;
    engine::OrderedMap<std::string, std::string> m_urlRewrites;
};

}  // namespace backend
