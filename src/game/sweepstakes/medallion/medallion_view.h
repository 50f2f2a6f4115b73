#pragma once

#include "game/hud/medallions/medallion_input.h"
#include "game/hud/medallions/timed_medallion.h"
#include "game/rewards/streams/stream_destination_provider.h"
#include "services/promo_play/event_card.h"
#include "services/promo_play/request_result.h"

namespace engine {
class ClipPlayer;
class Image;
}  // namespace engine

namespace sweepstakes {

class SweepStakeCompositeEvent;
class SweepStakeEventComponentProxy;
class SweepStakeService;

class SweepStakeTimedMedallionMono : public hud::TimedMedallionMono {
public:
    engine::Ref<framework::FIButton> Button;
    engine::Ref<engine::SceneObject> CeremonyStreamTargetEntityIcon;

    void SetNotificationImageState(bool isShown);
    void SetConnectionImageState(bool isShown);
    // Puts on the event's pictures. What the event lacks stays as the template has it.
    void ApplyArt(const SweepStakeEventComponentProxy& theme);
    void PlayMedallionAnimation(std::string_view clip);
    void StopMedallionAnimations();
    // Opens the main screen. Offline the medallion says why nothing opens.
    void OnPressed();

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::ClipPlayer> m_medallionAnimator;
    engine::Ref<engine::SceneObject> m_notificationObject, m_connectionIssueObject;
    engine::Ref<hud::MessageDisplayer> m_connectionIssueMessage;
    engine::Ref<engine::Image> m_backingImage, m_labelImage, m_tokenBackingImage;
    engine::List<engine::Ref<engine::Image>> m_tokenImages;
};

// The medallion's button. It opens the main screen, or says why it can't.
class FISweepStakeMedallion : public hud::FIEventMedallion {
public:
    engine::Maybe<framework::FlowState> TryCreateNextFlowState(world::WorldSceneServices& services) override;
};

// Counts down to the cut-off. After that it is the last chance for those who have something left to play or redeem. The medallion stays for
// all who have taken part, until the end.
class SweepStakeEventMedallionView : public hud::TimedMedallionView,
                                     public hud::IInteractiveMedallion,
                                     public rewards::IInventoryStreamDestination {
public:
    static constexpr const char* k_unknownTimeLocaKey = "New";

    SweepStakeEventMedallionView(SweepStakeTimedMedallionMono& mono, world::WorldSceneServices& services);

    const std::string& MedallionId() const override { return m_medallionId; }
    framework::IFlowInput& FlowInputComponent() const override { return *m_ownMono->Button; }
    void Update() override;
    void Release() override;

    account::InventoryTypeEnum InventoryType() const override { return account::InventoryTypeEnum::SweepStakeCurrency; }
    engine::SceneObject& StreamDestinationPosition() override { return *m_ownMono->CeremonyStreamTargetEntityIcon; }
    void PlayArrivalAnimation() override;
    void StopArrivalAnimation() override;

protected:
    engine::DateTime EndTime() const override;
    void UpdateTimerLabel() override;

private:
    bool HasSomethingLeft();
    engine::Task<> LookForCard();
    void ForgetAssumedCard();
    void OnScratched(promo_play::RequestResult result, const std::optional<promo_play::ScratchResult>& scratch);
    void OnEventChanged(SweepStakeCompositeEvent& event);
    void OnEventRefreshed(SweepStakeCompositeEvent& event);
    void OnConnectionStatusChanged(bool isConnected);
    void RefreshNotification(int count);

    const std::string m_medallionId;
    const engine::Ref<SweepStakeTimedMedallionMono> m_ownMono;
    const SweepStakeService& m_sweepstakes;
    const SweepStakeCompositeEvent& m_compositeEvent;
    std::optional<bool> m_hasCard;  // whether the player has an unfinished card; asked for only when it matters
    bool m_isCardAssumed = false;   // m_hasCard is a guess, as the partner hasn't answered
};

}  // namespace sweepstakes
