#include <utility>  // Boost's headers need this and forget to include it
// clang-format off
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
// clang-format on
#include <atomic>
#include <deque>
#include <fmt/core.h>
#include <limits>
#include <thread>

#include "stand_ins/server/doors/answer_body.h"
#include "stand_ins/server/doors/socket_door.h"
#include "stand_ins/server/server.h"

namespace stand_ins {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;
using HttpRequest = http::request<http::string_body>;
using HttpStream = beast::basic_stream<tcp, asio::any_io_executor, beast::simple_rate_policy>;

constexpr std::uint64_t k_largestBody = 8 << 20;
constexpr std::uint64_t k_pieceSize = 128 << 10;
constexpr std::chrono::seconds k_patience(30);         // how long the server waits for a client that sends or takes nothing
constexpr std::chrono::seconds k_longestSilence(600);  // how long an answer may be held back by a tester's fault

Request ToRequest(const HttpRequest& message) {
    Request request{.method = std::string(message.method_string()), .target = std::string(message.target()), .body = message.body()};
    for (const auto& field : message) request.headers.emplace_back(std::string(field.name_string()), std::string(field.value()));
    return request;
}

class WebSocketConnection : public ISocket, public std::enable_shared_from_this<WebSocketConnection> {
public:
    WebSocketConnection(Server& server, const asio::any_io_executor& executor) : m_server(server), m_stream(executor) {}
    ~WebSocketConnection() override { m_server.SocketClosed(*this); }

    void Accept(tcp::socket socket, const HttpRequest& request) {
        m_stream.next_layer() = std::move(socket);
        m_stream.read_message_max(k_largestBody);
        m_stream.async_accept(request, [self = shared_from_this()](beast::error_code error) {
            if (error) return;
            self->m_isWriting = false;
            self->WriteNext();
            self->Read();
        });
    }

    void Send(std::string text) override { Enqueue(std::move(text)); }
    void Close() override { Enqueue(std::nullopt); }

private:
    void Enqueue(std::optional<std::string> message) {
        asio::post(m_stream.get_executor(), [weak = weak_from_this(), message = std::move(message)] {
            const auto self = weak.lock();
            if (!self) return;
            self->m_outgoing.push_back(message);
            self->WriteNext();
        });
    }

    void WriteNext() {
        if (m_isWriting || m_outgoing.empty()) return;
        m_isWriting = true;
        if (!m_outgoing.front()) return m_stream.async_close(beast::websocket::normal, [self = shared_from_this()](beast::error_code) {});
        m_stream.async_write(asio::buffer(*m_outgoing.front()), [self = shared_from_this()](beast::error_code error, std::size_t) {
            if (error) return;
            self->m_outgoing.pop_front();
            self->m_isWriting = false;
            self->WriteNext();
        });
    }

    void Read() {
        m_stream.async_read(m_buffer, [self = shared_from_this()](beast::error_code error, std::size_t) {
            if (error) return self->m_server.SocketClosed(*self);
            self->m_server.HearSocket(*self, beast::buffers_to_string(self->m_buffer.data()));
            self->m_buffer.clear();
            self->Read();
        });
    }

    Server& m_server;
    beast::websocket::stream<tcp::socket> m_stream;
    beast::flat_buffer m_buffer;
    std::deque<std::optional<std::string>> m_outgoing;  // messages for the client; an empty entry closes the socket
    bool m_isWriting = true;                            // true until the handshake is done, which has to be sent first
};

// One connection of a client. Its pending operations keep it alive.
class HttpConnection : public std::enable_shared_from_this<HttpConnection> {
public:
    HttpConnection(Server& server, tcp::socket socket, std::size_t uplink)
        : m_server(server), m_stream(std::move(socket)), m_timer(m_stream.get_executor()) {
        m_stream.rate_policy().read_limit(uplink);
    }

    void Read() {
        m_parser.emplace();
        m_parser->body_limit(k_largestBody);
        m_stream.expires_after(k_patience);
        http::async_read(m_stream, m_buffer, *m_parser,
                         [self = shared_from_this()](beast::error_code error, std::size_t) { self->OnRead(error); });
    }

private:
    void OnRead(beast::error_code error) {
        m_keepsAlive = !error && m_parser->get().keep_alive();
        if (error == http::error::body_limit || error == http::error::header_limit) return Deliver(Answer::Error(413, "Too large"));
        if (error == http::error::end_of_stream || error == beast::error::timeout) return;
        if (error) return Deliver(Answer::Error(400, "This is no whole HTTP request"));

        const Request request = ToRequest(m_parser->get());
        if (!beast::websocket::is_upgrade(m_parser->get())) return Deliver(m_server.Handle(request));
        m_webSocket = std::make_shared<WebSocketConnection>(m_server, m_stream.get_executor());
        Deliver(m_server.OpenSocket(request, *m_webSocket));
    }

    void Deliver(Answer answer) {
        m_answer = std::move(answer);
        if (m_answer.delivery.trouble == Trouble::Silence) return AwaitHangUp(k_longestSilence);
        After(m_answer.delivery.delaySeconds, &HttpConnection::WriteHead);
    }

