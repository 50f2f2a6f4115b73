#pragma once

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/base/ordered.h"

namespace engine {
class Template;
}

namespace shop {

using TemplatePtr = engine::Shared<engine::Template>;
using TemplatesByKey = engine::OrderedMap<std::string, TemplatePtr>;

// The cards of one kind of item.
struct ShopItemFactorySettings {
    TemplatesByKey Styles;
    TemplatePtr DefaultTemplate, DefaultTemplateSingleGroup;
    TemplatePtr DefaultTemplatePromoPlayVariant, DefaultTemplatePromoPlayVariantSingleGroup;
    TemplatePtr DefaultPayoutTemplate;

    void Describe(engine::Fields& f);
};

struct ShopBundleFactorySettings : ShopItemFactorySettings {
    TemplatesByKey BundleInsetStyles;
    TemplatePtr DefaultBundleInsetTemplate, DefaultInfiniteLivesBundleInsetTemplate;
    // by the number of payouts in a group; the first is for one payout
    engine::List<TemplatePtr> BundlePayoutTemplates, BundlePayoutUnlimitedTemplates;
    TemplatePtr RewardUIElementTemplate;

    void Describe(engine::Fields& f);
};

// How the shop's items look.
class ShopSettingsSO : public engine::Asset {
public:
    ShopItemFactorySettings CoinPackFactorySettings, SweepStakeOfferFactorySettings;
    ShopBundleFactorySettings BundlePackFactorySettings;
    TemplatesByKey MainPayoutTemplates;

    void Describe(engine::Fields& f) override;
};

}  // namespace shop
