/*
 * Tells the player why a request to the partner failed. The factory picks the popup: a network
 * error gets the one for no connection, any other result the failure screen. That screen passes
 * the result to its view, which looks up texts by the result's name just before it is presented,
 * so the result has to be there by then.
 */
#include "game/sweepstakes/redemption/end_point_failure.h"

#include <cctype>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/framework/no_internet_connection_popup.h"
#include "game/shop/buying/purchase_popups.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/texts/game_localisation_service.h"

namespace sweepstakes {

class FMEndPointFailure : public shop::FMShopScreen {
public:
    engine::Ref<foundation::LocalisedTextLabel> TitleLabel, BodyLabel;

    void Describe(engine::Fields& f) override {
        FMShopScreen::Describe(f);
        f("TitleLabel", TitleLabel)("BodyLabel", BodyLabel);
    }

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

static const engine::Registered<FMEndPointFailure> s_endPointFailure;

// A result's number and name, such as "27 (Failed Geo Blocked)".
static std::string NumberAndName(promo_play::RequestResult result) {
    std::string words;
    for (const char letter : engine::EnumName(result)) {
        // Puts a blank before each capital but the first: "FailedGeoBlocked" becomes "Failed Geo
        // Blocked".
        if (std::isupper(letter) && !words.empty()) words += ' ';
        words += letter;
    }
    return std::to_string(static_cast<int>(result)) + " (" + words + ")";
}

class FVEndPointFailure : public framework::FVAnimatedArbitratedUI<FMEndPointFailure, framework::CommonSceneServices> {
public:
    static constexpr const char* k_fallbackTitleLocaKey = "Title[Sweepstake_GenericFail]";
    static constexpr const char* k_fallbackBodyLocaKey = "Info[Sweepstake_GenericFail_Body]";

    explicit FVEndPointFailure(FMEndPointFailure& mono) : FVAnimatedArbitratedUI(mono), m_failureMono(mono) {}

    // Only keeps the result; the texts are looked up when presenting starts.
    void SetRequestResult(promo_play::RequestResult result) { m_requestResult = result; }

protected:
    void StateEntry_Presenting() override {
        const presentation::GameLocalisationService& texts = *m_services->localisationService;
        // Left without its closing bracket, as the two keys end differently. FailedGeoBlocked
        // gives "Title[Sweepstake_FailedGeoBlocked]" and "Info[Sweepstake_FailedGeoBlocked_Body]".
        // Renaming a result therefore changes its keys, and the general texts would appear until
        // the language data follows.
        const std::string subject = "[Sweepstake_" + engine::EnumName(m_requestResult);
        const std::string body = texts.GetLocalisedTextFromKey("Info" + subject + "_Body]", k_fallbackBodyLocaKey);
        m_failureMono.TitleLabel->SetText(texts.GetLocalisedTextFromKey("Title" + subject + "]", k_fallbackTitleLocaKey));
        // The number and name are filled into the general body as well, so a result without its
        // own text can still be told apart.
        m_failureMono.BodyLabel->SetText(texts.GetLocalisedTextWithSingleParamFromText(body, NumberAndName(m_requestResult)));
        // Comes last, so that both labels are set before the popup starts to appear.
        FVAnimatedArbitratedUI::StateEntry_Presenting();
    }

private:
    FMEndPointFailure& m_failureMono;
    promo_play::RequestResult m_requestResult{};
};

// Stands below the view's class, which has to be complete to be made here.
std::unique_ptr<framework::FlowView> FMEndPointFailure::CreateFlowView() { return std::make_unique<FVEndPointFailure>(*this); }

// Both kinds are made through the services' life, and the caller gets a reference to put on its
// stack, as FSRedemptionInteraction does with Swap.
framework::FlowState& EndPointFailureFlowStateFactory::Create(framework::CommonSceneServices& services,
                                                              promo_play::RequestResult requestResult) {
    if (requestResult == promo_play::RequestResult::FailedNetworkError) {
        return services.life->New<presentation::FSNoInternetConnectionPopup>(services);
    }
    return services.life->New<FSEndPointFailure>(services, requestResult);
}

FSEndPointFailure::FSEndPointFailure(framework::CommonSceneServices& services, promo_play::RequestResult requestResult)
    : Screen(services), m_requestResult(requestResult) {}

void FSEndPointFailure::OnViewProvided() {
    FSServicedBase::OnViewProvided();
    // The constructor has no view yet, so the result is kept in the state and handed over here,
    // ahead of presenting.
    View()->SetRequestResult(m_requestResult);
}

}  // namespace sweepstakes
