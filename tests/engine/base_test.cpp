#include <gtest/gtest.h>

#include "engine/base/date_time.h"
#include "engine/base/life.h"
#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/main_loop.h"
#include "engine/base/ordered.h"
#include "engine/base/random.h"
#include "engine/base/ref.h"
#include "engine/base/routine.h"

namespace engine {
namespace {

class Hearer : public Living {
public:
    explicit Hearer(std::string name, std::string& trace) : m_name(std::move(name)), m_trace(trace) {}

    void Hear(int value) {
        m_trace += m_name + std::to_string(value) + " ";
        if (const auto call = std::exchange(onHear, nullptr)) call();
    }

    std::function<void()> onHear;  // called once, at the next call of Hear

private:
    std::string m_name;
    std::string& m_trace;
};

TEST(Listeners, RunInOrderOverTheSetOfTheMoment) {
    std::string trace;
    Listeners<int> event;
    Hearer a("a", trace), b("b", trace), c("c", trace);
    event.Add(&a, &Hearer::Hear);
    event.Add(&b, &Hearer::Hear);
    event.Add(&a, &Hearer::Hear);
    a.onHear = [&] {
        event.Remove(&a, &Hearer::Hear);  // removes the later of two equal listeners, which is still called in this raise
        event.Add(&c, &Hearer::Hear);     // is called from the next raise on
    };
    event.Raise(1);
    event.Raise(2);
    EXPECT_EQ(trace, "a1 b1 a1 a2 b2 c2 ");
}

TEST(Listeners, ForgetTheDead) {
    std::string trace;
    Listeners<int> event;
    Hearer a("a", trace);
    {
        Hearer b("b", trace);
        event.Add(&b, &Hearer::Hear);
        event.Add(&a, &Hearer::Hear);
        b.onHear = [&] { a.MarkDead(); };
        event.Raise(1);
    }
    event.Raise(2);
    EXPECT_EQ(trace, "b1 ");
    EXPECT_TRUE(event.IsEmpty());
}

TEST(Life, EndsLastMadeFirstAndEmptiesRefsBefore) {
    struct Piece : Living {
        Piece(std::string name, std::string& trace, Ref<Piece> other) : name(name), trace(trace), other(other) {}
        ~Piece() override { trace += name + (other ? "!" : "-"); }
        void OnCreated() { trace += "+" + name; }
        std::string name;
        std::string& trace;
        Ref<Piece> other;
    };
    std::string trace;
    {
        Life life;
        Piece& a = life.New<Piece>("a", trace, nullptr);
        life.New<Piece>("b", trace, a);
    }
    EXPECT_EQ(trace, "+a+bb-a-");
}

class Worker : public Living {
public:
    Worker(std::string& trace) : m_trace(trace) {}

