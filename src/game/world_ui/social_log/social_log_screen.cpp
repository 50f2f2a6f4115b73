#include "game/world_ui/social_log/social_log_screen.h"

#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/text/label.h"
#include "engine/scene/template.h"
#include "game/hud/world_hud_utils.h"
#include "game/world_ui/menus/list_snap.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "kit/framework/time/time_provider.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/game_account_service.h"
#include "rules/conditions/types/level_prerequisites.h"
#include "rules/social/avatar_provider_service.h"
#include "rules/social/mischief/mischief_social_feature_service.h"
#include "rules/social/player_profile_service.h"
#include "rules/social/trades/matchmaking_trade_service.h"
#include "services/content/game_content_service.h"

namespace world_ui {

static const engine::Registered<SocialLogEntryMono> s_socialLogEntry;
static const engine::Registered<FMSocialLogScreen> s_socialLogScreen;

void SocialLogEntryMono::Describe(engine::Fields& f) {
    f("NameLabel", m_nameLabel)("TimeLabel", m_timeLabel)("AvatarImage", m_avatarImage);
    f("GiveAmountLabel", m_giveAmountLabel)("GiveIconImage", m_giveIconImage)("GiveBackgroundImage", m_giveBackgroundImage);
    f("TakeAmountLabel", m_takeAmountLabel)("TakeIconImage", m_takeIconImage)("TakeBackgroundImage", m_takeBackgroundImage);
}

void SocialLogEntryMono::Show(const engine::Ref<engine::Label>& label, const std::string& text) {
    if (label) label->SetText(text);
}

void SocialLogEntryMono::Show(const engine::Ref<engine::Image>& image, SpritePtr sprite) {
    if (!image) return;
    image->SetEnabled(sprite != nullptr);
    image->SetSprite(std::move(sprite));
}

void FMSocialLogScreen::Describe(engine::Fields& f) {
    FMArbitratedWorldPopup::Describe(f);
    f("EntryPrefab", EntryPrefab)("ScrollViewTransform", ScrollViewTransform);
    f("List", List)("NothingYet", NothingYet)("NothingYetText", NothingYetText);
}

std::unique_ptr<framework::FlowView> FMSocialLogScreen::CreateFlowView() { return std::make_unique<FVSocialLogScreen>(*this); }

void FVSocialLogScreen::PopulateLogEntries(const social::TradeRecords& records) {
    m_records = records.SharedStateListEntries;
    if (!m_isTooEarly)
        m_derivedFlowMono.NothingYetText->LocaliseWithKey(records.Success ? "Info[SocialLog_NothingYet]" : "Info[NoConnection]");
    ShowNothingYet(m_records.empty());
}

// Adds a few rows in each frame, until there is another page below what is seen.
void FVSocialLogScreen::AddEntriesInSight() {
    constexpr int k_atOnce = 5;
    const engine::SceneObject& rows = *m_derivedFlowMono.ScrollViewTransform;
    const float page = rows.Parent()->LocalRect().Size().y;
    if (rows.LocalRect().Size().y > ScrolledDistance(rows) + 2 * page) return;
    const int count = std::min(m_logEntries.Count() + k_atOnce, m_records.Count());
    while (m_logEntries.Count() < count) AddEntry(*m_records[static_cast<std::size_t>(m_logEntries.Count())]);
}

// Before the level that unlocks trades, the screen says which level that is. Later it asks for patience, until the trades have been
// fetched.
void FVSocialLogScreen::StateEntry_Presenting() {
    const auto level = conditions::MatchLevelOf(m_services->mischiefSocialFeatureService->Settings().Prerequisites);
    m_isTooEarly = level && m_services->accountService->Account().MatchGameProgress().GetLevelIndex() < *level;
    if (m_isTooEarly) {
        m_derivedFlowMono.NothingYetText->LocaliseWithKey("Info[Shards_UnlocksAtLevel]", {std::to_string(*level)});
    } else {
        m_derivedFlowMono.NothingYetText->LocaliseWithKey("Info[SigningIn]");
    }
    ShowNothingYet(true);
    hud::FVTabScreen::StateEntry_Presenting();
}

void FVSocialLogScreen::ShowNothingYet(bool isShown) {
    m_derivedFlowMono.NothingYet->SetActive(isShown);
    m_derivedFlowMono.List->SetActive(!isShown);
}

void FVSocialLogScreen::AddEntry(const social::TradeRecord& entry) {
    engine::SceneObject& object = m_services->stage->Create(*m_derivedFlowMono.EntryPrefab, &*m_derivedFlowMono.ScrollViewTransform);
    m_logEntries.Add(object);
    SocialLogEntryMono& row = *object.Find<SocialLogEntryMono>();
    row.SetTimeLabel(m_services->localisationService->LocaliseTimeSpan(m_services->timeProvider->UtcNow() - entry.CreatedAt,
                                                                       presentation::GameLocalisationService::GameTimeFormatType::Default));
    if (const social::ParticipantPtr participant = m_services->mischiefSocialFeatureService->TryFindParticipant(entry.Id)) {
        row.SetNameLabel(participant->Name());
        row.SetAvatarImage(participant->AvatarImage());
        return;
    }
    ShowPlayer(row, {});
    const std::string me = m_services->matchmakingTradeService->PlayerId();
    const auto partner = std::ranges::find_if(entry.PlayerIds, [&](const std::string& id) { return id != me; });
    if (partner != entry.PlayerIds.end()) FetchPlayer(row, *partner);
}

void FVSocialLogScreen::ShowPlayer(SocialLogEntryMono& row, const social::BrisaProfile& profile) {
    row.SetNameLabel(profile.GetDisplayName(*m_services->localisationService));
    if (!m_pictures) m_pictures.emplace(m_services->gameContentService->CAS());
    row.SetAvatarImage(
        m_pictures->LoadAsset<engine::Sprite>(social::AvatarProviderService::ChosenPicturePath(profile.AvatarName, m_pictures->CAS())));
}

engine::Task<> FVSocialLogScreen::FetchPlayer(engine::Ref<SocialLogEntryMono> row, std::string playerId) {
    if (!m_profiles.contains(playerId)) m_profiles.emplace(playerId, m_services->playerProfileService->TryGetProfileOf(playerId));
    auto profile = co_await m_profiles.at(playerId);
    if (!profile || !row) co_return;
    profile->IsUsingFirstName = false;  // the other player is shown by his player name, as on the board
    ShowPlayer(*row, *profile);
}

void FVSocialLogScreen::StateExit_Dismissing() {
    hud::FVTabScreen::StateExit_Dismissing();
    for (const auto& row : std::exchange(m_logEntries, {})) row->Destroy();
    m_records.clear();
    m_profiles.clear();
    m_pictures.reset();
}

FSSocialLogScreen::FSSocialLogScreen(world::WorldSceneServices& services) : Screen(services, hud::WorldHUDUtils::k_socialBtn) {}

void FSSocialLogScreen::StateEntry_Attaching() {
    hud::FSTabScreen::StateEntry_Attaching();
    AskForTrades();
}

void FSSocialLogScreen::AskForTrades() {
    const social::MatchmakingTradeService& trades = *m_services.matchmakingTradeService;
    m_sharedStateTask = trades.GameSharedStateService().TryGetHistory(trades.PlayerId());
}

void FSSocialLogScreen::StateUpdate_Active() {
    constexpr float k_secondsUntilNextTry = 5;
    hud::FSTabScreen::StateUpdate_Active();
    if (m_sharedStateTask && m_sharedStateTask->IsCompleted()) {
        const social::TradeRecords records = std::exchange(m_sharedStateTask, std::nullopt)->Result();
        if (!records.Success) m_pauseAfterFailure = engine::GameSeconds(k_secondsUntilNextTry);
        View()->PopulateLogEntries(records);
    }
    if (m_pauseAfterFailure && m_pauseAfterFailure->IsCompleted()) {
        m_pauseAfterFailure.reset();
        AskForTrades();
    }
    View()->AddEntriesInSight();
}

void FSSocialLogScreen::StateExit_Active() {
    m_sharedStateTask.reset();
    m_pauseAfterFailure.reset();
}

}  // namespace world_ui
