/*
 * Checks how a service manager finds its services, and what happens when they are added, removed
 * or throw while an update is under way. The fixture's services push their number to a shared
 * list, so the order of the calls can be compared. A hook called from within Update lets a test
 * change the manager in the middle of a round.
 */
#include "kit/framework/services/service_manager.h"

#include <functional>
#include <gmock/gmock.h>

#include "log_lines.h"

using namespace framework;
using testing::ElementsAre;

namespace {

class Base : public IService, public IUpdateSubscriber {
public:
    explicit Base(std::vector<int>& calls, int number = 0) : m_calls(calls), m_number(number) {}
    void Update() override {
        m_calls.push_back(m_number);
        // The number is written down first, so a call counts even if the hook throws.
        if (onUpdate) onUpdate();
    }
    std::function<void()> onUpdate;

private:
    std::vector<int>& m_calls;
    int m_number;
};

class Derived : public Base {
public:
    using Base::Base;
};

class AppServicesTest : public testing::Test {
protected:
    std::vector<int> Update() {
        manager.UpdateServices();
        return std::exchange(calls, {});
    }

    // Declared before the services, which keep a reference to it.
    std::vector<int> calls;
    ServiceManager manager;
    Base first{calls, 1};
    Base second{calls, 2};
    Derived derived{calls, 3};
};

TEST_F(AppServicesTest, FindsByExactClassOrByInterface) {
    LogLines log;
    manager.AddService(derived);
    // Derived is registered under its own class, so asking for the exact class Base finds nothing,
    // while the search by interface does find it.
    EXPECT_FALSE(manager.GetService<Base>());
    EXPECT_EQ(manager.GetServiceImplementing<Base>().Get(), &derived);
    EXPECT_EQ(manager.GetServiceImplementing<IUpdateSubscriber>().Get(), &derived);
    EXPECT_FALSE(manager.GetServiceImplementing<IAppQuitSubscriber>());
    manager.AddService(first);
    // Adding the same object again is refused without a warning. Adding another object of the same
    // class warns but keeps both, and the earlier one goes on answering GetService.
    EXPECT_FALSE(manager.AddService(first));
    EXPECT_TRUE(log.warnings.empty());
    manager.AddService(second);
    EXPECT_EQ(manager.GetService<Base>().Get(), &first);
    EXPECT_EQ(log.warnings.size(), 1u);
    EXPECT_THAT(manager.GetServicesImplementing<Base>(), ElementsAre(&derived, &first, &second));
}

TEST_F(AppServicesTest, ChangesMadeMeanwhileApplyAfterwards) {
    manager.AddService(first);
    manager.AddService(second);
    first.onUpdate = [this] {
        manager.AddService(derived);
        manager.RemoveService(second);
        manager.AppQuitServices();  // raises an event while another one is being raised
        EXPECT_FALSE(manager.GetService<Derived>());
    };
    // The round under way keeps its list: derived isn't called yet and second still is. The nested
    // AppQuitServices must not apply the waiting changes early.
    EXPECT_THAT(Update(), ElementsAre(1, 2));
    first.onUpdate = [this] {
        manager.RemoveService(first);
        // Until the round ends, first still counts as registered, so it can't be added again. The
        // attempt doesn't cancel its removal either, as the last update shows.
        EXPECT_FALSE(manager.AddService(first));
    };
    EXPECT_THAT(Update(), ElementsAre(1, 3));
    EXPECT_THAT(Update(), ElementsAre(3));
}

TEST_F(AppServicesTest, AServiceThatThrowsIsLoggedAndTheNextIsCalled) {
    LogLines log;
    manager.AddService(first);
    manager.AddService(second);
    first.onUpdate = [] { throw engine::Error("Broken"); };
    EXPECT_THAT(Update(), ElementsAre(1, 2));
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("Broken")));
    manager.RemoveService(first);
    // Removal takes effect at once again, so the exception hasn't left the manager believing that
    // a round is still running.
    EXPECT_THAT(Update(), ElementsAre(2));
}

}  // namespace
