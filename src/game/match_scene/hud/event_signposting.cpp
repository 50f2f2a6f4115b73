/*
 * Turns the live events that are active at the start of a level into listeners on the entity
 * factory. The controller filters the events and builds a signposter for each race or reward
 * track, and the base class subscribes it to the creation of entities. From then on the
 * signposters decide by an entity's type and flags whether it gets a credit, credit takers or
 * both. The takers are handed the shared progress tracker, so it and the factory are needed for as
 * long as entities are created.
 */
#include "game/match_scene/hud/event_signposting.h"

#include "game/events/core/collecting_events.h"
#include "game/match_scene/boosts/pre_game_boost_placer.h"
#include "game/match_scene/event_credit_takers.h"
#include "game/match_scene/match_game_observer.h"
#include "match3/core/entities/entity.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/session/view_choice_settings.h"
#include "match3/dynamics/lifecycle/lifecycle.h"

namespace match_scene {

using match3::CombinedEntityCreditTaker;
using match3::CreditIndicatorCreationStageEnum;
using match3::EntitySingleCredit;
using match3::EntitySpecification;
using match3::IEntity;

namespace {

constexpr std::string_view k_colourBomb = "EntitySpecialColorBomb";  // begins the types of a colour bomb, alone or merged
constexpr std::string_view k_doubleColourBomb = "EntitySpecialDoubleColourBomb";
constexpr std::string_view k_lineBomb = "EntitySpecialLineBomb";
constexpr std::string_view k_singleHitBoost = "EntityInGameBoostSingleHit";
constexpr std::string_view k_targetBomb = "EntitySpecialTargetBomb";
constexpr std::string_view k_weakTargetBomb = "EntitySpecialWeakTargetBomb";

// A reward track's pieces, and how their counts look.
struct RewardTrackToken {
    // Compared with an entity's type name, so it must be spelled exactly like one.
    std::string targetId;
    std::string indicatorType;
    bool shouldShowIndicator;
};

void AttachCredit(IEntity& entity) { entity.Lifecycle()->TrySetCredit(entity.Match().New<EntitySingleCredit>(entity)); }

// Adds one credit taker for each way in which the piece destroys others. Takers of other events stay.
template <class Taker, class... Args>
void AddCreditTakers(IEntity& entity, const Args&... args) {
    // An entity that has no way to destroy others yields nothing here, and the loop leaves it
    // unchanged.
    for (match3::IEntityCreditable* creditable : match3::EntityCreditUtils::GetDestructionCreditablesFromEntity(entity)) {
        auto& taker = entity.Match().New<Taker>(entity, args...);
        // Setting the new taker alone would replace one that another event's signposter has put
        // there. With a race and a reward track active, a colour bomb passes through here twice
        // and ends up with both takers combined.
        creditable->TrySetCreditTaker(CombinedEntityCreditTaker::CombineWithExisting(entity.Match(), taker, creditable->CreditTaker()));
    }
}

// For reward tracks whose pieces count when they are destroyed.
class ColourTokenRewardTrackEventSignposter : public InGameSignposter {
public:
    ColourTokenRewardTrackEventSignposter(match3::IEntityFactory& entityFactory, EventProgressTracker& tracker, RewardTrackToken token)
        : InGameSignposter(entityFactory, tracker), m_token(std::move(token)) {}

protected:
    void OnEntityCreated(const EntitySpecification&, IEntity& entity) override {
        const std::string& type = entity.EntityType();
        // There is no return after this: a token that is itself able to destroy others goes on to
        // get credit takers below.
        if (type == m_token.targetId) AttachCredit(entity);
        if (type.starts_with(k_lineBomb) || type == k_singleHitBoost) return;
        const bool isColourBomb = type.starts_with(k_colourBomb);
        // Colour bombs ask for their indicators at once, the remaining types at the end of the
        // lifecycle.
        const auto stage = isColourBomb ? CreditIndicatorCreationStageEnum::Immediate : CreditIndicatorCreationStageEnum::LifecycleEnd;
        // The tracker goes through std::ref because AddCreditTakers receives its arguments as
        // const references; passed plainly, it would reach the taker's constructor as const.
        AddCreditTakers<EventEntityIndicatorDelegateCreatingCreditTaker>(entity, m_token.targetId, m_token.indicatorType, stage,
                                                                         isColourBomb, m_token.shouldShowIndicator,
                                                                         std::ref(m_eventProgressTracker));
    }

private:
    const RewardTrackToken m_token;
};

// For reward tracks whose pieces count when the player makes them.
class TargetBombRewardTrackEventSignposter : public InGameSignposter {
public:
    TargetBombRewardTrackEventSignposter(match3::IEntityFactory& entityFactory, EventProgressTracker& tracker, RewardTrackToken token)
        : InGameSignposter(entityFactory, tracker), m_token(std::move(token)) {}

protected:
    void OnEntityCreated(const EntitySpecification&, IEntity& entity) override {
        // Both tests must pass: a target bomb placed as a pre-game boost is a token, yet it stops
        // here.
        if (!IsToken(entity) || !IsMadeByPlayer(entity)) return;
        // A second credit, for making the piece; the piece's own credit is for those who destroy it.
        auto& credit = entity.Match().New<EntitySingleCredit>(entity);
        // The taker is attached before the credit is given, so that it is in place when the credit
        // is handed out on the next statement. This happens during creation and does not wait for
        // the piece to be destroyed.
        credit.TryTakeCredit(entity.Match().New<EntitySpawningCreditTaker>(entity, m_token.targetId, m_token.indicatorType,
                                                                           m_token.shouldShowIndicator, m_eventProgressTracker));
        credit.TryGiveCredit();
    }

private:
    bool IsToken(const IEntity& entity) const {
        // The weak variant counts as a target bomb, but not the other way round: with the weak
        // type as target, only the exact name matches.
        return entity.EntityType() == m_token.targetId || (m_token.targetId == k_targetBomb && entity.EntityType() == k_weakTargetBomb);
    }
    static bool IsMadeByPlayer(const IEntity& entity) {
        using enum GameEntityFlags;
        // Flags are bits, so the origins that do not count are joined into one mask. A piece with
        // CreatedByMechanic set leaves a non-zero result and is refused, whatever other flags it
        // has; a piece with none of the four gives 0 and passes.
        constexpr int others = static_cast<int>(PreSpawned) | static_cast<int>(CreatedAsPreGameBoost) |
                               static_cast<int>(CreatedAsWinStreakBoost) | static_cast<int>(CreatedByMechanic);
        return (entity.Flags() & others) == 0;
    }

