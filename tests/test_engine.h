#pragma once

#include <filesystem>
#include <unistd.h>

#include "engine/app/engine.h"
#include "test_files.h"

// An engine without window and sound. Its assets are what the test states, and it leaves no files behind.
class TestEngine {
public:
    explicit TestEngine(std::map<std::string, std::string> assets = {}) {
        engine::Assets& all = m_engine.GetAssets();
        all.AddSource(std::make_unique<TestFiles>(std::move(assets)));
    }
    ~TestEngine() { std::filesystem::remove_all(m_folder); }

    engine::Engine& operator*() { return m_engine; }
    engine::Engine* operator->() { return &m_engine; }

private:
    static std::string MakeFolder() {
        const auto folder = std::filesystem::temp_directory_path() / ("engine_test_" + std::to_string(getpid()));
        std::filesystem::create_directories(folder / "assets");
        return folder;
    }

    std::string m_folder = MakeFolder();
    engine::Engine m_engine{{.assetFolder = m_folder + "/assets", .dataFolder = m_folder, .isOffscreen = true, .isSilent = true}};
};
