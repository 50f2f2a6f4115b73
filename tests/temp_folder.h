#pragma once

#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <system_error>

// A folder that goes with the test.
class TempFolder {
public:
    TempFolder() {
        std::string path = (std::filesystem::temp_directory_path() / "game-test-XXXXXX").string();
        if (!mkdtemp(path.data())) throw std::system_error(errno, std::generic_category(), path);
        m_path = path;
    }
    TempFolder(const TempFolder&) = delete;
    TempFolder& operator=(const TempFolder&) = delete;
    ~TempFolder() { std::filesystem::remove_all(m_path); }

    const std::string& Path() const { return m_path; }

private:
    std::string m_path;
};
