#pragma once

#include "kit/debug/debug_menu_page.h"

namespace debug {

// One of the player's files: shows, copies or mails what is in it.
class PersistentFileView : public engine::Component {
public:
    void Init(std::string filePath);
    // Shows or hides the file's contents, which are read anew each time.
    void ShowContent(bool show);
    void ViewContent() { ShowContent(!m_contentShowing); }
    void CopyContent();
    void SendContent();

    void Describe(engine::Fields& f) override;

private:
    std::string GetFileData() const;

    engine::Ref<engine::Label> m_fileTitle, m_fileContentLabel, m_toggleContentButtonLabel;
    engine::Ref<engine::SceneObject> m_fileContentRoot;
    std::string m_filePath;
    bool m_contentShowing = false;
};

// Lists the files that lie directly in the player's folder.
class PersistentStoragePage : public DebugMenuPage {
public:
    void OnPageOpened() override;
    void OnPageClosed() override;
    void Describe(engine::Fields& f) override;

private:
    std::vector<std::string> GetListOfAllFilesInPersistantStorage() const;

    engine::Shared<engine::Template> m_fileViewTemplate;
    engine::Ref<engine::SceneObject> m_contentRoot;
};

}  // namespace debug
