#pragma once

#include <glm/vec2.hpp>

#include "kit/framework/flow/flow_input.h"
#include "kit/framework/flow/flow_message.h"

namespace engine {
class CanvasGroup;
class GridLayout;
class Image;
class Label;
class MaskingShape;
class SoftMaskedImage;
class Sprite;
class Template;
}  // namespace engine

namespace presentation {
class AnimationFSMMono;
}

namespace events {

class PictureRevealModule;

// The button of a cover: a tap buys it away.
class FIPictureRevealCover : public framework::FIButton {
public:
    class PictureRevealMessage : public framework::InputFlowMessage {
    public:
        explicit PictureRevealMessage(FIPictureRevealCover& cover) : InputFlowMessage(cover), Index(cover.m_index) {}

        const int Index;
    };

    void SetIndex(int index) { m_index = index; }
    void OnPressed() override { SendMessage(std::make_shared<PictureRevealMessage>(*this)); }

private:
    int m_index = 0;
};

// The opening in the picture's mask under one cover.
class RevealControl : public engine::Component {
public:
    engine::Ref<engine::MaskingShape> MaskingShape;
    float EdgeSize = 0;  // half the width of the soft edge

    // How far the opening is: from 0, closed, to 1.
    float Reveal() const { return m_reveal; }
    void SetReveal(float reveal);
    static glm::vec2 SoftnessRange(float reveal, float edgeSize);

    void Describe(engine::Fields& f) override;

private:
    float m_reveal = 0;
};

// One cover with its price. It fades while the picture opens beneath it.
class PictureRevealCover : public engine::Component, public engine::IUpdated {
public:
    static constexpr const char* k_revealAnimation = "PRE_Reveal";

    void SetIndex(int index) { m_inputComponent->SetIndex(index); }
    void SetLinkedMaskElement(RevealControl& revealControl) { m_linkedMaskElement = revealControl; }
    void SetRevealCost(int cost);
    void SetRevealedState(bool isRevealed);
    void HideCover();

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    float m_fadeRate = 1;  // the opacity that a cover loses in a second
    engine::Ref<engine::Label> m_costLabel;
    engine::Ref<engine::SceneObject> m_freeLabel;  // in the cost's place when there is nothing to pay
    engine::Ref<FIPictureRevealCover> m_inputComponent;
    engine::Ref<presentation::AnimationFSMMono> m_animationFSM;
    engine::Ref<RevealControl> m_linkedMaskElement;
    bool m_hidingCover = false;
};

// The covers of a picture, in reading order.
class PictureRevealCoversGrid : public engine::Component {
public:
    void SetupPictureCovers(int width, int height);
    // Makes a grid of the size that the template names.
    void PreviewGrid() { SetupPictureCovers(m_width, m_height); }
    const engine::List<engine::Ref<PictureRevealCover>>& ActiveCovers() const { return m_activeCovers; }

    // Writes a cover's price; nothing happens for an index that no cover has.
    void SetRevealCostForCover(int index, int cost);
    void SetRevealStateForCover(int index, bool isRevealed);
    void AnimateCoverReveal(int index);

    void EnableMask(bool isEnabled);
    void ClearMaskParts();

    void Describe(engine::Fields& f) override;

private:
    bool HasCover(int index) const { return index >= 0 && index < m_activeCovers.Count(); }

    engine::Shared<engine::Template> m_coverObject, m_maskPart;
    engine::Ref<engine::GridLayout> m_grid, m_maskGrid;
    engine::Ref<engine::SoftMaskedImage> m_softMask;
    int m_width = 1;
    int m_height = 1;
    engine::List<engine::Ref<PictureRevealCover>> m_activeCovers;
};

// The frame that shows one picture: complete, under its covers, or locked.
class PictureRevealElement : public engine::Component {
public:
    void SetNotUnlockedState();
    // Shows the covers that the saved game has.
    void SetInProgressState(const PictureRevealModule& pictureRevealModule);
    void SetCompleteState();
    void SetHiddenPictureSprite(std::shared_ptr<engine::Sprite> sprite);

    void HideCoverAtIndex(int index) { m_pictureRevealCoversGrid->AnimateCoverReveal(index); }
    void HideParticleEffect();

    void Describe(engine::Fields& f) override;

private:
    void SetupCoversGrid(const PictureRevealModule& pictureRevealModule);
    void HideCovers();

    engine::Ref<engine::Image> m_hiddenPicture;
    engine::Ref<PictureRevealCoversGrid> m_pictureRevealCoversGrid;
    engine::Ref<engine::SceneObject> m_notUnlockedYetObject, m_revealParticleEffect;
};

}  // namespace events
