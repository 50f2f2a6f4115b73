/*
 * Checks how the remote testing connector retries and hangs up, against the test backend and on
 * the test clock. The tests make a set number of requests to "/rct" fail. Then they look at the
 * answer, the time that passed and the sockets the server still holds.
 */
#include "kit/foundation/build/build_data.h"
#include "services/backend/backend_test.h"
#include "services/backend/core/player_session.h"
#include "services/remote_testing/gm_remote_testing_connector.h"

namespace remote_testing::connector_test {

class RemoteTestingLine : public BackendTest {
protected:
    void SetUp() override { Connect(phone); }

    // Tries to connect. Returns whether that worked, and after how many seconds.
    std::pair<bool, double> TryToConnect(int tries) {
        const engine::DateTime start = clock.now;
        const bool isConnected = Await(connector.ConnectAsync(tries, 2000));
        return {isConnected, (clock.now - start).TotalSeconds()};
    }

    GmRemoteTestingConnector connector{{
        .gmAuth = phone->Session().authenticator,
        .webSocketDomain = phone->Base().Routes().WebSocketDomain(),
        .gameCode = "kq",
        .vendor = foundation::StoreVendor::GooglePlay,
        .sockets = phone.line.door,
        .clock = clock,
    }};
};

TEST_F(RemoteTestingLine, EachAttemptIsANewOneAndThereIsNoWaitAfterTheLast) {
    EXPECT_TRUE(Await(connector.DisconnectAsync())) << "nothing to close";
    EXPECT_EQ(TryToConnect(0), std::pair(false, 0.0));
    Fail("GET", "/rct", 503, 3);
    const auto [isConnected, seconds] = TryToConnect(3);
    EXPECT_FALSE(isConnected);
    // Three tries have two pauses of 2 seconds between them, which makes 4; a pause after the last
    // would make it 6.
    EXPECT_NEAR(seconds, 4, 0.5);

    Fail("GET", "/rct", 503, 1);
    EXPECT_TRUE(TryToConnect(2).first);
    EXPECT_EQ(server.CountSockets("rct"), 1);
    EXPECT_TRUE(Await(connector.DisconnectAsync()));
    // Hanging up a second time answers false, unlike the call on a connector that had never tried
    // to connect.
    EXPECT_FALSE(Await(connector.DisconnectAsync()));
}

TEST_F(RemoteTestingLine, WhoHangsUpMeanwhileIsNotCalledAgain) {
    Fail("GET", "/rct", 503, 1);
    const auto connecting = connector.ConnectAsync(3, 2000);
    // Lands inside the 2-second pause after the failed try. The five seconds after hanging up
    // would be enough for another call.
    Wait(1);
    connector.DisconnectAsync();
    Wait(5);
    EXPECT_FALSE(connecting.Result());
    EXPECT_EQ(server.CountSockets("rct"), 0);
}

}  // namespace remote_testing::connector_test
