/*
 * Reads the authored specifications and turns what doesn't fit together into lines of text,
 * without changing them. One part goes through the types: first those that the board needs, then
 * each type's animations, drawing order, modifiers, children and special, looking up other types
 * by name in the library. The other part compares the registered objectives with the targeting
 * tables and with the types that can serve as targets. A problem doesn't stop the checking, so one
 * type can yield several lines.
 */
#include "match3/core/entities/library_check.h"

#include "engine/data/members.h"
#include "match3/core/entities/entity_specification.h"
#include "match3/specials/pieces/special_combo.h"
#include "match3/specials/pieces/special_extras.h"
#include "match3/specials/pieces/special_kinds.h"
#include "match3/specials/pieces/special_spawn_data.h"

namespace match3 {

namespace {

// Gathers the problems of many types in one list. CheckType sets the type that the private checks
// read and that Report names, so those that use m_type directly must not run before it.
class LibraryCheck {
public:
    explicit LibraryCheck(const IEntityLibrary& library) : m_library(library) {}

    void CheckType(const EntitySpecification& type) {
        m_type = &type;
        // The specification is turned into a tree of named values, so that animations are found by
        // the names of their members, however deep they lie.
        const engine::Value members = engine::WriteMembers(type);
        FindEndlessAnimations(members, "");
        if (const auto* const gravity = dynamic_cast<const GravityDynamicsSpecification*>(type.dynamics.get())) {
            FindHiddenAnimations(members, gravity->baseAnimationViewDriver, "");
        }
        if (type.damage && !type.damage->hitAnimation.animationName.empty()) CheckHitAnimation(type.damage->hitAnimation);
        // The lower priority number wins here, and a tie counts as losing: a swap priority of 5
        // against a position priority of 5 is reported, 4 is not.
        if (type.swappable && type.swappable->orderViewDriver.priority >= type.position.orderViewDriver.priority) {
            Report("stays behind its neighbours while it is swapped");
        }
        CheckReceivers();
        if (type.spawner) ExpectType(type.spawner->predictionPrototype);
        if (type.children) {
            for (const EntityChildSpecification& child : type.children->children) CheckChild(child);
        }
        // A matched piece leaves its group when its animation has been shown.
        if (type.matching && !type.matching->color.matchAnimationViewDriver.active) Report("shows no animation when it matches");
        if (type.special) CheckSpecial(*type.special);
    }

    // An empty name stands for no type and passes, so callers can hand over optional names
    // unchecked.
    void ExpectType(const std::string& other) {
        if (!other.empty() && !m_library.TryGetSpecification(other)) Report("needs the type " + other);
    }

    std::vector<std::string> problems;

private:
    void Report(const std::string& problem) { problems.push_back((m_type ? m_type->entityType : "The board") + " " + problem); }

    bool HasRule(std::string_view rule) const { return m_type->entityRules && m_type->entityRules->HasRule(rule); }

    // Finds animations without a duration: whoever waits for their end would wait forever.
    void FindEndlessAnimations(const engine::Value& value, const std::string& place) {
        // Items of an array are reported under the path of the array itself, without an index.
        if (value.IsArray()) {
            for (const engine::Value& item : value.AsArray()) FindEndlessAnimations(item, place);
        }
        if (!value.IsObject()) return;
        // Animations are written with either of two pairs of names. An object is judged only if it
        // has both members of a pair.
        for (const auto& [name, duration] : {std::pair("AnimationName", "AnimationDuration"), std::pair("Name", "Duration")}) {
            const engine::Value* const animation = value.Find(name);
            const engine::Value* const seconds = value.Find(duration);
            // An empty name means that no animation is set, so its duration doesn't matter.
            if (animation && seconds && !animation->AsText().empty() && seconds->AsNumber() <= 0) {
                Report("has an animation that takes no time: " + place);
            }
        }
        // The search goes on below an object that was itself reported. From an empty place, a
        // member B inside A is reported as ".A.B".
        for (const engine::Value::Member& member : value.AsObject()) FindEndlessAnimations(member.value, place + "." + member.name);
    }

    // Finds animations that are never seen, because the base animation is always active and goes before them.
    void FindHiddenAnimations(const engine::Value& value, const EVDAnimationSpecification& base, const std::string& place) {
        // The base animation has to be left out, since its priority equals its own and it would be
        // reported as hidden by itself.
        if (!value.IsObject() || place.ends_with(".BaseAnimationViewDriver")) return;
        const engine::Value* const animation = value.Find("AnimationName");
        const engine::Value* const priority = value.Find("Priority");
        // With a base priority of 10, an animation at 10 is reported and one at 9 passes.
        if (animation && priority && !animation->AsText().empty() && priority->AsNumber() >= base.priority) {
            Report("has an animation that its base animation always hides: " + place);
        }
        for (const engine::Value::Member& member : value.AsObject()) FindHiddenAnimations(member.value, base, place + "." + member.name);
    }

