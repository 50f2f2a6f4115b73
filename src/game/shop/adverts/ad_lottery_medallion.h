#pragma once

#include "game/world_ui/medallions/medallion_factory.h"
#include "game/world_ui/medallions/medallion_input.h"
#include "game/world_ui/medallions/timed_medallion.h"

namespace shop {

class AdLotteryTimedMedallionMono : public world_ui::TimedMedallionMono {
public:
    engine::Ref<framework::FIButton> Button;

    void ShowReady(bool isReady);
    void SetConnectionImageState(bool isShown);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<presentation::AnimationFSMMono> m_medallionAnimationFsmMono;
    engine::Ref<engine::SceneObject> m_notificationObject, m_connectionIssueObject, m_activeParent, m_inactiveParent;
};

// The medallion's button. It opens the wheel, or tells how long it takes until the next turn.
class FIAdLotteryMedallion : public world_ui::FIEventMedallion {
public:
    engine::Maybe<framework::FlowState> TryCreateNextFlowState(world::WorldSceneServices& services) override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<world_ui::MessageDisplayer> m_messageDisplayer;
};

// Counts down to the next turn, and calls attention to it when it has come. It goes when the studio closes the lottery.
class AdLotteryMedallionView : public world_ui::TimedMedallionView, public world_ui::IInteractiveMedallion {
public:
    AdLotteryMedallionView(std::string medallionId, world::WorldSceneServices& services, AdLotteryTimedMedallionMono& mono);

    const std::string& MedallionId() const override { return m_medallionId; }
    framework::IFlowInput& FlowInputComponent() const override { return *m_lotteryMono->Button; }

    void Update() override;
    void DestroyMedallion() override;

protected:
    engine::DateTime EndTime() const override;

private:
    void OnConnectionStatusChanged(bool isConnected);

    const std::string m_medallionId;
    const world::WorldSceneServices& m_services;
    const engine::Ref<AdLotteryTimedMedallionMono> m_lotteryMono;
    std::int64_t m_secondOfLastPoll = 0;
    bool m_previousAdReady = false;
};

class AdLotteryMedallionCreator : public world_ui::MedallionFactory {
public:
    world_ui::MedallionViewList TryCreateMedallionViews(const std::string& identifier, world_ui::MedallionViewHolderMono& holders,
                                                        world::WorldSceneServices& services,
                                                        const world_ui::MedallionViews& existing) override;
};

}  // namespace shop
