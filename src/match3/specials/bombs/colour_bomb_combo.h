#pragma once

#include "match3/specials/bombs/colour_bomb.h"

namespace match3 {

class ColourBombComboExtraProxySO;

// A colour bomb combined with another special: it turns every piece of its colour into such a special, and then sets them off one after the
// other, row by row from the top. The bomb starts by itself.
class EntitySpecialColourBombComboFSM : public EntitySpecialColourBombFSM {
public:
    using EntitySpecialColourBombFSM::EntitySpecialColourBombFSM;

private:
    const State& GetStartState() const override { return k_spawning; }
    GridActivityLevelEnum ActivityLevel() const override { return GridActivityLevelEnum::Positive; }
    Result UpdateSpawning() override { return Result::ToIdle; }
    Result UpdateIdle() override { return Result::ToActivating; }
    void EnterActivated() override;
    Result UpdateActivated() override;

    std::function<void()> CreateTargetCallback(IEntity& target) override;
    void AddLifecycleEndFlags(IEntityLifecycleModule& lifecycle) override;

    const ColourBombComboExtraProxySO* ComboSpecification() const;
    void SpawnSpecialAt(GridCoordinates cell);
    void ReleaseSpecial(IEntity& special);
    void SendSpawnMessages();
    void Ignite(IEntity& special);

    std::vector<IEntity*> m_spawnedSpecials;
    std::size_t m_ignitionProgress = 0;  // specials set off so far
    Number m_ignitionTimeTracker = 0;    // seconds towards the next one
};

}  // namespace match3
