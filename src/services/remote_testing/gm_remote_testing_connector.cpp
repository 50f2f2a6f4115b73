/*
 * Keeps a websocket connection to the remote testing endpoint, with retries, and passes its
 * messages on. Each attempt gets a handler of its own through ReplaceHandler, which also moves the
 * event subscriptions over. ConnectAsync and DisconnectAsync share the counter m_requests: each
 * call raises it, and a ConnectAsync that finds it changed after a wait knows that a newer call
 * has replaced it and gives up.
 */
#include "services/remote_testing/gm_remote_testing_connector.h"

#include <fmt/core.h>

#include "engine/base/waits.h"
#include "kit/foundation/build/build_data.h"
#include "kit/foundation/codecs/url.h"
#include "services/backend/core/authenticator.h"

namespace remote_testing {

using engine::Task;

static const char* PlatformName(foundation::StoreVendor vendor) {
    switch (vendor) {
        case foundation::StoreVendor::Undefined: return "undefinedplatform";
        case foundation::StoreVendor::Apple: return "ios";
        case foundation::StoreVendor::GooglePlay: return "android";
        case foundation::StoreVendor::Amazon: return "amazon";
        case foundation::StoreVendor::BrowserZENDRY: return "browserzendry";
        case foundation::StoreVendor::BrowserGeneric: return "browser";
    }
    // Reached only by a value that is none of the enumerators above.
    return "";
}

// The code and the token are encoded so that their characters can't end a parameter early: "a&b"
// becomes "a%26b". Each new handler calls this again, so a retry uses the session token of that
// moment.
std::string GmRemoteTestingConnector::BuildConnectionUri() const {
    return fmt::format("{}/{}?game_code={}&token={}&platform={}", m_setup.webSocketDomain, k_remoteTestingEndpoint,
                       foundation::PercentEncode(m_setup.gameCode), foundation::PercentEncode(m_setup.gmAuth.SessionToken()),
                       PlatformName(m_setup.vendor));
}

void GmRemoteTestingConnector::ReplaceHandler() {
    if (m_webSocketHandler) {
        // Unsubscribed before Dispose, so that nothing the old handler still raises is taken for
        // an event of the new one.
        m_webSocketHandler->OnDisconnect.Remove(this, &GmRemoteTestingConnector::OnClosed);
        m_webSocketHandler->OnReceiveMessage.Remove(this, &GmRemoteTestingConnector::Receive);
        m_webSocketHandler->Dispose();
    }
    m_webSocketHandler = std::make_shared<backend::WebsocketHandler>(m_setup.sockets, m_setup.clock, BuildConnectionUri());
    m_webSocketHandler->OnDisconnect.Add(this, &GmRemoteTestingConnector::OnClosed);
    m_webSocketHandler->OnReceiveMessage.Add(this, &GmRemoteTestingConnector::Receive);
}

Task<bool> GmRemoteTestingConnector::ConnectAsync(int maxConnectRetries, int connectRetryTimeInMilliseconds) {
    const int request = ++m_requests;
    // The limit counts all attempts, the first included: 3 means up to three attempts with two
    // delays between them. With 0 the result is false at once, though an earlier request is still
    // called off.
    for (int attempt = 1; attempt <= maxConnectRetries; ++attempt) {
        if (attempt > 1) co_await engine::Delay(m_setup.clock, engine::TimeSpan::Milliseconds(connectRetryTimeInMilliseconds));
        if (request != m_requests) co_return false;
        // Each attempt needs a new handler, as a handler connects only once.
        ReplaceHandler();
        // A newer call may replace m_webSocketHandler during the wait. This copy keeps the
        // attempt's own handler alive, and makes sure that the right one is disposed of below.
        const auto handler = m_webSocketHandler;
        if (!co_await handler->ConnectAsync()) continue;
        const bool isStillWanted = request == m_requests;
        // The connection came up after a newer call had taken over, so it is closed here and
        // reported as a failure.
        if (!isStillWanted) handler->Dispose();
        co_return isStillWanted;
    }
    co_return false;
}

Task<bool> GmRemoteTestingConnector::DisconnectAsync() {
    // Raised before the handler is closed, so that a ConnectAsync still waiting for its next
    // attempt doesn't open the connection again.
    ++m_requests;
    const auto handler = m_webSocketHandler;
    // With no handler there is nothing to close, which counts as success.
    co_return !handler || co_await handler->CloseAsync();
}

void GmRemoteTestingConnector::SendMessage(std::string message) {
    // Before the first connection attempt there is no handler, and the message is dropped without
    // a word.
    if (m_webSocketHandler) m_webSocketHandler->Send(std::move(message));
}

void GmRemoteTestingConnector::Receive() {
    // Takes at most one message for each event, and does nothing when the queue is empty.
    if (const auto message = m_webSocketHandler->TryDequeueString()) OnMessageReceived(*message);
}

}  // namespace remote_testing
