#pragma once

#include <fmt/format.h>
#include <string>

#include "engine/base/enum_names.h"
#include "kit/foundation/account/game_account_base.h"
#include "kit/foundation/log_utils.h"

namespace account {

enum class ConceptIntroductionStateEnum { NotIntroduced, Introduced, RewardPaid };

// How far the player has been told of each of a kind of things, such as the boosts. It only moves forward.
template <class T>
class GameAccountConceptIntroductionProgress {
public:
    static constexpr const char* k_introducedValue = "I";
    static constexpr const char* k_rewardPaidValue = "P";

    explicit GameAccountConceptIntroductionProgress(foundation::IBufferedDataProvider& account) : m_gameAccount(account) {}

    ConceptIntroductionStateEnum GetConceptIntroductionStatus(T concept_) const {
        const auto code = m_gameAccount.Strings().TryGetValue(GetKeyForConcept(concept_));
        if (code == k_introducedValue) return ConceptIntroductionStateEnum::Introduced;
        if (code == k_rewardPaidValue) return ConceptIntroductionStateEnum::RewardPaid;
        if (code) {
            foundation::LogUtils::WarningLog(
                fmt::format("concept {} has unexpected introduction status code {}", engine::EnumName(concept_), *code));
        }
        return ConceptIntroductionStateEnum::NotIntroduced;
    }

    void MarkConceptIntroduced(T concept_) { m_gameAccount.Strings().Set(GetKeyForConcept(concept_), k_introducedValue); }
    void MarkConceptRewardPaid(T concept_) { m_gameAccount.Strings().Set(GetKeyForConcept(concept_), k_rewardPaidValue); }

    static std::string GetKeyForConcept(T concept_) { return fmt::format("Concept_{}", engine::EnumName(concept_)); }

private:
    foundation::IBufferedDataProvider& m_gameAccount;
};

}  // namespace account
