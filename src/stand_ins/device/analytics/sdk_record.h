#pragma once

#include <filesystem>
#include <fstream>

#include "engine/data/value.h"

namespace stand_ins {

// What the game would have sent to other firms, a line of JSON for each call: {"sdk": "product", "call": "LogEvent", …}. When the
// file is full it becomes the ".old" one, so the two never hold more than twice the limit. It never throws.
class SdkRecord {
public:
    static constexpr const char* k_fileName = "sdk_record.jsonl";
    static constexpr std::uintmax_t k_usualLimit = 4 << 20;

    // Opens the file, which stays open: when the player's data is deleted it doesn't come back.
    explicit SdkRecord(const std::filesystem::path& folder, std::uintmax_t limit = k_usualLimit);

    void Write(const char* sdk, const char* call, engine::Value::Object details = {});
    // The lines, also of earlier runs, the oldest first.
    std::vector<engine::Value> Lines() const;

private:
    void BeginAnew();

    const std::filesystem::path m_path, m_oldPath;
    const std::uintmax_t m_limit;
    std::ofstream m_file;
    std::uintmax_t m_size = 0;
};

}  // namespace stand_ins
