#pragma once

#include "kit/presentation/card_picker/card_picker_mono.h"
#include "kit/presentation/card_picker/card_picker_view.h"

namespace foundation {
class LocalisedTextLabel;
}
namespace presentation {
class AnimationFSMMono;
class BaseLayoutMono;
}  // namespace presentation
namespace social {
class MischiefCardSO;
}

namespace world {

// A card of an encounter. It lies face up.
class MischiefSocialFeatureCardPickerEntryMono : public presentation::CardPickerEntryMono {
public:
    void ShowCard(const social::MischiefCardSO& card);
    void PlayCallToActionAnimation(float normalisedOffsetTime);
    void PlaySelectAnimation();

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Image> m_bannerImage, m_rewardImage;
    engine::Ref<foundation::LocalisedTextLabel> m_descriptionText, m_rewardText;
    engine::Ref<presentation::AnimationFSMMono> m_animationFSMMono;
};

class MischiefSocialFeatureCardPickerEntryView : public presentation::CardPickerEntryView {
protected:
    void OnStateChangingToRevealingState() override {}
};

class MischiefSocialFeatureCardPickerMono : public presentation::CardPickerMono {
public:
    MischiefSocialFeatureCardPickerEntryMono& CardAt(int index) const;
    // Lays the cards out anew. To be called when other cards are shown than before.
    void ForceUpdate();

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<presentation::BaseLayoutMono> m_horizontalAnchoredLayoutMono;  // may be missing
};

// The cards of an encounter. The first that is touched wins, and the others go.
class MischiefSocialFeatureCardPickerView : public presentation::CardPickerView {
public:
    explicit MischiefSocialFeatureCardPickerView(MischiefSocialFeatureCardPickerMono& mono);

    int SelectedIndex() const { return m_selectedIndex; }

protected:
    void OnCardEnteringRevealingState(presentation::CardPickerEntryView& card) override;

private:
    int m_selectedIndex = 0;
};

}  // namespace world
