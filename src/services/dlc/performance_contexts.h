#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/ref.h"
#include "kit/framework/services/service.h"
#include "services/dlc/game_service_facade_work_controller.h"

namespace dlc {

class DLCService;

// How much the downloads may take from the game's frames.
struct PerformanceContext {
    std::string_view Name;
    bool AllowDLCUpdate = true;
    bool AllowDLCCatalogUpdate = true;
    bool AllowDLCDownloaderUpdate = true;
    bool AllowDLCNewDownloads = true;
    bool AllowDLCNewInstalls = true;
    std::uint32_t MaxConcurrentDownloads = 1;
};

// Holds the downloads back while the player plays, and more so while every frame counts. It begins with the standard context.
class GamePerformanceContextService : public framework::IService {
public:
    static constexpr PerformanceContext k_standard{.Name = "Standard", .MaxConcurrentDownloads = 3};
    static constexpr PerformanceContext k_highPerformance{.Name = "HighPerformance", .AllowDLCNewInstalls = false};
    static constexpr PerformanceContext k_criticalPerformance{
        .Name = "CriticalPerformance", .AllowDLCNewDownloads = false, .AllowDLCNewInstalls = false};

    explicit GamePerformanceContextService(DLCService& dlcService) : m_dlcService(dlcService) { SetContext(k_standard); }

    void SetStandardContext() { SetContext(k_standard); }
    void SetHighPerformanceContext() { SetContext(k_highPerformance); }
    void SetCriticalPerformanceContext() { SetContext(k_criticalPerformance); }
    const PerformanceContext& ActiveContext() const { return *m_activeContext; }

private:
    void SetContext(const PerformanceContext& context);

    DLCService& m_dlcService;
    engine::Maybe<const PerformanceContext> m_activeContext;
};

}  // namespace dlc
