#include "rules/board/biasing/card_biasing.h"

#include "rules/board/biasing/tile_scoring.h"

namespace board {

int CardSelectionTracker::GetSelectionCount(const std::string& cardId) const {
    const int* const count = m_selectionCounts.Find(cardId);
    return count ? *count : 0;
}

std::optional<CardBiasingResult> CardBiasingHandlerBase::ResolveCard(const CardCandidates& candidates, int currentTileIndex,
                                                                     const CardBiasingBoardSnapshot& boardSnapshot) {
    if (candidates.empty()) return std::nullopt;
    TileScoring scoring(boardSnapshot.DiceRollSnapshot, m_scoreSelector);
    Scores<std::string> scores;
    for (const CardCandidate& candidate : UseActivityFilter() ? FilterCandidatesByLowestActivity(candidates) : candidates) {
        scores.Set(candidate.CardId, scoring.EvaluateCardCandidate(candidate, currentTileIndex));
    }

    const auto best = m_scoreSelector.SelectBestScore(scores);
    const std::string cardId = best ? best->first : GenerateRandomFallback(candidates).CardId;
    m_cardSelectionTracker.RecordSelection(cardId);
    if (!best) return CardBiasingResult{.SelectedCardId = cardId};
    OnCardSelectedEvent(cardId, scores);
    return CardBiasingResult{cardId, std::move(scores)};
}

CardCandidates CardBiasingHandlerBase::FilterCandidatesByLowestActivity(CardCandidates candidates) const {
    const auto timesDrawn = [this](const CardCandidate& card) { return m_cardSelectionTracker.GetSelectionCount(card.CardId); };
    const int lowest = timesDrawn(*std::ranges::min_element(candidates, {}, timesDrawn));
    std::erase_if(candidates, [&](const CardCandidate& card) { return timesDrawn(card) != lowest; });
    return candidates;
}

const CardCandidate& CardBiasingHandlerBase::GenerateRandomFallback(const CardCandidates& candidates) const {
    float sum = 0;
    for (const CardCandidate& candidate : candidates) sum += candidate.SelectionWeight;
    if (sum <= 0) return m_randomProvider.Choose(candidates);

    const float threshold = sum * m_randomProvider.Value();
    float running = 0;
    for (const CardCandidate& candidate : candidates) {
        running += candidate.SelectionWeight;
        if (threshold <= running) return candidate;
    }
    return candidates.back();
}

std::optional<SpinnerBiasingResult> SpinnerBiasingHandler::ResolveSpinner(const engine::List<SpinnerCandidate>& candidates,
                                                                          const SpinnerBiasingSnapshot& snapshot) const {
    const auto properties = SelectGroupProperties(candidates);
    if (properties.empty()) return std::nullopt;
    const RewardScoring scoring(snapshot.ScoringParameters);
    std::vector<BiasingScore> scores;
    for (const SpinnerPropertyData& property : properties) scores.push_back(scoring.CalculatePropertyScore(property.IsOwned));

    const auto best = m_scoreSelector.SelectBestScore(scores);
    const bool isScored = best && scores[*best].Value > BiasingScore::k_avoid;
    return SpinnerBiasingResult{(isScored ? properties[*best] : m_randomProvider.Choose(properties)).PropertyId};
}

engine::List<SpinnerPropertyData> SpinnerBiasingHandler::SelectGroupProperties(const engine::List<SpinnerCandidate>& candidates) const {
    engine::List<SpinnerPropertyData> offered;
    for (const SpinnerCandidate& group : candidates) {
        engine::List<SpinnerPropertyData> owned, missing;
        for (const SpinnerPropertyData& property : group.Properties) (property.IsOwned ? owned : missing).Add(property);
        const bool prefersNew = group.NewCardChance > static_cast<float>(m_randomProvider.Range(0, 100));
        const auto& from = owned.empty() || (prefersNew && !missing.empty()) ? missing : owned;
        if (!from.empty()) offered.Add(m_randomProvider.Choose(from));
    }
    return offered;
}

}  // namespace board
