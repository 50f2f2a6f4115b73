#pragma once

#include <memory>
#include <string>
#include <utility>

#include "game/framework/world_flow_bases.h"
#include "game/world_ui/concepts/concept_introduction_monitor.h"

namespace rewards {
class InventoryItemSpriteAtlas;
class RewardUIElementMono;
class RewardUIElementView;
}  // namespace rewards

namespace foundation {
class LocalisedTextLabel;
}

namespace world_ui {

// The popup that says what something new is called, what it does, and how many of it the player gets.
class FMConceptIntroductionRewardPopup : public world::FMWorldBase {
public:
    FMConceptIntroductionRewardPopup();
    ~FMConceptIntroductionRewardPopup() override;

    // Shows the new thing. Without a reward there is no picture.
    void Show(const std::string& nameKey, const std::string& descriptionKey, const engine::List<inventory::ItemPtr>& rewards);

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::Ref<foundation::LocalisedTextLabel> m_nameText, m_nameBackingText, m_messageText;
    engine::Ref<rewards::RewardUIElementMono> m_rewardUIElementMono;
    engine::Shared<rewards::InventoryItemSpriteAtlas> m_inventoryAtlas;
    std::unique_ptr<rewards::RewardUIElementView> m_rewardView;
};

// Each kind of concepts has a popup of its own in the scene.
template <class T>
struct ConceptPopupOf;

class FMInGameBoostConceptIntroductionRewardPopup : public FMConceptIntroductionRewardPopup {};

template <>
struct ConceptPopupOf<account::InGameBoostType> {
    using Mono = FMInGameBoostConceptIntroductionRewardPopup;
};
// Both kinds of boosts share one popup: to the player they are one kind.
template <>
struct ConceptPopupOf<account::PreGameBoostType> : ConceptPopupOf<account::InGameBoostType> {};

template <class T>
class FSConceptIntroductionRewardPopup : public world::FSWorldBase {
public:
    static constexpr const char* k_claimMessage = "Claim";

    FSConceptIntroductionRewardPopup(world::WorldSceneServices& services, IntroducedConcept<T> introduced);

    std::string Name() const override { return "FSConceptIntroductionRewardPopup"; }

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "automatic"; }

    void StateEntry_Attaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    const IntroducedConcept<T> m_concept;
};

// Shows the popup that introduces something new, then the ceremony that pays its reward. Who leaves the game in between gets both
// again.
template <class T>
class FSConceptIntroductionRewardSequence : public world::FSWorldBase {
public:
    FSConceptIntroductionRewardSequence(world::WorldSceneServices& services, ConceptIntroductionMonitorBase<T>& monitor,
                                        IntroducedConcept<T> introduced)
        : FSWorldBase(services), m_monitor(monitor), m_concept(std::move(introduced)) {}

    std::string Name() const override { return "FSConceptIntroductionRewardSequence"; }

protected:
    void StateUpdate_Active() override;

private:
    enum class SequenceStageEnum { ShowPopup, ShowReward, Complete };

    void ShowReward();
    void OnRewardsHandled();

    ConceptIntroductionMonitorBase<T>& m_monitor;
    const IntroducedConcept<T> m_concept;
    SequenceStageEnum m_sequenceStage = SequenceStageEnum::ShowPopup;
};

extern template class FSConceptIntroductionRewardPopup<account::InGameBoostType>;
extern template class FSConceptIntroductionRewardSequence<account::InGameBoostType>;
extern template class FSConceptIntroductionRewardPopup<account::PreGameBoostType>;
extern template class FSConceptIntroductionRewardSequence<account::PreGameBoostType>;

}  // namespace world_ui
