#pragma once

#include "engine/base/listeners.h"
#include "rules/board/biasing/score_selector.h"

namespace board {

// Counts how often each card has been drawn.
class ICardSelectionTracker {
public:
    virtual ~ICardSelectionTracker() = default;
    virtual void RecordSelection(const std::string& cardId) = 0;
    virtual int GetSelectionCount(const std::string& cardId) const = 0;
    virtual void Reset() = 0;
};

// Counts drawn cards in memory only.
class CardSelectionTracker : public ICardSelectionTracker {
public:
    void RecordSelection(const std::string& cardId) override { ++m_selectionCounts[cardId]; }
    int GetSelectionCount(const std::string& cardId) const override;
    void Reset() override { m_selectionCounts.Clear(); }

private:
    engine::OrderedMap<std::string, int> m_selectionCounts;
};

// Draws the card of a deck that serves the player best; by weight when none can be scored.
class CardBiasingHandlerBase {
public:
    CardBiasingHandlerBase(ICardSelectionTracker& tracker, IRandomProvider& randomProvider, const BiasingScoreSelector& scoreSelector)
        : m_cardSelectionTracker(tracker), m_randomProvider(randomProvider), m_scoreSelector(scoreSelector) {}
    virtual ~CardBiasingHandlerBase() = default;

    // Raised with the card and all scores, but not for a draw by weight.
    engine::Listeners<const std::string&, const Scores<std::string>&> OnCardSelectedEvent;

    // Draws a card; none only when there are no candidates.
    std::optional<CardBiasingResult> ResolveCard(const CardCandidates& candidates, int currentTileIndex,
                                                 const CardBiasingBoardSnapshot& boardSnapshot = {});

protected:
    // Whether a card must wait until all others have been drawn as often.
    virtual bool UseActivityFilter() const = 0;

private:
    CardCandidates FilterCandidatesByLowestActivity(CardCandidates candidates) const;
    const CardCandidate& GenerateRandomFallback(const CardCandidates& candidates) const;

    ICardSelectionTracker& m_cardSelectionTracker;
    IRandomProvider& m_randomProvider;
    const BiasingScoreSelector& m_scoreSelector;
};

class ChanceCardBiasingHandler : public CardBiasingHandlerBase {
    using CardBiasingHandlerBase::CardBiasingHandlerBase;
    bool UseActivityFilter() const override { return true; }
};

class TreasureCrateCardBiasingHandler : public CardBiasingHandlerBase {
    using CardBiasingHandlerBase::CardBiasingHandlerBase;
    bool UseActivityFilter() const override { return false; }
};

class RailwayCardBiasingHandler : public CardBiasingHandlerBase {
    using CardBiasingHandlerBase::CardBiasingHandlerBase;
    bool UseActivityFilter() const override { return true; }
};

// The Go spinner: each group offers one property by chance, and the one that serves the player best wins.
class SpinnerBiasingHandler {
public:
    SpinnerBiasingHandler(IRandomProvider& randomProvider, const BiasingScoreSelector& scoreSelector)
        : m_randomProvider(randomProvider), m_scoreSelector(scoreSelector) {}

    // The property that wins; none when no group has one.
    std::optional<SpinnerBiasingResult> ResolveSpinner(const engine::List<SpinnerCandidate>& candidates,
                                                       const SpinnerBiasingSnapshot& snapshot) const;

private:
    engine::List<SpinnerPropertyData> SelectGroupProperties(const engine::List<SpinnerCandidate>& candidates) const;

    IRandomProvider& m_randomProvider;
    const BiasingScoreSelector& m_scoreSelector;
};

}  // namespace board
