#include "app/bootstrap/game_client_quality_resolver.h"

#include <cstdlib>
#include <fstream>
#include <unistd.h>

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "kit/content/variants/game_client_quality_utils.h"
#include "kit/foundation/json.h"
#include "kit/foundation/log_utils.h"

namespace bootstrap {

namespace {

std::string SystemText(const std::string& file) {
    std::string line;
    std::getline(std::ifstream(file), line);
    return line;
}

std::int64_t SystemNumber(const std::string& file) { return std::strtoll(SystemText(file).c_str(), nullptr, 0); }

}  // namespace

void ClientQualitySettings::Describe(engine::Fields& f) {
    f("ContentQuality", ContentQuality, engine::FieldStyle::ByName)("Prerequisites", Prerequisites);
}

GameClientQualityResolver::GameClientQualityResolver(engine::Engine& engine)
    : GameClientQualityResolver(engine.GetAssets(), engine.GetPreferences(), FactsOfThisDevice()) {}

// The quality is needed before there is a window, so the graphics card is known by what the system says of it.
framework::PrerequisitePackage GameClientQualityResolver::FactsOfThisDevice() {
    const std::string card = "/sys/class/drm/card0/device/";
    framework::PrerequisitePackage facts;
    facts.Set("DeviceModel", SystemText("/sys/class/dmi/id/product_name"));
    facts.Set("DeviceName", SystemText("/proc/sys/kernel/hostname"));
    facts.Set("DeviceMemorySize", sysconf(_SC_PHYS_PAGES) * sysconf(_SC_PAGE_SIZE) >> 20);
    facts.Set("ProcessorFrequency", SystemNumber("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq") / 1000);
    facts.Set("GraphicsDeviceVendor", SystemText(card + "vendor"));
    facts.Set("GraphicsDeviceName", SystemText(card + "product_name"));
    facts.Set("GraphicsDeviceID", SystemNumber(card + "device"));
    facts.Set("GraphicsDeviceVersion", SystemText(card + "revision"));
    facts.Set("GraphicsMemorySize", SystemNumber(card + "mem_info_vram_total") >> 20);
    return facts;
}

void GameClientQualityResolver::InitForPlatform(content::ContentPlatform platform) {
    m_prerequisitePackage.Set("ContentPlatform", platform);
    m_clientQualitySettings.clear();
    try {
        const auto text = m_assets.ReadText("ClientQuality/ClientQuality" + engine::EnumName(platform));
        m_clientQualitySettings = foundation::Json::Deserialize<engine::List<ClientQualitySettings>>(text.value_or(""));
    } catch (const engine::DataError&) {
        foundation::LogUtils::WarningLog(fmt::format(
            "Couldn't load GameClientQualityInfo for {} from resources. Client will use default quality.", engine::EnumName(platform)));
    }
}

content::ContentQuality GameClientQualityResolver::Resolve() const {
    if (const auto chosen = content::GameClientQualityUtils::TryGetQualityOverride(m_preferences)) {
        foundation::LogUtils::WarningLog(
            fmt::format("GameClientQualityResolver::GetClientQuality - Using override {}", engine::EnumName(*chosen)));
        return *chosen;
    }
    for (const ClientQualitySettings& settings : m_clientQualitySettings) {
        if (settings.Prerequisites.CheckPrerequisites(m_prerequisitePackage)) return settings.ContentQuality;
    }
    return content::GameClientQualityUtils::k_defaultQuality;
}

}  // namespace bootstrap
