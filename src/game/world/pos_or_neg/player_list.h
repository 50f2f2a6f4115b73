#pragma once

#include "kit/framework/flow/flow_input.h"
#include "kit/framework/flow/flow_message.h"
#include "rules/account/facets/social_feature_history.h"
#include "rules/social/bots/participants.h"

namespace account {
class CooldownService;
}
namespace engine {
class Image;
}
namespace foundation {
class LocalisedTextLabel;
}
namespace presentation {
class AnimationFSMMono;
}

namespace world {

struct WorldSceneServices;

class FIPosOrNegSocialFeaturePlayerSelect : public framework::FIButton {
public:
    social::ParticipantPtr Participant;

    void OnPressed() override;
};

class PosOrNegSocialFeaturePlayerSelectMessage : public framework::InputFlowMessage {
public:
    explicit PosOrNegSocialFeaturePlayerSelectMessage(FIPosOrNegSocialFeaturePlayerSelect& button)
        : InputFlowMessage(button), Participant(button.Participant) {}

    const social::ParticipantPtr Participant;
};

// One row: somebody, and what they last did to the player.
class PosOrNegSocialFeaturePlayerListEntryMono : public engine::Component {
public:
    // Shows a player. Without a record they are a recommendation.
    void Show(const social::ParticipantPtr& participant, const std::optional<account::PosOrNegSocialFeatureHistoryRecord>& record,
              const WorldSceneServices& services);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<FIPosOrNegSocialFeaturePlayerSelect> m_flowInputButton;
    engine::Ref<foundation::LocalisedTextLabel> m_nameLabel, m_positiveContextLabel, m_negativeContextLabel, m_timeLabel;
    engine::Ref<engine::Image> m_avatarImage;
};

// The list as it stands in the template. Its rows stand in one column with the two subtitles, which lays itself out.
class PosOrNegSocialFeaturePlayerListMono : public engine::Component {
public:
    engine::Ref<framework::FIButton> ToggleButton;
    engine::List<engine::Ref<PosOrNegSocialFeaturePlayerListEntryMono>> Entries;
    engine::Ref<presentation::AnimationFSMMono> ToggleAnimator;
    engine::Ref<presentation::AnimationFSMMono> ButtonAnimator;  // may be missing
    int MaximumRecommendedPlayers = 3;
    engine::Ref<engine::SceneObject> RecommendedSubtitleLabel, HistorySubtitleLabel, NoPastDealsLabel;

    void Describe(engine::Fields& f) override;
};

// The list of other players that slides over a popup.
class PosOrNegSocialFeaturePlayerListView {
public:
    using History = account::PosOrNegSocialFeatureHistoryCollection;

    PosOrNegSocialFeaturePlayerListView(PosOrNegSocialFeaturePlayerListMono& mono, const WorldSceneServices& services)
        : m_mono(mono), m_services(services) {}

    // Fills a list to choose from: a few recommendations, and those with whom the player has a past. Players who can't be chosen
    // again yet are left out.
    void Init(const social::Participants& participants, const History& actionHistory, account::CooldownService& cooldownProvider);
    // Fills a list that only shows the player's past with others, with nobody to choose.
    void Init(const social::Participants& participants, const History& actionHistory);

    // Opens or closes the list, unless it is sliding.
    void Toggle();
    void HideImmediately();

private:
    void HideEntries();
    void ShowEntry(int index, const social::ParticipantPtr& participant, const std::optional<History::Record>& record);

    PosOrNegSocialFeaturePlayerListMono& m_mono;
    const WorldSceneServices& m_services;
    bool m_active = false;
};

}  // namespace world
