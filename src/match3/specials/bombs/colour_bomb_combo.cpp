/*
 * Turns the pieces that a colour bomb takes into specials and fires these one by one. During the
 * beams each callback hits its piece, puts a locked special into the cell and adds it to
 * m_spawnedSpecials. On entering the activated state the bomb's own cell gets one too, and the
 * list is sorted. From then on m_ignitionProgress indexes that list, so it must not be reordered
 * until the base class takes over again.
 */
#include "match3/specials/bombs/colour_bomb_combo.h"

#include "match3/core/entities/activatable.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_placement.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/specials/pieces/entity_special_module.h"
#include "match3/specials/pieces/special_extras.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

const ColourBombComboExtraProxySO* EntitySpecialColourBombComboFSM::ComboSpecification() const {
    return dynamic_cast<const ColourBombComboExtraProxySO*>(Specification().extra.get());
}

std::function<void()> EntitySpecialColourBombComboFSM::CreateTargetCallback(IEntity& target) {
    // The piece and the bomb are held by reference, so both must still exist when the beam
    // arrives.
    return [this, &target] {
        if (target.Lifecycle()) target.Lifecycle()->SetCausesDamageOnRemoval(false);
        HandleTargetedEntityDestruction(target);
        SpawnSpecialAt(target.Position().Coordinates());
    };
}

void EntitySpecialColourBombComboFSM::AddLifecycleEndFlags(IEntityLifecycleModule& lifecycle) {
    lifecycle.AddLifecycleEndFlags(EntityLifecycleEndFlagsEnum::ColourBombComboDestroy);
}

// Turns the piece in the cell into a special. The special stays there and waits for its turn, unless it is pressed or hit before.
void EntitySpecialColourBombComboFSM::SpawnSpecialAt(GridCoordinates cell) {
    const ColourBombComboExtraProxySO* const settings = ComboSpecification();
    if (!settings || settings->spawnableTypes.empty()) return;
    const int choice = Entity().Match().Random().Int(static_cast<int>(settings->spawnableTypes.size()));
    const Maybe<IEntity> special = CreateOnGrid(Grid(), settings->spawnableTypes[static_cast<std::size_t>(choice)], cell);
    if (!special) return;
    special->FlowLock().TryLock(SpecialModule());
    if (special->Pressable()) special->Pressable()->OnPressed.Add(this, &EntitySpecialColourBombComboFSM::ReleaseSpecial);
    m_spawnedSpecials.push_back(special.Get());
    SendSpawnMessages();
    // Without spacing all specials go off in the same frame, and they then share the bomb's damage
    // object.
    if (settings->staggeredTriggerSpacing == 0) special->Special()->SetDamage(SpecialModule().Damage());
    if (special->View()) special->View()->Update();
}

void EntitySpecialColourBombComboFSM::ReleaseSpecial(IEntity& special) { special.FlowLock().TryUnlock(SpecialModule()); }

void EntitySpecialColourBombComboFSM::SendSpawnMessages() {
    if (!View()) return;
    for (const std::string& message : ComboSpecification()->spawnMessages) View()->ProcessMessage(message);
}

void EntitySpecialColourBombComboFSM::EnterActivated() {
    EntitySpecialColourBombFSM::EnterActivated();
    SpawnSpecialAt(Cell());
    std::ranges::stable_sort(m_spawnedSpecials, [](IEntity* a, IEntity* b) {
        const GridCoordinates first = a->Position().Coordinates(), second = b->Position().Coordinates();
        // A larger y is higher up: (2,5), (0,3) and (1,5) fire as (1,5), (2,5), (0,3).
        return first.y != second.y ? first.y > second.y : first.x < second.x;
    });
}

EntitySpecialFSM::Result EntitySpecialColourBombComboFSM::UpdateActivated() {
    if (m_ignitionProgress < m_spawnedSpecials.size()) {
        // A filled list proves that the settings exist, as SpawnSpecialAt adds nothing without
        // them.
        const Number spacing = ComboSpecification()->staggeredTriggerSpacing;
        m_ignitionTimeTracker += FrameDelta();
        // Time left over is kept: with a spacing of 0.5 s, a frame of 1.25 s fires two and leaves
        // 0.25. With zero spacing only the end of the list stops the loop.
        while (m_ignitionProgress < m_spawnedSpecials.size() && m_ignitionTimeTracker >= spacing) {
            m_ignitionTimeTracker -= spacing;
            Ignite(*m_spawnedSpecials[m_ignitionProgress++]);
        }
        if (m_ignitionProgress < m_spawnedSpecials.size()) {
            UpdateProgress(FrameDelta());
            return Result::NoTransition;
        }
    }
    return EntitySpecialColourBombFSM::UpdateActivated();
}

void EntitySpecialColourBombComboFSM::Ignite(IEntity& special) {
    ReleaseSpecial(special);
    // A special that is already gone is skipped, but its turn has still used up one spacing.
    if (special.Valid() && special.Activatable()) special.Activatable()->TryActivate(special);
}

}  // namespace match3
