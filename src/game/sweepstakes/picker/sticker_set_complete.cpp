#include "game/sweepstakes/picker/sticker_set_complete.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/sweepstakes/play_rewards.h"
#include "kit/foundation/scene/transform_utils.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/currency_stream/currency_stream_controller.h"

namespace sweepstakes {

class FMSweepStakesStickerSetComplete : public shop::FMShopScreen {
public:
    engine::List<engine::Ref<engine::Image>> Set2Images, Set3Images;
    engine::Shared<rewards::InventoryItemSpriteAtlas> SpriteAtlas;
    float StreamDuration = 0;  // seconds
    engine::Ref<presentation::CurrencyStreamMono> StreamObject;
    engine::Ref<engine::SceneObject> FlyCeremonyDestination, FlyCeremonyControlPoint1, FlyCeremonyControlPoint2;
    engine::EventList StreamObjectReachedDestination;
    engine::Ref<presentation::AnimationFSMMono> MainScreenAnimator;

    void Describe(engine::Fields& f) override {
        FMShopScreen::Describe(f);
        f("Set2Images", Set2Images)("Set3Images", Set3Images)("SpriteAtlas", SpriteAtlas);
        f("StreamDuration", StreamDuration)("StreamObject", StreamObject)("StreamObjectReachedDestination", StreamObjectReachedDestination);
        f("FlyCeremonyDestination", FlyCeremonyDestination)("MainScreenAnimator", MainScreenAnimator);
        f("FlyCeremonyControlPoint1", FlyCeremonyControlPoint1)("FlyCeremonyControlPoint2", FlyCeremonyControlPoint2);
    }

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVSweepStakesStickerSetComplete
    : public framework::FVAnimatedArbitratedUI<FMSweepStakesStickerSetComplete, ISweepStakeServicesPackage> {
public:
    explicit FVSweepStakesStickerSetComplete(FMSweepStakesStickerSetComplete& mono) : FVAnimatedArbitratedUI(mono), m_mono(mono) {}

    void ShowSet(const promo_play::RedeemableSet& set) {
        m_isSetOfThree = set.ItemBalances.SetItemBalances.size() > 2;
        const auto& images = m_isSetOfThree ? m_mono.Set3Images : m_mono.Set2Images;
        std::size_t next = 0;
        for (const auto& [backendId, balance] : set.ItemBalances.SetItemBalances) {
            const auto identifier = SweepStakeRewardIdentifierConverter::TryConvertBackendIdentifierToClientIdentifier(backendId);
            const SpritePtr sprite = identifier ? m_mono.SpriteAtlas->TryGetSprite(*identifier) : nullptr;
            if (sprite && next < images.size()) images[next++]->SetSprite(sprite);
        }
    }

protected:
    std::string PresentAnimName() const override { return m_isSetOfThree ? "Show3" : "Show2"; }

    void StateEntry_Presenting() override {
        engine::SceneObject& stickers = m_mono.StreamObject->Object();
        foundation::TransformUtils::ResetUIRect(stickers);
        stickers.SetActive(true);
        FVAnimatedArbitratedUI::StateEntry_Presenting();
    }

    engine::Routine DismissSequence() override {
        m_mono.MainScreenAnimator->GoToState("MiniGameOut");
        while (m_mono.MainScreenAnimator->IsPlaying()) co_yield engine::k_nextFrame;

        presentation::CurrencyStreamController flight;
        StartFlight(flight);
        while (!flight.FSM().IsInState(presentation::CurrencyStreamFSM::States::Inactive)) {
            flight.Update(m_mono.GetEngine().Time().Delta());
            co_yield engine::k_nextFrame;
        }
        m_mono.StreamObjectReachedDestination.Raise();
        while (IsAnimating()) co_yield engine::k_nextFrame;
    }

private:
    void StartFlight(presentation::CurrencyStreamController& flight) const {
        using Ease = foundation::EasingFunction::Ease;
        const glm::vec3 start = m_mono.StreamObject->Object().Position(), end = m_mono.FlyCeremonyDestination->Position();
        flight.Initialise(*m_mono.StreamObject);
        flight.AddTween(std::make_unique<presentation::BezierVector3Tween>(
            start, end, m_mono.FlyCeremonyControlPoint1->Position() - start, m_mono.FlyCeremonyControlPoint2->Position() - end,
            presentation::TweenTiming{m_mono.StreamDuration, 0, Ease::EaseInCubic}));
        flight.AddTween(std::make_unique<presentation::EngineVector3Tween>(
            glm::vec3(1), glm::vec3(0.1f), presentation::TweenTiming{m_mono.StreamDuration, 0, Ease::Linear},
            presentation::EngineTransformTweenIds::Scale));
        flight.Start(0);
    }

    FMSweepStakesStickerSetComplete& m_mono;
    bool m_isSetOfThree = false;
};

std::unique_ptr<framework::FlowView> FMSweepStakesStickerSetComplete::CreateFlowView() {
    return std::make_unique<FVSweepStakesStickerSetComplete>(*this);
}

static const engine::Registered<FMSweepStakesStickerSetComplete> s_stickerSetComplete;

FSSweepStakesStickerSetComplete::FSSweepStakesStickerSetComplete(ISweepStakeServicesPackage& services,
                                                                 promo_play::RedeemableSet redeemableSet)
    : Screen(services), m_redeemableSet(std::move(redeemableSet)) {}

void FSSweepStakesStickerSetComplete::OnViewProvided() {
    View()->ShowSet(m_redeemableSet);
    FSSweepStakesBase::OnViewProvided();
}

void FSSweepStakesStickerSetComplete::StateEntry_Active() {
    FSSweepStakesBase::StateEntry_Active();
    ReportInteraction(analytics::EventInteractionContext::EventInfoPopup);
}

}  // namespace sweepstakes
