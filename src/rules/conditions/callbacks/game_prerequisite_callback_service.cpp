#include "rules/conditions/callbacks/game_prerequisite_callback_service.h"

#include <fmt/format.h>

#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"
#include "rules/conditions/callbacks/prerequisite_linkups.h"
#include "rules/conditions/types/trigger_prerequisites.h"
#include "rules/framework/game_message_service.h"

namespace conditions {

namespace {

class PCLPolled : public framework::IPrerequisiteCallbackLinkup {
public:
    explicit PCLPolled(PrerequisiteCallbackGenerator& generator) : m_generator(generator) {}

    bool LinkPrerequisiteCallbacks(const framework::PrerequisiteDelegatePair& registration) override {
        const std::string type = engine::TypeRegistry::NameOf(*registration.prerequisite);
        if (m_announcedTypes.Add(type)) {
            foundation::LogUtils::WarningLog(
                fmt::format("prerequisite {} does not have a specialized callback linkup and will be polled on update", type));
        }
        m_generator.Register(registration);
        return true;
    }
    bool UnlinkPrerequisiteCallbacks(const framework::PrerequisiteDelegatePair& registration) override {
        m_generator.Unregister(registration);
        return false;
    }

private:
    PrerequisiteCallbackGenerator& m_generator;
    engine::OrderedSet<std::string> m_announcedTypes;
};

}  // namespace

GamePrerequisiteCallbackService::GamePrerequisiteCallbackService(presentation::FlowSpyRepeater& flowSpyRepeater,
                                                                 TapToContinueCallbackGenerator& tapToContinue,
                                                                 framework::GameMessageService& gameMessageService) {
    m_evaluatedLinkup = std::make_unique<PCLPolled>(m_updateCallbacks);
    m_typeLinkups[typeid(FlowMessageTriggerPrerequisite)] = std::make_unique<PCLFlowMessage>(flowSpyRepeater);
    m_typeLinkups[typeid(FlowStateTriggerPrerequisite)] = std::make_unique<PCLFlowStack>(flowSpyRepeater);
    m_typeLinkups[typeid(TapToContinueTriggerPrerequisite)] =
        std::make_unique<PCLMultiGenerator>(engine::List<PrerequisiteCallbackGenerator*>{&tapToContinue});
    m_typeLinkups[typeid(GameMessageTriggerPrerequisite)] = std::make_unique<PCLMessageService>(gameMessageService);
}

}  // namespace conditions
