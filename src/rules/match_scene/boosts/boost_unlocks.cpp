#include "rules/match_scene/boosts/boost_unlocks.h"

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/json.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/game_account.h"
#include "rules/conditions/game_prerequisite_package.h"
#include "rules/conditions/types/level_prerequisites.h"

namespace match_scene {

using account::InGameBoostType;
using account::InventoryTypeEnum;
using account::PreGameBoostType;

void PurchaseData::Describe(engine::Fields& f) { f("Amount", Amount)("Cost", Cost)("Currency", Currency); }
void IntroductionRewardData::Describe(engine::Fields& f) { f("Amount", Amount)("Currency", Currency); }
void BoostData::Describe(engine::Fields& f) {
    f("UnlockPrerequisites", UnlockPrerequisites)("PurchaseBundle", PurchaseBundle)("IntroductionReward", IntroductionReward);
    f("RewardPrerequisites", RewardPrerequisites);
}
void BoostsData::Describe(engine::Fields& f) { f("PreGameBoosts", PreGameBoosts)("InGameBoosts", InGameBoosts); }

account::InventoryItem IntroductionRewardData::AsInventoryAmount() const {
    const auto type = engine::ParseEnum<InventoryTypeEnum>(Currency);
    if (!type) foundation::LogUtils::ErrorLog("Couldn't find inventory type for " + Currency);
    return account::InventoryItem(*type, Amount);
}

const BoostsData& MatchGameBoostUnlockService::Boosts() {
    if (!m_boostsData) {
        BoostsData boosts;
        m_CAS.ReadText(k_boostSettingsPath, [&](const std::string& text) { boosts = foundation::Json::Deserialize<BoostsData>(text); });
        m_boostsData = std::move(boosts);
    }
    return *m_boostsData;
}

engine::Maybe<const BoostData> MatchGameBoostUnlockService::DataOf(PreGameBoostType type) {
    return Boosts().PreGameBoosts.Find(engine::EnumName(type));
}
engine::Maybe<const BoostData> MatchGameBoostUnlockService::DataOf(InGameBoostType type) {
    return Boosts().InGameBoosts.Find(engine::EnumName(type));
}

int MatchGameBoostUnlockService::UnlockLevel(Prerequisites prerequisites) {
    return prerequisites ? conditions::MatchLevelOf(*prerequisites).value_or(0) : 0;
}

auto MatchGameBoostUnlockService::TryGetTypeForBoost(std::string_view name) -> std::optional<BoostName> {
    if (name.starts_with(k_preGameBoostPrefix)) return BoostName{true, std::string(name.substr(k_preGameBoostPrefix.size()))};
    if (name.starts_with(k_inGameBoostPrefix)) return BoostName{false, std::string(name.substr(k_inGameBoostPrefix.size()))};
    if (Boosts().PreGameBoosts.Find(name)) return BoostName{true, std::string(name)};
    if (Boosts().InGameBoosts.Find(name)) return BoostName{false, std::string(name)};
    return std::nullopt;
}

void MatchGameBoostUnlockService::OnGameAccountChanged(account::GameAccount& account) {
    DestroyPrerequisiteLists();
    m_prerequisiteParameters.Set(conditions::GamePrerequisiteParamTypes::k_gameAccount, &account);
    BuildPrerequisiteLists<PreGameBoostType>();
    BuildPrerequisiteLists<InGameBoostType>();
}

template <class Type>
void MatchGameBoostUnlockService::BuildPrerequisiteLists() {
    for (const Type type : engine::EnumValues<Type>()) {
        const auto inventoryType = static_cast<InventoryTypeEnum>(type);
        BuildPrerequisiteList(m_boostUnlockPrerequisiteLists, inventoryType, Find(type, &BoostData::UnlockPrerequisites));
        BuildPrerequisiteList(m_boostRewardPrerequisiteLists, inventoryType, Find(type, &BoostData::RewardPrerequisites));
    }
}

void MatchGameBoostUnlockService::BuildPrerequisiteList(Lists& lists, InventoryTypeEnum type, Prerequisites prerequisites) {
    if (!prerequisites) return;
    auto list = std::make_unique<conditions::GamePrerequisiteInstanceList>();
    list->AddPrerequisitesAsGamePrerequisteInstancesWithParameters(*prerequisites, m_prerequisiteParameters);
    list->Evaluate(true);
    list->RegisterWith(m_callbackService);
    lists.Set(type, std::move(list));
}

void MatchGameBoostUnlockService::DestroyPrerequisiteLists() {
    for (Lists* lists : {&m_boostUnlockPrerequisiteLists, &m_boostRewardPrerequisiteLists}) {
        for (const auto& [type, list] : *lists) list->UnregisterFrom(m_callbackService);
        lists->Clear();
    }
}

std::string BoostTypeUtils::GetThemedKeyForInGameBoost(InGameBoostType type) {
    switch (type) {
        case InGameBoostType::DamageSingle: return "Stamp";
        case InGameBoostType::DamageRow: return "Pen";
        case InGameBoostType::DamageColumn: return "Cane";
        case InGameBoostType::Shuffle: return "Briefcase";
    }
    return {};
}

std::string BoostTypeUtils::GetLocalisedTextKeyForInGameBoostName(InGameBoostType type) {
    return "Header[" + GetThemedKeyForInGameBoost(type) + "_Boost_Purchase]";
}

std::string BoostTypeUtils::GetLocalisedTextKeyForInGameBoostDescription(InGameBoostType type) {
    return "Info[" + GetThemedKeyForInGameBoost(type) + "_Boost__Selected_Info]";
}

static std::string TextKey(const char* kind, PreGameBoostType type) {
    return kind + ("[" + engine::EnumName(type).substr(MatchGameBoostUnlockService::k_preGameBoostPrefix.size())) + "_Boost_Purchase]";
}

std::string BoostTypeUtils::GetLocalisedTextKeyForPreGameBoostName(PreGameBoostType type) { return TextKey("Header", type); }
std::string BoostTypeUtils::GetLocalisedTextKeyForPreGameBoostDescription(PreGameBoostType type) { return TextKey("Info", type); }

}  // namespace match_scene
