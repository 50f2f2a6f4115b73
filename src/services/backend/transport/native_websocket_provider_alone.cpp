/*
 * Runs a WebSocket with Boost.Beast on a thread of its own and offers it as tasks. ConnectAsync
 * makes a TLS or a plain connection and starts a thread for its loop. Connecting, sending,
 * receiving and closing are posted to that loop, together with an Outcome that both sides share.
 * The loop's thread fills in the Outcome, while the caller's coroutine looks at isDone between
 * yields and turns an error into an exception. Connecting comes first, as the other operations
 * need the state Open.
 */
#include <utility>  // needed by the Boost headers, which don't include it themselves
// clang-format off
#include <boost/asio/connect.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
// clang-format on
#include <atomic>
#include <thread>

#include "engine/base/main_loop.h"
#include "kit/foundation/codecs/url.h"
#include "services/backend/transport/websocket_provider.h"

namespace backend {

namespace {

namespace asio = boost::asio;
namespace websocket = boost::beast::websocket;
using asio::ip::tcp;
using ErrorCode = boost::system::error_code;

// How one operation ended. Until isDone is set, only the socket's thread may touch the other members.
struct Outcome {
    ErrorCode error;
    // The message to send on the way in, the received one on the way out. None after a receive
    // means that the connection was closed in good order.
    std::optional<std::string> text;
    std::atomic<bool> isDone = false;
};
using OutcomePtr = std::shared_ptr<Outcome>;

// A connection with the loop that runs it. Its operations are called on that loop's thread.
class Connection {
public:
    virtual ~Connection() = default;

    virtual void Connect(OutcomePtr outcome) = 0;
    virtual void Send(OutcomePtr outcome) = 0;
    virtual void Receive(OutcomePtr outcome) = 0;
    virtual void Close(OutcomePtr outcome) = 0;

    // Belongs to the base class so that it is destroyed after the derived class's socket, which
    // refers to it.
    asio::io_context loop;
    std::atomic<ProviderSocketState> state = ProviderSocketState::Connecting;
    // True from the start, so that a provider destroyed before the loop has reached the lookup
    // doesn't wait for it either.
    std::atomic<bool> isResolving = true;
};

template <bool IsSecure>
class ConnectionOver : public Connection {
public:
    ConnectionOver(foundation::Url url, std::string userAgent) : m_url(std::move(url)), m_userAgent(std::move(userAgent)) {}

    void Connect(OutcomePtr outcome) override {
        ErrorCode error;
        // Blocks the loop's thread until the name is resolved. Without a port in the address it
        // takes 443 for wss and 80 for ws.
        const auto places = tcp::resolver(loop).resolve(m_url.host, std::to_string(m_url.port.value_or(IsSecure ? 443 : 80)), error);
        isResolving = false;
        if (error) return Finish(*outcome, error);
        Prepare();
        // Tries the resolved addresses in turn until one accepts. The callbacks may hold a bare
        // this, as the thread owns the connection while the loop runs.
        asio::async_connect(boost::beast::get_lowest_layer(*m_socket), places, [this, outcome](ErrorCode failure, const tcp::endpoint&) {
            if (failure) return Finish(*outcome, failure);
            if constexpr (IsSecure) {
                m_socket->next_layer().async_handshake(asio::ssl::stream_base::client,
                                                       [this, outcome](ErrorCode e) { e ? Finish(*outcome, e) : Upgrade(outcome); });
            } else {
                Upgrade(outcome);
            }
        });
    }

    void Send(OutcomePtr outcome) override {
        // The buffer merely points to the text; the callback's copy of the outcome keeps it alive
        // until the write has ended.
        m_socket->async_write(asio::buffer(*outcome->text), [this, outcome](ErrorCode error, std::size_t) { Finish(*outcome, error); });
    }

    void Receive(OutcomePtr outcome) override {
        m_buffer.clear();
        m_socket->async_read(m_buffer, [this, outcome](ErrorCode error, std::size_t) {
            // Binary messages are dropped: the read starts again with the same outcome, so the
            // caller goes on waiting for a text.
            if (!error && m_socket->got_binary()) return Receive(outcome);
            if (!error) outcome->text = boost::beast::buffers_to_string(m_buffer.data());
            if (error == websocket::error::closed) {
                // A closing handshake is no failure here. The error is cleared, the text stays
                // empty, and Finish leaves the state at Closed.
                state = ProviderSocketState::Closed;
                error.clear();
            }
            Finish(*outcome, error);
        });
    }

    void Close(OutcomePtr outcome) override {
        state = ProviderSocketState::CloseSent;
        m_socket->async_close({websocket::close_code::normal, "Normal Close"}, [this, outcome](ErrorCode error) {
            state = ProviderSocketState::Closed;
            Finish(*outcome, error);
        });
    }

private:
    void Prepare() {
        if constexpr (IsSecure) {
            m_tls.emplace(asio::ssl::context::tls_client);
            m_tls->set_default_verify_paths();
            m_tls->set_verify_mode(asio::ssl::verify_peer);
            // Checking the certificate's chain alone would accept a valid certificate of another
            // host; this compares it with the host in the address.
            m_tls->set_verify_callback(asio::ssl::host_name_verification(m_url.host));
            m_socket.emplace(loop, *m_tls);
            SSL_set_tlsext_host_name(m_socket->next_layer().native_handle(), m_url.host.c_str());
        } else {
            m_socket.emplace(loop);
        }
        m_socket->auto_fragment(false);
        const auto sayWhoAsks = [this](websocket::request_type& request) { request.set("User-Agent", m_userAgent); };
        m_socket->set_option(websocket::stream_base::decorator(sayWhoAsks));
    }

