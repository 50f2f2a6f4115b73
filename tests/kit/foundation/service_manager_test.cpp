#include "kit/foundation/service_manager.h"

#include <gmock/gmock.h>

namespace foundation {
namespace {

struct Clock : IService {
    void HandleUpdate(float dt) override {
        seconds += dt;
        ServiceManager::Remove<Clock>();
    }
    float seconds = 0;
};
struct ServerClock : Clock {};

TEST(ServiceManagerTest, FindsServicesByTheClassNamedWhenAdding) {
    ServerClock server, second;
    Clock clock;
    ServiceManager::Add<Clock>(server);
    ServiceManager::Add<Clock>(clock);
    ServiceManager::Add<IService>(clock);
    ServiceManager::Add(second);
    EXPECT_EQ(ServiceManager::Get<Clock>().Get(), &server);
    EXPECT_EQ(ServiceManager::Get<ServerClock>().Get(), &second);
    EXPECT_FALSE(ServiceManager::Get<IService>());

    ServiceManager::Update(0.5f);
    EXPECT_EQ(server.seconds, 0.5f);
    EXPECT_EQ(second.seconds, 0.5f);
    EXPECT_FALSE(ServiceManager::Get<Clock>());

    ServiceManager::Reset();
    EXPECT_FALSE(ServiceManager::Get<ServerClock>());
}

}  // namespace
}  // namespace foundation
