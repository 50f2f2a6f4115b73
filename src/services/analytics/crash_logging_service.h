/*
 * Passes labels for crash reports from the game to whatever collects them. CrashLoggingService
 * forwards to a provider; the base provider drops labels, and the diagnostics provider hands them
 * to an ICrashReporter. Service and provider hold only references and store no labels themselves,
 * so the objects behind them must outlive them. The two data structs describe a single error and
 * its attachments.
 */
#pragma once

#include <cstdint>
#include <memory>

#include "engine/base/date_time.h"
#include "engine/base/living.h"
#include "kit/foundation/service_manager.h"

namespace foundation {
class BuildData;
}

namespace analytics {

// Collects the phone's crash reports, and sends the metadata with each.
class ICrashReporter {
public:
    virtual ~ICrashReporter() = default;
    virtual void SetUserMetadata(const std::string& key, const std::string& value) = 0;
    virtual std::string GetUserMetadata(const std::string& key) const = 0;
};

// Labels crash reports. This base is for a machine that collects none.
class BasicCrashLoggingProvider {
public:
    virtual ~BasicCrashLoggingProvider() = default;
    virtual void SetUserId(const std::string&) {}
    virtual void SetCustomMetadataItem(const std::string&, const std::string&) {}
    // Gives an empty string even for a key that was just set, since the base stores nothing.
    virtual std::string GetCustomMetadataItem(const std::string&) const { return {}; }
};

// Labels every report with the build's store and backend.
class EngineDiagnosticsCrashLoggingProvider : public BasicCrashLoggingProvider {
public:
    // Reads the build data only during construction and doesn't keep it, while the reporter is
    // kept by reference.
    EngineDiagnosticsCrashLoggingProvider(ICrashReporter& reporter, const foundation::BuildData& build);

    // The id is an ordinary metadata item, so setting the key "UserId" directly writes to the same
    // entry.
    void SetUserId(const std::string& userId) override { SetCustomMetadataItem("UserId", userId); }
    void SetCustomMetadataItem(const std::string& key, const std::string& value) override;
    // Asks the reporter instead of a local copy, so the value is the one that the reporter holds.
    std::string GetCustomMetadataItem(const std::string& key) const override { return m_reporter.GetUserMetadata(key); }

private:
    ICrashReporter& m_reporter;
};

struct ErrorReportData {
    std::string Id;
    engine::DateTime AppStartTime, AppErrorTime;
    std::string ExceptionMessage, ExceptionStackTrace;
    int ProcessId = 0;
    std::string ReporterKey, ReporterSignal;
    bool IsCrash = false, IsAppKill = false;

    std::string ToString() const;
};

// Build these with the two functions below, which keep Type in step with the payload: Text for a
// text, Data and ContentType for a binary.
struct ErrorReportAttachment {
    enum class AttachmentType { Text, Binary };

    // The empty braces make Text the default type, as it is the first enumerator.
    AttachmentType Type{};
    std::string Text;
    std::vector<std::uint8_t> Data;
    std::string FileName, ContentType;

    static ErrorReportAttachment AttachmentWithText(std::string text, std::string fileName);
    static ErrorReportAttachment AttachmentWithBinary(std::vector<std::uint8_t> data, std::string fileName, std::string contentType);
};

enum class ForcedCrashCategory { FatalErrorCrash, AccessViolation, Abort, PureVirtualFunction };

// Lets a crash be traced to a player.
class CrashLoggingService : public engine::Living, public foundation::IService {
public:
    // The provider is chosen by the caller; the service calls it without knowing whether reports
    // are collected at all.
    explicit CrashLoggingService(BasicCrashLoggingProvider& provider) : m_provider(provider) {}

    void SetUserId(const std::string& userId) { m_provider.SetUserId(userId); }
    void SetCustomMetadataItem(const std::string& key, const std::string& value) { m_provider.SetCustomMetadataItem(key, value); }
    std::string GetCustomMetadataItem(const std::string& key) const { return m_provider.GetCustomMetadataItem(key); }
    std::string GetCrashProviderName() const;

    // Errors that the game handled aren't reported: the game's reporter takes only real crashes.
    void TrackError(const std::string&, const engine::OrderedMap<std::string, std::string>&, const std::vector<ErrorReportAttachment>&) {}
    static void ForceCrash(ForcedCrashCategory) {}

private:
    BasicCrashLoggingProvider& m_provider;
};

}  // namespace analytics
