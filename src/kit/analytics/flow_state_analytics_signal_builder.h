#pragma once

#include <string>

namespace framework {
class SignalService;
}

namespace analytics {

// A popup or screen has been seen, and left like this: "play", "close".
struct PopupShownSignal {
    std::string name;
    std::string context;
    std::string outcome;
};

// Follows one flow state from its entry to its exit and then tells of it, once. Derived builders measure more on the way.
class FlowStateAnalyticsSignalBuilder {
public:
    // An empty context becomes "default", as does the outcome when none is set.
    FlowStateAnalyticsSignalBuilder(framework::SignalService& signals, std::string name, std::string context);
    virtual ~FlowStateAnalyticsSignalBuilder() = default;

    void SetContext(std::string context) { m_context = std::move(context); }
    void SetOutcome(std::string outcome) { m_outcome = std::move(outcome); }

    virtual void OnEntered() {}
    virtual void OnBackgrounded() {}
    virtual void OnForegrounded() {}
    virtual void OnExited();

protected:
    const std::string& Context() const { return m_context; }
    const std::string& Outcome() const { return m_outcome; }

private:
    framework::SignalService& m_signals;
    const std::string m_name;
    std::string m_context;
    std::string m_outcome = "default";
    bool m_isFired = false;
};

}  // namespace analytics
