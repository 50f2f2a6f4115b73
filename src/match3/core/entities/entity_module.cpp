#include "match3/core/entities/entity_module.h"

#include <fmt/core.h>

#include "kit/foundation/log_utils.h"
#include "match3/core/basics/class_name.h"
#include "match3/core/entities/entity.h"
#include "match3/core/grid/grid.h"

namespace match3 {

namespace {

// Guards against modules that keep asking for the same frame. No board needs nearly as many updates to settle.
constexpr std::size_t k_maxUpdatesInOneRun = 100'000;

}  // namespace

Maybe<EntityModuleUpdater> EntityUpdatingModuleBase::Updater() const {
    if (!m_entity || !m_entity->Grid()) return {};
    return m_entity->Grid()->ModuleUpdater();
}

void EntityUpdatingModuleBase::ScheduleUpdateThisFrame() {
    const Maybe<EntityModuleUpdater> updater = Updater();
    if (updater && updater->ScheduleUpdateForModule(*this, true)) m_thisFrameScheduled = updater->Frame();
}

void EntityUpdatingModuleBase::ScheduleUpdateNextFrame() {
    const Maybe<EntityModuleUpdater> updater = Updater();
    if (updater && updater->ScheduleUpdateForModule(*this, false)) m_nextFrameScheduled = updater->Frame();
}

bool EntityUpdatingModuleBase::UpdateScheduledThisFrame() const {
    const Maybe<EntityModuleUpdater> updater = Updater();
    return updater && m_thisFrameScheduled >= updater->Frame();
}

bool EntityUpdatingModuleBase::UpdateScheduledNextFrame() const {
    const Maybe<EntityModuleUpdater> updater = Updater();
    return updater && m_nextFrameScheduled >= updater->Frame();
}

void EntityUpdatingModuleBase::OnRemovedFromEntity(IEntity& entity) {
    if (m_entity == Maybe<IEntity>(entity)) {
        m_entity = nullptr;
        return;
    }
    foundation::LogUtils::WarningLog(fmt::format("tried to remove module {} from entity {} but it is added to a different entity {}",
                                                 ClassName(*this), entity.ToText(), m_entity ? m_entity->ToText() : "null"));
}

std::string EntityUpdatingModuleBase::DebugString() const {
    return fmt::format("{}\n{} {} DT:{}", ClassName(*this), UpdateScheduledThisFrame() ? "T" : "_", UpdateScheduledNextFrame() ? "N" : "_",
                       m_delta);
}

std::string EntityUpdatingModuleBase::ProfilableName() const { return Entity().ToText() + "." + ClassName(*this); }
Maybe<const IProfilable> EntityUpdatingModuleBase::ProfilableParent() const { return m_entity; }

std::uint64_t EntityModuleUpdater::Frame() const { return m_grid.Frame(); }

void EntityModuleUpdater::StartNewFrame() {
    // Modules that asked between two frames are still waiting here, for example that of a piece whose floor was removed by the
    // game.
    for (EntityUpdatingModuleBase* module : m_thisFrame) {
        module->m_isInThisFrame = false;
        if (!module->m_isInNextFrame) m_nextFrame.push_back(module);
    }
    m_thisFrame.clear();
    // The carried-over modules do not count as waiting: each may ask for this frame once more and then runs twice.
    for (EntityUpdatingModuleBase* module : m_nextFrame) module->m_isInNextFrame = false;
    std::swap(m_thisFrame, m_nextFrame);
}

void EntityModuleUpdater::UpdateModules(Number delta) {
    for (std::size_t i = 0; i < m_thisFrame.size(); ++i) {  // the list grows while modules ask for this frame again
        if (i == k_maxUpdatesInOneRun) {
            const std::string name = ClassName(*m_thisFrame[i]);
            // The frame's updates end here, as ErrorLog throws. The module that kept asking is dropped from the list. Those behind
            // it stay, and have their turn in the next frame.
            m_thisFrame[i]->m_isInThisFrame = false;
            m_thisFrame.erase(m_thisFrame.begin(), m_thisFrame.begin() + k_maxUpdatesInOneRun + 1);
            foundation::LogUtils::ErrorLog("The board does not settle: modules keep asking for the same frame, the last one " + name);
        }
        EntityUpdatingModuleBase& module = *m_thisFrame[i];
        module.m_isInThisFrame = false;
        if (!module.m_entity || !module.m_entity->Valid()) continue;
        // An error ends this module's update only; the others would never ask again if they missed theirs.
        engine::Guarded("EntityModuleUpdater::UpdateModules", [&] {
            module.SetDelta(delta);
            module.Update();
        });
    }
    m_thisFrame.clear();
}

bool EntityModuleUpdater::ScheduleUpdateForModule(EntityUpdatingModuleBase& module, bool sameFrame) {
    auto& list = sameFrame ? m_thisFrame : m_nextFrame;
    bool& isWaiting = sameFrame ? module.m_isInThisFrame : module.m_isInNextFrame;
    if (isWaiting) return false;
    const char* const frame = sameFrame ? "same" : "this";
    if (static_cast<int>(list.size()) == m_listSizeMaximum) {
        foundation::LogUtils::WarningLog(
            fmt::format("Entity Module Updater list for {} frame cannot exceed {} entries - no update scheduled for {}", frame, list.size(),
                        ClassName(module)));
        return false;
    }
    list.push_back(&module);
    isWaiting = true;
    if (static_cast<int>(list.size()) == m_listSizeWarning) {
        foundation::LogUtils::WarningLog(fmt::format("Entity Module Updater list for {} has reached {} entries", frame, list.size()));
    }
    return true;
}

bool EntityModuleUpdater::IsModuleUpdateScheduled(const EntityUpdatingModuleBase& module, bool thisFrame) const {
    return thisFrame ? module.m_isInThisFrame : module.m_isInNextFrame;
}

void EntityModuleUpdater::SetListSizeMonitoringThresholds(int warning, int maximum) {
    m_listSizeWarning = warning;
    m_listSizeMaximum = maximum;
}

void EntityLifetimeModule::SetLifetime(Number seconds) {
    m_lifetime = seconds;
    ScheduleUpdateNextFrame();
}

void EntityLifetimeModule::Update() {
    if (m_lifetime < 0) return;
    m_lifetime -= Delta();
    if (m_lifetime <= 0) {
        Entity().TryDestroy();
    } else {
        ScheduleUpdateNextFrame();
    }
}

}  // namespace match3
