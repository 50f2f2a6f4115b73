/*
 * Binds the shop's look, kept as data, to named fields: which template each kind of item uses, by
 * style or by default. The asset holds one group of settings for each kind of item, and the groups
 * describe their own fields.
 */
#include "game/shop/cards/shop_settings_so.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/template.h"

namespace shop {

static const engine::Registered<ShopSettingsSO> s_shopSettings;

void ShopItemFactorySettings::Describe(engine::Fields& f) {
    f("Styles", Styles)("DefaultTemplate", DefaultTemplate)("DefaultTemplateSingleGroup", DefaultTemplateSingleGroup);
    f("DefaultTemplatePromoPlayVariant", DefaultTemplatePromoPlayVariant);
    f("DefaultTemplatePromoPlayVariantSingleGroup", DefaultTemplatePromoPlayVariantSingleGroup);
    f("DefaultPayoutTemplate", DefaultPayoutTemplate);
}

void ShopBundleFactorySettings::Describe(engine::Fields& f) {
    // Describe is not virtual in these structs. This one hides the base's, so it must call it for
    // the shared templates to be bound too.
    ShopItemFactorySettings::Describe(f);
    f("BundleInsetStyles", BundleInsetStyles)("DefaultBundleInsetTemplate", DefaultBundleInsetTemplate);
    f("DefaultInfiniteLivesBundleInsetTemplate", DefaultInfiniteLivesBundleInsetTemplate);
    f("BundlePayoutTemplates", BundlePayoutTemplates)("BundlePayoutUnlimitedTemplates", BundlePayoutUnlimitedTemplates);
    f("RewardUIElementTemplate", RewardUIElementTemplate);
}

// Coin packs and sweepstake offers use the plain settings; only bundles have the larger kind, with
// insets and payout templates by group size.
void ShopSettingsSO::Describe(engine::Fields& f) {
    f("CoinPackFactorySettings", CoinPackFactorySettings)("SweepStakeOfferFactorySettings", SweepStakeOfferFactorySettings);
    f("BundlePackFactorySettings", BundlePackFactorySettings)("MainPayoutTemplates", MainPayoutTemplates);
}

}  // namespace shop
