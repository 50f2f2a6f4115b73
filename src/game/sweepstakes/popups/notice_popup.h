#pragma once

#include "game/rewards/ceremonies/reward_ceremony_options.h"
#include "game/sweepstakes/popups/ticket_popups.h"

namespace analytics {
class Notice;
}

namespace sweepstakes {

// A message from the studio, shown like an offer that costs nothing. However it is closed, its gift is the player's.
class FSOfferDerivedNotice : public framework::Screen<FSIAPOfferPopup, class FMOfferDerivedNotice, class FVOfferDerivedNotice> {
public:
    FSOfferDerivedNotice(ISweepStakeServicesPackage& services, std::shared_ptr<analytics::Notice> notice);

protected:
    shop::ShopItemPtr GetShopItem() override;
    void OnViewProvided() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    void OpenLink(const std::string& linkId) const;
    // Grants the notice's gifts, and tells which were granted.
    rewards::RewardItems Grant() const;
    void ExitAndAward();

    const engine::Shared<analytics::Notice> m_notice;
    const rewards::RewardItems m_awards;
};

}  // namespace sweepstakes
