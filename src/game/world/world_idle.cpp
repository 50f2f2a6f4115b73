#include "game/world/world_idle.h"

#include "engine/base/enum_names.h"
#include "engine/data/type_registry.h"
#include "game/match_scene/popups/level_entry_popup.h"
#include "game/match_scene/popups/more_lives_popup.h"

namespace world {

using framework::IFlowMessage;
using enum framework::WorldHUDTypes;

static const engine::Registered<FMWaitForWorldSceneInput> s_waitForWorldSceneInput;

namespace {

class FVWaitForWorldSceneInput : public framework::FVSharedUI<WorldSceneServices, framework::WorldHUDTypes> {
public:
    explicit FVWaitForWorldSceneInput(FMWaitForWorldSceneInput& mono) : m_mono(mono) {}

protected:
    engine::List<framework::IFlowInput*> FindEmbeddedInputs() override { return m_mono.GetEmbeddedInputs(); }
    PreferencesList SharedUIPrefs() const override {
        PreferencesList all;
        for (const auto element : engine::EnumValues<framework::WorldHUDTypes>()) all.Add({element, 0, element != BackgroundFade});
        return all;
    }

private:
    FMWaitForWorldSceneInput& m_mono;
};

}  // namespace

FSWaitForWorldSceneInput::FSWaitForWorldSceneInput(WorldSceneServices& services) : FSWorldBase(services) {
    m_viewProvider = std::make_unique<framework::FindMonoInSceneViewProvider<FMWaitForWorldSceneInput>>(*services.stage);
}

void FSWaitForWorldSceneInput::StateFirstEntry_Active() {
    FSWorldBase::StateFirstEntry_Active();
    m_services.transitionService->TryTearOffTransitionLock();  // the cover may go
}

IFlowMessage::ProcessResult FSWaitForWorldSceneInput::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == k_levelEntryMessage) {
        Stack()->Push(NewState<FSGoingToLevelEntryFlow>());
    } else if (message.AsString() == k_addLivesMessage) {
        Stack()->Push(NewState<match_scene::FSMoreLivesPopup>(true));
    } else {
        return FSWorldBase::ProcessMessage(message);
    }
    return IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

std::unique_ptr<framework::FlowView> FMWaitForWorldSceneInput::CreateFlowView() {
    return std::make_unique<FVWaitForWorldSceneInput>(*this);
}

void FSGoingToLevelEntryFlow::StateEntry_Active() {
    FSWorldBase::StateEntry_Active();
    Stack()->Swap(NewState<match_scene::FSLevelEntryPopup>());
}

}  // namespace world
