#include "journey.h"

#include <cstdlib>
#include <filesystem>

#include "engine/app/screen.h"
#include "engine/draw/canvas.h"
#include "engine/draw/drawing.h"
#include "engine/draw/text/label.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/selectable.h"
#include "engine/ui/widget_events.h"
#include "kit/foundation/texts/language_codes.h"
#include "kit/foundation/texts/localisation_manager.h"
#include "kit/framework/flow/flow_input.h"
#include "kit/framework/flow/flow_view.h"
#include "kit/framework/roots/scene_mono.h"
#include "stand_ins/device/analytics/sdk_record.h"

namespace {

engine::Maybe<framework::FlowState> TopFlowState() {
    const auto scene = framework::SceneMono::Instance();
    return scene ? scene->GetFlowStack().Top() : nullptr;
}

bool IsActive(engine::Maybe<framework::FlowState> state) { return state && state->CurrentState() == framework::FlowState::State::Active; }

std::string NameOfButton(engine::Selectable& widget) {
    const auto input = widget.Object().Find<framework::FlowInput>();
    return input ? input->Name() : widget.Object().Name();
}

bool WouldBeHeard(engine::Selectable& widget) {
    if (!widget.Object().IsActiveInHierarchy() || !widget.IsInteractable()) return false;
    const auto input = widget.Object().Find<framework::FlowInput>();
    if (!input) return true;
    const auto view = input->ParentView();
    return input->EffectiveState() == framework::FlowInputState::Interactive && view && IsActive(view->ParentFlowState());
}

// Most of a scene is switched off, and isn't looked through.
void AddActiveWidgets(const engine::SceneObject& object, engine::List<engine::Selectable*>& widgets) {
    if (!object.IsActiveInHierarchy()) return;
    for (const auto& component : object.Components()) {
        if (auto* widget = dynamic_cast<engine::Selectable*>(component.get())) widgets.push_back(widget);
    }
    for (const engine::SceneObject* child : object.Children()) AddActiveWidgets(*child, widgets);
}

// In pixels, whether it lies on the screen or not.
std::optional<glm::vec2> MiddleOf(const engine::Selectable& widget) {
    const engine::SceneObject& object = widget.Object();
    const auto canvas = object.HasRect() ? object.FindInParents<engine::Canvas>() : nullptr;
    if (!canvas) return {};
    return canvas->WorldToScreen(object.ToWorld(glm::vec3(object.LocalRect().Centre(), 0)));
}

std::string FileOfThisTest(const std::string& folder, const std::string& ending) {
    const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
    std::filesystem::create_directories(folder);
    return fmt::format("{}/{}.{}{}", folder, test.test_suite_name(), test.name(), ending);
}

// Its middle, if a finger there would meet it first.
std::optional<glm::vec2> ReachablePlace(engine::Engine& engine, engine::Selectable& widget) {
    const std::optional<glm::vec2> middle = MiddleOf(widget);
    if (!middle || !WouldBeHeard(widget)) return {};
    const glm::vec2 point = *middle;
    if (point != glm::clamp(point, glm::vec2(0), glm::vec2(engine.GetScreen().Size()))) return {};
    const auto hits = engine.GetWidgetEvents().WidgetsAt(point);
    if (hits.empty() || hits.front().object->FindInParents<engine::Selectable>().Get() != &widget) return {};
    return point;
}

}  // namespace

void Journey::StartOn(const TempFolder& device) {
    SwitchOff();
    m_treeVersion = 0;
    DeviceSetup used = setup;
    int notch = 0;
    if (const char* screen = std::getenv("JOURNEY_SCREEN")) std::sscanf(screen, "%dx%d+%d", &used.width, &used.height, &notch);
    if (!used.clock) used.clock = &clock;
    used.afterFrame = [this] { OnFrameEnded(); };
    ++m_startCount;
    if (const char* folder = std::getenv("JOURNEY_SOUND")) used.soundFile = FileOfThisTest(folder, fmt::format("-{}.wav", m_startCount));
    m_game.emplace(device, std::move(used));
    Game().Engine().GetScreen().SetNotch(0, 0, 0, notch);
}

