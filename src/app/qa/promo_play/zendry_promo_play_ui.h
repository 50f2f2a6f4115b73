#pragma once

#include "engine/base/life.h"
#include "engine/scene/component.h"
#include "services/promo_play/request_result.h"
#include "services/promo_play/sign_in/zendry_sign_in_context.h"

namespace engine {
class Label;
class Template;
class TextField;
}  // namespace engine

namespace promo_play {
class PromotionalPlayService;
class ZendryAuthenticator;
}  // namespace promo_play

namespace qa {

// Lets testers sign in with the partner and call each of its operations for any event. It has clients of its own, and leaves the
// game's alone. Every answer is a line, shown and logged.
class ZENDRYPromoPlayUI : public engine::Component {
public:
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    promo_play::ZendrySignInContext& CreateSignInContext(const foundation::BuildData& build);

    void OnAuthFBPressed() { OnAuthPressed(promo_play::ZendryIdentityProvider::Facebook); }
    void OnAuthSIWAPressed() { OnAuthPressed(promo_play::ZendryIdentityProvider::SignInWithApple); }
    engine::Task<> OnAuthPressed(promo_play::ZendryIdentityProvider identityProvider);
    // Signs in on the partner's own page, in a popup.
    engine::Task<> OnAuthInPopupPressed();
    void ReportAccount();
    void OnOtherException(const std::string& message);
    void OnAccessTokenRequestException(const std::string& error, const std::string& description);
    void OnAuthCodeRequestException(const std::string& error, const std::string& description);

    engine::Task<> OnGetActiveEvent();
    void OnGetEventInfo();
    void OnGetEntryTokenBalance();
    void OnGetAmoeStatus();
    void OnAmoeRequest();
    void OnRedeemableSetsRequest();
    void OnPromotionalBundleRequest();
    engine::Task<> OnRedemptionRequest();
    engine::Task<> OnStartPromotionalPlay();
    void OnGetPurchaseRestrictions();
    engine::Task<> OnDocumentApproval();
    engine::Task<> OnUpdateEmailAddress();
    void OnGetTnvIds();
    void OnGetResponseBodies();

    // The service, for the event that the tester has typed.
    promo_play::PromotionalPlayService& ForEvent();
    // Shows an answer as "OPERATION: result = Success, VALUE = …".
    template <class Value>
    engine::Task<> Report(std::string operation, std::string value, engine::Task<promo_play::Answer<Value>> request);
    void Respond(const std::string& line);

    engine::Ref<engine::TextField> m_eventId, m_entryMethod, m_prizeId, m_documents, m_email;
    engine::Ref<engine::Label> m_responseText;
    engine::Shared<engine::Template> m_cardTemplate, m_signInPopupTemplate;
    engine::Ref<engine::SceneObject> m_cardUiParent;

    engine::Life m_life;  // owns the clients
    engine::Ref<promo_play::ZendryTokenManager> m_tokens;
    engine::Maybe<promo_play::ZendrySignInContext> m_signIn;
    engine::Ref<promo_play::ZendryAuthenticator> m_authenticator;
    engine::Ref<promo_play::PromotionalPlayService> m_promotionalPlayService;
};

}  // namespace qa
