#include "game/world_ui/menus/settings/world_settings_screen.h"

#include "engine/app/engine.h"
#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/input/input.h"
#include "engine/ui/layout.h"
#include "game/compliance/game_geo_location_info_service.h"
#include "game/compliance/gdpr_service.h"
#include "game/hud/notification_permission_popup.h"
#include "game/hud/world_hud_utils.h"
#include "game/presentation/setting_toggles.h"
#include "game/support/support_service.h"
#include "game/sweepstakes/event/event_provider.h"
#include "game/sweepstakes/game_promotional_play_service.h"
#include "game/sweepstakes/gates/availability_controller.h"
#include "game/sweepstakes/gates/terms_controller.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "game/world_ui/menus/account/sign_in_popups.h"
#include "game/world_ui/menus/account/sign_out_popup.h"
#include "game/world_ui/menus/settings/notification_settings_popups.h"
#include "game/world_ui/menus/settings/privacy_popups.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/flow/hyperlink_text_button.h"
#include "kit/framework/widgets/toggles.h"
#include "kit/haptics/game_haptics_service.h"
#include "kit/presentation/audio/game_audio_service.h"
#include "kit/presentation/hud_widgets/unread_message_badge.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/game_account_service.h"
#include "rules/config/game_version_service.h"
#include "rules/experiments/game_experiments_service.h"
#include "rules/social/game_social_service.h"

namespace world_ui {

namespace {

const engine::Registered<FMWorldSettingsScreen> s_worldSettingsScreen;

constexpr const char* k_partnerIdLink = "ZENDRYPlayerID";
constexpr const char* k_promoPlayEventLink = "promoPlayEventID";
constexpr const char* k_geoLocationLink = "geoLocation";

bool AreSweepstakesAvailable(const world::WorldSceneServices& services) {
    return services.sweepStakeService->SweepStakeAvailabilityController().Available();
}

std::string PromoPlayTermsCaption(const world::WorldSceneServices& services, const sweepstakes::SweepStakeCompositeEvent& event) {
    const auto texts = event.TryGetComponentProxy();
    if (texts && !texts->PPTermsButton().empty()) return texts->PPTermsButton();
    foundation::LogUtils::WarningLog("Couldn't get GMC Event for promo play event name");
    return services.localisationService->GetLocalisedTextWithSingleParamFromKey("Prompt[PromoPlayTermsAndConditions]", "Promo Play");
}

// The partner's id, event or country that a link in the screen's text stands for; none while that isn't known.
std::optional<std::string> PartnerInfo(const world::WorldSceneServices& services, std::string_view link) {
    if (link == k_partnerIdLink) return services.gameSocialService->ZendryTokenStore().TryGetAccountId();
    if (link == k_promoPlayEventLink && AreSweepstakesAvailable(services))
        return services.sweepStakeService->PromotionalPlayService().CurrentZENDRYEventIdentifier();
    const auto& geo = services.geoLocationInfoService->Info();
    if (link == k_geoLocationLink && geo) return geo->country;
    return std::nullopt;
}

}  // namespace

void FMWorldSettingsScreen::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("ToggleMusic", ToggleMusic)("ToggleSFX", ToggleSFX)("ToggleHaptics", ToggleHaptics)("ToggleNotifications", ToggleNotifications);
    f("ToggleLayoutGroup", ToggleLayoutGroup)("UnreadMessageBadge", UnreadMessageBadge);
    f("GMIDLabel", GMIDLabel)("VersionLabel", VersionLabel)("ExperimentLabel", ExperimentLabel)("ZENDRYInfoLabel", ZENDRYInfoLabel);
    f("SaveButton", SaveButton)("SocialSignInInfoPanel", SocialSignInInfoPanel)("SocialSignInFBIcon", SocialSignInFBIcon);
    f("SocialSignInAppleIcon", SocialSignInAppleIcon)("SocialSignInGoogleIcon", SocialSignInGoogleIcon);
    f("MemoryWidget", MemoryWidget)("PromoPlayTermsButton", PromoPlayTermsButton)("PromoPlayTermsButtonText", PromoPlayTermsButtonText);
}

void FMWorldSettingsScreen::EnablePromoPlayTermsButton(const std::string& text) const {
    if (PromoPlayTermsButton) PromoPlayTermsButton->SetActive(true);
    if (PromoPlayTermsButtonText) PromoPlayTermsButtonText->SetText(text);
}

void FMWorldSettingsScreen::DisablePromoPlayTermsButton() const {
    if (PromoPlayTermsButton) PromoPlayTermsButton->SetActive(false);
}

