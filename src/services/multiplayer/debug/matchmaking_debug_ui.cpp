/*
 * Turns typed text and dropdown choices into matchmaking requests. Change handlers carry the input
 * into m_matchMakingData for registering, and into m_opponentsConditions and
 * m_opponentsFilterParams for searching, and refresh a text preview of each. The button handlers
 * send that state to the service and colour an image by the outcome. OnRegister and the choice of
 * an opponent both write m_recordIdInput, which is where OnUpdate finds the record to change.
 * OnStarted has to get the service and fill the lists before the handlers can work.
 */
#include "services/multiplayer/debug/matchmaking_debug_ui.h"

#include <fmt/core.h>

#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text_field.h"
#include "kit/debug/request_colours.h"

namespace multiplayer {

using engine::Task;

namespace {

const engine::Registered<MatchmakingDebugUi> s_matchmakingDebugUi;

std::optional<int> ReadInt(std::string_view text) { return engine::ParseInt(engine::Trim(text)); }

std::optional<bool> ReadBool(std::string_view text) {
    const std::string_view word = engine::Trim(text);
    if (engine::IsSameIgnoringCase(word, "true")) return true;
    return engine::IsSameIgnoringCase(word, "false") ? std::optional(false) : std::nullopt;
}

// Unlike ReadInt and ReadBool this doesn't trim, so spaces count as part of a text value; only an
// empty piece gives none.
std::optional<std::string> ReadText(std::string_view text) { return text.empty() ? std::nullopt : std::optional(std::string(text)); }

// Reads a list such as "1,x,3" and leaves out what can't be read as a T.
template <class T>
std::vector<T> ValuesIn(const std::string& text, std::optional<T> (*read)(std::string_view)) {
    std::vector<T> values;
    for (const std::string& piece : engine::Split(text, ',')) {
        if (const auto value = read(piece)) values.push_back(*value);
    }
    return values;
}

// Fills the list with the enumeration's members from the first to the last. An option's index counts from the first.
template <class E>
void Fill(engine::Dropdown& dropdown, E first, E last) {
    engine::List<std::string> names;
    for (const E value : engine::EnumValues<E>()) {
        if (value >= first && value <= last) names.Add(engine::EnumName(value));
    }
    dropdown.SetOptions(std::move(names));
}

// Adds the option's index to first, so first must be the member that Fill started from, and the
// members after it must be numbered without gaps. Option 2 with intParam01 gives the member two
// above intParam01. Without a first, option 0 stands for the member numbered 0.
template <class E>
E Chosen(const engine::Dropdown& dropdown, E first = {}) {
    return static_cast<E>(static_cast<int>(first) + dropdown.Value());
}

// A profile that can't be read gives an empty nickname and picture, so that one bad profile
// doesn't stop the whole list of opponents.
ClientProfileData ProfileOf(const MatchmakingGetOpponentResult& opponent) {
    try {
        return opponent.ProfileToObject<ClientProfileData>();
    } catch (const engine::DataError&) {
        return {};
    }
}

}  // namespace

void ClientProfileData::Describe(engine::Fields& f) { f("nickname", nickname)("picture", picture); }

void MatchmakingDebugUi::Describe(engine::Fields& f) {
    f("GroupInput", m_groupInput)("RegisterParameterInput", m_registerParameterInput)("RegisteredRecordId", m_registeredRecordId);
    f("RegisterParameterDropDown", m_registerParameterDropDown)("RegisterParameterPreview", m_registerParameterPreview);
    f("RegisterButtonImage", m_registerButtonImage)("GroupSizeInput", m_groupSizeInput)("OpponentsValuesInput", m_opponentsValuesInput);
    f("OpponentsParamNameDropdown", m_opponentsParamNameDropdown)("OpponentsComparatorDropdown", m_opponentsComparatorDropdown);
    f("OpponentsDropdown", m_opponentsDropdown)("OpponentsFilterPreview", m_opponentsFilterPreview)("OpponentInput", m_opponentInput);
    f("GetOpponentsImage", m_getOpponentsImage)("RecordIdInput", m_recordIdInput)("UpdateInput", m_updateInput);
    f("UpdateDropDown", m_updateDropDown)("UpdateOperationDropDown", m_updateOperationDropDown)("UpdateImage", m_updateImage);
    f("OnClearFiltersPressed", &MatchmakingDebugUi::OnClearFiltersPressed)("OnRegister", &MatchmakingDebugUi::OnRegister);
    f("OnGetOpponents", &MatchmakingDebugUi::OnGetOpponents)("OnUpdate", &MatchmakingDebugUi::OnUpdate);
}

// The lists are filled before the handlers are added, so filling them can't call a handler. The
// last two calls then do by hand what a change would do: take over the group that is already in
// its field and show the selected parameter's value.
void MatchmakingDebugUi::OnStarted() {
    m_service = foundation::ServiceManager::Get<MatchmakingService>();
    FillDropdowns();
    ListenToInputs();
    OnGroupUpdate(m_groupInput->Text());
    OnRegisterParameterDropdownUpdate(0);
}

// The first member given here must match the one that Chosen gets for the same list. The two lists
// for opponents are read without one, which relies on playerId and Null being numbered 0.
void MatchmakingDebugUi::FillDropdowns() {
    Fill(*m_registerParameterDropDown, ParamName::intParam01, ParamName::boolParam01);
    Fill(*m_opponentsParamNameDropdown, ParamName::playerId, ParamName::boolParam01);
    Fill(*m_opponentsComparatorDropdown, Comparator::Null, Comparator::Between);
    Fill(*m_updateDropDown, ParamName::intParam01, ParamName::intParam20);
    Fill(*m_updateOperationDropDown, UpdateOperation::increment, UpdateOperation::decrement);
    m_opponentsDropdown->ClearOptions();
}

void MatchmakingDebugUi::ListenToInputs() {
    using Ui = MatchmakingDebugUi;
    m_groupInput->Changed().Add(this, &Ui::OnGroupUpdate);
    m_registerParameterDropDown->Changed().Add(this, &Ui::OnRegisterParameterDropdownUpdate);
    m_registerParameterInput->Changed().Add(this, &Ui::OnRegisterParameterValueUpdate);
    m_opponentsParamNameDropdown->Changed().Add(this, &Ui::OnOpponentsParamNameDropdownUpdate);
    m_opponentsComparatorDropdown->Changed().Add(this, &Ui::OnOpponentsComparatorDropdownUpdate);
    m_opponentsValuesInput->Changed().Add(this, &Ui::OnOpponentsValuesInputUpdate);
    m_opponentsDropdown->Changed().Add(this, &Ui::OnOpponentDropdownChanged);
}

void MatchmakingDebugUi::OnGroupUpdate(const std::string& group) {
    m_matchMakingData.group = group;
    ShowRegisterPreview();
}

// Sets the text silently so that showing a stored value doesn't come back through
// OnRegisterParameterValueUpdate as if it had been typed.
void MatchmakingDebugUi::OnRegisterParameterDropdownUpdate(int) {
    m_registerParameterInput->SetTextSilently(GetMatchMakingValue(Chosen(*m_registerParameterDropDown, ParamName::intParam01)));
}

void MatchmakingDebugUi::OnRegisterParameterValueUpdate(const std::string& text) {
    UpdateMatchMakingDataForRegister(Chosen(*m_registerParameterDropDown, ParamName::intParam01), text);
    ShowRegisterPreview();
}

// A name that is neither an integer parameter nor strParam01 is taken for boolParam01, here and in
// UpdateMatchMakingDataForRegister, so a new kind of parameter needs a branch in both.
std::string MatchmakingDebugUi::GetMatchMakingValue(ParamName name) const {
    if (IsIntParam(name)) return std::to_string(m_matchMakingData.intParams[name]);
    if (name == ParamName::strParam01) return m_matchMakingData.strParam01.value_or("");
    return m_matchMakingData.boolParam01 ? "True" : "False";
}

void MatchmakingDebugUi::UpdateMatchMakingDataForRegister(ParamName name, const std::string& text) {
    if (IsIntParam(name)) {
        int& value = m_matchMakingData.intParams[name];
        // Falls back to the number already stored: with 7 there, "abc" leaves 7 and "12" makes it
        // 12.
        value = ReadInt(text).value_or(value);
    } else if (name == ParamName::strParam01) {
        m_matchMakingData.strParam01 = text;
    } else {
        m_matchMakingData.boolParam01 = ReadBool(text).value_or(m_matchMakingData.boolParam01);
    }
}

void MatchmakingDebugUi::ShowRegisterPreview() {
    m_registerParameterPreview->SetText(foundation::Json::Serialize(m_matchMakingData, /*formatted*/ true));
}

void MatchmakingDebugUi::OnOpponentsParamNameDropdownUpdate(int) {
    // A parameter chosen for the first time gets a default condition, Null without values. Both
    // widgets are set silently before the single refresh, because a refresh between the two would
    // store this parameter's values with the previous parameter's comparator.
    const Condition condition = m_opponentsConditions[Chosen<ParamName>(*m_opponentsParamNameDropdown)];
    m_opponentsValuesInput->SetTextSilently(condition.values);
    m_opponentsComparatorDropdown->SetValueSilently(static_cast<int>(condition.comparator));
    RefreshDictionariesAndFilter();
}

void MatchmakingDebugUi::RefreshDictionariesAndFilter() {
    const auto name = Chosen<ParamName>(*m_opponentsParamNameDropdown);
    const Condition condition{Chosen<Comparator>(*m_opponentsComparatorDropdown), m_opponentsValuesInput->Text()};
    m_opponentsConditions[name] = condition;
    // The filter gets Null as long as nothing is typed, while the stored condition keeps the
    // chosen comparator. Between with an empty field is remembered as Between but filtered as
    // Null; typing "1,5" then filters by Between with 1 and 5.
    SetupFilterParamsWith(name, condition.values.empty() ? Comparator::Null : condition.comparator, condition.values);
    m_opponentsFilterPreview->SetText(m_opponentsFilterParams.ToString());
}

void MatchmakingDebugUi::SetupFilterParamsWith(ParamName name, Comparator comparator, const std::string& values) {
    if (IsIntParam(name)) {
        m_opponentsFilterParams.With(name, comparator, ValuesIn(values, &ReadInt));
    } else if (name == ParamName::boolParam01) {
        m_opponentsFilterParams.With(name, comparator, ValuesIn(values, &ReadBool));
    } else {
        m_opponentsFilterParams.With(name, comparator, ValuesIn(values, &ReadText));
    }
}

// The same input lives in the widgets, the remembered conditions and the built filter, so all
// three are cleared. A condition left behind would return when its parameter is next chosen, and
// OnGetOpponents would still send a filter left behind.
void MatchmakingDebugUi::OnClearFiltersPressed() {
    m_opponentsParamNameDropdown->SetValueSilently(0);
    m_opponentsComparatorDropdown->SetValueSilently(0);
    m_opponentsValuesInput->SetTextSilently("");
    m_opponentsConditions.clear();
    m_opponentsFilterParams.Clear();
    m_opponentsFilterPreview->SetText("");
}

Task<> MatchmakingDebugUi::OnRegister() {
    if (m_groupInput->Text().empty()) co_return;
    m_registerButtonImage->SetColour(debug::k_waitingColour);
    const std::optional<std::string> record = co_await m_service->TryRegister(m_matchMakingData);
    m_registerButtonImage->SetColour(debug::OutcomeColour(record.has_value()));
    m_registeredRecordId->SetText(record.value_or(""));
    // Makes the new record the target of OnUpdate. After a failure the field is emptied, and
    // OnUpdate then returns without sending anything.
    m_recordIdInput->SetText(record.value_or(""));
}

Task<> MatchmakingDebugUi::OnGetOpponents() {
    const std::optional<int> size = ReadInt(m_groupSizeInput->Text());
    if (m_groupInput->Text().empty() || !size) co_return;
    m_getOpponentsImage->SetColour(debug::k_waitingColour);
    const auto found = co_await m_service->TryGetOpponents(m_groupInput->Text(), *size, m_opponentsFilterParams);
    m_getOpponentsImage->SetColour(debug::OutcomeColour(found.success));
    m_fetchedOpponents = found.opponents;
    PopulateOpponentsDropdown();
}

void MatchmakingDebugUi::PopulateOpponentsDropdown() {
    engine::List<std::string> names;
    // Names are added in the order of the list, so an option's index is also the opponent's index
    // in m_fetchedOpponents.
    for (const MatchmakingGetOpponentResult& opponent : m_fetchedOpponents)
        names.Add(opponent.playerId + " - " + ProfileOf(opponent).nickname);
    m_opponentsDropdown->SetOptions(std::move(names));
    m_opponentsDropdown->SetValueSilently(0);
    OnOpponentDropdownChanged(0);
}

void MatchmakingDebugUi::OnOpponentDropdownChanged(int index) {
    // PopulateOpponentsDropdown passes 0 even when nothing was found. Emptying the record id as
    // well keeps OnUpdate from changing a record of an earlier search.
    if (m_fetchedOpponents.empty()) {
        m_opponentInput->SetText("");
        m_recordIdInput->SetText("");
        return;
    }
    const MatchmakingGetOpponentResult& opponent = m_fetchedOpponents[index];
    const ClientProfileData profile = ProfileOf(opponent);
    m_opponentInput->SetText(fmt::format("id={}\nplayerId={}\nnickname={}\npicture={}\nparameters={}", opponent.id, opponent.playerId,
                                         profile.nickname, profile.picture, foundation::Json::Serialize(opponent.parameters)));
    // From here on OnUpdate changes this opponent's record, no longer the one that OnRegister may
    // have put there.
    m_recordIdInput->SetText(opponent.id);
}

Task<> MatchmakingDebugUi::OnUpdate() {
    const std::optional<int> amount = ReadInt(m_updateInput->Text());
    if (m_recordIdInput->Text().empty() || !amount) co_return;
    m_updateImage->SetColour(debug::k_waitingColour);
    const bool isGood = co_await m_service->TryUpdate(m_recordIdInput->Text(), Chosen(*m_updateDropDown, ParamName::intParam01),
                                                      Chosen(*m_updateOperationDropDown, UpdateOperation::increment), *amount);
    m_updateImage->SetColour(debug::OutcomeColour(isGood));
}

}  // namespace multiplayer
