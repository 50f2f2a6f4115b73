/*
 * Appends calls as JSON lines to a file that stays open, and counts its size in memory to know
 * when to begin a new one. Lines reads the old and the current file back through streams of its
 * own.
 */
#include "stand_ins/device/analytics/sdk_record.h"

namespace stand_ins {

SdkRecord::SdkRecord(const std::filesystem::path& folder, std::uintmax_t limit)
    : m_path(folder / k_fileName), m_oldPath(m_path.string() + ".old"), m_limit(limit), m_file(m_path, std::ios::app) {
    std::error_code error;
    m_size = std::filesystem::file_size(m_path, error);
    // On an error file_size gives the largest number there is, which would make the sums in Write
    // wrap round.
    if (error) m_size = 0;
}

void SdkRecord::Write(const char* sdk, const char* call, engine::Value::Object details) {
    details.insert(details.begin(), {{"sdk", sdk}, {"call", call}});
    const std::string line = engine::WriteJson(std::move(details)) + '\n';
    // Tested before writing, so a line is never split between files. With a limit of 100, 80 + 20
    // still fits, while 90 + 20 moves the file aside first.
    if (m_size + line.size() > m_limit) BeginAnew();
    // Flushed each time, so that Lines sees it and little is lost if the game dies.
    m_file << line << std::flush;
    m_size += line.size();
}

void SdkRecord::BeginAnew() {
    m_file.close();
    m_size = 0;
    std::error_code error;
    std::filesystem::rename(m_path, m_oldPath, error);
    // If the file was deleted meanwhile, the rename fails and the stream stays closed, so later
    // writes don't create it again.
    if (!error) m_file.open(m_path);
}

std::vector<engine::Value> SdkRecord::Lines() const {
    std::vector<engine::Value> lines;
    for (const std::filesystem::path& path : {m_oldPath, m_path}) {
        std::ifstream file(path);
        for (std::string line; std::getline(file, line);) {
            try {
                lines.push_back(engine::ParseJson(line));
            } catch (const engine::SyntaxError&) {
                continue;  // the line was cut off when the battery died
            }
        }
    }
    return lines;
}

}  // namespace stand_ins
