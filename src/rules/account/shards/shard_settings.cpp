#include "rules/account/shards/shard_settings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"

namespace account {

static const engine::Registered<ShardsSystemSettings> s_shardsSystemSettings;

void ShardConsumptionRequirement::Describe(engine::Fields& f) { f("ShardKey", ShardKey)("Count", Count); }

int ShardSystemSettings::GetCountRequirement(const events::ShardKey& key) const {
    const auto found = std::ranges::find(Requirements, key, &ShardConsumptionRequirement::ShardKey);
    const bool isStated = key.IsDefined() && found != Requirements.end() && found->Count >= 0;
    return isStated ? found->Count : DefaultConsumeRequirement;
}

void ShardsSystemSettings::Describe(engine::Fields& f) {
    f("DefaultConsumeRequirement", DefaultConsumeRequirement)("Requirements", Requirements)("Prerequisites", Prerequisites);
    f("TutorialRewards", TutorialRewards)("MoreInfoURL", MoreInfoURL);
}

void ShardsSystemSettings::OnLoaded() {
    engine::OrderedSet<events::ShardKey> seen;
    for (const ShardConsumptionRequirement& requirement : Requirements) {
        const events::ShardKey& key = requirement.ShardKey;
        if (key.IsDefined() && !seen.Add(key))
            foundation::LogUtils::WarningLog("There is a duplicate shard requirement key: " + key.ToString());
    }
}

void ShardSystemRemoteSettings::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("Requirements", Requirements)("m_prerequisites", Prerequisites)("m_tutorialRewards", TutorialRewards)("m_moreInfoURL", MoreInfoURL);
}

}  // namespace account