std::unique_ptr<framework::FlowView> FMWorldSettingsScreen::CreateFlowView() { return std::make_unique<FVWorldSettingsScreen>(*this); }

std::string FSWorldSettingsScreen::TabToFocus(std::string_view) const { return hud::WorldHUDUtils::k_settingsBtn; }

void FSWorldSettingsScreen::OnSocialLinkSuccessPopupDismissed(bool wasFullSignIn) {
    View()->RefreshSignIn();
    m_shouldReloadWorld = wasFullSignIn;
}

void FSWorldSettingsScreen::OnViewProvided() {
    View()->SetSharedUIDismissType(framework::SharedUIDismissType::DismissOnExit);
    SetUpPromoPlayTerms();
    FSMenu::OnViewProvided();
}

void FSWorldSettingsScreen::SetUpPromoPlayTerms() {
    Mono().DisablePromoPlayTermsButton();
    if (!AreSweepstakesAvailable(m_services)) return;
    const auto event = m_services.sweepStakeService->SweepStakesEventProvider().TryGetActiveCachedCompositeEvent();
    if (!event) return foundation::LogUtils::WarningLog("Couldn't get cached event for promo play");
    const auto document = m_services.sweepStakeService->SweepStakeTermsController().CachedLeadDocument();
    if (!document) return foundation::LogUtils::WarningLog("Couldn't get lead terms document for promo play");
    m_promoPlayTermsURL = document->documentUrl;
    Mono().EnablePromoPlayTermsButton(PromoPlayTermsCaption(m_services, *event));
}

// Once the world is to be reloaded, this screen stays until the scene ends: the board below would show what is due, and nobody
// would see it.
void FSWorldSettingsScreen::StateUpdate_Active() {
    if (m_shouldReloadWorld) {
        LoadWorldScene();
    } else {
        FSMenu::StateUpdate_Active();
    }
}

bool FSWorldSettingsScreen::Handle(const std::string& text, const IFlowMessage& message) {
    if (const auto* const link = dynamic_cast<const framework::FIHyperlinkTextButtonMessage*>(&message)) {
        const auto info = PartnerInfo(m_services, link->LinkID());
        if (info) CopyToClipboard(*info);
        return info.has_value();
    }
    if (text == "Home" || text == "Close") {
        View()->SetSharedUIDismissType(framework::SharedUIDismissType::DismissOnEntry);
        Stack()->Pop();
    } else if (text == "Save") {
        OpenAccount();
    } else if (text == "Support") {
        OpenSupport();
    } else if (text == "GM_ID") {
        CopyToClipboard(m_services.gameSocialService->GameManagerID());
    } else if (text == "ToggleNotifications") {
        Stack()->Push(NotificationsPopup());
    } else if (text == "PromoPlayTermsAndConditions" && !engine::Trim(m_promoPlayTermsURL).empty()) {
        m_services.gdprService->OpenUrl(m_promoPlayTermsURL);
    } else if (text == "TermsAndPrivacy") {
        Stack()->Push(NewState<FSTermsPrivacyPopup>());
    } else {
        return presentation::TryToggleSetting(message, *m_services.audioService, *m_services.hapticsService);
    }
    return true;
}

void FSWorldSettingsScreen::OpenAccount() {
    if (m_services.gameSocialService->IsSocialNetworkLinked()) {
        Stack()->Swap(NewState<FSSocialSignOutPopup>(FMSocialSignOutPopup::State::Warning));
    } else {
        Stack()->Push(NewState<FSSocialSignInButtonsPopup>(*this, social::SocialSignInContext::Settings));
    }
}

void FSWorldSettingsScreen::OpenSupport() {
    support::SupportService& support = *m_services.supportService;
    if (!support.HasUnreadMessages()) return support.ShowFaq();
    support.ShowConversation();
    support.MarkMessagesAsRead();
}

// The phone asks only once; after that the permission is changed in its own settings.
framework::FlowState& FSWorldSettingsScreen::NotificationsPopup() {
    const notifications::GameLocalNotificationService& notifications = *m_services.gameLocalNotificationService;
    if (notifications.HasAndroidNotificationPermission()) return NewState<FSDisableNotificationsPopup>();
    if (!notifications.GetHasPlayerGrantedProvisionalPermission())
        return NewState<hud::FSNotificationPermissionPopup>(notifications::NotificationPermissionPopupContext::NotificationSettingsToggled);
    return NewState<FSEnableNotificationsPopup>();
}

void FSWorldSettingsScreen::CopyToClipboard(const std::string& text) { m_services.stage->GetEngine().GetInput().SetClipboard(text); }

