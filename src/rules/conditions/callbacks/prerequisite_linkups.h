#pragma once

#include <string>
#include <string_view>

#include "kit/foundation/account/buffered_dictionary.h"
#include "kit/framework/flow/flow_message.h"
#include "kit/framework/signals/message_service.h"
#include "rules/conditions/callbacks/prerequisite_callback_generator.h"

namespace framework {
class FlowState;
}

namespace presentation {
class FlowSpyRepeater;
}

namespace tutorial {
class GameAccountFTUEProgress;
class GameFTUEStepInstance;
}  // namespace tutorial

namespace conditions {

// Registers the callback of a condition with several generators.
class PCLMultiGenerator : public framework::IPrerequisiteCallbackLinkup {
public:
    explicit PCLMultiGenerator(engine::List<PrerequisiteCallbackGenerator*> generators) : m_generators(std::move(generators)) {}

    bool LinkPrerequisiteCallbacks(const framework::PrerequisiteDelegatePair& registration) override;
    bool UnlinkPrerequisiteCallbacks(const framework::PrerequisiteDelegatePair& registration) override;

private:
    const engine::List<PrerequisiteCallbackGenerator*> m_generators;
};

// Listens to one source of events. Each event has a key; the conditions that it fits are triggered, then called back.
class PCLStoredDelegatePairBase : public engine::Living,
                                  public framework::IPrerequisiteCallbackLinkup,
                                  protected PrerequisiteRegistrations {
public:
    bool LinkPrerequisiteCallbacks(const Pair& registration) override;
    bool UnlinkPrerequisiteCallbacks(const Pair& registration) override { return Unregister(registration); }

protected:
    virtual std::string_view GetKeyFromPrerequisite(const framework::IPrerequisite& prerequisite) const;
    virtual bool Matches(std::string_view storedKey, std::string_view key) const { return storedKey == key; }
    void InvokeMatchingPairs(std::string_view key);
};

// Listens to its source as a whole, and only while it has registrations.
class PCLKeylessStoredDelegatePairBase : public PCLStoredDelegatePairBase {
protected:
    virtual void Listen() = 0;
    virtual void Unlisten() = 0;

private:
    void OnAdded(const Pair&) override;
    void OnRemoved(const Pair&) override;
};

// A key that begins with "?" is a pattern: alternatives between "|", each with a "*" at its start or end if it likes. "?!" turns
// it round. "?Roll*|*Close"
class PCLWildcardStoredDelegatePairBase : public PCLKeylessStoredDelegatePairBase {
protected:
    bool Matches(std::string_view storedKey, std::string_view key) const override;
};

// Follows the messages that flow states have processed.
class PCLFlowMessage : public PCLWildcardStoredDelegatePairBase {
public:
    explicit PCLFlowMessage(presentation::FlowSpyRepeater& repeater) : m_repeater(repeater) {}

private:
    void Listen() override;
    void Unlisten() override;
    void OnMessage(const framework::IFlowMessage& message, framework::FlowState&, framework::IFlowMessage::ProcessResult);

    presentation::FlowSpyRepeater& m_repeater;
};

// Follows the names of the flow states that come to the top.
class PCLFlowStack : public PCLWildcardStoredDelegatePairBase {
public:
    explicit PCLFlowStack(presentation::FlowSpyRepeater& repeater) : m_repeater(repeater) {}

private:
    void Listen() override;
    void Unlisten() override;
    void OnTopStateChanged(engine::Maybe<framework::FlowState> top);

    presentation::FlowSpyRepeater& m_repeater;
};

class PCLMessageService : public PCLWildcardStoredDelegatePairBase {
public:
    explicit PCLMessageService(framework::MessageServiceBase<std::string>& service) : m_service(service) {}

private:
    void Listen() override { m_service.MessageReceivedEvent.Add(this, &PCLMessageService::OnMessage); }
    void Unlisten() override { m_service.MessageReceivedEvent.Remove(this, &PCLMessageService::OnMessage); }
    void OnMessage(const std::string& message) { InvokeMatchingPairs(message); }

    framework::MessageServiceBase<std::string>& m_service;
};

// Follows the keys under which values of an account are set.
template <class T>
class PCLTBDAccess : public PCLKeylessStoredDelegatePairBase {
public:
    explicit PCLTBDAccess(foundation::BufferedDictionary<T>& values) : m_values(values) {}

private:
    void Listen() override { m_values.ValueChangedEvent.Add(this, &PCLTBDAccess::OnValueChanged); }
    void Unlisten() override { m_values.ValueChangedEvent.Remove(this, &PCLTBDAccess::OnValueChanged); }
    void OnValueChanged(const std::string& key, const T&) { InvokeMatchingPairs(key); }

    foundation::BufferedDictionary<T>& m_values;
};

// Follows the courses of the tutorial in which a step is completed, and listens to each only while somebody waits for it.
class PCLFTUECourseProgress : public PCLStoredDelegatePairBase {
public:
    explicit PCLFTUECourseProgress(const tutorial::GameAccountFTUEProgress& progress) : m_progress(progress) {}

private:
    struct CourseListener : engine::Living {
        CourseListener(PCLFTUECourseProgress& linkup, std::string course) : linkup(linkup), course(std::move(course)) {}
        void OnStepCompleted(const tutorial::GameFTUEStepInstance&) { linkup.InvokeMatchingPairs(std::string(course)); }

        PCLFTUECourseProgress& linkup;
        const std::string course;
    };

    std::string_view GetKeyFromPrerequisite(const framework::IPrerequisite& prerequisite) const override;
    void OnAdded(const Pair& pair) override;
    void OnRemoved(const Pair& pair) override;
    void ListenTo(const std::string& course);

    const tutorial::GameAccountFTUEProgress& m_progress;
    engine::OrderedMap<std::string, int> m_pairsOfCourse;
    engine::OrderedMap<std::string, std::unique_ptr<CourseListener>> m_listeners;
};

}  // namespace conditions
