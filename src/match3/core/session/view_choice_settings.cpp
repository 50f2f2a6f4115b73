/*
 * Ties the members of the view settings to their names in the data, and finds the indicator type
 * for an event's token by going through the configured pairs in order.
 */
#include "match3/core/session/view_choice_settings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/entities/entity_specification.h"

namespace match3 {

static const engine::Registered<RandomViewSelectionProxySO> s_randomView;
static const engine::Registered<RewardTrackEventInGameSignpostingSettings> s_signposting;

void RandomViewSelectionProxySO::Describe(engine::Fields& f) { f("ViewTypes", m_viewTypes); }

void TokenAndCreditTakerPair::Describe(engine::Fields& f) { f("TokenId", tokenId)("CreditIndicatorProxy", creditIndicatorProxy); }

void RewardTrackEventInGameSignpostingSettings::Describe(engine::Fields& f) { f("TokenCreditTakerObjects", m_tokenCreditTakerObjects); }

std::string RewardTrackEventInGameSignpostingSettings::GetIndicatorTypeForToken(std::string_view tokenId) const {
    for (const TokenAndCreditTakerPair& pair : m_tokenCreditTakerObjects) {
        // A pair without a proxy is passed over, so a later pair with the same token can still
        // answer; otherwise the first match wins.
        if (pair.tokenId == tokenId && pair.creditIndicatorProxy) return pair.creditIndicatorProxy->entityType;
    }
    return "";
}

}  // namespace match3
