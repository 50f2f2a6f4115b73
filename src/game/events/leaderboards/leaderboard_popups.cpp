#include "game/events/leaderboards/leaderboard_popups.h"

#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "game/events/leaderboards/event_leaderboard_view.h"
#include "game/notifications/game_local_notification_service.h"
#include "rules/account/game_account_service.h"
#include "rules/social/image_downloader_service.h"

namespace events {

using rewards::RewardFlowStateBuilder;

void FMLeaderboardStartPopup::Describe(engine::Fields& f) {
    FMTitledEventPopup::Describe(f);
    f("DescriptionLabel", m_descriptionLabel);
    m_callToPlay.Describe(f);
}

void FMLeaderboardStartPopup::Show(StartPopupVariant variant, const std::string& description, const world::WorldSceneServices& services) {
    m_descriptionLabel->SetText(description);
    m_callToPlay.Show(variant == StartPopupVariant::Start, services);
}

void FMLeaderboardHowToPlayPopup::Describe(engine::Fields& f) {
    FMTitledEventPopup::Describe(f);
    f("HowToPlayLabels", m_howToPlayLabels);
}

void FMLeaderboardHowToPlayPopup::SetLines(const engine::List<std::string>& lines) {
    for (int i = 0; i < lines.Count(); ++i) m_howToPlayLabels[i]->SetText(lines[i]);
}

void FMPopupWithLeaderboard::Describe(engine::Fields& f) {
    FMTitledEventPopup::Describe(f);
    f("LeaderboardComponent", m_leaderboardComponent);
}

void FMPopupWithLeaderboard::ShowLeaderboard(const LeaderboardEvent& event, world::WorldSceneServices& services) {
    m_leaderboardComponent->Initialise(services.gameContentService->CAS(), *services.localisationService, *services.playerProfileService,
                                       *services.imageDownloaderService);
    m_leaderboardComponent->DisplayLeaderboardScores(event.LeaderboardScores(), event.RankRewards());
}

bool FMPopupWithLeaderboard::UpdateLeaderboard(const LeaderboardEvent& event) {
    return m_leaderboardComponent->UpdateLeaderboardScores(event.LeaderboardScores(), event.RankRewards());
}

void FMLeaderboardEndPopup::Describe(engine::Fields& f) {
    FMPopupWithLeaderboard::Describe(f);
    f("RankPrefix", m_rankPrefix)("RankLabel", m_rankLabel)("RankHeaderLabel", m_rankHeaderLabel)("RewardHeaderLabel", m_rewardHeaderLabel);
    f("RewardDisplay", m_rewardDisplay)("NoRewardIndicator", m_noRewardIndicator)("ClaimButton", m_claimButton);
    f("ContinueButton", m_continueButton)("NoRivalsNote", m_noRivalsNote);
}

void FMLeaderboardEndPopup::SetHeaders(const std::string& rank, const std::string& reward) {
    m_rankHeaderLabel->SetText(rank);
    m_rewardHeaderLabel->SetText(reward);
}

void FMLeaderboardEndPopup::ShowResult(const RankResult& result, const engine::List<MultiRewardDisplay::DisplayType>& excluded) {
    const auto& [rank, reward] = result;
    m_rankLabel->SetText(rank > 0 ? m_rankPrefix + std::to_string(rank) : "–");
    m_rewardDisplay->SetVisibility(reward != nullptr);
    if (reward) m_rewardDisplay->SetRewardToDisplay(*reward, rank, excluded);
    m_claimButton->SetActive(reward != nullptr);
    m_noRewardIndicator->SetActive(!reward);
    m_continueButton->SetActive(!reward);
}

void RankRewardCeremony::Grant() const {
    rewards::GrantRewards(services, items, context);
    RewardGranting::NoteUnseen(items, services, context);
}

RewardFlowStateBuilder RankRewardCeremony::AsItems(std::string chestType, std::string title) const {
    auto builder = RewardFlowStateBuilder::Create(services, context, items).RequireTapToOpen(true);
    if (items.size() > 1) {
        builder.UsesChestOfType(std::move(chestType)).RequireTapToClaim(true).OverrideTitleText(std::move(title));
        builder.UseSpecialEvenOddRewardAnimation();
    }
    return builder;
}

std::string RankRewardCeremony::ChestOfRank(int rank) {
    constexpr int k_ranksWithOwnChest = 3;
    return rank <= k_ranksWithOwnChest ? "Tier" + std::to_string(rank) : rewards::RewardChestNames::BasicChest;
}

void RequestLocalSave(world::WorldSceneServices& services) { services.accountService->Account().SaveOnDevice(); }

}  // namespace events
