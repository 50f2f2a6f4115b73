#pragma once

#include <cstdint>

#include "kit/debug/debug_menu_page.h"

namespace debug {

// A page of lines of text, written anew each time that it opens.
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

    engine::Shared<engine::Template> m_templateLabel;
    engine::Ref<engine::SceneObject> m_rows;
    engine::List<engine::Ref<engine::SceneObject>> m_activeLabels;
};

// Tells what kind of device and build this is.
class DeviceInfoPage : public LabelPage {
private:
    void AddLabels() override;
};

// Tells how much the game holds in memory.
class ResourcePage : public LabelPage {
public:
    // An amount of memory such as "12 MB", rounded down; up to 1024 of each unit.
    static std::string SizeText(std::int64_t bytes);

private:
    void AddLabels() override;
};

}  // namespace debug
