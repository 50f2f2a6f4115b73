/*
 * Fills the rows of a list of players and opens and closes that list. One Init shows recommended
 * players together with those of earlier deals and leaves out players who are cooling down; the
 * other shows earlier deals alone. Both hide the rows, then pass the chosen ones to ShowEntry,
 * which fills a row and places it among its siblings. A press on a row's button sends a message
 * with that button, whose Participant was set by Show. Toggle and HideImmediately keep m_active,
 * the toggle button and the animators in step.
 */
#include "game/world/pos_or_neg/player_list.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "game/framework/world_scene_services.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/time/time_provider.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/progress/cooldown_service.h"
#include "rules/board/board_localisation_helper.h"
#include "rules/board/runtime/board_service.h"

namespace world {

static const engine::Registered<FIPosOrNegSocialFeaturePlayerSelect> s_playerSelectButton;
static const engine::Registered<PosOrNegSocialFeaturePlayerListEntryMono> s_playerListEntry;
static const engine::Registered<PosOrNegSocialFeaturePlayerListMono> s_playerList;

void FIPosOrNegSocialFeaturePlayerSelect::OnPressed() {
    // A press in another state is dropped without a message.
    if (EffectiveState() == framework::FlowInputState::Interactive)
        SendMessage(std::make_shared<PosOrNegSocialFeaturePlayerSelectMessage>(*this));
}

void PosOrNegSocialFeaturePlayerListEntryMono::Show(const social::ParticipantPtr& participant,
                                                    const std::optional<account::PosOrNegSocialFeatureHistoryRecord>& record,
                                                    const WorldSceneServices& services) {
    // With no record this is false and both labels stay off; a record of any action but Negative
    // turns on the positive one.
    const bool wasRobbed = record && record->ActionType == social::PosOrNegSocialFeatureActions::Negative;
    Object().SetActive(true);
    m_flowInputButton->Participant = participant;
    m_nameLabel->SetText(participant->Name());
    m_avatarImage->SetSprite(participant->AvatarImage());
    m_negativeContextLabel->Object().SetActive(wasRobbed);
    m_positiveContextLabel->Object().SetActive(record && !wasRobbed);
    // Rows are reused, so the time of an earlier deal is cleared before the early return.
    m_timeLabel->SetText("");
    if (!record) return;

    const auto tile = services.boardService->CurrentBoardInfo()->GetTileInfo(record->TileIndex);
    // A tile that the current board doesn't have gives an empty name.
    const std::string tileName = tile ? services.boardService->BoardLocalisationHelper().GetLocalisedTileName(*tile) : "";
    m_negativeContextLabel->LocaliseWithKey("Info[CardFeature_StolenUtility]", {tileName});
    m_positiveContextLabel->LocaliseWithKey("Info[CardFeature_BoostedUtility]", {tileName});
    m_timeLabel->SetText(services.localisationService->LocaliseTimeSpan(
        services.timeProvider->UtcNow() - record->TimeStamp, presentation::GameLocalisationService::GameTimeFormatType::ShortVariable));
}

void PosOrNegSocialFeaturePlayerListEntryMono::Describe(engine::Fields& f) {
    f("FlowInputButton", m_flowInputButton)("NameLabel", m_nameLabel)("AvatarImage", m_avatarImage)("TimeLabel", m_timeLabel);
    f("PositiveContextLabel", m_positiveContextLabel)("NegativeContextLabel", m_negativeContextLabel);
}

void PosOrNegSocialFeaturePlayerListMono::Describe(engine::Fields& f) {
    f("ToggleButton", ToggleButton)("Entries", Entries)("ToggleAnimator", ToggleAnimator)("ButtonAnimator", ButtonAnimator);
    f("MaximumRecommendedPlayers", MaximumRecommendedPlayers)("RecommendedSubtitleLabel", RecommendedSubtitleLabel);
    f("HistorySubtitleLabel", HistorySubtitleLabel)("NoPastDealsLabel", NoPastDealsLabel);
}

void PosOrNegSocialFeaturePlayerListView::Init(const social::Participants& participants, const History& actionHistory,
                                               account::CooldownService& cooldownProvider) {
    // Asks for no more records than there are rows.
    const engine::List<History::Record> records = actionHistory.GetRecordsRange(m_mono.Entries.Count());
    HideEntries();
    m_mono.RecommendedSubtitleLabel->SetActive(true);
    m_mono.HistorySubtitleLabel->SetActive(!records.empty());
    m_mono.NoPastDealsLabel->SetActive(false);
    // Participant and row share an index, so a participant who is skipped leaves a row hidden. The
    // second counter covers players without a record: with a maximum of 2 it is 0 and 1 for the
    // first two, and the third sees 2 and isn't shown.
    for (int index = 0, recommended = 0; index < std::min(participants.Count(), m_mono.Entries.Count()); ++index) {
        const social::ParticipantPtr& participant = participants[index];
        if (cooldownProvider.IsCoolingDown(participant->GUID())) continue;
        const auto record = std::ranges::find(records, participant->GUID(), &History::Record::PlayerGUID);
        if (record != records.end()) {
            ShowEntry(index, participant, *record);
        } else if (recommended++ < m_mono.MaximumRecommendedPlayers) {
            ShowEntry(index, participant, std::nullopt);
        }
    }
}

void PosOrNegSocialFeaturePlayerListView::Init(const social::Participants& participants, const History& actionHistory) {
    const engine::List<History::Record> records = actionHistory.GetRecordsRange(m_mono.Entries.Count());
    HideEntries();
    m_mono.RecommendedSubtitleLabel->SetActive(false);
    m_mono.HistorySubtitleLabel->SetActive(!records.empty());
    m_mono.NoPastDealsLabel->SetActive(records.empty());
    for (int index = 0; index < records.Count(); ++index) {
        const auto participant = std::ranges::find(participants, records[index].PlayerGUID, &social::ISocialFeatureParticipant::GUID);
        // Here the row follows the record, not the participant. A record whose player isn't among
        // the participants leaves its row hidden.
        if (participant != participants.end()) ShowEntry(index, *participant, records[index]);
    }
}

void PosOrNegSocialFeaturePlayerListView::HideEntries() {
    for (const auto& entry : m_mono.Entries) entry->Object().SetActive(false);
}

// Shows a player in one row. Recommendations go below the first subtitle, players with whom there were deals to the end.
void PosOrNegSocialFeaturePlayerListView::ShowEntry(int index, const social::ParticipantPtr& participant,
                                                    const std::optional<History::Record>& record) {
    PosOrNegSocialFeaturePlayerListEntryMono& entry = *m_mono.Entries[index];
    entry.Show(participant, record, m_services);
    // The last index keeps deals in the order in which they are shown. Index 1 puts each
    // recommendation right behind the first child, so when A is shown and then B, B comes to lie
    // above A.
    entry.Object().SetSiblingIndex(record ? entry.Object().Parent()->Children().Count() - 1 : 1);
}

void PosOrNegSocialFeaturePlayerListView::Toggle() {
    // A call during the animation is ignored, so that a second press can't reverse it halfway.
    if (m_mono.ToggleAnimator->IsPlaying()) return;
    m_active = !m_active;
    m_mono.ToggleButton->SetLocalState(m_active ? framework::FlowInputState::Unresponsive : framework::FlowInputState::Interactive);
    // ButtonAnimator may be missing; ToggleAnimator must be there.
    if (m_mono.ButtonAnimator) m_mono.ButtonAnimator->GoToState(m_active ? "Open" : "Close");
    m_mono.ToggleAnimator->GoToState(m_active ? "Present" : "Dismiss");
}

void PosOrNegSocialFeaturePlayerListView::HideImmediately() {
    // Unlike Toggle, this doesn't wait for a running animation: it jumps to the closed end state,
    // and the next Toggle opens the list.
    m_active = false;
    m_mono.ToggleButton->SetLocalState(framework::FlowInputState::Interactive);
    if (m_mono.ButtonAnimator) m_mono.ButtonAnimator->SkipToStateEnd("Close");
    m_mono.ToggleAnimator->SkipToStateEnd("Dismiss");
}

}  // namespace world