    // Needs a type with damage, which CheckType makes sure of. It looks for two clashes: a hit
    // that ends the entity straight away, and a health view that loses to the hit animation.
    void CheckHitAnimation(const EVDAnimationSpecification& animation) {
        const std::vector<std::shared_ptr<const HealthSpecification>> healths =
            m_type->health ? m_type->health->healths : std::vector<std::shared_ptr<const HealthSpecification>>();
        // Holds if each damageable leads to the end with the first hit: through the lifecycle, or
        // through healths that all have a maximum of 1 and a depletion delegate. For an empty list
        // all_of is true, so a Health acceptor on a type without healths counts as well.
        const bool endsAtOnce = std::ranges::all_of(m_type->damage->damageables, [&healths](const auto& damageable) {
            using enum DamageableSpecification::AcceptorTypes;
            return damageable->acceptorType == Lifecycle ||
                   (damageable->acceptorType == Health &&
                    std::ranges::all_of(healths, [](const auto& health) { return health->maximum == 1 && health->depletionDelegate; }));
        });
        if (endsAtOnce) Report("has a hit animation that its end always hides");
        for (const auto& health : healths) {
            // A maximum of 1 leaves no stage between full and depleted to show, so only larger
            // ones matter. A view priority of 3 passes against a hit animation at 4; 4 or more is
            // reported.
            if (health->maximum > 1 && health->viewDelegate && health->viewDelegate->animationSpecification.priority >= animation.priority)
                Report("hides with its hit animation how its health changes");
        }
    }

    // A type without a modifier section receives nothing, so each key gives a line of its own.
    void ExpectReceivers(const std::vector<std::string>& keys) {
        for (const std::string& key : keys) {
            const auto& modifier = m_type->modifier;
            if (!modifier || std::ranges::count(modifier->receivers, key) == 0) Report("does not receive the modifier " + key);
        }
    }

    void CheckReceivers() {
        if (m_type->shuffling) ExpectReceivers(m_type->shuffling->inhibitingModifiers);
        if (m_type->swappable) ExpectReceivers(m_type->swappable->inhibitingModifiers);
        if (m_type->matching) ExpectReceivers(m_type->matching->color.inhibitingModifiers);
        if (m_type->damage) ExpectReceivers(m_type->damage->inhibitingModifiers);
        if (m_type->target) ExpectReceivers(m_type->target->inhibitingModifiers);
        // These rules are looked for among the receivers under their own names: a type with the
        // rule Pressable must also receive the modifier Pressable.
        for (const char* rule : {"Pressable", "Activatable"}) {
            if (HasRule(rule)) ExpectReceivers({rule});
        }
    }

    // Reports a child that has the same place in the drawing order as its parent: either might hide the other.
    void CheckChild(const EntityChildSpecification& child) {
        ExpectType(child.entityType);
        const auto other = m_library.TryGetSpecification(child.entityType);
        // An offset in position or in drawing order is enough to tell the two apart, so only
        // children without either go on to the comparison of layers.
        const bool sharesCell = child.positionOffset == NumberVector2{} && child.additionalOrderOffset == 0;
        // A child type that the library lacks has been reported by ExpectType above and has no
        // layer to compare.
        if (other && sharesCell && other->position.layerViewDriver.layerName == m_type->position.layerViewDriver.layerName)
            Report("lies neither in front of its " + child.entityType + " nor behind it");
    }

    void ExpectRule(const char* rule) {
        if (!HasRule(rule)) Report(std::string("needs the rule ") + rule);
    }

