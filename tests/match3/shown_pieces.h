#pragma once

#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/animation/clip_player.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/match_game.h"
#include "match3/views/bridge/view_animation.h"

namespace match3::test {

// An animation, or a place in the drawing order, that a module has asked a piece to show, and what was seen of it.
struct Showing {
    static constexpr float k_soon = 0.2f;

    const IEntity* piece;
    std::string driver;     // the module's name for what drives the piece
    std::string animation;  // or "Swappable's order", "Swappable's layer", for what isn't an animation
    int firstFrame;
    int frames = 0;                       // for how many frames the module asked for it
    int seen = 0;                         // in how many of these frames it was seen
    float beginning = 1;                  // the share of the clip that was over when it was first seen
    std::map<std::string, int> hiddenBy;  // what was seen in place of it, and in how many frames

    // A frame may pass until a picture follows its piece.
    bool IsSeenWhole() const { return frames - seen <= 1 && beginning < k_soon; }
};

// Watches frame by frame what the pieces of a match show, and what they would show if nothing else hid it.
class ShownPieces {
public:
    explicit ShownPieces(const IGrid& grid) : m_grid(grid) {}

    void Look() {
        ++m_frame;
        for (const IEntity* piece : m_grid.AssociatedEntities()) {
            const auto* const view = dynamic_cast<const MonoBasedEntityView*>(TryGetMainView(*piece).Get());
            if (view && view->GameObject()) LookAt(*piece, const_cast<MonoBasedEntityView&>(*view));
        }
        std::erase_if(m_asked, [this](const auto& entry) { return entry.second.lastFrame < m_frame; });
    }

    const std::vector<Showing>& Showings() const { return m_showings; }

    // Whether each piece of the first type is drawn in front of those of the second ("TokenRed TokenBlue") that it overlaps now; none if
    // there is no such pair.
    std::optional<bool> IsInFront(std::string_view types) const {
        const std::string_view first = types.substr(0, types.find(' ')), second = types.substr(types.find(' ') + 1);
        std::optional<bool> isInFront;
        for (const IEntity* one : m_grid.AssociatedEntities()) {
            for (const IEntity* other : m_grid.AssociatedEntities()) {
                if (one == other || one->EntityType() != first || other->EntityType() != second) continue;
                const auto place = PlaceOf(*one), otherPlace = PlaceOf(*other);
                if (!place || !otherPlace || glm::distance(glm::vec2(*place), glm::vec2(*otherPlace)) > k_overlap) continue;
                isInFront = isInFront.value_or(true) && place->z < otherPlace->z;
            }
        }
        return isInFront;
    }

    // Whether a piece of this type is seen at the place.
    bool IsAt(const glm::vec3& place, std::string_view type) const {
        constexpr float k_near = 0.1f;  // in cells
        return std::ranges::any_of(m_grid.AssociatedEntities(), [&](const IEntity* piece) {
            const auto middle = piece->EntityType() == type ? PlaceOf(*piece) : std::nullopt;
            return middle && glm::distance(glm::vec2(*middle), glm::vec2(place)) < k_near;
        });
    }

private:
    static constexpr float k_overlap = 0.6f;  // the largest distance between the middles of two pieces that overlap, in cells

    struct Asked {
        const EntityViewAnimationInstance* instance = nullptr;
        Number progress = 0;
        std::size_t index = 0;
        int lastFrame = 0;
    };

    void LookAt(const IEntity& piece, MonoBasedEntityView& view) {
        if (view.Animation()) LookAtAnimation(piece, view, *view.Animation());
        if (view.Layer()) LookAtChoice(piece, "'s layer", *view.Layer());
        if (view.Order()) LookAtChoice(piece, "'s order", *view.Order());
    }

    void LookAtChoice(const IEntity& piece, const char* output, const auto& mixer) {
        for (const auto* driver : mixer.Drivers()) {
            if (!driver->Active()) continue;
            Showing& showing = Find(piece, *driver, nullptr, output);
            ++showing.frames;
            showing.seen += driver->Value() == mixer.CurrentValue();
        }
    }

    void LookAtAnimation(const IEntity& piece, const MonoBasedEntityView& view, const EVDMAnimation& mixer) {
        const Maybe<EntityViewAnimationInstance> winner = mixer.CurrentValue();
        static const std::string s_nothing = "nothing";
        const std::string& winnerName = winner && winner->Animation() ? winner->Animation()->Name() : s_nothing;
        for (const auto* driver : mixer.Drivers()) {
            const EntityViewAnimationInstance* const instance = driver->Value().Get();
            if (!driver->Active() || !instance || !instance->Animation() || instance->Animation()->Name().empty()) continue;
            const std::string& animation = instance->Animation()->Name();
            Showing& showing = Find(piece, *driver, instance, "");
            ++showing.frames;
            if (instance == winner.Get() || IsSameClip(view, animation, winnerName)) {
                ++showing.seen;
                if (showing.beginning >= Showing::k_soon) showing.beginning = std::min(showing.beginning, ShareOfClip(view, animation));
            } else {
                ++showing.hiddenBy[winnerName];
            }
        }
    }

    // The entry of an animation that goes on, or a new one.
    Showing& Find(const IEntity& piece, const auto& driver, const EntityViewAnimationInstance* instance, const char* output) {
        const Number progress = instance && !instance->Animation()->Loop() ? instance->Progress() : 0;
        Asked& asked = m_asked[&driver];
        const bool goesOn = asked.lastFrame > 0 && asked.instance == instance && asked.progress <= progress &&
                            (!instance || m_showings[asked.index].animation == instance->Animation()->Name());
        if (!goesOn) {
            asked = {.instance = instance, .index = m_showings.size()};
            m_showings.push_back({&piece, driver.Name(), instance ? instance->Animation()->Name() : driver.Name() + output, m_frame});
        }
        asked.progress = progress;
        asked.lastFrame = m_frame;
        return m_showings[asked.index];
    }

    // Where the piece's picture is; none when there is nothing to see.
    static std::optional<glm::vec3> PlaceOf(const IEntity& piece) {
        const auto* const view = dynamic_cast<const MonoBasedEntityView*>(TryGetMainView(piece).Get());
        const auto picture = view && view->GameObject() ? view->GameObject()->FindInChildren<engine::SpriteRenderer>() : nullptr;
        return picture && picture->Object().WorldScale().x > 0.1f ? std::optional(picture->Object().Position()) : std::nullopt;
    }

    static bool IsSameClip(const MonoBasedEntityView& view, const std::string& animation, const std::string& other) {
        const auto states = view.GameObject()->Find<presentation::AnimationFSMMono>();
        const auto clip = states ? states->TryGetClipForState(animation) : nullptr;
        return clip && clip == states->TryGetClipForState(other);
    }

    // How far the picture is in the animation; 1 if it plays another one.
    static float ShareOfClip(const MonoBasedEntityView& view, const std::string& animation) {
        const auto states = view.GameObject()->FindInChildren<presentation::AnimationFSMMono>();
        const auto player = view.GameObject()->FindInChildren<engine::ClipPlayer>();
        if (!states || !player) return 0;  // the piece is animated in another way
        const auto clip = states->TryGetClipForState(animation);
        const auto playback = clip && states->GetCurrentState() == animation ? player->Playback(clip->Name()) : nullptr;
        return playback ? playback->NormalisedTime() : 1;
    }

    const IGrid& m_grid;
    int m_frame = 0;
    std::vector<Showing> m_showings;
    std::unordered_map<const void*, Asked> m_asked;  // by driver
};

}  // namespace match3::test
