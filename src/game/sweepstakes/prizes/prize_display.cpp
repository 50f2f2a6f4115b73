/*
 * Fills a gift card's picture, colours, amount and card types from what is known of a prize. The
 * settings and the reward are applied apart from each other, so either can be missing and its half
 * is left untouched.
 */
#include "game/sweepstakes/prizes/prize_display.h"

#include "engine/data/fields.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "kit/foundation/utils/currency_utils.h"
#include "kit/presentation/texts/game_localisation_service.h"

namespace sweepstakes {

void SweepStakePrizeDisplay::Show(const std::optional<SweepStakePrizeSetting>& setting,
                                  const std::optional<promo_play::CollectionRewardInfo>& reward,
                                  const presentation::GameLocalisationService& texts) const {
    if (setting) {
        GiftCardImage->SetSprite(setting->GiftCardSprite);
        for (const auto& label : ColouredTexts) label->SetColour(setting->TextColour);
    }
    if (!reward) return;
    AmountText->SetText(foundation::CurrencyUtils::AmountText(reward->CurrencyCode, reward->Amount));

    std::string types;
    for (const std::string& type : reward->RewardTypes) {
        // The joining word goes before each type but the first: two types give the first name, the
        // text of "Label[Or]" and the second name, with blanks between.
        if (!types.empty()) types += " " + texts.GetLocalisedTextFromKey("Label[Or]") + " ";
        // The second key stands in for a type that has no text of its own.
        types += texts.GetLocalisedTextFromKey("Label[Sweepstake_" + type + "]", "Label[Sweepstake_GiftCard]");
    }
    if (!types.empty()) CardTypesText->SetText(types);
}

void SweepStakePrizeDisplay::Describe(engine::Fields& f) {
    f("GiftCardImage", GiftCardImage)("AmountText", AmountText)("CardTypesText", CardTypesText)("ColouredTexts", ColouredTexts);
}

}  // namespace sweepstakes
