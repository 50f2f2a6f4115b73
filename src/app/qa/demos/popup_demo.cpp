// The scene "PopupDemo", to try popups and the HUD by hand: ./play --scene PopupDemo
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/framework/common_scene_services.h"
#include "game/framework/hud_types.h"
#include "kit/framework/flow/flow_input.h"
#include "kit/framework/roots/scene_mono.h"
#include "kit/framework/scenes/shared_states.h"
#include "kit/framework/scenes/shared_ui_views.h"

namespace qa {

namespace {

using framework::FlowStackOperationType;
using framework::WorldHUDTypes;
using Services = framework::BaseSceneServices<WorldHUDTypes, framework::CommonSceneServices>;

class DemoHUDMono : public presentation::SharedUIMono<WorldHUDTypes> {};

class FMDemoPopup : public framework::FMAnimated, public presentation::IArbitrationPreferencesProvider {
public:
    const presentation::ArbitrationPreferencesList& ArbitrationPreferences() const override { return m_arbitrationPreferences; }
    void Describe(engine::Fields& f) override {
        FMAnimated::Describe(f);
        f("ArbitrationPreferences", m_arbitrationPreferences);
    }

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override {
        return std::make_unique<framework::FVAnimatedArbitratedUI<FMDemoPopup, Services>>(*this);
    }

private:
    presentation::ArbitrationPreferencesList m_arbitrationPreferences;
};

// A view that asks for the whole HUD; another view with a higher bid decides in its place.
class FVDemoScreen : public framework::FVSharedUI<Services, WorldHUDTypes> {
public:
    explicit FVDemoScreen(framework::IFlowViewMono& mono) : m_mono(mono) {}

protected:
    engine::List<framework::IFlowInput*> FindEmbeddedInputs() override { return m_mono.GetEmbeddedInputs(); }
    PreferencesList SharedUIPrefs() const override { return framework::EnumArbitrationManager<WorldHUDTypes, int, bool>::All(0, true); }

private:
    framework::IFlowViewMono& m_mono;
};

class FMDemoScreen : public framework::FlowViewMono {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override { return std::make_unique<FVDemoScreen>(*this); }
};

class FSDemoPopup : public framework::FSConfirmPopup<Services> {
public:
    FSDemoPopup(Services& services, std::string name, framework::FollowUp confirmation = {})
        : FSConfirmPopup(services, {}, std::move(confirmation)), m_name(std::move(name)) {
        m_viewProvider = std::make_unique<framework::FindMonoInSceneViewProvider<FMDemoPopup>>(*services.stage, m_name);
    }
    std::string Name() const override { return m_name; }

private:
    const std::string m_name;  // the name of the popup's object in the scene
};

// Opens a popup whose "OK" opens another one above it.
class FSDemoScreen : public framework::Screen<framework::FSServicedBase<Services>, FMDemoScreen> {
public:
    using Screen::Screen;

protected:
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override {
        if (message.AsString() != "Open") return FSServicedBase::ProcessMessage(message);
        const auto makeAnswer = [this]() -> framework::FlowState& { return NewState<FSDemoPopup>("Answer"); };
        Stack()->Push(NewState<FSDemoPopup>("Question", framework::FollowUp{FlowStackOperationType::Push, makeAnswer}));
        return framework::IFlowMessage::ProcessResult::OK_ActionedExclusive;
    }
};

class PopupDemoScene : public framework::SceneMono {
public:
    void Describe(engine::Fields& f) override { f("HUD", m_hud); }

protected:
    void Kickstart() override {
        auto& hud = GetLife().New<presentation::SharedUIService<WorldHUDTypes>>(*m_hud, true);
        auto& repeater = GetLife().New<presentation::FlowSpyRepeater>();
        GetServiceManager().AddService(hud);
        GetServiceManager().AddService(repeater);
        repeater.RegisterWithFlowService(GetServiceManager().GetService<framework::FlowService>());

        m_services.life = GetLife();
        m_services.stage = Object().GetStage();
        m_services.sharedUI = hud;
        m_services.sharedUIService = hud;
        m_services.flowSpyRepeater = repeater;
        GetFlowStack().Push(GetLife().New<FSDemoScreen>(m_services));
    }

private:
    engine::Ref<DemoHUDMono> m_hud;
    Services m_services;
};

const engine::Registered<DemoHUDMono> s_demoHUD;
const engine::Registered<FMDemoPopup> s_popup;
const engine::Registered<FMDemoScreen> s_screen;
const engine::Registered<PopupDemoScene> s_popupDemoScene;

}  // namespace

}  // namespace qa
