#pragma once

#include <functional>

#include "game/framework/redirection_service.h"
#include "game/framework/world_flow_bases.h"

namespace engine {
class ClipPlayer;
}

// The states that lead from a scene just loaded to the first screen that is due. Each makes way for the next.
namespace world {

// Base of the startup states, which hand on the clip that starts the scene's music.
class FSWorldStartupStep : public FSWorldBase {
public:
    FSWorldStartupStep(WorldSceneServices& services, engine::ClipPlayer& sceneMusicTriggerAnimation)
        : FSWorldBase(services), m_sceneMusicTriggerAnimation(sceneMusicTriggerAnimation) {}

protected:
    engine::ClipPlayer& m_sceneMusicTriggerAnimation;
};

// Brings a player who tried another kind of board game over to this one, once, when a notice says that it is time.
class FSMetaExperimentMigration : public FSWorldStartupStep {
public:
    static constexpr const char* k_metaMigrationNoticeId = "MetaExperimentMigration";
    static inline const std::vector<std::string> ExperimentNamesToMigrate{"HousesAndHotels", "ADPrototypeMeta"};

    using FSWorldStartupStep::FSWorldStartupStep;

protected:
    void StateEntry_Active() override;

private:
    bool IsMetaMigrationEligible() const;
    void MigratePlayerFromExperimentVariant() const;
};

// Brings a player who is beyond the last level there is back to just behind it.
class FSMatchGameProgressRepair : public FSWorldStartupStep {
public:
    using FSWorldStartupStep::FSWorldStartupStep;

protected:
    void StateEntry_Active() override;

private:
    void RepairMatchGameProgress() const;
};

// Builds the board and its city. The cover over the scene goes when it leaves, unless the next state has yet to find out where to.
class FSWorldInitialise : public FSWorldStartupStep {
public:
    using FSWorldStartupStep::FSWorldStartupStep;

    // Loads the scene anew with the game's own files, for a world that can't begin: the file of a downloaded pack may be why. False
    // when no pack has replaced any file.
    static bool TryBeginAnew(const WorldSceneServices& services);

protected:
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    void StateEntry_Detaching() override;

private:
    // Takes a step without which the world can't begin.
    void Try(void (FSWorldInitialise::*step)());
    void Initialise();
    void GoOnWhenReady();
    void InitialiseCity() const;
    // Puts up the city as the player left it; one that they haven't seen waits for its introduction.
    void RestoreCity() const;
    void InitialiseCamera() const;

    bool m_beginsAnew = false;
    bool m_isRedirected = false;
};

// Takes the player where they wanted to go before a sign-in, under the cover until that is ready or its time is up.
class FSStartupRedirection : public FSWorldBase {
public:
    static constexpr float k_waitTimeoutSeconds = 10;

    FSStartupRedirection(WorldSceneServices& services, std::function<FlowState&()> defaultNextState)
        : FSWorldBase(services), m_defaultNextState(std::move(defaultNextState)) {}

protected:
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    void StateExit_Active() override { m_services.transitionService->TryTearOffTransitionLock(); }

private:
    const std::function<FlowState&()> m_defaultNextState;
    std::optional<framework::RedirectionTypes> m_pendingRedirection;
    float m_elapsedTime = 0;
};

}  // namespace world
