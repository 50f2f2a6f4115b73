/*
 * Finds the adapters among the registered types, creates one of each and sets them up a category
 * at a time. The constructor only creates them; Initialise then moves each one through its states
 * and records how it ended. The clock is held by reference and must outlive the manager.
 */
#include "kit/foundation/build/plugin_manager.h"

#include <fmt/core.h>

#include "engine/app/device_clock.h"
#include "engine/base/enum_names.h"
#include "engine/data/type_registry.h"

namespace foundation {

std::string PluginDefinition::ToString() const { return fmt::format("Plugin {}.{} v.{}", engine::EnumName(m_category), m_name, m_version); }

// Anything shorter than a millisecond counts as 0, as the division drops the rest. If Initialise
// throws, the time keeps its earlier value.
void PluginDefinition::InitialiseMeasured(const engine::IDeviceClock& clock) {
    const std::int64_t begun = clock.MonotonicTicks();
    Initialise();
    m_initializationTimeMs = (clock.MonotonicTicks() - begun) / engine::TimeSpan::k_ticksPerMillisecond;
}

PluginManager::PluginManager(const engine::IDeviceClock& clock) : m_clock(clock) {
    // Adapters are found by their names, as asking each of a thousand types what it derives from would take milliseconds at every
    // start.
    for (const engine::TypeEntry* type : engine::TypeRegistry::All()) {
        // The prefix alone decides, so a type named under it has to derive from PluginDefinition.
        if (!type->fullName.starts_with("Quorvel.Plugins.")) continue;
        m_installedPlugins.push_back(engine::TypeRegistry::Create<PluginDefinition>(type->fullName));
    }
}

void PluginManager::Initialise(PluginCategory category) {
    using engine::LogLevel;
    for (const auto& plugin : m_installedPlugins) {
        if (plugin->m_category != category) continue;
        // Only a waiting adapter is set up: a second call for its category just logs a warning,
        // and a failed one is not tried again.
        if (plugin->m_status != PluginStatus::WaitingForInitialization) {
            WriteLog(LogLevel::Warning,
                     fmt::format("[PluginManager] Trying to initialise the plugin '{}' which is already in the state '{}'", plugin->m_name,
                                 engine::EnumName(plugin->m_status)));
            continue;
        }
        // Set before the adapter's own code runs, so a nested call for the same category passes it
        // over.
        plugin->m_status = PluginStatus::Initializing;
        try {
            plugin->InitialiseMeasured(m_clock);
            plugin->m_status = PluginStatus::Initialized;
        } catch (...) {
            plugin->m_status = PluginStatus::FailedToInitialize;
            WriteLog(LogLevel::Warning, fmt::format("[PluginManager] Failed to initialize plugin: {} because of exception '{}'",
                                                    plugin->m_name, engine::CurrentErrorText()));
        }
    }
}

}  // namespace foundation
