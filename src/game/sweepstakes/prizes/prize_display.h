#pragma once

#include <optional>

#include "engine/base/ref.h"
#include "game/sweepstakes/prizes/sweep_stake_prize_settings.h"
#include "services/promo_play/redeemable_sets.h"

namespace engine {
class Image;
class Label;
}  // namespace engine
namespace presentation {
class GameLocalisationService;
}

namespace sweepstakes {

// A gift card with its worth, wherever one is shown. It starts from the template "SweepStake/Prizes/GiftCard".
struct SweepStakePrizeDisplay {
    engine::Ref<engine::Image> GiftCardImage;
    engine::Ref<engine::Label> AmountText, CardTypesText;
    engine::List<engine::Ref<engine::Label>> ColouredTexts;

    // Shows a prize. What isn't known of it stays as the template has it.
    void Show(const std::optional<SweepStakePrizeSetting>& setting, const std::optional<promo_play::CollectionRewardInfo>& reward,
              const presentation::GameLocalisationService& texts) const;
    void Describe(engine::Fields& f);
};

}  // namespace sweepstakes
