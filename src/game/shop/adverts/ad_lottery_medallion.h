#pragma once

#include "game/hud/medallions/medallion_factory.h"
#include "game/hud/medallions/medallion_input.h"
#include "game/hud/medallions/timed_medallion.h"

namespace shop {

class AdLotteryTimedMedallionMono : public hud::TimedMedallionMono {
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
class FIAdLotteryMedallion : public hud::FIEventMedallion {
public:
    engine::Maybe<framework::FlowState> TryCreateNextFlowState(world::WorldSceneServices& services) override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<hud::MessageDisplayer> m_messageDisplayer;
};

// Counts down to the next turn, and calls attention to it when it has come. It goes when the studio closes the lottery.
class AdLotteryMedallionView : public hud::TimedMedallionView, public hud::IInteractiveMedallion {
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

class AdLotteryMedallionCreator : public hud::MedallionFactory {
public:
    hud::MedallionViewList TryCreateMedallionViews(const std::string& identifier, hud::MedallionViewHolderMono& holders,
                                                   world::WorldSceneServices& services, const hud::MedallionViews& existing) override;
};

}  // namespace shop
