#pragma once

#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "kit/framework/conditions/prerequisite_package.h"

namespace match3 {
class IEntity;
class IMatchGameSession;
}  // namespace match3

namespace match_scene {

class MatchGameSessionAdapter;

// Takes what the mascot knows of the level from the HUD to its animation, whose states test it.
class MrParcelloPrerequisitePackage : public engine::Asset {
public:
    // What the mascot's states test; none while no level runs.
    engine::Shared<framework::PrerequisitePackage> PrerequisitePackage;
};

// The mascot: a hermit crab who lives in a house, and watches the player.
class MrParcelloMono : public engine::Component {
public:
    // The types of pieces that make the mascot marvel.
    engine::OrderedSet<std::string> EntitiesConsideredImpressive;
    engine::Shared<MrParcelloPrerequisitePackage> PrerequisitePackage;

    void Describe(engine::Fields& f) override;

protected:
    void OnDestroyed() override { PrerequisitePackage->PrerequisitePackage = nullptr; }
};

// Tells the mascot how the level goes.
class MrParcelloTriggerListener : public engine::Living {
public:
    static constexpr const char* k_levelWonPackageKey = "LevelWon";
    static constexpr const char* k_impressiveEntityAttachedPackageKey = "ImpressiveEntityAttached";
    static constexpr const char* k_moveCountPackageKey = "MoveCount";
    static constexpr const char* k_progressMayOccurStatePackageKey = "ProgressMayOccur";

    MrParcelloTriggerListener(const MrParcelloMono& mono, MatchGameSessionAdapter& adapter);
    ~MrParcelloTriggerListener() override { m_prerequisitesPackage->Clear(); }

    // Called when the board is set up.
    void Init(match3::IMatchGameSession& session);

private:
    void OnAllObjectivesComplete() { m_prerequisitesPackage->Set(k_levelWonPackageKey, true); }
    // Tells the mascot whether an impressive piece is on the board. Only the last change counts: when one of two such pieces has
    // left, the mascot takes both for gone.
    void OnEntityAttachedEvent(match3::IEntity& entity) { OnEntityEvent(entity, true); }
    void OnEntityDetachedEvent(match3::IEntity& entity) { OnEntityEvent(entity, false); }
    void OnEntityEvent(const match3::IEntity& entity, bool isAttached);

    const engine::Ref<const MrParcelloMono> m_mrParcelloMono;
    const engine::Shared<framework::PrerequisitePackage> m_prerequisitesPackage;
};

}  // namespace match_scene
