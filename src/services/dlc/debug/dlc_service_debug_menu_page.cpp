/*
 * Fills a debug page with live facts about downloadable files and passes the testers' wishes on to
 * DLCService. DLCFilesScrollView compares its rows with the service's file ids on every update,
 * creates and removes rows to match, and has each DLCFileScrollElement redraw itself. The rows
 * keep only an id and look their file up each time, so the service remains the one holder of the
 * state. The statistics and the manifest details are read from the service in the same way, and
 * leave their texts alone while there is no service.
 */
#include "services/dlc/debug/dlc_service_debug_menu_page.h"

#include <charconv>
#include <fmt/core.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/text_field.h"
#include "kit/debug/menu_note.h"
#include "services/dlc/dlc_service.h"

namespace dlc {

using engine::EnumName;
using foundation::ServiceManager;

namespace {

// No code here reads these objects. They exist for what their construction does at program start,
// so a new component or page type in this file needs one as well.
const engine::Registered<DLCServiceDebugMenuPage> s_dlcPage;
const engine::Registered<DLCFileScrollElement> s_fileElement;
const engine::Registered<DLCFilesScrollView> s_fileList;
const engine::Registered<DLCServiceStats> s_stats;
const engine::Registered<GameContentManifestInfo> s_manifestInfo;

// White, yellow, green, magenta and red, in shares of red, green and blue from 0 to 1.
// ShowProgress decides which state gets which.
constexpr engine::Colour k_idleBar{1, 1, 1}, k_busyBar{1, 0.92156863f, 0.015686275f}, k_goodBar{0, 1, 0}, k_lostBar{1, 0, 1},
    k_badBar{1, 0, 0};

const char* TrueOrFalse(bool flag) { return flag ? "True" : "False"; }

}  // namespace

// The press handlers have no direct caller in this file; the names given here are what leads to
// them. A handler that is renamed in C++ keeps working as long as its string stays the same.
void DLCFileScrollElement::Describe(engine::Fields& f) {
    f("AssetIdText", m_assetIdText)("AssetSize", m_assetSize)("AssetStateText", m_assetStateText)("AssetErrorText", m_assetErrorText);
    f("DownloadProgressBackgroundImage", m_downloadProgressBackgroundImage)("DownloadProgressImage", m_downloadProgressImage);
    f("DownloadProgressText", m_downloadProgressText)("UninstallRequestedText", m_uninstallRequestedText);
    f("DownloadPriorityInput", m_downloadPriorityInput)("DownloadPriorityInputPlaceholderText", m_downloadPriorityInputPlaceholderText);
    f("ResetErrorStateButton", m_resetErrorStateButton)("UninstallButton", m_uninstallButton);
    f("OnResetErrorStateButtonPressed", &DLCFileScrollElement::OnResetErrorStateButtonPressed);
    f("OnUninstallButtonPressed", &DLCFileScrollElement::OnUninstallButtonPressed);
}

void DLCFileScrollElement::Initialise(const std::string& fileId, DLCService& service) {
    m_dlcFileId = fileId;
    m_service = service;
    m_assetIdText->SetText(fileId);
}

// Looks the file up by its id on each call, as the service may have dropped it since the last one.
// In that case the row hides itself and returns before it touches the file;
// DLCFilesScrollView::OnUpdate then destroys the row in the same pass.
void DLCFileScrollElement::Refresh() {
    const auto file = m_service->GetDLCFile(m_dlcFileId);
    if (!file) return Object().SetActive(false);
    m_assetStateText->SetText("Status: " + EnumName(file->State()));
    m_assetErrorText->SetText("Error: " + EnumName(file->Error()));
    m_uninstallRequestedText->SetText(fmt::format("Uninstall Requested: {}", TrueOrFalse(file->UninstallRequested())));
    m_downloadPriorityInputPlaceholderText->SetText(fmt::format("Priority: {}", file->DownloadPriority()));
    // A size of 0 means that it isn't known. The division drops the remainder, so 1536 bytes show
    // as 1 Kb and 500 bytes as 0 Kb.
    m_assetSize->SetText(file->DownloadSize() == 0 ? "Size: Unknown" : fmt::format("Size: {} Kb", file->DownloadSize() / 1024));
    ShowProgress();
}

// Turns the state into a bar and a percentage, which needn't agree: the bar's share and colour
// tell the state at a glance, the number tells how much has been downloaded. A file in Initialise,
// for example, has a full yellow bar and 0%, and one that waits for its install has a full yellow
// bar and 100%.
void DLCFileScrollElement::ShowProgress() {
    using State = DLCFile::FSMState;
    const State state = m_service->GetDLCFileState(m_dlcFileId);
    const auto progress = m_service->TryGetDownloadProgressForFile(m_dlcFileId);
    switch (state) {
        case State::Initialise: ShowBar(1, k_busyBar, 0); break;
        case State::ReadyToDownload: ShowBar(0, k_idleBar, 0); break;
        // The test is whether there is a progress value, not whether it is above 0. A download
        // that has just begun, at 0, gets a green bar of no width; one without a value gets a full
        // magenta bar and 0%.
        case State::Downloading: ShowBar(progress.value_or(1), progress ? k_goodBar : k_lostBar, progress.value_or(0)); break;
        case State::ReadyToInstall:
        case State::Installing: ShowBar(1, k_busyBar, 1); break;
        case State::Installed: ShowBar(1, k_goodBar, 1); break;
        case State::CriticalError: ShowBar(1, k_badBar, 0); break;
        // Uninstalling and ReadyToPurge end up here, as does None. The return skips OfferButtons,
        // so both buttons stay as the previous state left them.
        default: return ShowBar(0, k_idleBar, 0);
    }
    // Reset is offered only after a critical error. Uninstall is offered from Downloading onwards,
    // the error included, as before that there is nothing to stop or delete.
    OfferButtons(state == State::CriticalError, state != State::Initialise && state != State::ReadyToDownload);
}

// `share` is the part of the background's width that the bar covers, and `progress` is the number
// in the text; both run from 0 to 1.
void DLCFileScrollElement::ShowBar(float share, const engine::Colour& colour, float progress) {
    engine::RectPlacement placement = m_downloadProgressImage->Object().Placement();
    // The width comes from the background's present size, so the bar still fits after a change of
    // layout. It is rounded down to whole units: half of 333 gives 166.
    placement.sizeDelta.x = std::floor(m_downloadProgressBackgroundImage->Object().LocalRect().Size().x * share);
    placement.anchoredPosition.x = 0;
    m_downloadProgressImage->Object().SetPlacement(placement);
    m_downloadProgressImage->SetColour(colour);
    // The cast cuts off the fraction, so 0.999 shows as 99%, and 100% appears only when the
    // progress has reached 1.
    m_downloadProgressText->SetText(fmt::format("{}%", static_cast<int>(progress * 100)));
}

void DLCFileScrollElement::OfferButtons(bool reset, bool uninstall) {
    m_resetErrorStateButton->SetInteractable(reset);
    m_uninstallButton->SetInteractable(uninstall);
}

void DLCFileScrollElement::SetDownloadPriority(int priority) { m_downloadPriorityInput->SetText(std::to_string(priority)); }

// Empties the field, so that a second press of the assign button doesn't use the same entry again.
// The whole text must be a number: "0.5" gives 0.5, but "0.5x" gives 0, because from_chars stops
// at the x, short of the end. An empty text also gives 0, the value that `priority` starts with.
float DLCFileScrollElement::GetDownloadPriorityAndReset() {
    const std::string text = m_downloadPriorityInput->Text();
    m_downloadPriorityInput->SetText("");
    float priority = 0;
    return std::from_chars(text.data(), text.data() + text.size(), priority).ptr == text.data() + text.size() ? priority : 0;
}

void DLCFileScrollElement::OnResetErrorStateButtonPressed() {
    m_service->ResetDLCFileErrorState(m_dlcFileId);
    m_downloadPriorityInput->SetText("");
}

void DLCFileScrollElement::OnUninstallButtonPressed() {
    m_service->RequestDLCFileUninstall(m_dlcFileId);
    m_downloadPriorityInput->SetText("");
}

void DLCFilesScrollView::Describe(engine::Fields& f) {
    f("ScrollElementTemplate", m_scrollElementTemplate)("Content", m_content);
    f("OnUninstallAllButtonPressed", &DLCFilesScrollView::OnUninstallAllButtonPressed);
    f("OnSetAllPrioritiesButtonPressed", &DLCFilesScrollView::OnSetAllPrioritiesButtonPressed);
    f("OnAssignPrioritiesButtonPressed", &DLCFilesScrollView::OnAssignPrioritiesButtonPressed);
}

// Works in three steps: add rows for new ids, refresh all rows, then forget those whose file is
// gone. A new row is therefore filled in on the same frame in which it is created.
void DLCFilesScrollView::OnUpdate() {
    const auto service = ServiceManager::Get<DLCService>();
    if (!service) return;
    for (const std::string& id : service->GetAllDLCFileIds()) {
        if (m_listElements.Contains(id)) continue;
        engine::SceneObject& element = Object().GetStage().Create(*m_scrollElementTemplate, &*m_content);
        element.SetName("Element " + id);
        m_listElements.Set(id, *element.Find<DLCFileScrollElement>());
        // The row must have its id and service before the loop below calls Refresh, which uses
        // both.
        m_listElements.At(id)->Initialise(id, *service);
    }
    for (const auto& [id, element] : m_listElements) {
        element->Refresh();
        // Destroys only the scene object here. The map entry has to stay until the loop is over,
        // since removing it now would change the map while it is being walked.
        if (!service->DLCFileExists(id)) element->Object().Destroy();
    }
    // Drops the entries of the rows destroyed above, so that the next update doesn't refresh them.
    // If such an id turns up again later, it gets a new row.
    m_listElements.RemoveIf([&](const auto& entry) { return !service->DLCFileExists(entry.first); });
}

void DLCFilesScrollView::OnUninstallAllButtonPressed() {
    // Only asks for the removal. The rows stay, and follow their files' states through OnUpdate.
    for (const auto& [id, element] : m_listElements) ServiceManager::Get<DLCService>()->RequestDLCFileUninstall(id);
    TellOfFiles("Files to be uninstalled");
}

// Writes a 1 into the rows' input fields and goes no further. The service hears of it when
// OnAssignPrioritiesButtonPressed reads the fields.
void DLCFilesScrollView::OnSetAllPrioritiesButtonPressed() {
    for (const auto& [id, element] : m_listElements) element->SetDownloadPriority(1);
    TellOfFiles("Files with a 1 to be assigned");
}

// Assigns to each row, not just to those that were filled in: a row with an empty field sets its
// file's priority to 0.
void DLCFilesScrollView::OnAssignPrioritiesButtonPressed() {
    for (const auto& [id, element] : m_listElements) {
        ServiceManager::Get<DLCService>()->SetDLCFileDownloadPriority(id, element->GetDownloadPriorityAndReset());
    }
    TellOfFiles("Files with an assigned priority");
}

// The number is that of the rows in the list, whatever the deed was.
void DLCFilesScrollView::TellOfFiles(std::string_view deed) const {
    debug::MenuNote::Show(Object().GetStage(), fmt::format("{}: {}", deed, m_listElements.Count()));
}

void DLCServiceStats::Describe(engine::Fields& f) {
    f("TotalFilesCountText", m_totalFilesCountText)("TotalReadyDownloadCountText", m_totalReadyDownloadCountText);
    f("TotalDownloadingCountText", m_totalDownloadingCountText)("TotalReadyInstallCountText", m_totalReadyInstallCountText);
    f("TotalInstallingCountText", m_totalInstallingCountText)("TotalInstalledCountText", m_totalInstalledCountText);
    f("TotalErrorCountText", m_totalErrorCountText)("TotalDownloadSizeText", m_totalDownloadSizeText);
    f("TotalReadyDownloadSizeText", m_totalReadyDownloadSizeText)("TotalInstalledDownloadSizeText", m_totalInstalledDownloadSizeText);
}

// Rebuilds the texts from the service on each update and keeps no totals of its own. The counts by
// state needn't add up to the total, because files in Initialise, Uninstalling or ReadyToPurge are
// in the total but have no line of their own.
void DLCServiceStats::OnUpdate() {
    using State = DLCFile::FSMState;
    const auto service = ServiceManager::Get<DLCService>();
    if (!service) return;
    const auto count = [&](State state) {
        return fmt::format("Files {}: {}", EnumName(state), service->GetAllDLCFileIdsForState(state).size());
    };
    // Divides the state's total, not the single sizes, so small files still count: two of 600
    // bytes make 1200 bytes, shown as 1 Kb.
    const auto size = [&](State state) {
        return fmt::format("Total {} Size: {} Kb", EnumName(state), service->GetDownloadSizeOfDLCFilesForState(state) / 1024);
    };
    m_totalFilesCountText->SetText(fmt::format("Total files: {}", service->GetAllDLCFileIds().size()));
    m_totalReadyDownloadCountText->SetText(count(State::ReadyToDownload));
    m_totalDownloadingCountText->SetText(count(State::Downloading));
    m_totalReadyInstallCountText->SetText(count(State::ReadyToInstall));
    m_totalInstallingCountText->SetText(count(State::Installing));
    m_totalInstalledCountText->SetText(count(State::Installed));
    m_totalErrorCountText->SetText(count(State::CriticalError));
    m_totalDownloadSizeText->SetText(fmt::format("Total Download Size: {} Kb", service->GetDownloadSizeOfAllDLCFiles() / 1024));
    m_totalReadyDownloadSizeText->SetText(size(State::ReadyToDownload));
    m_totalInstalledDownloadSizeText->SetText(size(State::Installed));
}

void GameContentManifestInfo::Describe(engine::Fields& f) {
    f("VersionText", m_versionText)("SourceText", m_sourceText)("RefreshStatusCodeText", m_refreshStatusCodeText);
    f("RefreshWasErrorText", m_refreshWasErrorText)("RefreshErrorMessageText", m_refreshErrorMessageText);
}

void GameContentManifestInfo::UpdateText() {
    const auto service = ServiceManager::Get<DLCService>();
    if (!service) return;
    // Holds one result for the three lines below, so status code, error flag and message belong to
    // the same refresh.
    const RemoteRefreshResult result = service->LastGameContentManifestRemoteRefreshResult();
    m_versionText->SetText("Version: " + service->GameContentVersion());
    m_sourceText->SetText("Source: " + EnumName(service->GameContentManifestSource()));
    m_refreshStatusCodeText->SetText(fmt::format("Status Code: {}", result.StatusCode));
    m_refreshWasErrorText->SetText(fmt::format("Was Error: {}", TrueOrFalse(result.WasError)));
    m_refreshErrorMessageText->SetText("Error Message: " + result.ErrorMessage);
}

}  // namespace dlc
