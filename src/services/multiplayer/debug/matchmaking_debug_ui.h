#pragma once

#include <map>

#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "services/multiplayer/matchmaking_service.h"

namespace engine {
class Dropdown;
class Image;
class Label;
class TextField;
}  // namespace engine

namespace multiplayer {

// What the screen reads of an opponent's profile.
struct ClientProfileData {
    std::string nickname;
    std::string picture;

    void Describe(engine::Fields& f);
};

// Testers' screen for matchmaking: writes the player's record, searches opponents by a filter, and changes their numbers.
class MatchmakingDebugUi : public engine::Component {
public:
    void OnClearFiltersPressed();
    engine::Task<> OnRegister();
    engine::Task<> OnGetOpponents();
    engine::Task<> OnUpdate();

    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    // What the tester has last entered for one parameter, kept while he edits others.
    struct Condition {
        Comparator comparator = Comparator::Null;
        std::string values;
    };

    void FillDropdowns();
    void ListenToInputs();

    void OnGroupUpdate(const std::string& group);
    void OnRegisterParameterDropdownUpdate(int);
    void OnRegisterParameterValueUpdate(const std::string& text);
    std::string GetMatchMakingValue(ParamName name) const;
    // Takes over a typed value; a text that is no such value changes nothing.
    void UpdateMatchMakingDataForRegister(ParamName name, const std::string& text);
    void ShowRegisterPreview();

    void OnOpponentsParamNameDropdownUpdate(int);
    void OnOpponentsComparatorDropdownUpdate(int) { RefreshDictionariesAndFilter(); }
    void OnOpponentsValuesInputUpdate(const std::string&) { RefreshDictionariesAndFilter(); }
    void RefreshDictionariesAndFilter();
    void SetupFilterParamsWith(ParamName name, Comparator comparator, const std::string& values);

    void PopulateOpponentsDropdown();
    void OnOpponentDropdownChanged(int index);

    engine::Ref<engine::TextField> m_groupInput, m_registerParameterInput, m_registeredRecordId;
    engine::Ref<engine::Dropdown> m_registerParameterDropDown;
    engine::Ref<engine::Label> m_registerParameterPreview;
    engine::Ref<engine::Image> m_registerButtonImage;

    engine::Ref<engine::TextField> m_groupSizeInput, m_opponentsValuesInput;
    engine::Ref<engine::Dropdown> m_opponentsParamNameDropdown, m_opponentsComparatorDropdown, m_opponentsDropdown;
    engine::Ref<engine::Label> m_opponentsFilterPreview, m_opponentInput;
    engine::Ref<engine::Image> m_getOpponentsImage;

    engine::Ref<engine::TextField> m_recordIdInput, m_updateInput;
    engine::Ref<engine::Dropdown> m_updateDropDown, m_updateOperationDropDown;
    engine::Ref<engine::Image> m_updateImage;

    engine::Maybe<MatchmakingService> m_service;
    RegisterOpponentRequestData m_matchMakingData;
    std::map<ParamName, Condition> m_opponentsConditions;
    FilterParameters m_opponentsFilterParams;
    engine::List<MatchmakingGetOpponentResult> m_fetchedOpponents;
};

}  // namespace multiplayer