    Task<int> Count(int frames) {
        for (int i = 0; i < frames; ++i) {
            m_trace += std::to_string(i);
            co_await NextFrame();
        }
        co_return frames;
    }
    Task<> Follow(Task<int> other) {
        try {
            m_trace += "=" + std::to_string(co_await other);
        } catch (const Ended&) {
            m_trace += "ended";
        }
    }
    Task<> DieInside(std::function<void()> kill) {
        kill();
        m_trace += "on";
        co_await Yield();
        m_trace += "never";
    }

private:
    std::string& m_trace;
};

TEST(Task, StartsAtOnceAndLastsExactFrames) {
    MainLoop loop;
    std::string trace;
    Worker worker(trace);
    const Task<int> counting = worker.Count(2);
    EXPECT_EQ(trace, "0");
    worker.Follow(counting);
    loop.Pass();
    EXPECT_EQ(trace, "0");
    loop.BeginFrame();
    loop.Pass();
    loop.BeginFrame();
    loop.Pass();
    EXPECT_EQ(counting.Result(), 2);
    EXPECT_EQ(trace, "01=2") << "who waits for it loses no frame";
    worker.Follow(counting);  // the awaited task is done already, so the coroutine goes on at once
    EXPECT_EQ(trace, "01=2=2");
}

TEST(Task, EndsWithItsObject) {
    MainLoop loop;
    std::string trace;
    Worker follower(trace);
    auto worker = std::make_unique<Worker>(trace);
    const Task<int> counting = worker->Count(5);
    follower.Follow(counting);
    worker.reset();
    EXPECT_EQ(counting.Status(), TaskStatus::Cancelled);
    loop.BeginFrame();
    loop.Pass();
    EXPECT_EQ(trace, "0ended");

    Worker self(trace);
    const Task<> last = self.DieInside([&] { self.MarkDead(); });
    loop.Pass();
    EXPECT_EQ(trace, "0endedon");
    EXPECT_EQ(last.Status(), TaskStatus::Cancelled);
}

TEST(Routine, StepsToItsEndAndPassesErrorsOut) {
    const auto make = [](int& steps) -> Routine {
        ++steps;
        co_yield k_nextFrame;
        ++steps;
        throw Error("stop");
    };
    int steps = 0;
    Routine routine = make(steps);
    EXPECT_EQ(steps, 0);
    EXPECT_TRUE(routine.Step());
    EXPECT_THROW(routine.Step(), Error);
    EXPECT_TRUE(routine.IsFinished());
    EXPECT_FALSE(routine.Step());
    EXPECT_EQ(steps, 2);
}

TEST(OrderedMap, KeepsOrderWhileSmallAndLarge) {
    OrderedMap<std::string, int> map;
    for (int i = 40; i-- > 0;) map[std::to_string(i)] = i;
    for (int i = 0; i < 40; i += 2) EXPECT_TRUE(map.Remove(std::to_string(i)));
    map["39"] = 7;
    EXPECT_EQ(map.begin()->first, "39");
    EXPECT_EQ(map.begin()->second, 7);
    int expected = 39;
    for (const auto& [key, value] : map) {
        EXPECT_EQ(key, std::to_string(expected));
        EXPECT_EQ(map.Find(key), &value);
        expected -= 2;
    }
    EXPECT_THROW(map.At("0"), Error);
}

TEST(Random, KeepsToItsRangesAndRepeats) {
    Random random(5), again(5);
    bool low = false, high = false;
    for (int i = 0; i < 1000; ++i) {
        const int drawn = random.Int(-2, 3);
        EXPECT_EQ(drawn, again.Int(-2, 3));
        ASSERT_TRUE(drawn >= -2 && drawn < 3);
        low |= drawn == -2;
        high |= drawn == 2;
    }
    EXPECT_TRUE(low && high);
    EXPECT_EQ(random.Int(0), 0);
}

TEST(DateTime, TextForms) {
    const struct {
        const char* text;
        const char* written;
    } k_spans[] = {{"01:30:00", "01:30:00"},
                   {"-2.03:04:05.5", "-2.03:04:05.5000000"},
                   {"3", "3.00:00:00"},
                   {"1:2", "01:02:00"},
                   {"10675199.02:48:05.4775807", "10675199.02:48:05.4775807"},
                   {"-10675199.02:48:05.4775808", "-10675199.02:48:05.4775808"},
                   {"10675199.02:48:05.4775808", nullptr},
                   {"99999999", nullptr},
                   {"25:00:00", nullptr},
                   {"1:60:00", nullptr},
                   {"", nullptr},
                   {"x", nullptr}};
    for (const auto& [text, written] : k_spans) {
        const auto span = TimeSpan::Parse(text);
        EXPECT_EQ(span ? span->ToText() : "", written ? written : "") << text;
    }
    const struct {
        const char* text;
        const char* written;
    } k_dates[] = {{"0001-01-01T00:00:00", "0001-01-01T00:00:00"},
                   {"2026-12-26T05:16:05.25Z", "2026-12-26T05:16:05.2500000Z"},
                   {"2024-02-29T23:00:00-02:00", "2024-03-01T01:00:00Z"},
                   {"2023-02-29", nullptr}};
    for (const auto& [text, written] : k_dates) {
        const auto moment = DateTime::Parse(text);
        EXPECT_EQ(moment ? moment->ToText() : "", written ? written : "") << text;
    }
    EXPECT_EQ(DateTime::FromUnixSeconds(0).ToText(), "1970-01-01T00:00:00Z");
    EXPECT_EQ((DateTime{} - TimeSpan::Days(1)).ticks, 0);
}

}  // namespace
}  // namespace engine
