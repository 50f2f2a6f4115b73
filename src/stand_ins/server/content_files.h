#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/value.h"

namespace stand_ins {

class Server;

// A file that the client can download.
struct PublishedFile {
    std::string name;  // "Stem_hash.extension": other bytes have another address
    std::string link;
    std::string md5;
    std::int64_t size = 0;
};

// Reads one of the server's own files. A mistake there is the server's fault, not the caller's, and goes to the log with the file's name.
template <class Read>
auto ReadOwn(const std::string& file, Read&& read) {
    try {
        return read();
    } catch (const engine::DataError& error) {
        throw engine::Error(file + ": " + error.what());
    }
}

// What the studio would upload to its servers: the project's stand_in_content/, with a tester's own files over it. It is
// read anew for every call, so a change needs no restart. Paths lead down from there, and never out.
class ContentFiles {
public:
    ContentFiles(Server& server, std::string contentFolder, const std::string& dataFolder);

    // The folder stand_in_content/ of the project that this program was built in.
    static std::string ProjectFolder();

    // The names in a folder, sorted, without those that a tester has withdrawn.
    std::vector<std::string> List(const std::string& folder) const;
    std::optional<std::string> Find(const std::string& path) const;
    bool IsOfTester(const std::string& path) const;
    // Reads a file; refuses the call with 404 when there is no such file.
    engine::Value ReadJson(const std::string& path) const;
    // Adds a file to the tester's own.
    void Put(const std::string& path, std::string_view bytes);

    // Makes a file or folder ready for downloading. A folder is published as a zip archive.
    PublishedFile Publish(const std::string& path);
    std::optional<std::string> FindPublished(const std::string& name) const;

private:
    std::string Existing(const std::string& path) const;
    void Pack(const std::string& path, const std::string& source, const std::string& signature);

    Server& m_server;
    const std::string m_projectFolder;
    const std::string m_testerFolder;
    const std::string m_publishedFolder;
};

}  // namespace stand_ins
