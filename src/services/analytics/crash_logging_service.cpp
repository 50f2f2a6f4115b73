/*
 * Labels crash reports and formats error data. The provider attaches the store and the backend
 * environment as soon as it is built, and later labels, the user id among them, take the same
 * route through SetCustomMetadataItem to the reporter. The rest builds attachments and text from
 * plain values and keeps no state.
 */
#include "services/analytics/crash_logging_service.h"

#include <fmt/core.h>

#include "engine/base/enum_names.h"
#include "engine/base/type_name.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/build/build_data.h"
#include "kit/foundation/build/plugin_manager.h"

namespace analytics {

namespace {

// Lists the engine's diagnostics among the plug-ins. It counts as installed in every build, so
// there is nothing to look up.
class EngineDiagnosticsDefinition : public foundation::PluginDefinition {
public:
    static constexpr const char* k_typeName = "Quorvel.Plugins.EngineDiagnosticsDefinition";

    EngineDiagnosticsDefinition() : PluginDefinition("Engine Diagnostics", foundation::PluginCategory::Debug, "0.1.0") {}
    bool IsInstalled() const override { return true; }
};

const engine::Registered<EngineDiagnosticsDefinition> s_engineDiagnosticsDefinition;

// Puts the day first: day 5 of month 3 starts with 05/03. The offset is fixed text and nothing is
// converted, so the time passed in must already be UTC.
std::string BritishTime(engine::DateTime time) {
    const auto [year, month, day, hour, minute, second] = time.Calendar();
    return fmt::format("{:02}/{:02}/{:04} {:02}:{:02}:{:02} +00:00", day, month, year, hour, minute, second);
}

}  // namespace

EngineDiagnosticsCrashLoggingProvider::EngineDiagnosticsCrashLoggingProvider(ICrashReporter& reporter, const foundation::BuildData& build)
    : m_reporter(reporter) {
    // A virtual call in a constructor runs this class's own version, not one of a derived class.
    // m_reporter is already set by then.
    SetCustomMetadataItem("StoreVendor", engine::EnumName(build.StoreVendor()));
    SetCustomMetadataItem("GMEnvironment", engine::EnumName(build.GMEnvironment()));
}

void EngineDiagnosticsCrashLoggingProvider::SetCustomMetadataItem(const std::string& key, const std::string& value) {
    engine::Guarded("The crash reporter", [&] { m_reporter.SetUserMetadata(key, value); });
}

std::string ErrorReportData::ToString() const {
    return fmt::format(
        "ErrorReportData Id={} - AppStartTime={} - AppErrorTime={} - ExceptionMessage={} - ExceptionStackTrace={} - ProcessId={}"
        " - ReporterKey={} - ReporterSignal={} - IsCrash={} - IsAppKill={}",
        Id, BritishTime(AppStartTime), BritishTime(AppErrorTime), ExceptionMessage, ExceptionStackTrace, ProcessId, ReporterKey,
        ReporterSignal, IsCrash ? "True" : "False", IsAppKill ? "True" : "False");
}

ErrorReportAttachment ErrorReportAttachment::AttachmentWithText(std::string text, std::string fileName) {
    // Data and ContentType stay empty; Type tells a reader which of the payload fields to use.
    return {.Type = AttachmentType::Text, .Text = std::move(text), .FileName = std::move(fileName)};
}

ErrorReportAttachment ErrorReportAttachment::AttachmentWithBinary(std::vector<std::uint8_t> data, std::string fileName,
                                                                  std::string contentType) {
    return {
        .Type = AttachmentType::Binary, .Data = std::move(data), .FileName = std::move(fileName), .ContentType = std::move(contentType)};
}

// m_provider is a reference to a polymorphic type, so typeid gives the class of the actual object,
// not BasicCrashLoggingProvider whatever the provider.
std::string CrashLoggingService::GetCrashProviderName() const { return std::string(engine::SimpleTypeName(typeid(m_provider))); }

}  // namespace analytics