void Journey::Prepare(const std::function<void(account::GameAccount&)>& change) {
    Start();
    ASSERT_TRUE(Game().WaitForLevel()) << Situation();
    Game().ReachObjectives();
    ASSERT_TRUE(Until([&] { return !Service<account::PlayerLivesService>().IsLifeDeductionPromised(); }));
    change(Account());
    Account().RequestSave(true, false);
    Start();
}

std::string Journey::Screen() const {
    const auto top = TopFlowState();
    return top ? top->Name() : "";
}

bool Journey::Sees(std::string_view text) {
    const auto texts = foundation::ServiceManager::Get<foundation::LocalisationManager>();
    const auto language = texts ? texts->CurrentLanguage() : nullptr;
    if (language && language->LanguageCode() != foundation::LanguageCodes::LanguageCode_English) return true;
    return std::ranges::any_of(Game().Engine().GetStage().FindAll<engine::Label>(), [&](engine::Label* label) {
        return label->Object().IsActiveInHierarchy() && label->Text().find(text) != std::string::npos;
    });
}

testing::AssertionResult Journey::Until(const std::function<bool()>& condition, int frames) {
    if (Game().RunUntil(condition, frames)) return testing::AssertionSuccess();
    SavePicture("Stuck");
    return testing::AssertionFailure() << Situation();
}

testing::AssertionResult Journey::WaitFor(std::string_view flowState, int frames) {
    return Until([&] { return Screen() == flowState && IsActive(TopFlowState()); }, frames);
}

testing::AssertionResult Journey::Tap(std::string_view button, int frames) {
    // He waits until it has arrived.
    std::optional<glm::vec2> place;
    const auto isAtRest = [&] {
        const auto before = std::exchange(place, PlaceOf(button));
        return before && place && glm::distance(*before, *place) < 2;
    };
    const testing::AssertionResult result = Until(isAtRest, frames);
    if (!result) return result;
    if (m_picturedAtRest.insert(Screen()).second) SavePicture(Screen());  // some take input while they still come in
    TapAt(*place);
    return result;
}

testing::AssertionResult Journey::TapThrough(const std::vector<std::string>& buttons, const std::function<bool()>& condition, int frames) {
    constexpr int k_framesBetweenLooks = 6;
    int frame = 0;
    return Until(
        [&] {
            if (condition()) return true;
            if (++frame % k_framesBetweenLooks != 0) return false;
            const auto button = std::ranges::find_if(buttons, [&](const std::string& name) { return CanTap(name); });
            if (button != buttons.end()) TapAt(*PlaceOf(*button));
            return condition();
        },
        frames);
}

void Journey::Wait(float seconds) {
    for (int frames = static_cast<int>(seconds * 60); frames > 0; --frames) Game().RunFrame();
}

void Journey::TapAt(glm::vec2 point) {
    for (const auto kind : {engine::InputKind::FingerDown, engine::InputKind::FingerUp}) {
        Game().Engine().GetInput().Send({.kind = kind, .number = 1, .position = point});
        Game().RunFrame();
    }
}

void Journey::Swipe(glm::vec2 from, glm::vec2 to) {
    constexpr int k_steps = 12;
    for (int step = 0; step <= k_steps + 1; ++step) {
        using enum engine::InputKind;
        const auto kind = step == 0 ? FingerDown : step <= k_steps ? FingerMove : FingerUp;
        const glm::vec2 point = glm::mix(from, to, std::min(1.f, static_cast<float>(step) / k_steps));
        Game().Engine().GetInput().Send({.kind = kind, .number = 1, .position = point});
        Game().RunFrame();
    }
}

void Journey::PressBackKey() {
    Game().Engine().GetInput().Send({.kind = engine::InputKind::KeyDown, .number = static_cast<int>(engine::Key::Escape)});
    Game().RunFrame();
}

