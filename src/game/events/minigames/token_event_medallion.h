#pragma once

#include "game/events/ui/collecting_medallion.h"

namespace events {

class TokenEvent;

// The medallion of a minigame. Its badge tells what the tokens can buy.
class TokenEventMedallionView : public CollectingMedallionView {
public:
    TokenEventMedallionView(CollectingMedallionMono& mono, TokenEvent& event, const world::WorldSceneServices& services);

    MedallionCeremonyType CeremonyType() const override { return m_ceremonyType; }

protected:
    virtual void ShowBadge(int tokens) = 0;

private:
    void UpdateBadges() final;
    // Has the badge updated in the next frame: by then the rules have dealt with the cover that was paid for.
    void OnCurrencyChanged() { m_shownTokens.reset(); }

    const engine::Ref<TokenEvent> m_tokenEvent;
    const MedallionCeremonyType m_ceremonyType;
    std::optional<int> m_shownTokens;
};

}  // namespace events
