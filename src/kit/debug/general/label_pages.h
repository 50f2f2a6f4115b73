#pragma once

#include <cstdint>

#include "kit/debug/debug_menu_page.h"

namespace debug {

// A page of lines that it writes anew each time it opens.
class LabelPage : public DebugMenuPage {
public:
    void OnPageOpened() override;
    void OnPageClosed() override;
    void Describe(engine::Fields& f) override;

protected:
    void AddTitle(const std::string& title);
    void AddLabel(const std::string& key, const std::string& value);

private:
    virtual void AddLabels() = 0;
    engine::Label& AddLine(std::string text);

    std::shared_ptr<engine::Template> m_templateLabel;
    engine::Ref<engine::SceneObject> m_rows;
    engine::List<engine::Ref<engine::SceneObject>> m_activeLabels;
};

// What kind of device and build this is.
class DeviceInfoPage : public LabelPage {
private:
    void AddLabels() override;
};

// How much the game holds in memory.
class ResourcePage : public LabelPage {
public:
    // "12 MB", rounded down; up to 1024 of each unit.
    static std::string SizeText(std::int64_t bytes);

private:
    void AddLabels() override;
};

}  // namespace debug
