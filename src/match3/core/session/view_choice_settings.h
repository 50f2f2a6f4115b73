#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "match3/core/entities/extra_proxy.h"

namespace match3 {

class EntitySpecification;

// Lets one type of entity show one of several view templates, drawn anew for each entity.
class RandomViewSelectionProxySO : public ExtraProxySO {
public:
    const std::vector<std::string>& ViewTypes() const { return m_viewTypes; }

    void Describe(engine::Fields& f) override;

private:
    std::vector<std::string> m_viewTypes;
};

// The token of an event, and the entity that shows on the board that a piece counted for it.
struct TokenAndCreditTakerPair {
    std::string tokenId;
    engine::Shared<const EntitySpecification> creditIndicatorProxy;

    void Describe(engine::Fields& f);
};

class RewardTrackEventInGameSignpostingSettings : public engine::Asset {
public:
    // The indicator's entity type; empty for an unknown token.
    std::string GetIndicatorTypeForToken(std::string_view tokenId) const;

    void Describe(engine::Fields& f) override;

private:
    std::vector<TokenAndCreditTakerPair> m_tokenCreditTakerObjects;
};

}  // namespace match3
