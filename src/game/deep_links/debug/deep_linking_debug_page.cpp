#include <array>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/ui/text_field.h"
#include "game/deep_links/deep_linking_service.h"
#include "game/framework/game_transition_service.h"
#include "kit/debug/created_rows.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/framework/roots/app_mono.h"

namespace deep_links {

namespace {

// A row in which a tester writes one parameter of the link: its name and its value.
class DeepLinkingDebugParameterItem : public engine::Component {
public:
    using Listener = engine::Listener<int, const std::string&>;

    void Init(int id, const std::string& name, const std::string& value, const Listener& onNameChanged, const Listener& onValueChanged) {
        m_id = id;
        m_parameterIDText->SetText("Parameter " + std::to_string(id + 1));
        m_parameterNameInputField->SetTextSilently(name);
        m_parameterValueInputField->SetTextSilently(value);
        m_onParameterNameUpdated.Clear();
        m_onParameterNameUpdated.Add(onNameChanged);
        m_onParameterValueUpdated.Clear();
        m_onParameterValueUpdated.Add(onValueChanged);
    }

    void Describe(engine::Fields& f) override {
        f("ParameterIDText", m_parameterIDText)("ParameterNameInputField", m_parameterNameInputField);
        f("ParameterValueInputField", m_parameterValueInputField);
    }

protected:
    void OnCreated() override {
        m_parameterNameInputField->Changed().Add(this, &DeepLinkingDebugParameterItem::OnParameterNameChanged);
        m_parameterValueInputField->Changed().Add(this, &DeepLinkingDebugParameterItem::OnParameterValueChanged);
    }

private:
    void OnParameterNameChanged(const std::string& text) { m_onParameterNameUpdated(m_id, text); }
    void OnParameterValueChanged(const std::string& text) { m_onParameterValueUpdated(m_id, text); }

    engine::Ref<engine::Label> m_parameterIDText;
    engine::Ref<engine::TextField> m_parameterNameInputField, m_parameterValueInputField;
    int m_id = 0;
    engine::Listeners<int, const std::string&> m_onParameterNameUpdated, m_onParameterValueUpdated;
};

// Lets a tester write a link such as marketing sends. Every later start of the game follows it, until it is changed here.
class DeepLinkingDebugPage : public debug::DebugMenuPage {
public:
    void OnPageOpened() override {
        m_activeItems.Clear();
        const std::string& scene = Object().GetStage().SceneName();
        const bool isAvailable = scene == framework::SceneNames::k_world || scene == framework::SceneNames::k_matchGame;
        m_layout->SetActive(isAvailable);
        m_unavailableMessageLabel->Object().SetActive(!isAvailable);
        if (!isAvailable) return;
        m_deepLinkingService = framework::AppMono::Service<DeepLinkingService>();
        m_deepLinkData = LoadParameters();
        using Item = DeepLinkingDebugParameterItem;
        for (int id = 0; id < k_numParameters; ++id) {
            const auto& [name, value] = (*m_deepLinkData)[static_cast<std::size_t>(id)];
            m_activeItems.Create(*m_parameterItemTemplate, *m_layout)
                .Find<Item>()
                ->Init(id, name, value, {this, &DeepLinkingDebugPage::OnParameterNameChanged},
                       {this, &DeepLinkingDebugPage::OnParameterValueChanged});
        }
    }

    // Keeps the link on the device. Parameters without a name or a value are left out, and of two with one name the last one
    // counts.
    void OnPageClosed() override {
        m_activeItems.Clear();
        if (!m_deepLinkData) return;
        DeepLinkData link;
        for (const auto& [name, value] : *m_deepLinkData) {
            if (!name.empty() && !value.empty()) link.Payload.Set(name, value);
        }
        m_deepLinkingService->SaveDeepLinkDataToDevicePreferences(link);
    }

    void Describe(engine::Fields& f) override {
        DebugMenuPage::Describe(f);
        f("ParameterItemTemplate", m_parameterItemTemplate)("Layout", m_layout)("UnavailableMessageLabel", m_unavailableMessageLabel);
    }

private:
    static constexpr int k_numParameters = 10;
    struct Parameter {
        std::string name, value;
    };
    using Parameters = std::array<Parameter, k_numParameters>;

    Parameters LoadParameters() const {
        Parameters parameters;
        const DeepLinkData link = m_deepLinkingService->LoadDeepLinkDataFromDevicePreferences().value_or(DeepLinkData());
        auto next = parameters.begin();
        for (const auto& [name, value] : link.Payload) {
            if (next == parameters.end()) break;
            const std::string* const text = value.As<std::string>();
            *next++ = {name, text ? *text : ""};
        }
        return parameters;
    }
    void OnParameterNameChanged(int id, const std::string& newValue) { m_deepLinkData->at(static_cast<std::size_t>(id)).name = newValue; }
    void OnParameterValueChanged(int id, const std::string& newValue) { m_deepLinkData->at(static_cast<std::size_t>(id)).value = newValue; }

    engine::Shared<engine::Template> m_parameterItemTemplate;
    engine::Ref<engine::SceneObject> m_layout;
    engine::Ref<engine::Label> m_unavailableMessageLabel;
    engine::Maybe<DeepLinkingService> m_deepLinkingService;
    std::optional<Parameters> m_deepLinkData;  // none before the page was first open in a scene where it can be used
    debug::CreatedRows m_activeItems;
};

const engine::Registered<DeepLinkingDebugParameterItem> s_deepLinkParameter;
const engine::Registered<DeepLinkingDebugPage> s_deepLinkingDebugPage;

}  // namespace

}  // namespace deep_links
