#pragma once

#include <memory>

#include "engine/assets/asset.h"
#include "engine/ui/event_list.h"
#include "kit/presentation/card_picker/card_picker_mono.h"
#include "kit/presentation/card_picker/card_picker_view.h"
#include "rules/account/game_account_provider.h"

namespace board {
class BoardGameBiasingInitialisationSettings;
struct JailLogicSettings;
}  // namespace board
namespace engine {
class CanvasGroup;
class Graphic;
class Image;
class Sprite;
}  // namespace engine

// The cards that the player turns to get out of jail.
namespace world {

struct JailVisualSettings {
    engine::Shared<engine::Sprite> EscapeJailCardSprite, StayInJailCardSprite;

    void Describe(engine::Fields& f);
};

class JailPickerEntryView : public presentation::CardPickerEntryView {
public:
    // A tick or a cross, for a card that the player has picked.
    void SetOutcomeSymbol(bool success);
    void HideOutcomeSymbol();

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Image> m_tickImage, m_crossImage;
};

// One picture of what there is to win.
class JailRewardMono : public engine::Component {
public:
    void SetVisible(bool isVisible);

    void Describe(engine::Fields& f) override;

private:
    engine::List<engine::Ref<engine::Graphic>> m_graphics;
};

// Shows the picture whose index is the number of rewards that are locked away.
class JailRewardViews {
public:
    explicit JailRewardViews(engine::List<engine::Ref<JailRewardMono>> rewardMonos) : m_rewardMonos(std::move(rewardMonos)) {}

    int NumberLockedRewards() const { return m_lockedRewards; }
    void SetRewards(int lockedRewards);
    // Takes one reward away. The picture stays until it is updated.
    void LockNextReward() { ++m_lockedRewards; }
    void UpdateLockedRewardVisibility();
    void Reset();

private:
    const engine::List<engine::Ref<JailRewardMono>> m_rewardMonos;
    int m_lockedRewards = 0;
};

// The component of the jail's cards. Its entries are JailPickerEntryViews.
class JailPickerMono : public presentation::CardPickerMono {
public:
    engine::List<engine::Ref<JailRewardMono>> RewardMonos;
    world::JailVisualSettings JailVisualSettings;
    engine::EventList FailCardRevealing, SuccessCardRevealing;

    const board::JailLogicSettings& JailLogicSettings() const;

    bool Interactable() const override;
    void SetInteractability(bool isInteractable) override;

    void Describe(engine::Fields& f) override;

private:
    engine::Shared<board::BoardGameBiasingInitialisationSettings> m_miniGameSettings;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
};

// Lets the player turn cards. A card has no face until it is picked: then chance decides.
class JailPickerView : public presentation::CardPickerView {
public:
    explicit JailPickerView(JailPickerMono& mono);

    engine::Maybe<account::GameAccountProvider> GameAccountService;
    engine::Listeners<> PickedBadCard;

protected:
    void OnStateChanged(StateEnum state) override;
    void OnCardEnteringRevealingState(presentation::CardPickerEntryView& card) override;
    void OnCardEnteredRevealedState(presentation::CardPickerEntryView& card) override;

private:
    void Decide(JailPickerEntryView& card);
    bool TryEscapeJail();

    JailPickerMono& m_picker;
};

}  // namespace world
