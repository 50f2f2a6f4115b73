#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/base/task.h"
#include "services/backend/transport/http_response.h"

namespace backend {

class IHttpTransport;

// One file on its way from a server straight onto the disk. It has no time-out: its owner watches the bytes and aborts. A file that came
// empty or didn't arrive whole is removed, also when the download is destroyed before its end. More bytes than were announced end it.
class FileDownload : public engine::Living {
public:
    // The address is rewritten like a request's. Throws when the file can't be made; its folder is made here.
    FileDownload(IHttpTransport& transport, const std::string& url, std::string absolutePath, std::uint64_t mostBytes);
    ~FileDownload() override;

    // Begins the download; call it once. The file is whole when the response is a success.
    engine::Task<HttpResponse> Send();
    void Abort();

    bool IsDone() const { return m_isDone; }
    std::uint64_t DownloadedBytes() const;
    // The share that has come, from 0 to 1.
    float Progress() const;

private:
    class Writer;

    IHttpTransport& m_transport;
    const std::string m_url;
    const std::shared_ptr<Writer> m_writer;
    bool m_isDone = false;
    bool m_isWhole = false;
};

}  // namespace backend
