#include "game/world_ui/social_log/social_log_screen.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/scene/template.h"
#include "game/world_ui/hud/world_hud_utils.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "kit/framework/time/time_provider.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/game_account_service.h"
#include "rules/conditions/types/level_prerequisites.h"
#include "rules/social/mischief/mischief_social_feature_service.h"
#include "rules/social/trades/matchmaking_trade_service.h"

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
    for (const auto& entry : records.SharedStateListEntries) AddEntry(*entry);
    ShowNothingYet(m_logEntries.empty());
}

// Before the level of the first trade it says which that is.
void FVSocialLogScreen::StateEntry_Presenting() {
    const auto level = conditions::MatchLevelOf(m_services->mischiefSocialFeatureService->Settings().Prerequisites);
    const bool isTooEarly = level && m_services->accountService->Account().MatchGameProgress().GetLevelIndex() < *level;
    if (isTooEarly) {
        m_derivedFlowMono.NothingYetText->LocaliseWithKey("Info[Shards_UnlocksAtLevel]", {std::to_string(*level)});
    } else {
        m_derivedFlowMono.NothingYetText->LocaliseWithKey("Info[SocialLog_NothingYet]");
    }
    ShowNothingYet(isTooEarly);
    FVTabScreen::StateEntry_Presenting();
}

void FVSocialLogScreen::ShowNothingYet(bool isShown) {
    m_derivedFlowMono.NothingYet->SetActive(isShown);
    m_derivedFlowMono.List->SetActive(!isShown);
}

void FVSocialLogScreen::AddEntry(const social::TradeRecord& entry) {
    engine::SceneObject& object = m_services->stage->Create(*m_derivedFlowMono.EntryPrefab, &*m_derivedFlowMono.ScrollViewTransform);
    m_logEntries.Add(object);
    SocialLogEntryMono& row = *object.Find<SocialLogEntryMono>();
    row.SetNameLabel(entry.Id);
    row.SetTimeLabel(m_services->localisationService->LocaliseTimeSpan(m_services->timeProvider->UtcNow() - entry.CreatedAt,
                                                                       presentation::GameLocalisationService::GameTimeFormatType::Default));
    row.SetAvatarImage(GetParticipantSprite(entry.Id));
}

std::shared_ptr<engine::Sprite> FVSocialLogScreen::GetParticipantSprite(const std::string& id) const {
    const social::ParticipantPtr participant = m_services->mischiefSocialFeatureService->TryFindParticipant(id);
    return participant ? participant->AvatarImage() : nullptr;
}

void FVSocialLogScreen::StateExit_Dismissing() {
    FVTabScreen::StateExit_Dismissing();
    for (const auto& row : std::exchange(m_logEntries, {})) row->Destroy();
}

FSSocialLogScreen::FSSocialLogScreen(world::WorldSceneServices& services) : Screen(services, WorldHUDUtils::k_socialBtn) {}

void FSSocialLogScreen::StateEntry_Attaching() {
    FSTabScreen::StateEntry_Attaching();
    const social::MatchmakingTradeService& trades = *m_services.matchmakingTradeService;
    m_sharedStateTask = trades.GameSharedStateService().TryGetHistory(trades.PlayerId());
}

void FSSocialLogScreen::StateUpdate_Active() {
    FSTabScreen::StateUpdate_Active();
    if (!m_sharedStateTask || !m_sharedStateTask->IsCompleted()) return;
    View()->PopulateLogEntries(std::exchange(m_sharedStateTask, std::nullopt)->Result());
}

}  // namespace world_ui
