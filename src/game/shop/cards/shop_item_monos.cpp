/*
 * Fills in the cards of the shop: prices, titles, pictures, discount badges and payout numbers are
 * written onto parts that the templates supply. Each class hands its parts by name to Describe,
 * and the setters then work on whatever was bound. An offer's own look comes in through
 * ConfigureVisualsFromGMCEvent, which passes pictures and texts to the TryReskin helpers, and a
 * derived card adds its own parts after its base has run. A press on the price button leaves the
 * card as a message that carries the shop item.
 */
#include "game/shop/cards/shop_item_monos.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "kit/foundation/texts/localised_text_label.h"

namespace shop {

// ShopItemMono and TimedBundleMono have no entry here; they serve as bases of the cards that do.
static const engine::Registered<FIPurchaseButton> s_purchaseButton;
static const engine::Registered<CoinPackMono> s_coinPack;
static const engine::Registered<BundleMono> s_bundle;
static const engine::Registered<PlayOnBundleMono> s_playOnBundle;
static const engine::Registered<SaleBundleMono> s_saleBundle;
static const engine::Registered<StarterBundleMono> s_starterBundle;
static const engine::Registered<EventCurrencyTokensBundleMono> s_eventCurrencyTokensBundle;
static const engine::Registered<MinigameDigTokensBundleMono> s_minigameDigTokensBundle;
static const engine::Registered<BundleSweepStakesVariantMono> s_sweepStakesBundle;
static const engine::Registered<BundleInsetMono> s_bundleInset;
static const engine::Registered<PayoutMono> s_payout;
static const engine::Registered<PayoutUnlimitedMono> s_payoutUnlimited;
static const engine::Registered<ShopItemPayoutMono> s_shopItemPayout;

void SetActiveIfPresent(const engine::Ref<engine::SceneObject>& object, bool isActive) {
    if (object) object->SetActive(isActive);
}

// True means that both image and picture were there, so callers use the image after it without
// another test.
bool TryReskin(const engine::Ref<engine::Image>& image, std::shared_ptr<engine::Sprite> sprite) {
    if (!image || !sprite) return false;
    const std::shared_ptr<engine::Sprite>& present = image->GetSprite();
    // The border comes from the picture being replaced, not from the new one, so it has to be read
    // before SetSprite. A new picture without a border of its own thus still stretches at the
    // template's edges.
    image->SetSprite(present && present->HasBorder() ? engine::Sprite::WithBorder(sprite, present->Border()) : sprite);
    // Only the alpha survives: a colour of (0.2, 0.5, 1, 0.6) becomes (1, 1, 1, 0.6), so a
    // half-faded image stays as faded as it was.
    image->SetColour({1, 1, 1, image->GetColour().a});  // without the template's tint, which was for a white shape
    return true;
}

// Without a picture the object is left as it is, not switched off, so a place that should start
// out empty must be inactive in the template.
void ShowPicture(const engine::Ref<engine::Image>& image, std::shared_ptr<engine::Sprite> sprite) {
    if (TryReskin(image, std::move(sprite))) image->Object().SetActive(true);
}

// No value leaves the label alone, while an empty string is a value and blanks it.
void TryReskin(const engine::Ref<foundation::LocalisedTextLabel>& label, const std::optional<std::string>& text) {
    if (!label || !text) return;
    // The key is dropped first, because the text that follows is literal and belongs to no key.
    label->SetLocalisedKey({});
    label->SetText(*text);
}

// The message copies the item pointer at the moment of the press, so giving the button another
// ShopItem later does not change a message already sent.
void FIPurchaseButton::OnPressed() { SendMessage(std::make_shared<FIPurchaseButtonMessage>(*this)); }

// No flag is kept: the label's own text is the record of the price, so a card without a price
// label answers false whatever was set.
bool ShopItemMono::HasPrice() const { return m_priceLabel && !m_priceLabel->Text().empty(); }

void ShopItemMono::SetPriceString(const std::string& text) {
    if (m_priceLabel) m_priceLabel->SetText(text);
    using enum framework::FlowInputState;
    // Goes by the text and not by the label, so the button also works on a card that shows no
    // price. An empty text greys it, and "1.99" makes it pressable. Within this class the name
    // means the field, which hides the type of the same name.
    if (FIPurchaseButton) FIPurchaseButton->SetLocalState(text.empty() ? Grey : Interactive);
}

// The quoted names are separate from the C++ names, as PriceLabel and m_priceLabel show. Renaming
// a field leaves the name given to Fields as it was.
void ShopItemMono::Describe(engine::Fields& f) {
    f("PriceLabel", m_priceLabel)("MoneyPayoutContainer", MoneyPayoutContainer)("FIPurchaseButton", FIPurchaseButton);
}

// Writes to the same label as the event's title text, so the order of the two calls decides which
// title stays.
void BundleMono::SetTitleTextKey(const std::string& key) {
    if (m_bundleTitleLabel) m_bundleTitleLabel->LocaliseWithKey(key);
}

void BundleMono::SetMarqueeTextKey(const std::string& key) {
    if (m_marqueeLabel) m_marqueeLabel->LocaliseWithKey(key);
}

void BundleMono::SetShopBackgroundTilePatternImage(std::shared_ptr<engine::Sprite> sprite) {
    ShowPicture(m_shopBackgroundTilePatternImage, std::move(sprite));
}

// Each picture or text is looked up by itself. What the event lacks keeps the template's look, so
// an event may change just one part of a card.
void BundleMono::ConfigureVisualsFromGMCEvent(const events::IDynamicOfferEvent& event) {
    using enum events::IDynamicOfferEvent::Picture;
    using Text = events::IDynamicOfferEvent::Text;
    TryReskin(m_frameImage, event.TryGetImage(CardFrame));
    TryReskin(m_titlePanelImage, event.TryGetImage(CardTitlePanel));
    // Text:: has to be written out, since a bare CardTitle is the picture that the using enum
    // brings in.
    TryReskin(m_bundleTitleLabel, event.TryGetText(Text::CardTitle));
    // A title picture takes the place of both the panel and the written title. If the event brings
    // a text too, it has been written just above but is hidden here.
    if (TryReskin(m_titleImage, event.TryGetImage(CardTitle))) {
        m_titleImage->Object().SetActive(true);
        if (m_titlePanelImage) m_titlePanelImage->Object().SetActive(false);
        if (m_bundleTitleLabel) m_bundleTitleLabel->Object().SetActive(false);
    }
    TryReskin(m_purchaseButtonPanelImage, event.TryGetImage(CardPurchaseButton));
    if (TryReskin(m_shopBackgroundImage, event.TryGetImage(CardBackground))) m_shopBackgroundImage->Object().SetActive(true);
    TryReskin(m_marqueeImage, event.TryGetImage(CardMarquee));
    // The marquee is switched on by a text alone. A marquee picture without a text changes the
    // image but not whether it is seen.
    if (const auto text = event.TryGetText(Text::CardMarquee)) {
        SetMarqueeText(*text);
        SetMarqueeVisible(true);
    }
}

void BundleMono::Describe(engine::Fields& f) {
    // The base comes first and must be called by hand. Without it the price label and the purchase
    // button would stay unbound on bundle cards.
    ShopItemMono::Describe(f);
    f("FrameImage", m_frameImage)("TitlePanelImage", m_titlePanelImage)("BundleTitleLabel", m_bundleTitleLabel)("TitleImage", m_titleImage);
    f("BundleMarquee", m_bundleMarquee)("MarqueeImage", m_marqueeImage)("MarqueeLabel", m_marqueeLabel);
    f("PayoutsContainer", PayoutsContainer)("PayoutsContainers", PayoutsContainers);
    f("BundlePayoutTemplateOverrides", BundlePayoutTemplateOverrides);
    f("BundlePayoutUnlimitedTemplateOverrides", BundlePayoutUnlimitedTemplateOverrides);
    f("PurchaseButtonPanelImage", m_purchaseButtonPanelImage)("ShopBackgroundImage", m_shopBackgroundImage);
    f("ShopBackgroundTilePatternImage", m_shopBackgroundTilePatternImage);
}

void TimedBundleMono::Describe(engine::Fields& f) {
    BundleMono::Describe(f);
    f("TimerLabel", TimerLabel)("TimerParent", TimerParent);
}

// For 30 the label gets 30 and the badge shows; for 0 the label gets 0 and the badge is hidden.
// The label is looked for apart from its container, so either may be missing.
void SaleBundleMono::SetDiscountPercentage(int percentage) {
    if (m_discountPercentageLabel) m_discountPercentageLabel->Localise({percentage});
    SetActiveIfPresent(m_discountPercentageContainer, percentage != 0);
}

void SaleBundleMono::ConfigureVisualsFromGMCEvent(const events::IDynamicOfferEvent& event) {
    using enum events::IDynamicOfferEvent::Picture;
    // TimedBundleMono has no version of its own, so this runs the one in BundleMono. The qualified
    // name keeps the call from coming back to this override.
    TimedBundleMono::ConfigureVisualsFromGMCEvent(event);
    if (TryReskin(m_shopMrParcelloImage, event.TryGetImage(CardMascot))) m_shopMrParcelloImage->Object().SetActive(true);
    // Unlike the picture above, this one only changes its look. Whether the timer's panel is seen
    // is not decided here.
    TryReskin(m_timerPanelImage, event.TryGetImage(CardTimerPanel));
}

void SaleBundleMono::Describe(engine::Fields& f) {
    TimedBundleMono::Describe(f);
    f("DiscountPercentageContainer", m_discountPercentageContainer)("DiscountPercentageLabel", m_discountPercentageLabel);
    f("TimerPanelImage", m_timerPanelImage)("LivesContainer", LivesContainer)("ShopMrParcelloImage", m_shopMrParcelloImage);
}

void EventCurrencyTokensBundleMono::Describe(engine::Fields& f) {
    // Each level calls the one above it, so the names arrive from ShopItemMono down to this class.
    SaleBundleMono::Describe(f);
    f("TokensContainer", TokensContainer);
}

void BundleSweepStakesVariantMono::SetSweepStakeTicketExtensionLabels(const std::array<std::string, 3>& texts) {
    const auto& labels = m_sweepStakesExtraItemLabels;
    // The texts are written before the test for missing parts, so a card that lacks one still
    // shows the others, in the template's order.
    for (std::size_t i = 0; i < texts.size(); ++i) TryReskin(labels[i], texts[i]);
    if (!labels[0] || !labels[1] || !labels[2] || !m_glyphImage) return;
    // The three labels and the picture are one sentence, which Arabic begins on the right.
    const bool isRightToLeft = labels[1]->IsRightToLeft();
    int place = 0;
    // Left to right, the parts take places 0, 1, 2 and 3: first label, picture, second label,
    // third label. Right to left, each part goes to place 0 and pushes the earlier ones along,
    // which ends as third, second, picture, first. This relies on the four having the same parent.
    for (engine::Graphic* part :
         std::initializer_list<engine::Graphic*>{labels[0].Get(), m_glyphImage.Get(), labels[1].Get(), labels[2].Get()})
        part->Object().SetSiblingIndex(isRightToLeft ? 0 : place++);
}

void BundleSweepStakesVariantMono::Describe(engine::Fields& f) {
    BundleMono::Describe(f);
    f("SweepStakesExtraItemLabel1", m_sweepStakesExtraItemLabels[0])("SweepStakesExtraItemLabel2", m_sweepStakesExtraItemLabels[1]);
    f("SweepStakesExtraItemLabel3", m_sweepStakesExtraItemLabels[2])("GlyphImage", m_glyphImage);
}

void BundleInsetMono::Describe(engine::Fields& f) { f("PayoutsParent", PayoutsParent); }

void PayoutMono::Describe(engine::Fields& f) { f("PayoutContainers", PayoutContainers); }

void PayoutUnlimitedMono::SetUnlimitedTimeText(const std::string& text) {
    if (m_unlimitedTimeLabel) m_unlimitedTimeLabel->SetText(text);
}

void PayoutUnlimitedMono::Describe(engine::Fields& f) {
    PayoutMono::Describe(f);
    f("UnlimitedTimeLabel", m_unlimitedTimeLabel);
}

void ShopItemPayoutMono::SetCurrencyQuantity(int quantity) {
    // The number is written as plain digits, so 1500 becomes "1500" with no separator.
    if (m_quantityLabel) m_quantityLabel->SetText(std::to_string(quantity));
}

void ShopItemPayoutMono::Describe(engine::Fields& f) { f("MoneyImage", m_moneyImage)("QuantityLabel", m_quantityLabel); }

}  // namespace shop
