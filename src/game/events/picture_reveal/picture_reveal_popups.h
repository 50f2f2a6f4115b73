#pragma once

#include "game/events/picture_reveal/picture_reveal_event.h"
#include "game/events/ui/titled_event_popup.h"
#include "game/rewards/ceremonies/reward_ceremony_options.h"

namespace analytics {
enum class EventInteractionContext;
}

namespace events {

// What the screens of a picture reveal have in common: that analytics hear when one is closed or covered.
class FSPictureRevealPopup : public framework::Closable<FSTitledEventPopup<PictureRevealEvent>> {
protected:
    FSPictureRevealPopup(world::WorldSceneServices& services, PictureRevealEvent& event, analytics::EventInteractionContext closingContext)
        : Closable(services, event), m_closingContext(closingContext) {}

    void StateEntry_Backgrounding() override;
    void StateEntry_Detaching() override;

private:
    void FireInteraction();

    const analytics::EventInteractionContext m_closingContext;
};

// Introduces the event with its grand prize.
class FSPictureRevealStartPopup
    : public framework::Screen<FSPictureRevealPopup, framework::LoadedWhenNeeded<class FMPictureRevealStartPopup>> {
public:
    FSPictureRevealStartPopup(world::WorldSceneServices& services, PictureRevealEvent& event);

protected:
    ProcessResult ProcessMessage(const IFlowMessage& message) override;
};

class FSPictureRevealInfoPopup
    : public framework::Screen<FSPictureRevealPopup, framework::LoadedWhenNeeded<class FMPictureRevealInfoPopup>> {
public:
    FSPictureRevealInfoPopup(world::WorldSceneServices& services, PictureRevealEvent& event);
};

// The screen on which the player buys covers. A completed picture is left on show for a while, in which he can do nothing.
class FSPictureRevealMainPopup : public framework::Screen<FSPictureRevealPopup, framework::LoadedWhenNeeded<class FMPictureRevealMainPopup>,
                                                          class FVPictureRevealMainPopup> {
public:
    static constexpr const char* k_grandPrizeLocKey = "Header[Grand_Prize]";

    FSPictureRevealMainPopup(world::WorldSceneServices& services, PictureRevealEvent& event);

protected:
    void StateEntry_Attaching() override;
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    void StateEntry_Detaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    // Begins the player's last chance, if the event is over. Its time may also run out while he looks.
    void TakeLastChance();
    void HandleCoverRemovalAtIndex(int index);
    void CompletePicture();
    void GoOnAfterPicture();
    framework::FlowState& BuildRewardFlowState(const rewards::RewardItems& rewards);
    void Save();

    // the message that starts the reward's ceremony; handled when the input lock ends
    std::shared_ptr<const framework::IFlowMessage> m_pendingRewardCeremony;
    std::optional<float> m_rewardCeremonyLockTime;  // the seconds that are left while the input is locked
    rewards::RewardItems m_grantedItems;            // the reward of the picture that was completed last
    bool m_needsToUpdateSaveData = false;
};

}  // namespace events
