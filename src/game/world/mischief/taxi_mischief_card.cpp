/*
 * Shows the taxi's card flying to the opponent, then a payout moving from the opponent to the
 * player, and grants the extra die. FSTaxiMischiefCard hands its view the card's scene object and
 * the opponent as soon as the view is provided, since PresentSequence uses both. The sequence runs
 * one step after another across frames. The die itself is granted in StateUpdate_Active, apart
 * from the animation.
 */
#include "game/world/mischief/taxi_mischief_card.h"

#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "game/world/board/avatar_view.h"
#include "game/world/camera/world_camera_service.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "rules/board/runtime/avatar_presenters.h"
#include "rules/board/runtime/board_service.h"
#include "rules/social/mischief/mischief_social_feature_service.h"

namespace world {
namespace {

const engine::Registered<FMTaxiMischiefCard> s_taxiMischiefCard;

glm::vec3 PlaceOfFigure(const board::GameAvatarPresenter& token) {
    return dynamic_cast<AvatarView&>(token.View()).AvatarHolderTransform().Position();
}

}  // namespace

// The view of the taxi's card. Its whole show is the animation with which it is presented.
class FVTaxiMischiefCard : public FVWorldBase {
public:
    explicit FVTaxiMischiefCard(FMTaxiMischiefCard& mono) : FVWorldBase(mono), m_derivedMono(mono) {}

    void Init(engine::SceneObject& card, board::GameAvatarPresenter& opponent) {
        m_card = card;
        m_opponentAvatarPresenter = opponent;
    }

protected:
    engine::Routine PresentSequence() override {
        board::GameAvatarPresenter& player = m_services->boardService->PlayerAvatarPresenter();
        board::GameAvatarPresenter& opponent = *m_opponentAvatarPresenter;
        // Both figures and the card are read before anything moves; cardStart is needed again at
        // the end to put the card back.
        const glm::vec3 payer = PlaceOfFigure(opponent), payee = PlaceOfFigure(player), cardStart = m_card->Position();
        SetObjectActive(true);
        co_yield FlyCard(cardStart, payer);
        // The card stays switched off to the end of the sequence, so whoever shows it again has to
        // activate it.
        m_card->SetActive(false);
        for (const auto hit = opponent.PlayAsyncAnim("Avatar_SocialPayoutOpponent"); !hit.IsCompleted();) co_yield engine::k_nextFrame;

        // Not waited for, so the opponent's animation runs while the payout is moving.
        opponent.PlayAsyncAnim("Avatar_SocialPayout");
        co_yield MovePayout(payer, payee);
        for (const auto paid = player.PlayAsyncAnim("Avatar_SocialPayoutReceived"); !paid.IsCompleted();) co_yield engine::k_nextFrame;

        // The object belongs to the picker entry, so it is given back at its old position, with no
        // rotation and a scale of 1.
        m_card->SetPosition(cardStart);
        m_card->SetLocalRotation({1, 0, 0, 0});
        m_card->SetLocalScale(glm::vec3(1));
    }

private:
    float Delta() const { return m_derivedMono.GetEngine().Time().Delta(); }

    engine::Routine FlyCard(glm::vec3 start, glm::vec3 opponent) {
        const engine::Canvas& canvas = *m_card->FindInParents<engine::Canvas>();
        const glm::vec2 onScreen(m_services->cameraService->CameraComponent().WorldToScreen(opponent));
        // Takes x and y from the opponent's place on the canvas and keeps the card's own depth.
        const glm::vec3 end(glm::vec2(canvas.ScreenToWorld(onScreen)), start.z);
        for (float elapsed = 0; elapsed < m_derivedMono.CardMovementDuration; elapsed += Delta()) {
            // The cube makes the card start slowly: at half the time it has gone 0.5 * 0.5 * 0.5 =
            // 0.125 of the way. The arc peaks at half the way, which with 0.75 seconds is reached
            // after about 0.6.
            const float way = std::pow(elapsed / m_derivedMono.CardMovementDuration, 3.f);
            const float height = std::sin(way * glm::pi<float>()) * m_derivedMono.CardMaxYOffset * canvas.ScaleFactor();
            m_card->SetPosition(glm::mix(start, end, way) + glm::vec3(0, height, 0));
            co_yield engine::k_nextFrame;
        }
    }

    engine::Routine MovePayout(glm::vec3 from, glm::vec3 to) {
        m_derivedMono.PayoutObject->SetActive(true);
        m_derivedMono.Animation->Play("SocialPayoutActivate");
        // Linear, unlike the card's flight. A duration of 0 skips the loop, so nothing is divided
        // by zero.
        for (float elapsed = 0; elapsed < m_derivedMono.PayoutDuration; elapsed += Delta()) {
            m_derivedMono.PayoutObject->SetPosition(glm::mix(from, to, elapsed / m_derivedMono.PayoutDuration));
            co_yield engine::k_nextFrame;
        }
        m_derivedMono.PayoutObject->SetActive(false);
    }

    FMTaxiMischiefCard& m_derivedMono;
    engine::Ref<engine::SceneObject> m_card;
    engine::Maybe<board::GameAvatarPresenter> m_opponentAvatarPresenter;
};

void FMTaxiMischiefCard::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("CardMaxYOffset", CardMaxYOffset)("CardMovementDuration", CardMovementDuration)("PayoutDuration", PayoutDuration);
    f("PayoutObject", PayoutObject)("Animation", Animation);
}

std::unique_ptr<framework::FlowView> FMTaxiMischiefCard::CreateFlowView() { return std::make_unique<FVTaxiMischiefCard>(*this); }

void FSTaxiMischiefCard::OnViewProvided() {
    FSWorldBase::OnViewProvided();
    View()->Init(m_cardPickerEntryMono->Object(), m_opponentAvatarPresenter);
}

void FSTaxiMischiefCard::StateUpdate_Active() {
    // The die is granted before the screen leaves the stack, and the delegate is called last, so
    // the caller finds both done.
    m_services.mischiefSocialFeatureService->SetExtraDieAvailable(true);
    Stack()->Pop();
    m_onCompletedDelegate();
}

}  // namespace world
