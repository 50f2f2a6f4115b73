#include <arpa/inet.h>
#include <chrono>
#include <gmock/gmock.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/base/main_loop.h"
#include "services/backend/transport/curl_transport.h"
#include "stand_ins/server/doors/direct_door.h"
#include "stand_ins/server/doors/loopback_network.h"
#include "stand_ins/server/doors/socket_door.h"
#include "stand_ins/server/hosts.h"
#include "stand_ins/server_client.h"

namespace stand_ins {
namespace {

using backend::HttpRequestBuilder;

class StandInSockets : public ServerTest {
protected:
    // Sends the bytes, says that no more will come, and reads to the end.
    std::string Exchange(const std::string& bytes) {
        const std::string address = door.Address();
        const int line = socket(AF_INET, SOCK_STREAM, 0);
        const auto port = static_cast<std::uint16_t>(std::stoi(address.substr(address.rfind(':') + 1)));
        const sockaddr_in target{AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}};
        EXPECT_EQ(connect(line, reinterpret_cast<const sockaddr*>(&target), sizeof target), 0);
        // The server may refuse and close before it has read everything. Without MSG_NOSIGNAL such
        // a send could raise SIGPIPE and end the whole test program.
        send(line, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        // Tells the server that the request ends here. Cases that promise more than they send
        // would otherwise leave both sides waiting for each other.
        shutdown(line, SHUT_WR);
        std::string answer;
        char piece[1024];
        for (ssize_t size; (size = read(line, piece, sizeof piece)) > 0;) answer.append(piece, static_cast<std::size_t>(size));
        close(line);
        return answer;
    }

    // Port 0 lets the system pick a free one, so Exchange reads the real number from Address().
    SocketDoor door{*server, 0};
};

TEST_F(StandInSockets, BrokenRequestsAreRefusedAndTheServerGoesOn) {
    // A head or body that ends too early gives 400. Too much of either gives 413, and the
    // announced length alone is enough for that, as only one byte of the body is sent. The proper
    // request comes last and shows that the server still answers after all the others.
    const std::pair<std::string, const char*> cases[] = {
        {"\x16\x03\x01 no HTTP at all\r\n\r\n", "HTTP/1.1 400"},
        {"GET /time/no", "HTTP/1.1 400"},
        {"POST /players/login HTTP/1.1\r\nContent-Length: 50\r\n\r\n{", "HTTP/1.1 400"},
        {"POST /players/login HTTP/1.1\r\nContent-Length: 99999999999\r\n\r\n{", "HTTP/1.1 413"},
        {"GET /time/now/utc HTTP/1.1\r\nX: " + std::string(20'000, 'x') + "\r\n\r\n", "HTTP/1.1 413"},
        {"GET /files/../server.sqlite HTTP/1.1\r\n\r\n", "HTTP/1.1 404"},
        {"SOCKET /rct HTTP/1.1\r\n\r\n", "HTTP/1.1 426"},
        {"GET /time/now/utc HTTP/1.1\r\n\r\n", "HTTP/1.1 200"},
    };
    for (const auto& [request, status] : cases) EXPECT_THAT(Exchange(request), testing::StartsWith(status)) << request.substr(0, 60);
}

TEST(StandInAddress, IsOnThisMachineOnly) {
    for (const char* address :
         {"http://example.invalid:80", "http://127.0.0.1:80@example.invalid:80", "127.0.0.1", "https://127.0.0.1:80"}) {
        EXPECT_THROW(LoopbackNetwork{address}, engine::Error) << address;
    }
}

// The client's own transports through the socket door, and the direct door, must behave alike.
class StandInDoors : public StandInSockets, public testing::WithParamInterface<bool> {
protected:
    StandInDoors() {
        // Only the run with true goes through sockets, so only that one needs the game's addresses
        // led to the door.
        if (GetParam()) loopback.emplace(door.Address());
    }

    template <class T>
    T Await(engine::Task<T> task) {
        // Nothing else turns the main loop here, so waiting has to do it. The limit goes by real
        // time because the fixture's own clock moves only when told to.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!task.IsCompleted() && std::chrono::steady_clock::now() < end) {
            loop.BeginFrame();
            loop.Pass();
        }
        return task.Result();
    }

    backend::HttpResponse Get(const std::string& url) {
        // The cast gives both branches a common type; without it the two unrelated classes would
        // not fit into one conditional.
        backend::IHttpTransport& transport = GetParam() ? static_cast<backend::IHttpTransport&>(curl) : direct;
        return Await(transport.Send(HttpRequestBuilder().Get().WithUrl(url).Build(), nullptr));
    }

    std::unique_ptr<backend::IWebSocketProvider> Connect(const std::string& token) {
        auto socket = GetParam() ? backend::NativeWebSocketFactory("Game/1.0").CreateSocket() : direct.CreateSocket();
        Await(socket->ConnectAsync(HttpRequestBuilder::ApplyUrlRewrites(hosts::k_sockets + ("/rct?game_code=kq&token=" + token))));
        return socket;
    }

    engine::MainLoop loop;
    DirectDoor direct{*server, clock};
    backend::CurlTransport curl{"Game/1.0"};
    std::optional<LoopbackNetwork> loopback;
};

TEST_P(StandInDoors, CarryFilesAndTheirTroubles) {
    const std::string bytes(700'000, 'x');
    server->Content().Put("dlc/1/Large.bytes", bytes);
    const std::string link = server->Content().Publish("dlc/1/Large.bytes").link;
    // The faults are used up in the order they were added: the first call breaks off and gives
    // code 0, the second gets 503, and the third brings the whole file.
    server->AddFault({.path = "/files/", .delivery = {.trouble = Trouble::BreakOff}});
    server->AddFault({.path = "/files/", .status = 503});
    EXPECT_EQ(Get(link).ResultCode, 0);
    EXPECT_EQ(Get(link).ResultCode, 503);
    // Compared inside EXPECT_TRUE, so that a failure doesn't print 700,000 characters.
    EXPECT_TRUE(Get(link).Body == bytes);
}

TEST_P(StandInDoors, CarryWebSocketsOfThoseWhoHaveASession) {
    EXPECT_THROW(Connect("guessed"), engine::Error);
    const auto socket = Connect(LogIn().token);
    Await(socket->SendText("not heard"));
    EXPECT_EQ(server->Push("rct", "hello"), 1);
    // Closing must not swallow the message pushed just before. It is received first, and only then
    // does an empty result mark the end.
    server->CloseSockets("rct");
    EXPECT_EQ(Await(socket->ReceiveText()), "hello");
    EXPECT_EQ(Await(socket->ReceiveText()), std::nullopt);
}

INSTANTIATE_TEST_SUITE_P(Both, StandInDoors, testing::Bool(), [](const auto& info) { return info.param ? "Sockets" : "Direct"; });

}  // namespace
}  // namespace stand_ins
