/*
 * Moves a matched piece's view towards the lead piece of its match group while the piece's own
 * grid position stays untouched. Entry looks up the group and attaches the view drivers; each
 * update then sets the offset, until the progress reaches 1.
 */
#include "match3/specials/pieces/special_merge.h"

#include "match3/core/entities/entity_position.h"
#include "match3/dynamics/lifecycle/lifecycle_specification.h"
#include "match3/dynamics/matching/match_groups.h"
#include "match3/dynamics/matching/matchable.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

void EntitySpecialMergeLifecycleDelegate::OnLifecycleDelegateEntry(IEntityLifecycleModule& lifecycle, Maybe<IEntityLifecycleDelegate>) {
    m_entity = lifecycle.Entity();
    m_matchable = EntityMatchingUtils::TryGetMatchableFromEntity(*m_entity);
    const Maybe<IEntityMatchGroup> group = m_matchable ? m_matchable->MatchGroup().Value() : Maybe<IEntityMatchGroup>();
    if (group) m_leadMatchable = group->LeadMatchable();
    if (m_leadMatchable && m_leadMatchable == m_matchable) EntityMatchingUtils::TrySendMatchChainMessageToView(*m_matchable);

    const Maybe<IEntityView> view = m_entity->View() ? m_entity->View()->Main() : Maybe<IEntityView>();
    if (!view) return;
    // Without a mixer there is no driver; the update then shows nothing but still takes its full
    // time.
    const auto addDriver = [this](auto mixer, const EVDVector3Specification& specification) {
        if (!mixer) return Maybe<EVDVector3>();
        EVDVector3& driver = m_entity->Match().New<EVDVector3>("Merge", specification, specification.value);
        mixer->AddDriver(driver);
        return Maybe<EVDVector3>(driver);
    };
    m_positionViewDriver = addDriver(view->Position(), m_specification.entityMergePositionViewDriver);
    m_scaleViewDriver = addDriver(view->Scale(), m_specification.entityMergeScaleViewDriver);
}

bool EntitySpecialMergeLifecycleDelegate::OnLifecycleDelegateUpdate(Number dt) {
    if (m_leadMatchable) {
        // The first update leaves the progress at 0, so the motion starts from rest. With a dt of
        // 0.125 the updates give 0, 0.5 and 1, and the third one ends the merge.
        if (!std::exchange(m_firstUpdate, false)) m_progress = Min(m_progress + dt * k_rate, 1);
        if (m_positionViewDriver) {
            // Worked out anew each time, so the offset stays right if either piece moves. For the
            // lead piece itself it is zero.
            const NumberVector2 way = m_leadMatchable->Entity().Position().Position() - m_entity->Position().Position();
            m_positionViewDriver->SetValue(NumberVector3(way * VisualProgressFunction(m_progress), 0));
        }
        if (m_progress < 1) return false;
    }
    // Reached at once when there is no lead piece. The group's release is permitted only here,
    // after the last step of the motion.
    if (m_positionViewDriver) m_positionViewDriver->SetActive(false);
    if (m_matchable) m_matchable->PermitReleaseOfMatchGroup();
    return true;
}

}  // namespace match3