    const RewardTrackToken m_token;
};

// Counts for a race the pieces that colour bombs remove.
class CompetitiveBurstEventSignposter : public InGameSignposter {
public:
    CompetitiveBurstEventSignposter(match3::IEntityFactory& entityFactory, EventProgressTracker& tracker,
                                    const events::ICompetitiveBurstEvent& event)
        : InGameSignposter(entityFactory, tracker),
          m_collectibleName(event.GetObjectiveType()),
          m_shouldShowIndicator(event.ShouldShowIndicatorInLevel()) {}

protected:
    void OnEntityCreated(const EntitySpecification&, IEntity& entity) override {
        // Done before the type is checked, since a race counts whatever a colour bomb removes, and
        // not just one kind of token.
        AttachCredit(entity);
        // The double bomb needs its own test because its type name does not begin with the common
        // colour bomb prefix.
        const bool isDoubleCombo = entity.EntityType() == k_doubleColourBomb;
        if (!isDoubleCombo && !entity.EntityType().starts_with(k_colourBomb)) return;
        AddCreditTakers<ColourBombCreditTaker>(entity, m_collectibleName, isDoubleCombo, m_shouldShowIndicator,
                                               std::ref(m_eventProgressTracker));
    }

private:
    const std::string m_collectibleName;
    const bool m_shouldShowIndicator;
};

}  // namespace

InGameSignposter::InGameSignposter(match3::IEntityFactory& entityFactory, EventProgressTracker& eventProgressTracker)
    : m_eventProgressTracker(eventProgressTracker) {
    // The method is virtual, so the event reaches the derived class's override. Subscribing is all
    // that happens here; the derived members, such as the token, are not yet built at this point.
    entityFactory.EntityCreatedEvent.Add(this, &InGameSignposter::OnEntityCreated);
}

InGameSignpostingController::InGameSignpostingController(const events::IGameBrisaEventService& eventService,
                                                         match3::IEntityFactory& entityFactory, EventProgressTracker& tracker,
                                                         const match3::RewardTrackEventInGameSignpostingSettings& settings) {
    engine::List<events::IEvent*> active = eventService.GetAllEvents();
    // Filtering comes first, so that an inactive race can neither get a signposter nor suppress
    // the reward tracks' indicators below.
    std::erase_if(active, [](const events::IEvent* event) { return event->StateCategory() != events::EventStateCategory::Active; });
    // Only one event's numbers are shown on the board, and a race's go before a reward track's.
    const bool isRaceShown = std::any_of(active.begin(), active.end(), [](const events::IEvent* event) {
        const auto* const race = dynamic_cast<const events::ICompetitiveBurstEvent*>(event);
        // A race that shows no indicator of its own does not count here, and leaves the board to
        // the reward tracks.
        return race && race->ShouldShowIndicatorInLevel();
    });
    for (const events::IEvent* event : active) {
        if (const auto* const race = dynamic_cast<const events::ICompetitiveBurstEvent*>(event)) {
            m_inGameSignposters.Add(std::make_unique<CompetitiveBurstEventSignposter>(entityFactory, tracker, *race));
        }
        const auto* const track = dynamic_cast<const events::IRewardTrackEvent*>(event);
        if (!track) continue;
        const std::string type = track->GetObjectiveType();
        // With one shown race and one track active, the track gets false here: its signposter is
        // still added, and only the indicator is turned off.
        const RewardTrackToken token{type, settings.GetIndicatorTypeForToken(type), !isRaceShown};
        // The event itself says when its pieces count: on being made, or on being destroyed.
        if (track->CreditOnSpawn()) {
            m_inGameSignposters.Add(std::make_unique<TargetBombRewardTrackEventSignposter>(entityFactory, tracker, token));
        } else {
            m_inGameSignposters.Add(std::make_unique<ColourTokenRewardTrackEventSignposter>(entityFactory, tracker, token));
        }
    }
}

}  // namespace match_scene
