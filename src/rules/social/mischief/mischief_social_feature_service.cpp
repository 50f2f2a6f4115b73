#include "rules/social/mischief/mischief_social_feature_service.h"

#include "rules/account/game_account.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/board/runtime/avatar_presenters.h"
#include "rules/conditions/prerequisite_package_provider_service.h"

namespace social {

MischiefSocialFeatureService::MischiefSocialFeatureService(
    const MischiefSocialFeatureSettingsProvider& settingsProvider,
    conditions::PrerequisitePackageProviderService& prerequisitePackageProviderService,
    account::MatchGameManagerService& matchGameManagerService, account::GameAccountProvider& gameAccountService,
    const IParticipantProvider& participantProvider)
    : m_mischiefSocialFeatureSettingsProvider(settingsProvider),
      m_prerequisitePackageProviderService(prerequisitePackageProviderService),
      m_gameAccountService(gameAccountService),
      m_participantProvider(participantProvider) {
    matchGameManagerService.OnMatchResultEvent.Add(this, &MischiefSocialFeatureService::OnMatchResult);
    gameAccountService.ActiveGameAccountChanged.Add(this, &MischiefSocialFeatureService::OnActiveAccountChanged);
}

// Forgets the opponents. It may be the same game, loaded anew while the board still shows them; there they stay until the next
// scene.
void MischiefSocialFeatureService::OnActiveAccountChanged(account::GameAccount&) {
    BoardOfOpponents.clear();
    m_lastMatchOutcome = match_scene::MatchOutcome::Unknown;
}

bool MischiefSocialFeatureService::IsActive() const {
    return Settings().Prerequisites.CheckPrerequisites(m_prerequisitePackageProviderService.DefaultPackage());
}

ParticipantPtr MischiefSocialFeatureService::GetRandomParticipant() const {
    const Participants possible = m_participantProvider.GetPossibleParticipants();
    Participants others = possible;
    std::erase_if(others, [this](const ParticipantPtr& one) {
        return std::ranges::any_of(OpponentAvatarModels, [&](const auto& model) { return model->Participant->GUID() == one->GUID(); });
    });
    const ParticipantPtr other = m_participantProvider.TrySelectRandomParticipant(others);
    return other ? other : m_participantProvider.TrySelectRandomParticipant(possible);
}

engine::List<int> MischiefSocialFeatureService::OpponentTileIndices() const {
    engine::List<int> tiles;
    for (const auto& opponent : OpponentAvatarModels) tiles.Add(opponent->TileId);
    return tiles;
}

int MischiefSocialFeatureService::GetRollOfLastOvertake() const {
    return m_gameAccountService.Account().Ints().GetValueOrDefault(k_rollOfLastOvertakeKey);
}

void MischiefSocialFeatureService::SetRollOfLastOvertake(int rollOfLastOvertake) {
    m_gameAccountService.Account().Ints().Set(k_rollOfLastOvertakeKey, rollOfLastOvertake);
}

void MischiefSocialFeatureService::LogOvertake() { SetRollOfLastOvertake(LifetimeRolls()); }

bool MischiefSocialFeatureService::CanPlayerOvertakeOpponent() const {
    return LifetimeRolls() - GetRollOfLastOvertake() >= Settings().NumRollsUntilOvertakingAllowed;
}

int MischiefSocialFeatureService::LifetimeRolls() const {
    return m_gameAccountService.Account().StatsCounter().GetStat(account::GameStatsEnum::TotalLifetimeDiceRolls);
}

bool MischiefSocialFeatureService::ExtraDieAvailable() const {
    const auto& account = m_gameAccountService.ActiveAccount();
    return account && account->Bools().GetValueOrDefault(k_extraDieAvailableKey);
}

void MischiefSocialFeatureService::SetExtraDieAvailable(bool isAvailable) {
    m_gameAccountService.Account().Bools().Set(k_extraDieAvailableKey, isAvailable);
}

void MischiefSocialFeatureService::ClearMischiefSocialGameAccountData() {
    if (const auto& account = m_gameAccountService.ActiveAccount()) account->Bools().TryRemove(k_extraDieAvailableKey);
}

}  // namespace social
