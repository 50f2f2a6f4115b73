#include "rules/conditions/callbacks/prerequisite_linkups.h"

#include "engine/base/text.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/flow/flow_state.h"
#include "kit/presentation/flow/flow_spy_repeater.h"
#include "rules/conditions/types/ftue_course_progress_prerequisite.h"
#include "rules/conditions/types/trigger_prerequisites.h"
#include "rules/tutorial/game_account_ftue_progress.h"

namespace conditions {

bool PCLMultiGenerator::LinkPrerequisiteCallbacks(const framework::PrerequisiteDelegatePair& registration) {
    for (PrerequisiteCallbackGenerator* generator : m_generators) generator->Register(registration);
    return true;
}

bool PCLMultiGenerator::UnlinkPrerequisiteCallbacks(const framework::PrerequisiteDelegatePair& registration) {
    for (PrerequisiteCallbackGenerator* generator : m_generators) generator->Unregister(registration);
    return true;
}

bool PCLStoredDelegatePairBase::LinkPrerequisiteCallbacks(const Pair& registration) {
    Register(registration);
    return true;
}

std::string_view PCLStoredDelegatePairBase::GetKeyFromPrerequisite(const framework::IPrerequisite& prerequisite) const {
    const auto* const keyed = dynamic_cast<const KeyedTriggerPrerequisite*>(&prerequisite);
    return keyed ? std::string_view(keyed->PrerequisiteKey()) : std::string_view();
}

void PCLStoredDelegatePairBase::InvokeMatchingPairs(std::string_view key) {
    Visit([&](const Pair& pair) {
        if (!Matches(GetKeyFromPrerequisite(*pair.prerequisite), key)) return;
        TriggerPrerequisiteUtils::Trigger(*pair.prerequisite);
        pair.delegate(*pair.prerequisite);
    });
}

void PCLKeylessStoredDelegatePairBase::OnAdded(const Pair&) {
    if (Pairs().size() == 1) Listen();
}

void PCLKeylessStoredDelegatePairBase::OnRemoved(const Pair&) {
    if (Pairs().empty()) Unlisten();
}

bool PCLWildcardStoredDelegatePairBase::Matches(std::string_view storedKey, std::string_view key) const {
    if (!storedKey.starts_with('?')) return storedKey == key;
    if (storedKey.size() < 2) return false;

    const bool isNegated = storedKey[1] == '!';
    const auto fits = [&](std::string_view alternative) {
        if (alternative.starts_with('*')) return key.ends_with(alternative.substr(1));
        if (alternative.ends_with('*')) return key.starts_with(alternative.substr(0, alternative.size() - 1));
        return key == alternative;
    };
    return std::ranges::any_of(engine::Split(storedKey.substr(isNegated ? 2 : 1), '|'), fits) != isNegated;
}

void PCLFlowMessage::Listen() { m_repeater.FlowMessageProcessedEvent.Add(this, &PCLFlowMessage::OnMessage); }

void PCLFlowMessage::Unlisten() { m_repeater.FlowMessageProcessedEvent.Remove(this, &PCLFlowMessage::OnMessage); }

void PCLFlowMessage::OnMessage(const framework::IFlowMessage& message, framework::FlowState&, framework::IFlowMessage::ProcessResult) {
    InvokeMatchingPairs(message.AsString());
}

void PCLFlowStack::Listen() { m_repeater.FlowStackTopStateChangedEvent.Add(this, &PCLFlowStack::OnTopStateChanged); }

void PCLFlowStack::Unlisten() { m_repeater.FlowStackTopStateChangedEvent.Remove(this, &PCLFlowStack::OnTopStateChanged); }

void PCLFlowStack::OnTopStateChanged(engine::Maybe<framework::FlowState> top) {
    if (top) InvokeMatchingPairs(top->Name());
}

std::string_view PCLFTUECourseProgress::GetKeyFromPrerequisite(const framework::IPrerequisite& prerequisite) const {
    const auto* const progress = dynamic_cast<const FTUECourseProgressPrerequisite*>(&prerequisite);
    return progress ? std::string_view(progress->Course) : std::string_view();
}

void PCLFTUECourseProgress::OnAdded(const Pair& pair) {
    const std::string course(GetKeyFromPrerequisite(*pair.prerequisite));
    if (++m_pairsOfCourse[course] == 1) ListenTo(course);
}

void PCLFTUECourseProgress::OnRemoved(const Pair& pair) {
    const std::string course(GetKeyFromPrerequisite(*pair.prerequisite));
    if (--m_pairsOfCourse[course] == 0) m_listeners.Remove(course);
}

void PCLFTUECourseProgress::ListenTo(const std::string& course) {
    const auto progress = m_progress.TryGetCourseProgress(course);
    if (!progress) {
        foundation::LogUtils::WarningLog("Course " + course + " did not exist in FTUEProgress");
        return;
    }
    auto& listener = m_listeners[course] = std::make_unique<CourseListener>(*this, course);
    progress->OnStepCompletedEvent.Add(listener.get(), &CourseListener::OnStepCompleted);
}

}  // namespace conditions
