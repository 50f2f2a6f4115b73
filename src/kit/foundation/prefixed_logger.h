#pragma once

#include <string>
#include <string_view>

namespace foundation {

// A logger that a service holds, so that its owner decides what its lines begin with.
class ICustomLogger {
public:
    virtual ~ICustomLogger() = default;

    virtual bool Enabled() const = 0;
    virtual void SetEnabled(bool enabled) = 0;
    virtual void Log(std::string_view message) = 0;
    virtual void LogWarning(std::string_view message) = 0;
    // Logs the message and throws, as LogUtils::ErrorLog does.
    virtual void LogError(std::string_view message) = 0;
};

// Warnings and errors with a fixed prefix in front. Plain messages are dropped.
class PrefixedLogger : public ICustomLogger {
public:
    explicit PrefixedLogger(std::string prefix) : m_prefix(std::move(prefix)) {}

    bool Enabled() const override { return m_enabled; }
    void SetEnabled(bool enabled) override { m_enabled = enabled; }
    void Log(std::string_view) override {}
    void LogWarning(std::string_view message) override;
    void LogError(std::string_view message) override;

private:
    const std::string m_prefix;
    bool m_enabled = false;  // for callers that ask before they log; warnings and errors are written all the same
};

}  // namespace foundation