    void After(double seconds, void (HttpConnection::*step)()) {
        if (seconds <= 0) return (this->*step)();
        m_timer.expires_after(std::chrono::milliseconds(static_cast<std::int64_t>(std::min(seconds, 3600.0) * 1000)));
        m_timer.async_wait([self = shared_from_this(), step](beast::error_code) { (*self.*step)(); });
    }

    void WriteHead() {
        if (m_answer.status == 101 && m_webSocket) return m_webSocket->Accept(m_stream.release_socket(), m_parser->get());
        m_body.emplace(m_answer);
        const auto reason = http::obsolete_reason(http::int_to_status(static_cast<unsigned>(m_answer.status)));
        std::string head = fmt::format("HTTP/1.1 {} {}\r\n", m_answer.status, std::string(reason));
        for (const auto& [name, value] : m_answer.headers) head += fmt::format("{}: {}\r\n", name, value);
        head += fmt::format("Content-Length: {}\r\nConnection: {}\r\n\r\n", m_body->Size(), m_keepsAlive ? "keep-alive" : "close");
        Write(head + NextPiece());
    }

    std::string NextPiece() { return m_body->Take(m_answer.delivery.PieceSize(k_pieceSize)); }

    void WritePiece() { Write(NextPiece()); }

    void Write(std::string bytes) {
        m_outgoing = std::move(bytes);
        m_stream.expires_after(k_patience);
        asio::async_write(m_stream, asio::buffer(m_outgoing), [self = shared_from_this()](beast::error_code error, std::size_t) {
            if (!error) self->OnWritten();
        });
    }

    void OnWritten() {
        const Delivery& delivery = m_answer.delivery;
        if (!m_body->IsSpent()) return After(delivery.PauseSeconds(), &HttpConnection::WritePiece);
        if (delivery.trouble == Trouble::Stall) return AwaitHangUp(k_longestSilence);
        if (delivery.trouble == Trouble::None && m_keepsAlive) return Read();
        // Closing over bytes that are unread would reset the connection and lose the answer.
        beast::error_code ignored;
        m_stream.socket().shutdown(tcp::socket::shutdown_send, ignored);
        AwaitHangUp(std::chrono::seconds(2));
    }

    void AwaitHangUp(std::chrono::seconds atMost) {
        m_stream.expires_after(atMost);
        DropIncoming();
    }

    void DropIncoming() {
        m_buffer.clear();
        m_stream.async_read_some(m_buffer.prepare(k_pieceSize), [self = shared_from_this()](beast::error_code error, std::size_t) {
            if (!error) self->DropIncoming();
        });
    }

    Server& m_server;
    HttpStream m_stream;
    asio::steady_timer m_timer;
    beast::flat_buffer m_buffer;
    std::optional<http::request_parser<http::string_body>> m_parser;
    std::shared_ptr<WebSocketConnection> m_webSocket;
    bool m_keepsAlive = false;
    Answer m_answer;
    std::optional<AnswerBody> m_body;
    std::string m_outgoing;
};

}  // namespace

class SocketDoor::Listener {
public:
    Listener(Server& server, int port)
        : m_server(server), m_acceptor(m_context, {asio::ip::address_v4::loopback(), static_cast<unsigned short>(port)}) {
        m_port = m_acceptor.local_endpoint().port();
        Accept();
        m_thread = std::thread([this] {
            while (!m_context.stopped()) engine::Guarded("Stand-in server", [this] { m_context.run(); });
        });
    }

    ~Listener() {
        m_context.stop();
        m_thread.join();
    }

    int Port() const { return m_port; }

    std::atomic<std::size_t> uplink = std::numeric_limits<std::size_t>::max();  // bytes a second

private:
    void Accept() {
        m_acceptor.async_accept([this](beast::error_code error, tcp::socket socket) {
            if (error) return AcceptLater();
            Accept();
            socket.set_option(tcp::no_delay(true), error);
            std::make_shared<HttpConnection>(m_server, std::move(socket), uplink)->Read();
        });
    }

    // Tries to accept again after a pause: accepting fails while the process has no file handles left.
    void AcceptLater() {
        m_pause.expires_after(std::chrono::milliseconds(100));
        m_pause.async_wait([this](beast::error_code) { Accept(); });
    }

    Server& m_server;
    asio::io_context m_context{1};
    tcp::acceptor m_acceptor;
    asio::steady_timer m_pause{m_context};
    int m_port = 0;
    std::thread m_thread;
};

SocketDoor::SocketDoor(Server& server, int port) try : m_listener(std::make_unique<Listener>(server, port)) {
} catch (const boost::system::system_error& error) {
    throw engine::Error(fmt::format("The stand-in server can't listen on port {}: {}", port, error.what()));
}

SocketDoor::~SocketDoor() = default;

void SocketDoor::SetUplink(std::size_t bytesPerSecond) { m_listener->uplink = bytesPerSecond; }

std::string SocketDoor::Address() const { return fmt::format("http://127.0.0.1:{}", m_listener->Port()); }

}  // namespace stand_ins
