#pragma once

#include "engine/app/engine.h"
#include "temp_folder.h"
#include "test_files.h"

// An engine without window and sound. Its assets are what the test states, and it leaves no files behind.
class TestEngine {
public:
    explicit TestEngine(std::map<std::string, std::string> assets = {}) {
        engine::Assets& all = m_engine.GetAssets();
        all.AddSource(std::make_unique<TestFiles>(std::move(assets)));
    }

    engine::Engine& operator*() { return m_engine; }
    engine::Engine* operator->() { return &m_engine; }

private:
    TempFolder m_folder;
    engine::Engine m_engine{
        {.assetFolder = m_folder.Path() + "/assets", .dataFolder = m_folder.Path(), .isOffscreen = true, .isSilent = true}};
};
