#include "stand_ins/server/doors/loopback_network.h"

#include <fmt/core.h>

#include "engine/base/log.h"
#include "kit/foundation/codecs/url.h"
#include "services/backend/transport/http_request.h"
#include "stand_ins/server/hosts.h"

namespace stand_ins {

LoopbackNetwork::LoopbackNetwork(const std::string& address) {
    const auto url = foundation::Url::Parse(address.find("://") == std::string::npos ? "http://" + address : address);
    if (!url || url->scheme != "http" || !url->port || (url->host != "127.0.0.1" && url->host != "localhost")) {
        throw engine::Error("A stand-in server runs on this machine, at an address like http://127.0.0.1:8080");
    }
    for (const std::string_view host : hosts::k_all) {
        backend::HttpRequestBuilder::AddUrlRewrite(host,
                                                   fmt::format("{}://127.0.0.1:{}", host.starts_with("wss") ? "ws" : "http", *url->port));
    }
}

LoopbackNetwork::~LoopbackNetwork() { backend::HttpRequestBuilder::ClearUrlRewrites(); }

}  // namespace stand_ins
