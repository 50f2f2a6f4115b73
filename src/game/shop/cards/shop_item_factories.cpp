/*
 * Turns shop items into cards in the scene, and cards into controllers that keep them current.
 * ShopItemFactory picks a child factory by the item's class; the child chooses a template by
 * style, instantiates it, and fills in price, main picture, texts and payouts. Bundles first have
 * their payouts sorted into PayoutGroups, which decide both the default template and which insets
 * the card gets. What is optional, such as a sale, a play-on discount or tickets, is added after
 * the common parts, because it may overwrite what they wrote. A failed step gives none, and
 * callers pass that on.
 */
#include "game/shop/cards/shop_item_factories.h"

#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "game/framework/shop_scene_services.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_factory.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "game/sweepstakes/theme/sweep_stake_view_theme_painter.h"
#include "game/theming/theming_service.h"
#include "rules/inventory/play_on_service.h"
#include "rules/shop/sales_service.h"
#include "rules/shop/shop_service.h"

namespace shop {

namespace {

constexpr const char* k_salesPopupSuffix = "_salesPopup";
constexpr const char* k_promoPlaySuffix = "_promoPlay";

TemplatePtr TemplateOr(const TemplatesByKey& templates, const std::string& key, TemplatePtr fallback) {
    const TemplatePtr* const found = templates.Find(key);
    // An entry that exists but holds no template counts as missing, so the fallback covers both
    // cases.
    return found && *found ? *found : fallback;
}

// The template for a key. In the sales popup, that popup's own template for the key comes first.
TemplatePtr TemplateFor(ShopItemFactoryContext context, const TemplatesByKey& templates, const std::string& key, TemplatePtr fallback) {
    // The plain result serves as the fallback of the popup's lookup. In the sales popup the key
    // "Gold" is tried as "Gold_salesPopup", then as "Gold", and then the fallback is used;
    // elsewhere the first step is left out.
    const TemplatePtr plain = TemplateOr(templates, key, std::move(fallback));
    return context.IsSpecialOfferShopPopup ? TemplateOr(templates, key + k_salesPopupSuffix, plain) : plain;
}

// Makes an object from a template. None without a template or a place for it, and for a template of another kind.
template <class Mono>
engine::Maybe<Mono> TryInstantiate(const TemplatePtr& original, engine::Maybe<engine::SceneObject> parent) {
    if (!original || !parent) return {};
    engine::SceneObject& object = parent->GetStage().Create(*original, parent.Get());
    const engine::Maybe<Mono> mono = object.Find<Mono>();
    // The object is already in the scene under its parent, so one of the wrong kind has to be
    // destroyed here or it would stay there with nobody holding it.
    if (!mono) object.DestroyNow();
    return mono;
}

// An empty marquee key hides the marquee, while an empty title key leaves the title as the
// template has it.
void ShowTexts(BundleMono& card, const Bundle& bundle) {
    card.SetMarqueeVisible(!bundle.marqueeKey.empty());
    if (!bundle.marqueeKey.empty()) card.SetMarqueeTextKey(bundle.marqueeKey);
    if (!bundle.bundleTitleKey.empty()) card.SetTitleTextKey(bundle.bundleTitleKey);
}

}  // namespace

engine::Maybe<IShopItemFactory> ShopItemFactory::FactoryOf(const ShopItem& item) const {
    // The item is passed by reference, so typeid gives its actual class. A class derived from a
    // registered one isn't found through its base and needs an entry of its own.
    const auto* const found = m_shopItemFactories.Find(typeid(item));
    return found ? found->get() : nullptr;
}

engine::Maybe<ShopItemMono> ShopItemFactory::TryCreateView(const ShopItemPtr& item, engine::SceneObject& parent,
                                                           ShopItemFactoryContext context) {
    const auto factory = FactoryOf(*item);
    return factory ? factory->TryCreateView(item, parent, context) : nullptr;
}

std::unique_ptr<ShopItemController> ShopItemFactory::TryCreateController(const ShopItemPtr& item, engine::SceneObject& parent,
                                                                         ShopItemFactoryContext context) {
    const auto factory = FactoryOf(*item);
    return factory ? factory->TryCreateController(item, parent, context) : nullptr;
}

std::unique_ptr<ShopItemController> BaseShopItemFactory::TryCreateController(const ShopItemPtr& item, engine::SceneObject& parent,
                                                                             ShopItemFactoryContext context) {
    // TryCreateView is virtual, so a derived factory that makes only views gets a plain controller
    // for them from here.
    const auto card = TryCreateView(item, parent, context);
    return card ? std::make_unique<ShopItemController>(*card) : nullptr;
}

void BaseShopItemFactory::FillCard(ShopItemMono& card, const ShopItemPtr& item, const TemplatePtr& defaultPayout,
                                   ShopItemFactoryContext context) const {
    if (card.FIPurchaseButton) {
        card.FIPurchaseButton->ShopItem = item;
        card.FIPurchaseButton->Object().SetName(item->packID);  // tests and autoplay find the button by this name
    }
    const ShopService& shop = *m_services.shopService;
    // An unknown price is written as an empty string and doesn't stop the card from being made.
    // The controller's FillInMissingPrice can write it later.
    card.SetPriceString(shop.TryGetProductPriceString(shop.ProductID(*item)).value_or(""));

    const TemplatePtr picture = TemplateFor(context, m_shopSettingsSO.MainPayoutTemplates, item->mainPayoutPrefab, defaultPayout);
    // The picture is optional: without a template or a container the card goes without it. The
    // quantity is that of the first payout, or 0 for an item that has none.
    if (const auto payout = TryInstantiate<ShopItemPayoutMono>(picture, card.MoneyPayoutContainer.Get()))
        payout->SetCurrencyQuantity(item->FirstPayout() ? item->FirstPayout()->quantity : 0);
}

engine::Maybe<ShopItemMono> ShopCoinPackFactory::TryCreateView(const ShopItemPtr& item, engine::SceneObject& parent,
                                                               ShopItemFactoryContext context) {
    if (item->packType != "CoinPack") return {};
    const ShopItemFactorySettings& settings = m_shopSettingsSO.CoinPackFactorySettings;
    // The sales popup makes no difference to the card's own template here; the context reaches
    // only the main picture, through FillCard.
    const auto card = TryInstantiate<CoinPackMono>(TemplateOr(settings.Styles, item->style, settings.DefaultTemplate), parent);
    if (card) FillCard(*card, item, settings.DefaultPayoutTemplate, context);
    return card;
}

PayoutGroups::PayoutGroups(const engine::List<ShopItemPayout>& payouts) {
    using enum account::InventoryTypeEnum;
    // The order of the tests matters. Pre-game boosts are split by whether they are timed; other
    // timed payouts are then dropped, except the first entry of lives. So three timed line bombs
    // and two timed lives give three unlimited boosts and one lives entry. Untimed lives match no
    // boost type and are kept only if they carry an event item name.
    for (const ShopItemPayout& payout : payouts) {
        const auto isAmong = [&](std::initializer_list<account::InventoryTypeEnum> types) {
            return payout.Type() && std::ranges::count(types, *payout.Type()) > 0;
        };
        if (isAmong({PreGameBoostLineBomb, PreGameBoostAreaBomb, PreGameBoostColourBomb, PreGameBoostTargetBomb})) {
            (payout.timed ? unlimitedPreGameBoosts : discretePreGameBoosts).Add(payout);
        } else if (payout.timed) {
            if (payout.Type() == Lives && unlimitedLives.empty()) unlimitedLives.Add(payout);
        } else if (isAmong({InGameBoostDamageSingle, InGameBoostDamageRow, InGameBoostDamageColumn, InGameBoostShuffle})) {
            inGameBoosts.Add(payout);
        } else if (payout.EventItemName()) {
            eventCurrencies.Add(payout);
        }
    }
}

bool PayoutGroups::IsInSinglePayoutGroup() const {
    // Each non-empty group adds 1. In-game boosts with event currencies give 1, which is true;
    // adding timed lives gives 2, which is false. A bundle with event currencies alone gives 0,
    // which is false too.
    return !inGameBoosts.empty() + !discretePreGameBoosts.empty() + !unlimitedPreGameBoosts.empty() + !unlimitedLives.empty() == 1;
}

engine::Maybe<ShopItemMono> ShopBundleFactory::TryCreateView(const ShopItemPtr& item, engine::SceneObject& parent,
                                                             ShopItemFactoryContext context) {
    // The class is checked as well as the pack type, because CreateCard casts the item to a Bundle
    // reference, and that cast throws for another class.
    if ((item->packType != "Bundle" && item->packType != "SaleBundle") || !dynamic_cast<const Bundle*>(item.get())) return {};
    const std::optional<std::string> saleId = m_services.salesService->TryGetSaleIdWithPackId(item->packID);
    // An item can belong to a sale that has no data for the active segment. The sale's id alone is
    // enough for the popup's style, but the discount needs the data too.
    const bool isInActiveSale = saleId && m_services.salesService->TryGetSaleItemDataForActiveSegment(*saleId);

    const ShopBundleFactorySettings& settings = m_factorySettings;
    // Unlike TemplateFor, this looks up one key. In the popup, a sale item whose suffixed style is
    // missing gets the default template, not its plain style.
    const std::string styleKey = item->style + (saleId && context.IsSpecialOfferShopPopup ? k_salesPopupSuffix : "");
    const TemplatePtr fallback =
        PayoutGroups(item->payouts).IsInSinglePayoutGroup() ? settings.DefaultTemplateSingleGroup : settings.DefaultTemplate;
    const auto card = CreateCard(TemplateOr(settings.Styles, styleKey, fallback), item, parent, context);
    if (!card) return {};

    // CreateCard may have just shown the marquee from the bundle's key, so hiding it has to come
    // after that and before ShowPlayOnDiscount, which can show it again with its own text.
    if (context.IsSpecialOfferShopPopup || isInActiveSale) card->SetMarqueeVisible(false);
    if (auto* const sale = dynamic_cast<SaleBundleMono*>(card.Get()); sale && isInActiveSale) ShowSale(*sale, *saleId);
    if (auto* const playOn = dynamic_cast<PlayOnBundleMono*>(card.Get())) ShowPlayOnDiscount(*playOn, item->packID);
    card->SetShopBackgroundTilePatternImage(m_services.themingService->TryGetImage("ThemingEvent", "shopBackgroundDecalImageRel"));
    return card;
}

std::unique_ptr<ShopItemController> ShopBundleFactory::TryCreateController(const ShopItemPtr& item, engine::SceneObject& parent,
                                                                           ShopItemFactoryContext context) {
    const auto card = TryCreateView(item, parent, context);
    if (!card) return {};
    const shop::SalesService& sales = *m_services.salesService;
    const auto saleId = dynamic_cast<const SaleBundle*>(item.get()) ? sales.TryGetSaleIdWithPackId(item->packID) : std::nullopt;
    // An end time can exist only with a sale id, so the test of endTime below also covers the use
    // of saleId. Without an end time a sale card gets the plain BundleController and no countdown.
    const auto endTime = saleId ? sales.TryGetEndTimeForSale(*saleId) : std::nullopt;
    if (auto* const sale = dynamic_cast<SaleBundleMono*>(card.Get()); sale && endTime)
        return std::make_unique<SaleBundleController>(*sale, *saleId, *endTime, m_services);
    if (auto* const playOn = dynamic_cast<PlayOnBundleMono*>(card.Get()))
        return std::make_unique<PlayOnBundleController>(*playOn, m_services);
    return std::make_unique<BundleController>(*card);
}

engine::Maybe<BundleMono> ShopBundleFactory::CreateCard(const TemplatePtr& original, const ShopItemPtr& item, engine::SceneObject& parent,
                                                        ShopItemFactoryContext context) const {
    const auto card = TryInstantiate<BundleMono>(original, parent);
    if (!card) return {};
    FillCard(*card, item, m_factorySettings.DefaultPayoutTemplate, context);
    CreatePayouts(*card, *item, context);

    // The cast relies on callers having checked that the item is a Bundle.
    ShowTexts(*card, dynamic_cast<const Bundle&>(*item));
    return card;
}

void ShopBundleFactory::ShowSale(SaleBundleMono& card, const std::string& saleId) const {
    const shop::SalesService& sales = *m_services.salesService;
    // The sale's data is used without a check, so call this only when the sale has data for the
    // active segment, as TryCreateView does.
    card.SetDiscountPercentage(sales.TryGetSaleItemDataForActiveSegment(saleId)->SaleItemViewData.DiscountPercentage);
    if (const auto event = sales.TryGetGMCEventForSale(saleId)) card.ConfigureVisualsFromGMCEvent(*event);
}

void ShopBundleFactory::ShowPlayOnDiscount(PlayOnBundleMono& card, const std::string& packID) const {
    const auto offer = m_services.playOnService->TryGetPlayOnItem(packID);
    // No offer, or a discount of 0, leaves the marquee as the earlier steps set it.
    if (!offer || offer->PlayOnItemViewData.DiscountPercentage == 0) return;
    const std::string percentage = std::to_string(offer->PlayOnItemViewData.DiscountPercentage);
    card.SetMarqueeText(m_services.localisationService->GetLocalisedTextWithSingleParamFromKey("Info[PercentageDiscount]", percentage));
    card.SetMarqueeVisible(true);
}

void ShopBundleFactory::CreatePayouts(BundleMono& card, const ShopItem& item, ShopItemFactoryContext context) const {
    const PayoutGroups groups(item.payouts);
    std::size_t index = 0;
    const auto inset = [&](const TemplatePtr& defaultInset, const std::string& style) {
        const auto& containers = card.PayoutsContainers;
        const bool hasOneForAll = card.PayoutsContainer || containers.empty();
        // With a list of containers, groups take them in turn and those beyond the end share the
        // last: with two containers, index 0 gets the first and indexes 1, 2 and 3 get the second.
        // If the card has neither a single container nor a list, the reference is empty and no
        // inset is made.
        const auto& container = hasOneForAll ? card.PayoutsContainer : containers[std::min(index, containers.size() - 1)];
        return CreateBundleInset(defaultInset, style, container.Get(), context);
    };
    const auto placeIndexed = [&](const engine::List<ShopItemPayout>& group) {
        if (group.empty()) return;
        LayOutGroup(card, group, inset(m_factorySettings.DefaultBundleInsetTemplate, item.style));
        // The index moves on only for a group that is placed, so an empty group leaves no unused
        // container between two others.
        ++index;
    };

    placeIndexed(groups.inGameBoosts);
    placeIndexed(groups.discretePreGameBoosts);
    // Too large a group is left out before its inset is made, since LayOutGroup would find no
    // layout for it and the inset would stay empty. With three templates, three currencies are
    // shown and four are not.
    if (!groups.eventCurrencies.empty() && groups.eventCurrencies.size() <= m_factorySettings.BundlePayoutTemplates.size()) {
        const auto* const tokens = dynamic_cast<EventCurrencyTokensBundleMono*>(&card);
        // Tokens go straight into the card's own container if it has one. Otherwise they get an
        // inset at the current index without advancing it, so unlimited boosts that follow use the
        // same container.
        LayOutGroup(card, groups.eventCurrencies,
                    tokens && tokens->TokensContainer ? tokens->TokensContainer.Get()
                                                      : inset(m_factorySettings.DefaultBundleInsetTemplate, item.style));
    }
    placeIndexed(groups.unlimitedPreGameBoosts);
    if (!groups.unlimitedLives.empty()) {
        const auto* const starter = dynamic_cast<StarterBundleMono*>(&card);
        LayOutGroup(card, groups.unlimitedLives,
                    starter && starter->LivesContainer
                        ? starter->LivesContainer.Get()
                        : inset(m_factorySettings.DefaultInfiniteLivesBundleInsetTemplate, item.style + "Lives"));
    }
}

engine::Maybe<engine::SceneObject> ShopBundleFactory::CreateBundleInset(const TemplatePtr& defaultInset, const std::string& style,
                                                                        engine::Maybe<engine::SceneObject> container,
                                                                        ShopItemFactoryContext context) const {
    const auto inset =
        TryInstantiate<BundleInsetMono>(TemplateFor(context, m_factorySettings.BundleInsetStyles, style, defaultInset), container);
    // This check also covers a missing container, as TryInstantiate makes nothing without a
    // parent. The container is switched on only once it has something to show.
    if (!inset) return {};
    container->SetActive(true);
    return inset->PayoutsParent.Get();
}

void ShopBundleFactory::LayOutGroup(const BundleMono& card, const engine::List<ShopItemPayout>& group,
                                    engine::Maybe<engine::SceneObject> parent) const {
    // The group must not be empty, and its payouts must be all timed or all untimed, because the
    // first one decides for the rest. PayoutGroups and the checks in CreatePayouts see to both.
    const bool unlimited = group.front().timed;
    const auto& layouts = unlimited ? m_factorySettings.BundlePayoutUnlimitedTemplates : m_factorySettings.BundlePayoutTemplates;
    const auto& overrides = unlimited ? card.BundlePayoutUnlimitedTemplateOverrides : card.BundlePayoutTemplateOverrides;
    // Layouts are ordered by group size, starting at one: a group of three uses the entry at index
    // 2. The card's override at that index wins if it is set, but the size is still limited by the
    // number of standard layouts.
    const std::size_t place = group.size() - 1;
    if (place >= layouts.size()) return;
    const auto layout =
        TryInstantiate<PayoutMono>(place < overrides.size() && overrides[place] ? overrides[place] : layouts[place], parent);
    if (!layout) return;

    // Stops at the shorter of the two, so a layout with fewer containers than payouts shows just
    // the first ones.
    for (std::size_t i = 0; i < std::min(group.size(), layout->PayoutContainers.size()); ++i) {
        layout->PayoutContainers[i]->SetActive(true);
        PopulatePayout(m_services.shopService->ShopItemToItemBaseConverter().Convert(group[i]), unlimited, *layout->PayoutContainers[i]);
    }
    // One time stands for the whole group: the first payout's quantity, read as seconds. A
    // quantity of 1800 is shown as half an hour, even if a later payout in the group differs.
    if (auto* const timed = dynamic_cast<PayoutUnlimitedMono*>(layout.Get()); timed && unlimited) {
        timed->SetUnlimitedTimeText(m_services.localisationService->LocaliseTimeSpan(
            engine::TimeSpan::Seconds(group.front().quantity), presentation::GameLocalisationService::GameTimeFormatType::Custom));
    }
}

void ShopBundleFactory::PopulatePayout(const inventory::ItemPtr& payout, bool unlimited, engine::SceneObject& parent) const {
    const auto icon = TryInstantiate<rewards::RewardUIElementMono>(m_factorySettings.RewardUIElementTemplate, parent);
    if (!icon) return;
    if (!unlimited) icon->SetStyleOverride(rewards::RewardUIElementStyle::Regular);
    rewards::RewardUIElementFactory::CreateView(payout, icon, m_inventoryAtlas.GetSpriteForItem(*payout),
                                                presentation::GameLocalisationService::GameTimeFormatType::Custom);
}

engine::Maybe<ShopItemMono> ShopBundleWithPromoPlayExtraFactory::TryCreateView(const ShopItemPtr& item, engine::SceneObject& parent,
                                                                               ShopItemFactoryContext context) {
    const auto* const bundle = dynamic_cast<const BundleShopItemWithPromoPlayExtra*>(item.get());
    if (item->packType != "Bundle" || !bundle) return {};
    const ShopBundleFactorySettings& settings = m_factorySettings;
    // The fallbacks run from the style with the suffix, through the variant that suits the payout
    // groups, to the ordinary default template. TryCreateController is inherited and calls this
    // override, so these cards get their controllers in the same way as other bundles.
    const TemplatePtr variant = PayoutGroups(item->payouts).IsInSinglePayoutGroup() ? settings.DefaultTemplatePromoPlayVariantSingleGroup
                                                                                    : settings.DefaultTemplatePromoPlayVariant;
    const auto card = CreateCard(TemplateOr(settings.Styles, item->style + k_promoPlaySuffix, variant ? variant : settings.DefaultTemplate),
                                 item, parent, context);

    if (card) BindBundleToView(*card, *bundle);
    return card;
}

void ShopBundleWithPromoPlayExtraFactory::BindBundleToView(BundleMono& card, const BundleShopItemWithPromoPlayExtra& bundle) const {
    const ShopService& shop = *m_services.shopService;
    // Price and texts are written here as well as in CreateCard, so that this method can also be
    // used by itself on a card that already exists.
    card.SetPriceString(shop.TryGetProductPriceString(shop.ProductID(bundle)).value_or(""));
    ShowTexts(card, bundle);

    auto* const withTickets = dynamic_cast<BundleSweepStakesVariantMono*>(&card);
    const std::optional<int> tickets = bundle.TryGetNumberOfTokens();
    // Both a card with room for tickets and a number of tickets are needed; otherwise the card
    // stays an ordinary bundle card.
    if (!withTickets || !tickets) return;
    const presentation::GameLocalisationService& texts = *m_services.localisationService;
    std::array labels{texts.GetLocalisedTextFromKey("Label[IAPBonusTicket1]"), texts.GetLocalisedTextFromKey("Label[IAPBonusTicket2]"),
                      texts.GetLocalisedTextFromKey("Label[IAPBonusTicket3]")};
    if (const auto theme =
            sweepstakes::ThemeOf(m_services.sweepStakeService->SweepStakesEventProvider().TryGetActiveCachedCompositeEvent())) {
        // The theme's first label decides for all three, so they are replaced together and a
        // theme's wording isn't mixed with the default one.
        if (!theme->PPBonusTickets1().empty()) labels = {theme->PPBonusTickets1(), theme->PPBonusTickets2(), theme->PPBonusTickets3()};
        withTickets->SetGlyphs(theme->TryGetRewardGlyphsImage());
    }
    // The number goes in last, so it is filled into whichever first label was chosen, the default
    // or the theme's. With 5 tickets, the first label receives "5" and the other two stay as they
    // are.
    labels[0] = texts.GetLocalisedTextWithSingleParamFromText(labels[0], std::to_string(*tickets));
    withTickets->SetSweepStakeTicketExtensionLabels(labels);
}

}  // namespace shop
