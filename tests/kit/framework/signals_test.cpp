/*
 * Checks delivery by the signal service, which goes by a signal's exact type, and by the message
 * service, which turns enum values into text. Listeners append what they receive to a string, so
 * one comparison covers both who was called and in what order.
 */
#include <gtest/gtest.h>

#include "kit/framework/signals/message_service.h"
#include "kit/framework/signals/signal_service.h"

using namespace framework;

namespace {

struct Rolled {
    int dice;
};
struct RolledDouble : Rolled {};

class Ear : public engine::Living {
public:
    Ear(std::string& heard, const char* name) : m_heard(heard), m_name(name) {}
    void OnRolled(const Rolled& signal) { m_heard += m_name + std::to_string(signal.dice) + " "; }
    void OnAnything() { m_heard += m_name + " "; }

private:
    std::string& m_heard;
    std::string m_name;
};

TEST(SignalServiceTest, ReachesTheSubscribersOfExactlyThatType) {
    SignalService signals;
    std::string heard;
    Ear a(heard, "a"), b(heard, "b");
    {
        // Dies while still subscribed. The signal fired later must skip it, otherwise a destroyed
        // listener would be called.
        Ear gone(heard, "gone");
        signals.Subscribe<Rolled>(&gone, &Ear::OnRolled);
    }
    signals.Subscribe<Rolled>(&a, &Ear::OnRolled);
    signals.Subscribe<Rolled>(&b, &Ear::OnAnything);
    // The same method may be subscribed twice and is then called twice, in the order of
    // subscribing: "a3 b a3 ".
    signals.Subscribe<Rolled>(&a, &Ear::OnRolled);
    signals.Subscribe<RolledDouble>(&b, &Ear::OnRolled);
    signals.Fire(Rolled{3});
    EXPECT_EQ(std::exchange(heard, {}), "a3 b a3 ");

    // Removes one of a's two subscriptions, the earlier one, so b now comes first: "b a4 ".
    signals.Unsubscribe<Rolled>(&a, &Ear::OnRolled);
    signals.Unsubscribe<Rolled>(&b, &Ear::OnRolled);  // does nothing, because b has subscribed for the other type
    signals.Fire(Rolled{4});
    // Doesn't reach the subscribers of Rolled, although it derives from it. Just b, subscribed for
    // this type, adds "b5 ".
    signals.Fire(RolledDouble{{5}});
    EXPECT_EQ(std::exchange(heard, {}), "b a4 b5 ");
}

enum class Moment { EnteredScene };

class Moments : public GameMessageServiceBase<Moment> {};

TEST(MessageServiceTest, ParticularMomentComesBeforeItsKind) {
    struct Listener : engine::Living {
        void On(const std::string& message) { heard += message + " "; }
        std::string heard;
    } listener;
    Moments moments;
    moments.MessageReceivedEvent.Add(&listener, &Listener::On);
    moments.RecieveMessage(Moment::EnteredScene, "World");
    moments.RecieveMessage(Moment::EnteredScene, -1);
    moments.RecieveMessage("Custom");
    // A value with a detail raises the event twice, first as "EnteredScene_World" and then as
    // plain "EnteredScene". Numbers are joined the same way, and a free text is passed on once as
    // it is.
    EXPECT_EQ(listener.heard, "EnteredScene_World EnteredScene EnteredScene_-1 EnteredScene Custom ");
}

}  // namespace
