#pragma once

#include "game/world/prizes/prize_wheel.h"
#include "rules/shop/adverts_settings_models.h"

namespace foundation {
class LocalisedTextLabel;
}

namespace shop {

class FMAdLotteryPopup : public world::FMPrizeWheel {
public:
    engine::Ref<engine::SceneObject> WatchAdButton, CloseButton;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Shows an advert, then the wheel. The prize is the player's, and saved, as soon as he has watched the advert.
class FSAdLotteryPopup : public framework::Screen<world::FSWorldBase, FMAdLotteryPopup, class FVAdLotteryPopup> {
public:
    enum class StateEnum { None, WaitingForAdWatch, WatchingAd, WaitingForSpin, Spinning, Spun };

    explicit FSAdLotteryPopup(world::WorldSceneServices& services);

protected:
    bool SendAnalytics() const override { return true; }
    void OnViewProvided() override;
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    void SetState(StateEnum state);
    void WatchAd();
    void Win();
    void Spin();
    void OnSpinCompleted() { m_state = StateEnum::Spun; }

    const AdLotterySettingsModel m_settings;  // the wheel stays as it was when it was opened
    StateEnum m_state = StateEnum::None;
    bool m_requestWatchAd = false;
    std::optional<int> m_prize;  // the slice of the prize that was drawn
    world::TileRewards m_rewards;
};

class FVAdLotteryPopup : public world::FVPrizeWheel {
public:
    explicit FVAdLotteryPopup(FMAdLotteryPopup& mono);

    void SetState(FSAdLotteryPopup::StateEnum state);

private:
    FMAdLotteryPopup& m_lottery;
};

class FMAdLotteryCooldownPopup : public world::FMWorldBase {
public:
    engine::Ref<foundation::LocalisedTextLabel> TimerText;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Tells how long it takes until the next turn.
class FSAdLotteryCooldownPopup : public framework::Screen<world::FSWorldBase, FMAdLotteryCooldownPopup> {
public:
    using Screen::Screen;

protected:
    bool SendAnalytics() const override { return true; }
    ProcessResult ProcessMessage(const IFlowMessage& message) override;
};

}  // namespace shop