FVWorldSettingsScreen::FVWorldSettingsScreen(FMWorldSettingsScreen& mono) : FVWorldBase(mono), m_screen(mono) {
    m_remainActiveInBackground = true;
}

FVWorldSettingsScreen::~FVWorldSettingsScreen() = default;

world::WorldHUDBids FVWorldSettingsScreen::SharedUIPrefs() const {
    using enum framework::WorldHUDTypes;
    return hud::WorldUIArbitrationManager::All(
        4, false, {{TabScreenBackground, 5, true}, {BottomBar, hud::WorldUIArbitrationManager::k_maxPriority, false}});
}

void FVWorldSettingsScreen::StateEntry_Presenting() {
    FVWorldBase::StateEntry_Presenting();
    SetObjectActive(true);
    m_screen.MemoryWidget->SetActive(false);
    ShowIds();
    ShowToggles();
    RefreshSignIn();

    support::SupportService& support = *m_services->supportService;
    m_screen.UnreadMessageBadge->SetImageActive(support.HasUnreadMessages());
    m_unreadMessageBadgeController =
        std::make_unique<presentation::UnreadMessageBadgeController>(support.OnUnreadMessagesCountChanged, *m_screen.UnreadMessageBadge);
    auto& permission = m_services->gameLocalNotificationService->HasNotificationsPermission;
    permission.ValueChanged.Add(this, &FVWorldSettingsScreen::OnNotificationsPermissionChanged);
    m_services->gameSocialService->SocialSignInCompletedEvent.Add(this, &FVWorldSettingsScreen::OnSignInCompleted);
}

void FVWorldSettingsScreen::StateExit_Dismissing() {
    FVWorldBase::StateExit_Dismissing();
    m_screen.MemoryWidget->SetActive(false);
    m_unreadMessageBadgeController.reset();
    auto& permission = m_services->gameLocalNotificationService->HasNotificationsPermission;
    permission.ValueChanged.Remove(this, &FVWorldSettingsScreen::OnNotificationsPermissionChanged);
    m_services->gameSocialService->SocialSignInCompletedEvent.Remove(this, &FVWorldSettingsScreen::OnSignInCompleted);
}

void FVWorldSettingsScreen::ShowIds() {
    m_screen.GMIDLabel->SetText(m_services->gameSocialService->GameManagerID());
    m_screen.VersionLabel->SetText(m_services->gameVersionService->CurrentVersion().ToString());
    m_screen.ExperimentLabel->SetText(m_services->experimentsService->CreateExperimentGroupAssignmentsString());
    const auto link = [this](const char* id) {
        return fmt::format("<link=\"{}\">{}</link>", id, PartnerInfo(*m_services, id).value_or("N/A"));
    };
    m_screen.ZENDRYInfoLabel->SetText(
        fmt::format("Internal ID {} : {} : {}", link(k_partnerIdLink), link(k_promoPlayEventLink), link(k_geoLocationLink)));
}

void FVWorldSettingsScreen::ShowToggles() {
    using Audio = presentation::GameAudioService;
    m_screen.ToggleMusic->ToggleButton(m_services->audioService->IsGroupMuted(Audio::k_musicGroupID), true, false);
    m_screen.ToggleSFX->ToggleButton(m_services->audioService->IsGroupMuted(Audio::k_sfxGroupID), true, false);
    m_screen.ToggleHaptics->ToggleButton(!m_services->hapticsService->Enabled(), true, false);
    OnNotificationsPermissionChanged(m_services->gameLocalNotificationService->HasAndroidNotificationPermission());
    m_screen.ToggleHaptics->Object().SetActive(m_services->hapticsService->IsSupported());
    engine::RebuildLayout(*m_screen.ToggleLayoutGroup);
}

// Turns the notifications' switch. It follows the phone's permission; a press alone doesn't turn it.
void FVWorldSettingsScreen::OnNotificationsPermissionChanged(bool hasPermission) {
    m_screen.ToggleNotifications->ToggleButton(!hasPermission, true, true);
}

void FVWorldSettingsScreen::RefreshSignIn() {
    const bool isLinked = m_services->gameSocialService->IsSocialNetworkLinked();
    m_screen.SaveButton->SetActive(!isLinked);
    m_screen.SocialSignInInfoPanel->SetActive(isLinked);
    const std::string loginType = m_services->accountService->Account().SocialLoginTracker().GetGameAccountLoginType();
    m_screen.SocialSignInAppleIcon->SetActive(loginType == "Apple");
    m_screen.SocialSignInFBIcon->SetActive(loginType == "Facebook");
    m_screen.SocialSignInGoogleIcon->SetActive(loginType == "Google");
}

}  // namespace world_ui
