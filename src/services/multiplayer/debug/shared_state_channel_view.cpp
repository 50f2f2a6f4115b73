/*
 * Runs the requests of one channel and shows their outcome. The data type is known only at run
 * time, so the handlers pass through WithPayload, which picks the payload type for the templates
 * that talk to the service; deleting needs just an id and skips that step. A fetch fills the
 * dropdown and m_stateIdData, and choosing an option copies its id into the field that updating
 * and deleting read. Creating, updating and deleting first drop the fetched list, since it may no
 * longer match.
 */
#include "services/multiplayer/debug/shared_state_channel_view.h"

#include <algorithm>
#include <type_traits>

#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"
#include "kit/debug/request_colours.h"
#include "services/multiplayer/shared_state_service.h"

namespace multiplayer {

using engine::Task;

namespace {

const engine::Registered<SharedStateChannelView> s_sharedStateChannelView;

std::string SuccessText(bool isGood) { return std::string("Success: ") + (isGood ? "True" : "False"); }

// Turns the run-time type into a compile-time one: the action gets an empty std::type_identity
// object and takes the payload type from its type member. For Attack the lambda in OnCreate thus
// calls Create<AttackData>. A value without a case calls nothing, so a new data type needs one
// here.
template <class Action>
void WithPayload(SharedStateDataType type, Action action) {
    switch (type) {
        case SharedStateDataType::Attack: return action(std::type_identity<AttackData>());
        case SharedStateDataType::Defend: return action(std::type_identity<DefendData>());
        case SharedStateDataType::Alliance: return action(std::type_identity<AllianceData>());
    }
}

// The text for one of several states that a tester makes at once from what he has typed.
template <class T>
std::string PayloadText(const std::string& typed, int index) {
    // For several states, alliances get the typed text with a number, such as "abc-0" and "abc-1".
    // The other payloads ignore what was typed and get 10, 20, 30 and so on.
    return std::is_same_v<T, AllianceData> ? fmt::format("{}-{}", typed, index) : std::to_string(index * 10 + 10);
}

}  // namespace

void SharedStateChannelView::Describe(engine::Fields& f) {
    using View = SharedStateChannelView;
    f("TitleText", m_titleText)("ResultText", m_resultText)("DataText", m_dataText)("PlayerIdsInputField", m_playerIdsInputField);
    f("SharedStateIdInputField", m_sharedStateIdInputField)("CreateInputField", m_createInputField);
    f("CreateMultiplierInputField", m_createMultiplierInputField)("StateIdDropDown", m_stateIdDropDown);
    f("CreateImage", m_createImage)("UpdateImage", m_updateImage)("DeleteImage", m_deleteImage)("GetImage", m_getImage);
    f("ForceGetImage", m_forceGetImage)("GetDeletedStatesToggle", m_getDeletedStatesToggle);
    f("OnCreate", &View::OnCreate)("OnUpdate", &View::OnUpdate)("OnDelete", &View::OnDelete)("OnClose", &View::OnClose);
    f("OnFetchStateIds", &View::OnFetchStateIds)("OnForceFetchStateIds", &View::OnForceFetchStateIds);
}

void SharedStateChannelView::OnCreated() { m_stateIdDropDown->Changed().Add(this, &SharedStateChannelView::OnStateIdDropdownChanged); }

void SharedStateChannelView::Configure(SharedStateService& sharedStateService, const std::string& channelId, SharedStateDataType dataType) {
    m_sharedStateService = sharedStateService;
    m_channelId = channelId;
    m_dataType = dataType;
    m_titleText->SetText(fmt::format("{} ({})", channelId, engine::EnumName(dataType)));
}

// Each kind of request has its own image, but they share m_resultText, so the text belongs to the
// request that reported last.
void SharedStateChannelView::ShowResult(engine::Image& light, bool isGood, const std::string& text) {
    light.SetColour(debug::OutcomeColour(isGood));
    m_resultText->SetText(text);
}

engine::List<std::string> SharedStateChannelView::GetInputIds() const {
    const std::string& typed = m_playerIdsInputField->Text();
    // Returns early so that OnCreate finds an empty list, whatever Split makes of an empty text.
    if (typed.empty()) return {};
    const std::vector<std::string> ids = engine::Split(typed, ',');
    return {ids.begin(), ids.end()};
}

void SharedStateChannelView::OnCreate() {
    if (GetInputIds().empty()) return ShowResult(*m_createImage, false, "You must specify Player ID(s).");
    WithPayload(m_dataType, [this](auto type) { Create<typename decltype(type)::type>(); });
}

template <class T>
Task<> SharedStateChannelView::Create() {
    m_createImage->SetColour(debug::k_waitingColour);
    ClearStateIdDropdownAndData();
    const engine::List<std::string> playerIds = GetInputIds();
    const std::string typed = m_createInputField->Text();
    // An empty or unreadable multiplier, zero and negative numbers all count as 1, so at least one
    // state is requested.
    const int count = std::max(engine::ParseInt(engine::Trim(m_createMultiplierInputField->Text())).value_or(0), 1);
    // Starts as a success so that the loop is entered. The loop ends at the first failure, and
    // states made before it stay; the Id shown is that of the last attempt.
    SharedStateCreateResult result{.Success = true};
    for (int i = 0; i < count && result.Success; ++i) {
        const std::string text = count == 1 ? typed : PayloadText<T>(typed, i);
        result = co_await m_sharedStateService->TryCreate(m_channelId, playerIds, T::CreateFromString(text));
    }
    ShowResult(*m_createImage, result.Success, SuccessText(result.Success) + ", Id: " + result.Id);
}

void SharedStateChannelView::OnUpdate() {
    if (m_sharedStateIdInputField->Text().empty()) return ShowResult(*m_updateImage, false, "You must specify State ID.");
    WithPayload(m_dataType, [this](auto type) { Update<typename decltype(type)::type>(); });
}

template <class T>
Task<> SharedStateChannelView::Update() {
    m_updateImage->SetColour(debug::k_waitingColour);
    // Leaves the id field alone, so the id is still there to be read for the request below.
    ClearStateIdDropdownAndData();
    const T payload = T::CreateFromString(m_createInputField->Text());
    const bool isGood = co_await m_sharedStateService->TryUpdate(m_sharedStateIdInputField->Text(), payload);
    ShowResult(*m_updateImage, isGood, SuccessText(isGood));
}

Task<> SharedStateChannelView::OnDelete() {
    // Copied before the wait, so that typing in the field meanwhile doesn't matter.
    const std::string id = m_sharedStateIdInputField->Text();
    if (id.empty()) {
        ShowResult(*m_deleteImage, false, "You must specify State ID.");
        co_return;
    }
    m_deleteImage->SetColour(debug::k_waitingColour);
    ClearStateIdDropdownAndData();
    const bool isGood = co_await m_sharedStateService->TryDelete(id);
    ShowResult(*m_deleteImage, isGood, SuccessText(isGood));
}

void SharedStateChannelView::FetchStateIds(bool isForced, engine::Image& light) {
    WithPayload(m_dataType, [&](auto type) { Fetch<typename decltype(type)::type>(isForced, light); });
}

// Reports by colour and leaves m_resultText as it is. The image is held by reference across the
// wait, so it must outlive the request.
template <class T>
Task<> SharedStateChannelView::Fetch(bool isForced, engine::Image& light) {
    m_dataText->SetText("");
    light.SetColour(debug::k_waitingColour);
    const auto result = co_await m_sharedStateService->TryGetList<T>(m_channelId, isForced, m_getDeletedStatesToggle->IsOn());
    BuildStateIdData(result);
    light.SetColour(debug::OutcomeColour(result.Success));
}

// After a failure the list is empty, but what is known of the states stays.
template <class T>
void SharedStateChannelView::BuildStateIdData(const SharedStateGetListResult<T>& result) {
    engine::List<std::string> ids;
    if (result.Success) m_stateIdData.Clear();
    for (const auto& entry : result.SharedStateListEntries) {
        // If an id came twice it would be listed twice, and both options would show the later
        // entry's text.
        ids.Add(entry->Id);
        m_stateIdData[entry->Id] = entry->ToString();
    }
    m_stateIdDropDown->SetOptions(std::move(ids));
    m_stateIdDropDown->SetValueSilently(0);
    OnStateIdDropdownChanged(0);
}

void SharedStateChannelView::OnStateIdDropdownChanged(int index) {
    // BuildStateIdData passes index 0 even when the list is empty, so this test must come before
    // the lookup. The id field then keeps its last text.
    if (m_stateIdDropDown->Options().empty()) return;
    const std::string& id = m_stateIdDropDown->Options()[index];
    m_sharedStateIdInputField->SetText(id);
    if (const std::string* text = m_stateIdData.Find(id)) m_dataText->SetText(*text);
}

void SharedStateChannelView::ClearStateIdDropdownAndData() {
    m_stateIdDropDown->ClearOptions();
    m_stateIdData.Clear();
    m_dataText->SetText("");
}

void SharedStateChannelView::OnClose() { Object().Destroy(); }

}  // namespace multiplayer
