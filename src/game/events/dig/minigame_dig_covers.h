#pragma once

#include <array>

#include "kit/framework/flow/flow_input.h"
#include "kit/framework/flow/flow_message.h"

namespace engine {
class GridLayout;
class Template;
}  // namespace engine

namespace presentation {
class AnimationFSMMono;
}

namespace events {

// The button of a cover: a tap digs it away.
class FIMinigameDigCover : public framework::FIButton {
public:
    class MinigameDigRevealMessage : public framework::InputFlowMessage {
    public:
        explicit MinigameDigRevealMessage(FIMinigameDigCover& cover) : InputFlowMessage(cover), Index(cover.m_index) {}

        const int Index;
    };

    void SetIndex(int index) { m_index = index; }
    void OnPressed() override { SendMessage(std::make_shared<MinigameDigRevealMessage>(*this)); }

private:
    int m_index = 0;
};

// One clod of earth. Once it is gone, the hole has an edge towards each neighbour that is still there.
class MinigameDigCover : public engine::Component, public engine::IUpdated {
public:
    enum Side { Left, Right, Bottom, Top, k_sides };
    static constexpr const char* k_revealAnimation = "MDE_Reveal";
    static constexpr const char* k_removalAnimation = "MDE_Removal";

    FIMinigameDigCover& InputComponent() const { return *m_inputComponent; }
    // Whether the cover is gone, or going.
    bool HidingCover() const { return m_hidingCover; }
    void SetRevealedState(bool isRevealed);
    void HideCover(const char* animation);
    // Shows an edge at once, and hides it when the neighbour has gone.
    void SetEdge(Side side, bool isShown);

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    struct Edge {
        engine::Ref<engine::SceneObject> image;
        std::optional<float> hideTimer;
    };

    engine::Ref<engine::SceneObject> m_background;
    engine::Ref<FIMinigameDigCover> m_inputComponent;
    engine::Ref<presentation::AnimationFSMMono> m_animationFSM;
    std::array<Edge, k_sides> m_edges;
    float m_hideDuration = 0;  // in seconds
    bool m_hidingCover = false;
};

// The covers of a stage. Their indices run row by row from the lower left corner.
class MinigameDigCoversGrid : public engine::Component {
public:
    void SetupCovers(int width, int height);
    // Makes a grid of the size that the template names.
    void PreviewGrid() { SetupCovers(m_width, m_height); }

    engine::GridLayout& Grid() const { return *m_grid; }
    int Width() const { return m_width; }
    int ActiveCoverCount() const { return m_activeCovers.Count(); }
    engine::Maybe<MinigameDigCover> TryGetCover(int x, int y) const;
    bool IsRevealedAt(int index) const { return HasCover(index) && m_activeCovers[index]->HidingCover(); }

    // Changes a cover without a movement; the edges follow with UpdateAllEdges.
    void SetRevealStateForCover(int index, bool isRevealed);
    void AnimateCoverReveal(int index, bool playerInteracted);
    void UpdateAllEdges();

    void Describe(engine::Fields& f) override;

private:
    bool HasCover(int index) const { return index >= 0 && index < ActiveCoverCount(); }
    void UpdateEdges(int index);

    engine::List<std::shared_ptr<engine::Template>> m_coverTemplates;  // neighbouring covers use them in turn
    engine::Ref<engine::GridLayout> m_grid;
    int m_width = 1;
    int m_height = 1;
    engine::List<engine::Ref<MinigameDigCover>> m_activeCovers;
};

}  // namespace events
