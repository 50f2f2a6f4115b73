/*
 * Declares a view whose public handlers know no payload type, while its private templates do the
 * work for one. The templates are defined in the source file, so they can be instantiated only
 * there. Fetched ids and texts pass from Fetch through BuildStateIdData to the dropdown's handler,
 * which shows the chosen one.
 */
#pragma once

#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "services/multiplayer/debug/test_payloads.h"

namespace engine {
class Dropdown;
class Image;
class Label;
class TextField;
class Toggle;
}  // namespace engine

namespace multiplayer {

class SharedStateService;
// Declaring the template is enough here, because BuildStateIdData takes the result by reference.
template <class T>
struct SharedStateGetListResult;

// One channel of shared states: makes, lists, changes and deletes them.
class SharedStateChannelView : public engine::Component {
public:
    // Must be called before a handler sends a request, since the requests use the service, channel
    // and data type that are set here.
    void Configure(SharedStateService& sharedStateService, const std::string& channelId, SharedStateDataType dataType);

    void OnCreate();
    void OnUpdate();
    engine::Task<> OnDelete();
    // Differs from the forced fetch in the flag handed to the service and in the image that shows
    // progress.
    void OnFetchStateIds() { FetchStateIds(false, *m_getImage); }
    void OnForceFetchStateIds() { FetchStateIds(true, *m_forceGetImage); }
    void OnClose();

    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    template <class T>
    engine::Task<> Create();
    template <class T>
    engine::Task<> Update();
    template <class T>
    engine::Task<> Fetch(bool isForced, engine::Image& light);
    void FetchStateIds(bool isForced, engine::Image& light);

    template <class T>
    void BuildStateIdData(const SharedStateGetListResult<T>& result);
    void ClearStateIdDropdownAndData();
    void OnStateIdDropdownChanged(int index);
    engine::List<std::string> GetInputIds() const;
    void ShowResult(engine::Image& light, bool isGood, const std::string& text);

    engine::Ref<engine::Label> m_titleText, m_resultText, m_dataText;
    engine::Ref<engine::TextField> m_playerIdsInputField, m_sharedStateIdInputField, m_createInputField, m_createMultiplierInputField;
    engine::Ref<engine::Dropdown> m_stateIdDropDown;
    engine::Ref<engine::Image> m_createImage, m_updateImage, m_deleteImage, m_getImage, m_forceGetImage;
    engine::Ref<engine::Toggle> m_getDeletedStatesToggle;

    engine::Maybe<SharedStateService> m_sharedStateService;
    std::string m_channelId;
    SharedStateDataType m_dataType{};
    engine::OrderedMap<std::string, std::string> m_stateIdData;  // the text to show for each state, by its id
};

}  // namespace multiplayer
