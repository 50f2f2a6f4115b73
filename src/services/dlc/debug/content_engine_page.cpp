/*
 * Drives a debug page that shows the content engine's state and lets a tester work it by hand.
 * RefreshContent builds a list of buttons from the service's experiments, events and OTA items: a
 * title for each section, and entries under the one being viewed. Pressing a title switches the
 * section and rebuilds the list, while pressing an entry shows its JSON in the text area. The
 * other buttons call the service directly and mostly answer with a short note, and the request
 * counts are renewed with every update.
 */
#include "services/dlc/debug/content_engine_page.h"

#include <charconv>
#include <fmt/core.h>

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text_field.h"
#include "kit/debug/filtered_list_view.h"
#include "kit/debug/menu_note.h"
#include "kit/foundation/json.h"
#include "services/dlc/content_engine/content_engine_service.h"

namespace dlc {

using foundation::Json;

namespace {

// Nothing reads these two objects; they are here for what making them does, which is to register
// the types.
const engine::Registered<ContentEnginePage> s_contentEnginePage;
const engine::Registered<ContentEngineServiceMonitor> s_monitor;

// Used for the entries' texts only. The buttons that copy whole catalogs or experiments serialize
// with the default settings, so their JSON can differ in form from what the page shows.
template <class Model>
std::string ReadableJson(const Model& model) {
    return Json::Serialize(model, true, {engine::FieldStyle::OmitDefault | engine::FieldStyle::ByName});
}

}  // namespace

// The strings are the names by which data refers to these fields and handlers. A C++ member can be
// renamed freely, but a changed string must be changed in the data as well.
void ContentEngineServiceMonitor::Describe(engine::Fields& f) {
    using Monitor = ContentEngineServiceMonitor;
    f("EntryTemplate", m_entryTemplate)("TitleTemplate", m_titleTemplate)("Listing", m_listing)("ContentText", m_contentText);
    f("RefreshCooldownInputField", m_refreshCooldownInputField);
    f("QueuedRequestsText", m_queuedRequestsText)("ActiveRequestsText", m_activeRequestsText);
    f("OnRequestRemoteContentClicked", &Monitor::OnRequestRemoteContentClicked);
    f("OnUpdateLocalContentClicked", &Monitor::OnUpdateLocalContentClicked);
    f("OnEnableAutomaticRefreshClicked", &Monitor::OnEnableAutomaticRefreshClicked);
    f("OnDisableAutomaticRefreshClicked", &Monitor::OnDisableAutomaticRefreshClicked);
    f("OnSwitchUserClicked", &Monitor::OnSwitchUserClicked);
    f("OnCopyToClipboardClicked", &Monitor::OnCopyToClipboardClicked);
    f("OnCopyStagingToClipboardClicked", &Monitor::OnCopyStagingToClipboardClicked);
    f("OnCopyMasterToClipboardClicked", &Monitor::OnCopyMasterToClipboardClicked);
    f("OnCopyExperimentIdsToClipboardClicked", &Monitor::OnCopyExperimentIdsToClipboardClicked);
    f("OnCopyExperimentLabelsToClipboardClicked", &Monitor::OnCopyExperimentLabelsToClipboardClicked);
    f("OnDeleteContentDataStoreClicked", &Monitor::OnDeleteContentDataStoreClicked);
}

void ContentEngineServiceMonitor::OnCreated() {
    m_contentEngineService = foundation::ServiceManager::Get<ContentEngineService>().Get();
    // The service may be absent. The page then stays unfilled, and OnEnabled and OnUpdate check
    // the pointer again for the same reason.
    if (!m_contentEngineService) return;
    m_contentText->SetText("");
    // The field starts with the cooldown in force, and the listener is added only after that.
    m_refreshCooldownInputField->SetTextSilently(std::to_string(m_contentEngineService->RefreshCooldownSeconds));
    m_refreshCooldownInputField->EditEnded().Add(this, &ContentEngineServiceMonitor::OnRemoteRefreshCooldownUpdated);
}

// The catalog may have changed since the page was last open.
void ContentEngineServiceMonitor::OnEnabled() {
    if (m_contentEngineService) RefreshContent();
}

void ContentEngineServiceMonitor::OnUpdate() {
    if (!m_contentEngineService) return;
    m_queuedRequestsText->SetText(fmt::format("Queued Requests: {}", m_contentEngineService->QueuedRequestsCount()));
    m_activeRequestsText->SetText(fmt::format("Active Requests: {}", m_contentEngineService->ActiveRequestsCount()));
}

// Called by the title buttons. RefreshContent destroys the very button that was pressed and makes
// a new one, with the section passed by value.
void ContentEngineServiceMonitor::SetContentEngineServiceMonitorViewing(Viewing section) {
    m_viewing = section;
    RefreshContent();
}

// Rebuilds the whole list. The three titles are added whatever the section; entries follow only
// under the one being viewed. With 2 labels, 3 events and 1 OTA item while Events is viewed, the
// rows are the Experiments title, the Events title, three events and the OTAs title.
void ContentEngineServiceMonitor::RefreshContent() {
    // The member is emptied before the first object is destroyed, so it doesn't hold on to old
    // buttons while the new ones are added.
    for (const auto& object : std::exchange(m_contentObjects, {})) object->Destroy();
    const ContentEngineService& service = *m_contentEngineService;
    const std::vector<std::string> labels = service.GetContentDataExperimentLabels();
    if (AddTitle("ExperimentSeparator", labels.size(), Viewing::Experiments)) {
        // A label has no data behind it, so pressing it empties the text area.
        for (const std::string& label : labels) AddEntry(label, "");
    }
    if (AddTitle("EventsSeparator", service.GetEventCatalog().size(), Viewing::Events)) {
        for (const auto& [id, event] : service.GetEventCatalog()) AddEntry(id, ReadableJson(event));
    }
    if (AddTitle("OTAsSeparator", service.GetOtaCatalog().size(), Viewing::OTAs)) {
        for (const auto& [id, item] : service.GetOtaCatalog()) AddEntry(id, ReadableJson(item));
    }
}

// Adds the title, such as "Events: (3)", and returns whether its section is the one being viewed,
// which tells the caller to add the entries.
bool ContentEngineServiceMonitor::AddTitle(const std::string& name, std::size_t count, Viewing section) {
    const std::string label = fmt::format("{}: ({})", engine::EnumName(section), count);
    AddButton(*m_titleTemplate, name, label, [this, section] { SetContentEngineServiceMonitorViewing(section); });
    return section == m_viewing;
}

// The JSON is made when the list is built and kept in the button's handler. A press therefore
// shows the entry as it was at the last refresh, even if the service has newer data by then.
void ContentEngineServiceMonitor::AddEntry(const std::string& key, std::string json) {
    AddButton(*m_entryTemplate, key, key, [this, json = std::move(json)] {
        m_contentText->SetText(json);
        // scrolls to the top, where the text is
        m_contentText->Object().FindInParents<engine::ScrollView>()->SetVerticalPosition(1);
    });
}

void ContentEngineServiceMonitor::AddButton(const engine::Template& original, const std::string& name, const std::string& label,
                                            std::function<void()> onPressed) {
    // The new button is placed under m_listing.
    engine::SceneObject& button = Object().GetStage().Create(original, &*m_listing);
    button.SetName(name);
    // The list item passes a string to its handler, which isn't needed here: what to do is already
    // held in onPressed.
    button.Find<debug::ClickableListMenuItem>()->Setup(label, [onPressed = std::move(onPressed)](const std::string&) { onPressed(); });
    // Remembered so that the next RefreshContent can destroy it; a button left out here would stay
    // in the list for good.
    m_contentObjects.Add(button);
}

void ContentEngineServiceMonitor::OnRequestRemoteContentClicked() {
    // The call only begins a request, or refuses it while the cooldown lasts, so there is nothing
    // new to list yet.
    Tell(m_contentEngineService->RequestRemoteContentData() ? "The content is asked for." : "Not yet: the last request was a moment ago.");
}

void ContentEngineServiceMonitor::OnUpdateLocalContentClicked() {
    // The update must come before the refresh, which reads the service's catalogs and would
    // otherwise list the old ones.
    m_contentEngineService->UpdateData();
    RefreshContent();
    Tell("What was fetched holds now.");
}

void ContentEngineServiceMonitor::OnEnableAutomaticRefreshClicked() {
    m_contentEngineService->EnableAutomaticRefresh();
    Tell("The content is refreshed by itself.");
}
void ContentEngineServiceMonitor::OnDisableAutomaticRefreshClicked() {
    m_contentEngineService->DisableAutomaticRefresh();
    Tell("The content is refreshed on demand only.");
}
void ContentEngineServiceMonitor::OnSwitchUserClicked() {
    // The list isn't rebuilt here, so the rows stay as they are until the next RefreshContent.
    m_contentEngineService->SwitchUser();
    Tell("The content is forgotten and asked for anew.");
}
void ContentEngineServiceMonitor::OnDeleteContentDataStoreClicked() {
    m_contentEngineService->DeleteContentDataStore();
    Tell("The device has forgotten the content.");
}

void ContentEngineServiceMonitor::Tell(std::string text) const { debug::MenuNote::Show(Object().GetStage(), std::move(text)); }
void ContentEngineServiceMonitor::Copy(const std::string& text) const { debug::MenuNote::Copy(GetEngine(), text); }
// Copies what the text area shows, which is the entry pressed last, or nothing before the first
// press.
void ContentEngineServiceMonitor::OnCopyToClipboardClicked() { Copy(m_contentText->Text()); }
void ContentEngineServiceMonitor::OnCopyStagingToClipboardClicked() { Copy(Json::Serialize(m_contentEngineService->StagingContentData())); }
void ContentEngineServiceMonitor::OnCopyMasterToClipboardClicked() { Copy(Json::Serialize(m_contentEngineService->ContentData())); }
void ContentEngineServiceMonitor::OnCopyExperimentIdsToClipboardClicked() {
    Copy(Json::Serialize(m_contentEngineService->GetContentDataAnalyticsIds()));
}
void ContentEngineServiceMonitor::OnCopyExperimentLabelsToClipboardClicked() {
    Copy(Json::Serialize(m_contentEngineService->GetContentDataExperimentLabels()));
}

// Takes the cooldown only if the whole text is an unsigned 32-bit number. "30" is taken, while "",
// "-5", "30s" and "4294967296" leave the old value in force.
void ContentEngineServiceMonitor::OnRemoteRefreshCooldownUpdated(const std::string& text) {
    std::uint32_t seconds = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), seconds);
    // Parsing stops without an error at the first character that is no digit, so the end must be
    // checked too: "30s" would otherwise count as 30.
    if (error == std::errc() && end == text.data() + text.size()) m_contentEngineService->RefreshCooldownSeconds = seconds;
    // Writes back the value in force either way, so rejected text vanishes from the field and
    // "007" turns into "7".
    m_refreshCooldownInputField->SetTextSilently(std::to_string(m_contentEngineService->RefreshCooldownSeconds));
}

}  // namespace dlc
