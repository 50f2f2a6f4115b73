#pragma once

#include <map>

#include "engine/assets/assets.h"

// Files in memory.
class TestFiles : public engine::IFileSource {
public:
    explicit TestFiles(std::map<std::string, std::string> files) : m_files(std::move(files)) {}
    std::optional<std::string> Read(const std::string& path) const override {
        const auto found = m_files.find(path);
        return found == m_files.end() ? std::nullopt : std::optional(found->second);
    }
    std::vector<engine::SourceFile> List() const override {
        std::vector<engine::SourceFile> files;
        for (const auto& [path, bytes] : m_files) files.push_back(path);
        return files;
    }

private:
    std::map<std::string, std::string> m_files;
};

// Takes a file away: it is listed, but can't be read.
class MissingFile : public TestFiles {
public:
    explicit MissingFile(std::string path) : TestFiles({}), m_path(std::move(path)) {}
    std::vector<engine::SourceFile> List() const override { return {{m_path, ""}}; }

private:
    std::string m_path;
};