    // Checks what a special needs in order to go off: its two animations, its rules, and the types
    // that it creates. Which types those are depends on its name and on the class of its extra
    // settings.
    void CheckSpecial(const EntitySpecialSpecification& special) {
        const std::string& type = m_type->entityType;
        if (!IsSpecialType(type)) Report("is no special that the engine knows");
        for (const EntityViewAnimation* animation : {&special.activatingAnimation, &special.activatedAnimation}) {
            if (animation->Duration() <= 0) Report("lacks an animation for when it goes off");
        }
        if (special.extra) FindEndlessAnimations(engine::WriteMembers(*special.extra), "Special.Extra");
        if (m_type->swappable) {  // specials that can't be swapped go off by themselves
            ExpectRule("Pressable");
            ExpectRule("Activatable");
            // Pairs this special with each swappable special, itself included. As every type gets
            // its turn, both orders of a pair are looked up: three such specials make nine
            // lookups. A pair for which the combo name is empty passes.
            for (const EntitySpecification* other : m_library.GetSpecifications({})) {
                if (other->swappable && other->special) ExpectType(std::string(GetComboEntityTypeToCreate(type, other->entityType)));
            }
        }
        if (dynamic_cast<const LineBombExtraProxySO*>(special.extra.get())) {
            // The names are put together from the direction, such as
            // EntitySpecialLineBombUpSegment, and must match the library's spelling.
            for (const char* way : {"Up", "Down", "Left", "Right"}) ExpectType("EntitySpecialLineBomb" + std::string(way) + "Segment");
        }
        // Any special with this text somewhere in its name needs the projectile, not just one
        // type.
        if (type.find("TargetBomb") != std::string::npos) ExpectType("EntitySpecialTargetBombProjectile");
        // The cast gives null for other classes of settings and for a special without any, so the
        // check is then skipped.
        if (dynamic_cast<const ColourBombExtraProxySO*>(special.extra.get())) ExpectRule("EntityTracker");
        if (const auto* const combo = dynamic_cast<const ColourBombComboExtraProxySO*>(special.extra.get())) {
            if (combo->spawnableTypes.empty()) Report("turns pieces into nothing");
            for (const std::string& spawned : combo->spawnableTypes) ExpectType(spawned);
        }
    }

    const IEntityLibrary& m_library;
    const EntitySpecification* m_type = nullptr;  // the type that is being checked; none for what every board needs
};

}  // namespace

std::vector<std::string> FindProblems(const IEntityLibrary& library, const EntitySpecialSpawnData& specialSpawnData) {
    LibraryCheck check(library);
    // Has to come before the first CheckType: while no type is set, a missing one reads "The board
    // needs the type TokenRed".
    for (const char* type : {"TokenRed", "TokenYellow", "TokenBlue", "TokenGreen", "TokenPurple", "Placeholder"}) check.ExpectType(type);
    // A special that several patterns name is looked up for each of them, so its absence can be
    // reported more than once.
    for (const auto& [pattern, specials] : specialSpawnData.PatternIDToEntitySpecialIDs()) {
        for (const std::string& special : specials) check.ExpectType(special);
    }
    for (const EntitySpecification* type : library.GetSpecifications({})) check.CheckType(*type);
    return check.problems;
}

// Tells whether a target bomb finds something to aim at for an objective. Two behaviours settle
// that without the library; otherwise one type with a target that counts for the objective, or
// that is listed as its spawner, is enough.
static bool OffersTargets(const IEntityLibrary& library, const std::string& context, const TargetingSettings& targeting) {
    using enum TargetingBehaviourEnum;
    if (targeting.behaviours.HasBehaviour(context, SupporterEntity) || targeting.behaviours.HasBehaviour(context, SpreadingTile))
        return true;
    // Null when the objective has no spawners, hence the test before they are counted below.
    const std::vector<std::string>* const spawners = targeting.spawners.TryGetSpawnersForObjectiveType(context);
    return std::ranges::any_of(library.GetSpecifications({}), [&](const EntitySpecification* type) {
        const bool counts = type->objective && type->objective->context == context;
        if (counts && type->objective->hasSubObjective) return true;  // bombs aim at the pieces that the entity itself asks for
        return type->target && (counts || (spawners && std::ranges::count(*spawners, type->entityType) > 0));
    });
}

std::vector<std::string> FindProblems(const IEntityLibrary& library, const ObjectiveTypeRegister& objectives,
                                      const TargetingSettings& targeting) {
    std::vector<std::string> problems;
    for (const ObjectiveTypeContextBucket& bucket : objectives.Types()) {
        for (const std::string& context : bucket.contexts) {
            // Standard and combo priorities are separate tables and each must know the objective.
            // One that is in neither and offers no targets gives three lines.
            for (const bool isStandard : {true, false}) {
                if (targeting.priorities.GetObjectiveTargetingPrioritiesForContext(context, isStandard)) continue;
                problems.push_back(std::string("Match/ObjectiveTargetingPriorities: ") +
                                   (isStandard ? "Priorities" : "ComboTargetPriorities") + " lacks the objective " + context);
            }
            if (!OffersTargets(library, context, targeting))
                problems.push_back("EntitySpecifications: bombs can't aim at the objective " + context +
                                   ", for no piece that counts for it has a \"Target\"");
        }
    }
    // The opposite direction: an objective that a type names must be registered. Types with an
    // empty context are left out.
    for (const EntitySpecification* type : library.GetSpecifications({})) {
        if (type->objective && !type->objective->context.empty() && !objectives.TryGetByContext(type->objective->context))
            problems.push_back("The objective " + type->objective->context + " of a " + type->entityType + " isn't registered");
    }
    return problems;
}

}  // namespace match3
