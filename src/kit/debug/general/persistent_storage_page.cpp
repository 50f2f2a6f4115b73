#include "kit/debug/general/persistent_storage_page.h"

#include <filesystem>
#include <fmt/core.h>

#include "engine/app/engine.h"
#include "engine/app/folders.h"
#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/platform/files.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/debug/mail_report.h"
#include "kit/debug/menu_note.h"
#include "kit/foundation/build/build_data.h"

namespace debug {

namespace fs = std::filesystem;

static const engine::Registered<PersistentFileView> s_persistentFileView;
static const engine::Registered<PersistentStoragePage> s_persistentStoragePage;

void PersistentFileView::Describe(engine::Fields& f) {
    f("FileTitle", m_fileTitle)("FileContentLabel", m_fileContentLabel)("ToggleContentButtonLabel", m_toggleContentButtonLabel);
    f("FileContentRoot", m_fileContentRoot)("ViewContent", &PersistentFileView::ViewContent);
    f("CopyContent", &PersistentFileView::CopyContent)("SendContent", &PersistentFileView::SendContent);
}

void PersistentFileView::Init(std::string filePath) {
    m_filePath = std::move(filePath);
    m_fileTitle->SetText(fs::path(m_filePath).filename());
    ShowContent(false);
}

void PersistentFileView::ShowContent(bool show) {
    m_contentShowing = show;
    m_fileContentRoot->SetActive(show);
    m_toggleContentButtonLabel->SetText(show ? "Hide Contents" : "Show Contents");
    m_fileContentLabel->SetText(show ? GetFileData() : "");
}

std::string PersistentFileView::GetFileData() const {
    if (auto data = engine::ReadFile(m_filePath)) return *data;
    engine::WriteLog(engine::LogLevel::Error, "[PersistentFileView::GetFileData] " + m_filePath + " can't be read");
    return "No data found in file.";
}

void PersistentFileView::CopyContent() { MenuNote::Copy(GetEngine(), GetFileData()); }

void PersistentFileView::SendContent() {
    const std::string product = foundation::Build::Data(GetEngine().GetAssets())->ApplicationIdentifier();
    OpenMailReport(GetEngine().GetScreen(), product + " " + m_fileTitle->Text(), GetFileData());
}

void PersistentStoragePage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("FileViewTemplate", m_fileViewTemplate)("ContentRoot", m_contentRoot);
}

std::vector<std::string> PersistentStoragePage::GetListOfAllFilesInPersistantStorage() const {
    std::vector<std::string> files;
    for (const auto& entry : fs::directory_iterator(GetEngine().GetFolders().PersistentData())) {
        if (entry.is_regular_file()) files.push_back(entry.path());
    }
    std::ranges::sort(files);
    return files;
}

void PersistentStoragePage::OnPageOpened() {
    OnPageClosed();
    std::vector<std::string> files;
    try {
        files = GetListOfAllFilesInPersistantStorage();
    } catch (const fs::filesystem_error& error) {
        return engine::WriteLog(engine::LogLevel::Error,
                                fmt::format("[{}::{}] Failed to read from persistant storage, unable to find files. {}",
                                            "PersistentStoragePage", "GetListOfAllFilesInPersistantStorage", error.what()));
    }
    engine::WriteLog(engine::LogLevel::Info, fmt::format("{} files found in persistent storage", files.size()));
    for (const std::string& file : files) {
        std::error_code error;
        const auto size = fs::file_size(file, error);
        if (error) {
            return engine::WriteLog(engine::LogLevel::Info, "[PersistentStoragePage::OnPageOpened] failed to interact with file: " + file);
        }
        if (size > 0) Object().GetStage().Create(*m_fileViewTemplate, &*m_contentRoot).Find<PersistentFileView>()->Init(file);
    }
    DebugMenuPage::OnPageOpened();
}

void PersistentStoragePage::OnPageClosed() {
    const auto views = m_contentRoot->Children();
    for (auto view = views.rbegin(); view != views.rend(); ++view) (*view)->DestroyNow();
}

}  // namespace debug
