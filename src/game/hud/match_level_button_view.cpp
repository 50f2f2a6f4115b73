/*
 * Writes the level or stage number on the button and sets the button's state. The constructor
 * subscribes to changes of account, stage and event availability; these and a new level index all
 * lead to Refresh, which ends in Update. Update sets the state alone, so it can also be called by
 * itself.
 */
#include "game/hud/match_level_button_view.h"

#include "game/framework/level_variants.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/game_account.h"
#include "rules/account/progress/end_of_content_state_provider.h"

namespace hud {

namespace {

constexpr const char* k_levelNumberLocaKey = "Header[LevelNum]";
constexpr const char* k_stageNumberLocKey = "Header[StageNum]";

}  // namespace

MatchLevelButtonView::MatchLevelButtonView(framework::MatchLevelButtonMono& buttonMono,
                                           foundation::AccountService<account::GameAccount>& gameAccountService,
                                           const presentation::GameLocalisationService& localisationService,
                                           account::IEndOfContentStages& endOfContent)
    : m_buttonMono(buttonMono), m_localisationService(localisationService), m_endOfContent(endOfContent) {
    gameAccountService.ActiveGameAccountChanged.Add(this, &MatchLevelButtonView::OnActiveGameAccountChanged);
    endOfContent.OnEndOfContentStageChange.Add(this, &MatchLevelButtonView::Refresh);
    endOfContent.OnEndOfContentEventAvailabilityChanged.Add(this, &MatchLevelButtonView::Refresh);
    // The subscription tells of later changes only, so an account that is already active is taken
    // over here.
    if (const auto account = gameAccountService.ActiveAccount()) OnActiveGameAccountChanged(*account);
}

void MatchLevelButtonView::OnActiveGameAccountChanged(account::GameAccount& account) {
    // Without this, the progress of the former account would go on refreshing the button, and the
    // same progress coming again would be subscribed twice.
    if (m_progress) m_progress->LevelIndexChangedEvent.Remove(this, &MatchLevelButtonView::OnLevelIndexChanged);
    m_progress = account.MatchGameProgress();
    m_progress->LevelIndexChangedEvent.Add(this, &MatchLevelButtonView::OnLevelIndexChanged);
    Refresh();
}

void MatchLevelButtonView::Refresh() {
    // Stage and availability events can arrive before there is an account, and then there is no
    // progress to read.
    if (!m_buttonMono || !m_progress) return;
    // Either condition is enough for the stage. With level index 120 and stage index 3, the text
    // is the stage key with "3"; if both are false, it is the level key with "120".
    const bool hasStages = m_endOfContent.IsPlayerParticipatingInEndOfContent() || m_endOfContent.IsInEndOfContent();
    const int number = hasStages ? m_endOfContent.GetStageIndex() : m_progress->GetLevelIndex();
    const char* key = hasStages ? k_stageNumberLocKey : k_levelNumberLocaKey;
    m_buttonMono->LevelNumberText()->SetText(m_localisationService.GetLocalisedTextWithSingleParamFromKey(key, std::to_string(number)));
    Update();
}

void MatchLevelButtonView::Update() {
    if (m_buttonMono) m_buttonMono->SetState(!m_endOfContent.IsInEndOfContentButNoActiveEndOfContentEvent());
}

}  // namespace hud