    void Upgrade(OutcomePtr outcome) {
        // The Host header names the port just when the address does. With port 8443, path /a and
        // query b=1 the request goes to host:8443 for /a?b=1.
        const std::string host = m_url.host + (m_url.port ? ":" + std::to_string(*m_url.port) : "");
        m_socket->async_handshake(host, m_url.path + (m_url.query.empty() ? "" : "?" + m_url.query), [this, outcome](ErrorCode error) {
            if (!error) state = ProviderSocketState::Open;
            Finish(*outcome, error);
        });
    }

    void Finish(Outcome& outcome, ErrorCode error) {
        if (error && state != ProviderSocketState::Closed) state = ProviderSocketState::Aborted;
        outcome.error = error;
        // Comes last: it hands the outcome over to the waiting thread, which may read the other
        // members from then on.
        outcome.isDone = true;
    }

    const foundation::Url m_url;
    const std::string m_userAgent;
    std::optional<asio::ssl::context> m_tls;
    // Empty until Prepare has run. Send, Receive and Close dereference it unchecked and rely on
    // the state having been Open. The false leaves message compression out.
    std::optional<websocket::stream<std::conditional_t<IsSecure, asio::ssl::stream<tcp::socket>, tcp::socket>, false>> m_socket;
    boost::beast::flat_buffer m_buffer;
};

class NativeWebSocketProvider : public IWebSocketProvider, public engine::Living {
public:
    explicit NativeWebSocketProvider(std::string userAgent) : m_userAgent(std::move(userAgent)) {}
    ~NativeWebSocketProvider() override {
        MarkDead();
        if (!m_connection) return;
        // Makes run return without calling further handlers, so that a join waits at most for the
        // one that is running.
        m_connection->loop.stop();
        // Looking up a name can't be interrupted. The thread then ends by itself, with the connection that it holds.
        m_connection->isResolving ? m_thread.detach() : m_thread.join();
    }

    ProviderSocketState State() const override { return m_connection ? m_connection->state.load() : ProviderSocketState::None; }

    engine::Task<> ConnectAsync(std::string uri) override {
        const auto url = foundation::Url::Parse(uri);
        if (m_connection || !url) throw engine::Error("A WebSocket connects once, and to an address");
        // Unencrypted connections are allowed to this machine only, as the address holds the session's token.
        if (url->scheme == "wss") {
            m_connection = std::make_shared<ConnectionOver<true>>(*url, m_userAgent);
        } else if (url->scheme == "ws" && url->IsLoopback()) {
            m_connection = std::make_shared<ConnectionOver<false>>(*url, m_userAgent);
        } else {
            throw engine::Error("A WebSocket to another machine needs a wss address");
        }
        m_thread = std::thread([connection = m_connection] {
            // Without the guard run would return as soon as no operation is pending, such as
            // between two messages, and later ones wouldn't be carried out.
            const auto keepRunning = asio::make_work_guard(connection->loop);
            try {
                connection->loop.run();
            } catch (const std::exception&) {
                connection->state = ProviderSocketState::Aborted;
            }
        });
        co_await Run(&Connection::Connect, std::nullopt);
    }

    engine::Task<> CloseAsync() override { co_await RunOnceConnected(&Connection::Close, std::nullopt); }
    engine::Task<> SendText(std::string message) override { co_await RunOnceConnected(&Connection::Send, std::move(message)); }
    engine::Task<std::optional<std::string>> ReceiveText() override { return RunOnceConnected(&Connection::Receive, std::nullopt); }

private:
    using Operation = void (Connection::*)(OutcomePtr);

    // No coroutine itself: the state is checked during the call, so ReceiveText throws right away
    // instead of through its task.
    engine::Task<std::optional<std::string>> RunOnceConnected(Operation operation, std::optional<std::string> text) {
        if (State() != ProviderSocketState::Open) throw engine::Error("The WebSocket isn't open");
        return Run(operation, std::move(text));
    }

    engine::Task<std::optional<std::string>> Run(Operation operation, std::optional<std::string> text) {
        const auto outcome = std::make_shared<Outcome>();
        outcome->text = std::move(text);
        // Takes a bare pointer, as the loop that stores the handler is part of the connection; a
        // shared one would make the connection own itself.
        asio::post(m_connection->loop, [connection = m_connection.get(), operation, outcome] { (connection->*operation)(outcome); });
        while (!outcome->isDone) co_await engine::Yield();
        if (outcome->error) throw engine::Error(outcome->error.message());
        co_return outcome->text;
    }

    const std::string m_userAgent;
    std::shared_ptr<Connection> m_connection;
    std::thread m_thread;
};

}  // namespace

std::unique_ptr<IWebSocketProvider> NativeWebSocketFactory::CreateSocket() {
    return std::make_unique<NativeWebSocketProvider>(m_userAgent);
}

}  // namespace backend
