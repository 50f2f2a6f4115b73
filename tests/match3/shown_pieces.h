#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/animation/clip_player.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/match_game.h"
#include "match3/views/bridge/view_animation.h"

namespace match3::test {

// An animation that a module asked a piece to show, from then until it is over, and what was seen of it.
struct Showing {
    const IEntity* piece;
    const void* driver;
    const EntityViewAnimationInstance* instance;
    std::string driverName;
    std::string animation;
    int firstFrame;
    int frames = 0;       // for which it was asked for
    int seen = 0;         // of them
    float beginning = 1;  // the share of the clip after which it was first seen
    Number progress = 0;
    std::map<std::string, int> hiddenBy;  // what was seen in place of it, and in how many frames

    // A frame may pass until a picture follows its piece.
    bool IsSeenWhole() const { return frames - seen <= 1 && beginning < 0.2f; }
};

// Watches frame by frame what the pieces of a match show, and what they would show if nothing else hid it.
class ShownPieces {
public:
    explicit ShownPieces(const IGrid& grid) : m_grid(grid) {}

    void Look() {
        ++m_frame;
        for (const IEntity* piece : m_grid.AssociatedEntities()) {
            if (const Maybe<EVDMAnimation> mixer = TryGetAnimationMixer(*piece)) LookAt(*piece, *mixer);
        }
        std::erase_if(m_current, [this](const auto& entry) { return entry.second.lastFrame < m_frame; });
    }

    const std::vector<Showing>& Showings() const { return m_showings; }

    // Whether each piece of the first type is drawn in front of those of the second ("TokenRed TokenBlue") that it overlaps now; none if
    // there is no such pair. What has left the board flies over all.
    std::optional<bool> IsInFront(std::string_view types) const {
        const std::string_view first = types.substr(0, types.find(' ')), second = types.substr(types.find(' ') + 1);
        std::optional<bool> isInFront;
        for (const IEntity* one : m_grid.AssociatedEntities()) {
            for (const IEntity* other : m_grid.AssociatedEntities()) {
                if (one == other || one->EntityType() != first || other->EntityType() != second || !other->AttachedToGrid()) continue;
                const auto place = PlaceOf(*one), otherPlace = PlaceOf(*other);
                if (!place || !otherPlace || glm::distance(glm::vec2(*place), glm::vec2(*otherPlace)) > k_overlap) continue;
                isInFront = isInFront.value_or(true) && place->z < otherPlace->z;
            }
        }
        return isInFront;
    }

private:
    static constexpr float k_overlap = 0.6f;  // cells between the middles

    struct Current {
        std::size_t index;
        int lastFrame;
    };
    using Driver = EntityViewDriver<Maybe<EntityViewAnimationInstance>>;

    void LookAt(const IEntity& piece, const EVDMAnimation& mixer) {
        const auto* const view = dynamic_cast<const MonoBasedEntityView*>(TryGetMainView(piece).Get());
        if (!view || !view->GameObject()) return;
        const Maybe<EntityViewAnimationInstance> winner = mixer.CurrentValue();
        const std::string winnerName = winner && winner->Animation() ? "\"" + winner->Animation()->Name() + "\"" : "nothing";
        for (const Driver* driver : mixer.Drivers()) {
            const EntityViewAnimationInstance* const instance = driver->Value().Get();
            if (!driver->Active() || !instance || !instance->Animation()) continue;
            Showing& showing = Find(piece, *driver, *instance);
            ++showing.frames;
            if (instance == winner.Get()) {
                if (showing.seen++ == 0) showing.beginning = ShareOfClip(*view, instance->Animation()->Name());
            } else {
                ++showing.hiddenBy[winnerName];
            }
        }
    }

    Showing& Find(const IEntity& piece, const Driver& driver, const EntityViewAnimationInstance& instance) {
        const std::string& animation = instance.Animation()->Name();
        const auto found = m_current.find(&driver);
        if (found != m_current.end()) {
            Showing& showing = m_showings[found->second.index];
            const bool hasRestarted = instance.Progress() < showing.progress && !instance.Animation()->Loop();
            if (showing.instance == &instance && showing.animation == animation && !hasRestarted) {
                found->second.lastFrame = m_frame;
                showing.progress = instance.Progress();
                return showing;
            }
        }
        m_current[&driver] = {m_showings.size(), m_frame};
        return m_showings.emplace_back(Showing{&piece, &driver, &instance, driver.Name(), animation, m_frame});
    }

    // Where the picture is; none when there is nothing to see.
    static std::optional<glm::vec3> PlaceOf(const IEntity& piece) {
        const auto* const view = dynamic_cast<const MonoBasedEntityView*>(TryGetMainView(piece).Get());
        const auto picture = view && view->GameObject() ? view->GameObject()->FindInChildren<engine::SpriteRenderer>() : nullptr;
        return picture && picture->Object().WorldScale().x > 0.1f ? std::optional(picture->Object().Position()) : std::nullopt;
    }

    // How far the picture is in the animation; 1 if it plays another one.
    static float ShareOfClip(const MonoBasedEntityView& view, const std::string& animation) {
        const auto states = view.GameObject()->FindInChildren<presentation::AnimationFSMMono>();
        const auto player = view.GameObject()->FindInChildren<engine::ClipPlayer>();
        if (!states || !player) return 0;  // it is shown in another way
        const auto clip = states->TryGetClipForState(animation);
        const auto playback = clip && states->GetCurrentState() == animation ? player->Playback(clip->Name()) : nullptr;
        return playback ? playback->NormalisedTime() : 1;
    }

    const IGrid& m_grid;
    int m_frame = 0;
    std::vector<Showing> m_showings;
    std::map<const void*, Current> m_current;
};

}  // namespace match3::test
