/*
 * Declares the parts of a debug page about downloadable files: a list with a row for each file,
 * totals by state, and facts on the game content manifest. The list, the totals and the manifest
 * facts are updated by the engine, whereas a row is passive: the list creates it, calls Initialise
 * once and then Refresh on each update. A row's buttons act on its own file, the list's buttons on
 * the files of all rows.
 */
#pragma once

#include "engine/base/ordered.h"
#include "kit/debug/debug_menu_page.h"

namespace engine {
class Image;
class TextField;
struct Colour;
}  // namespace engine

// Every downloadable file with its state, for testers. The components find the service themselves and follow it frame by frame.
namespace dlc {

class DLCService;

// Adds nothing to its base, but gives the page a type of its own, under which the source file
// registers it.
class DLCServiceDebugMenuPage : public debug::DebugMenuPage {};

// The row of one file.
class DLCFileScrollElement : public engine::Component {
public:
    // Must come before the first Refresh, which needs both the id and the service.
    void Initialise(const std::string& fileId, DLCService& service);
    void Refresh();

    // The priority that stands in the row's input field.
    void SetDownloadPriority(int priority);
    // Reading empties the field, so a second call gives 0 unless something has been entered in
    // between. A text that isn't wholly a number gives 0 too.
    float GetDownloadPriorityAndReset();

    void Describe(engine::Fields& f) override;

private:
    void OnResetErrorStateButtonPressed();
    void OnUninstallButtonPressed();
    void ShowProgress();
    void ShowBar(float share, const engine::Colour& colour, float progress);
    // Sets whether each button can be pressed; neither is hidden.
    void OfferButtons(bool reset, bool uninstall);

    engine::Ref<engine::Label> m_assetIdText, m_assetSize, m_assetStateText, m_assetErrorText, m_uninstallRequestedText;
    engine::Ref<engine::Label> m_downloadProgressText, m_downloadPriorityInputPlaceholderText;
    engine::Ref<engine::Image> m_downloadProgressBackgroundImage, m_downloadProgressImage;
    engine::Ref<engine::TextField> m_downloadPriorityInput;
    engine::Ref<engine::Button> m_resetErrorStateButton, m_uninstallButton;
    std::string m_dlcFileId;
    engine::Ref<DLCService> m_service;
};

class DLCFilesScrollView : public engine::Component, public engine::IUpdated {
public:
    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    void OnUninstallAllButtonPressed();
    void OnSetAllPrioritiesButtonPressed();
    void OnAssignPrioritiesButtonPressed();
    void TellOfFiles(std::string_view deed) const;

    engine::Shared<engine::Template> m_scrollElementTemplate;
    engine::Ref<engine::SceneObject> m_content;
    // The rows by file id. An entry must go when its row is destroyed, as OnUpdate uses each entry
    // without a check.
    engine::OrderedMap<std::string, engine::Ref<DLCFileScrollElement>> m_listElements;
};

class DLCServiceStats : public engine::Component, public engine::IUpdated {
public:
    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_totalFilesCountText, m_totalReadyDownloadCountText, m_totalDownloadingCountText;
    engine::Ref<engine::Label> m_totalReadyInstallCountText, m_totalInstallingCountText, m_totalInstalledCountText, m_totalErrorCountText;
    engine::Ref<engine::Label> m_totalDownloadSizeText, m_totalReadyDownloadSizeText, m_totalInstalledDownloadSizeText;
};

class GameContentManifestInfo : public engine::Component, public engine::IUpdated {
public:
    void OnUpdate() override { UpdateText(); }
    void Describe(engine::Fields& f) override;

private:
    // Fills the texts at creation, so they needn't wait for the first update.
    void OnCreated() override { UpdateText(); }
    void UpdateText();

    engine::Ref<engine::Label> m_versionText, m_sourceText, m_refreshStatusCodeText, m_refreshWasErrorText, m_refreshErrorMessageText;
};

}  // namespace dlc
