#pragma once

#include "game/world/pos_or_neg/card_feature_view.h"

namespace world {

class FVPosOrNegSocialFeaturePopup;
class PosOrNegSocialFeatureCardPickedMessage;

// Makes the popup that the feature's medallion opens; none in a game without the feature.
engine::Maybe<framework::FlowState> TryCreateSocialFeaturePopup(WorldSceneServices& services);

// Lets the player spend one card on somebody: a hand is dealt, and the card that they turn robs or boosts. Between the deal and the pick
// there is no way out.
class FSPosOrNegSocialFeaturePopup
    : public framework::Screen<FSWorldBase, class FMPosOrNegSocialFeaturePopup, FVPosOrNegSocialFeaturePopup> {
public:
    static constexpr const char* k_dealButtonMessage = "Deal";

    explicit FSPosOrNegSocialFeaturePopup(WorldSceneServices& services);

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "player_choice"; }
    void StateEntry_Attaching() override;
    void StateEntry_Detaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    enum class Stage { Choosing, Dealt, Picked };

    void Select(social::ParticipantPtr participant);
    bool TryDeal();
    void OnCardPicked(const PosOrNegSocialFeatureCardPickedMessage& picked);

    Stage m_stage = Stage::Choosing;
    social::ParticipantPtr m_selectedParticipant;
};

class FMPosOrNegSocialFeatureOutOfCurrency : public FMCardFeatureBase {
public:
    engine::Ref<foundation::LocalisedTextLabel> SpeechBubbleLabel;
    engine::Ref<engine::SceneObject> SpeechBubbleRoot;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Meets a player without a card: it tells what others have done, and which level brings the next ones.
class FSPosOrNegSocialFeatureOutOfCurrency
    : public framework::Screen<FSWorldBase, FMPosOrNegSocialFeatureOutOfCurrency, FVCardFeatureBase> {
public:
    using Screen::Screen;

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "player_choice_indirect"; }
    void StateEntry_Attaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;
};

class FMPosOrNegSocialFeatureInfoPopup : public FMWorldBase {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FSPosOrNegSocialFeatureInfoPopup : public framework::Screen<framework::Closable<FSWorldBase>, FMPosOrNegSocialFeatureInfoPopup> {
public:
    using Screen::Screen;
};

}  // namespace world