testing::AssertionResult Journey::ScrollTo(std::string_view button) {
    const glm::vec2 middle = glm::vec2(Game().Engine().GetScreen().Size()) / 2.f;
    for (int swipes = 0; swipes < 30 && !CanTap(button); ++swipes) {
        const auto widgets = FindWidgets(button);
        const auto place = widgets.empty() ? std::nullopt : MiddleOf(*widgets.front());
        if (!place) break;
        Swipe(middle, {middle.x, std::clamp(2 * middle.y - place->y, 0.4f * middle.y, 1.6f * middle.y)});
        Wait(0.5f);
    }
    return CanTap(button) ? testing::AssertionSuccess() : testing::AssertionFailure() << "No " << button << "; " << Situation();
}

testing::AssertionResult Journey::Write(std::string_view field, std::string text) {
    const testing::AssertionResult result = Tap(field);
    Game().Engine().GetInput().Send({.kind = engine::InputKind::Text, .text = std::move(text)});
    Game().RunFrame();
    return result;
}

void Journey::SavePicture(const std::string& name) {
    const char* folder = std::getenv("JOURNEY_PICTURES");
    if (!folder) return;
    std::filesystem::create_directories(folder);
    EXPECT_TRUE(Game().Engine().GetDrawing().SavePicture(fmt::format("{}/{}.png", folder, name)));
}

void Journey::TearDown() {
    if (const char* folder = std::getenv("JOURNEY_RECORDS"); folder && m_game) {
        std::ofstream file(FileOfThisTest(folder, ".jsonl"));
        for (const engine::Value& line : Game().Device().analytics.record->Lines()) file << engine::WriteJson(line) << '\n';
    }
    SwitchOff();
    std::erase_if(log.errors, [&](const std::string& line) {
        return std::ranges::any_of(m_allowedErrors, [&](const std::string& text) { return line.find(text) != std::string::npos; });
    });
    EXPECT_EQ(log.errors, std::vector<std::string>());
}

const engine::List<engine::Selectable*>& Journey::Widgets() {
    const engine::Stage& stage = Game().Engine().GetStage();
    if (std::exchange(m_treeVersion, stage.TreeVersion()) == stage.TreeVersion()) return m_widgets;
    m_widgets.clear();
    for (const engine::SceneObject* root : stage.Roots()) AddActiveWidgets(*root, m_widgets);
    return m_widgets;
}

engine::List<engine::Selectable*> Journey::FindWidgets(std::string_view name) {
    engine::List<engine::Selectable*> found;
    for (engine::Selectable* widget : Widgets()) {
        const engine::SceneObject& object = widget->Object();
        const bool isPath = name.ends_with(object.Name()) && ("/" + object.PathText()).ends_with("/" + std::string(name));
        if (isPath || NameOfButton(*widget) == name) found.push_back(widget);
    }
    return found;
}

std::optional<glm::vec2> Journey::PlaceOf(std::string_view button) {
    for (engine::Selectable* widget : FindWidgets(button)) {
        if (const auto place = ReachablePlace(Game().Engine(), *widget)) return place;
    }
    return {};
}

std::vector<Journey::Tappable> Journey::AllTappable() {
    std::vector<Tappable> result;
    for (engine::Selectable* widget : Widgets()) {
        if (const auto place = ReachablePlace(Game().Engine(), *widget)) result.push_back({NameOfButton(*widget), *place});
    }
    return result;
}

std::string Journey::Situation() {
    const auto top = TopFlowState();
    const std::string state = top ? fmt::format(", {}", engine::EnumName(top->CurrentState())) : "";
    std::string text = fmt::format("left in \"{}\"{} of {}, where one can tap:", Screen(), state, Game().Engine().GetStage().SceneName());
    for (const Tappable& button : AllTappable()) text += " " + button.name;
    return text;
}

void Journey::OnFrameEnded() {
    static const bool s_wantsPictures = std::getenv("JOURNEY_PICTURES");
    const auto top = s_wantsPictures ? TopFlowState() : nullptr;
    const bool takesInput = IsActive(top) && top->View() && top->View()->InputState() == framework::FlowInputState::Interactive;
    if (takesInput && m_pictured.insert(top->Name()).second) SavePicture(top->Name());

    static const char* const s_every = std::getenv("JOURNEY_EVERY");
    if (s_every && ++m_frame % std::max(1, std::atoi(s_every)) == 0) SavePicture(fmt::format("{:05} {}", m_frame, Screen()));
}
