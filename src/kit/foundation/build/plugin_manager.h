#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/app/device_clock.h"
#include "engine/data/described.h"

namespace foundation {

enum class PluginCategory { Social, Ads, IAP, Debug, Analytics, Other };
enum class PluginStatus { WaitingForInitialization, Initializing, FailedToInitialize, Initialized };

// Names an adapter to somebody else's service and sets it up. To exist is to be registered, by a name that tells it from other types:
//
//     static constexpr const char* k_typeName = "Quorvel.Plugins.HelpDeskPlugin";
//     …
//     static const engine::Registered<HelpDeskPlugin> s_plugin;
class PluginDefinition : public engine::Described {
public:
    const std::string& Name() const { return m_name; }
    PluginCategory Category() const { return m_category; }
    const std::string& Version() const { return m_version; }
    PluginStatus Status() const { return m_status; }
    // Whole milliseconds that setting up took.
    std::int64_t InitializationTimeMs() const { return m_initializationTimeMs; }
    std::string ToString() const;

    virtual bool IsInstalled() const { return false; }
    virtual void Initialise() {}

protected:
    PluginDefinition(std::string name, PluginCategory category, std::string version = {})
        : m_name(std::move(name)), m_category(category), m_version(std::move(version)) {}

private:
    friend class PluginManager;

    void InitialiseMeasured(const engine::IDeviceClock& clock);

    const std::string m_name;
    const PluginCategory m_category;
    const std::string m_version;
    PluginStatus m_status = PluginStatus::WaitingForInitialization;
    std::int64_t m_initializationTimeMs = 0;
};

// Sets up all adapters of the program, category by category.
class PluginManager {
public:
    explicit PluginManager(const engine::IDeviceClock& clock);

    // Sets up each adapter of the category once. One that fails is logged, and the others go on.
    void Initialise(PluginCategory category);

private:
    const engine::IDeviceClock& m_clock;
    std::vector<std::unique_ptr<PluginDefinition>> m_installedPlugins;
};

}  // namespace foundation
