#pragma once

#include <memory>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/living.h"
#include "engine/base/ref.h"
#include "engine/data/described.h"
#include "kit/presentation/animation/animation_handler.h"

namespace presentation {

class CardPickerEntryMono;
class CardPickerMono;

// Data that a feature keeps with a card.
class ICardPickerEntryPackage {
public:
    virtual ~ICardPickerEntryPackage() = default;
};

// One card of a card picker: face down until it is picked, then it turns over.
class CardPickerEntryView : public engine::Living, public engine::Described {
public:
    enum class StateEnum { Normal, Revealing, Revealed };

    // Makes a card that stands in a template; the picker initialises it.
    CardPickerEntryView() = default;
    explicit CardPickerEntryView(CardPickerEntryMono& mono);

    // Raised with the card and its new state: the first before the card takes on the state, the second after.
    engine::Listeners<CardPickerEntryView&, StateEnum> StateChanging;
    engine::Listeners<CardPickerEntryView&> StateChanged;

    void Init();
    CardPickerEntryMono& Mono() const { return *m_mono; }
    StateEnum CurrentState() const { return m_currentState; }
    void ChangeState(StateEnum state);

    // Turns the card over, if it lies face down.
    void Reveal();
    void OnCardPicked() { Reveal(); }
    // Shows the card's face without turning; the picker does not count the card as picked.
    void RevealImmediate();
    void Reset() { ChangeState(StateEnum::Normal); }

    void SetPackage(std::shared_ptr<ICardPickerEntryPackage> package) { m_package = std::move(package); }
    const std::shared_ptr<ICardPickerEntryPackage>& Package() const { return m_package; }
    // What the feature keeps with the card; none when that is of another kind, or missing.
    template <class T>
    engine::Maybe<T> TryGetPackage() const {
        return dynamic_cast<T*>(m_package.get());
    }

    void Describe(engine::Fields& f) override;

protected:
    // Turns the card over; when that is done, the card is revealed.
    virtual void OnStateChangingToRevealingState();

private:
    void OnRevealCompleted();

    engine::Ref<CardPickerEntryMono> m_mono;
    std::unique_ptr<AnimationHandler> m_animationHandler;
    StateEnum m_currentState = StateEnum::Normal;
    bool m_couldNotTurn = false;  // the card had no clip that could play, so it counts as turned at once
    std::shared_ptr<ICardPickerEntryPackage> m_package;
};

class ICardPickerView {
public:
    // The game's state. Normal waits for picks. While a deciding card turns over, it is Winning or Losing.
    enum class StateEnum { Normal, Winning, Win, Losing, Lost };

    virtual ~ICardPickerView() = default;
    // Raised with the new state.
    virtual engine::Listeners<StateEnum>& StateChanged() = 0;
};

// A small game: the player picks face-down cards until the feature that derives from this has seen enough. When it is lost, the
// cards that were not picked turn over, too.
class CardPickerView : public engine::Living, public ICardPickerView {
public:
    using EntryList = engine::List<CardPickerEntryView*>;  // the cards belong to the picker's owner

    CardPickerView(CardPickerMono& mono, const EntryList& entries);

    engine::Listeners<StateEnum>& StateChanged() override { return m_stateChanged; }
    StateEnum CurrentState() const { return m_currentState; }
    void ChangeState(StateEnum state, bool force = false);
    // Lays all cards face down, for another game.
    virtual void Reset() { ChangeState(StateEnum::Normal, true); }

    void RevealAll();
    bool IsRevealing() const;
    bool IsRevealed(int index) const;

protected:
    // A picker without cards, for features that make them later and then call SetEntries.
    explicit CardPickerView(CardPickerMono& mono) : m_mono(mono) {}
    void SetEntries(const EntryList& entries);
    const EntryList& Entries() const { return m_entries; }
    // How many cards have turned over since the game began, with those that did so by themselves.
    int CurrentNumberPicked() const { return m_currentNumberPicked; }

    virtual void OnEnterLostState() { RevealAll(); }
    virtual void OnStateChanged(StateEnum state) { m_stateChanged.Raise(state); }
    // Called before the card turns: here the feature decides whether it wins.
    virtual void OnCardEnteringRevealingState(CardPickerEntryView& card);
    virtual void OnCardEnteredRevealingState(CardPickerEntryView&) {}
    virtual void OnCardEnteredRevealedState(CardPickerEntryView& card);

private:
    void OnCardChanging(CardPickerEntryView& card, CardPickerEntryView::StateEnum state);
    void OnCardChanged(CardPickerEntryView& card);

    CardPickerMono& m_mono;
    EntryList m_entries;
    engine::Listeners<StateEnum> m_stateChanged;
    StateEnum m_currentState = StateEnum::Normal;
    int m_currentNumberPicked = 0;
};

}  // namespace presentation
