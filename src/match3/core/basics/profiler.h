#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/ordered.h"
#include "engine/base/undo.h"
#include "match3/core/basics/match_life.h"
#include "match3/core/basics/profilable.h"

namespace match3 {

// Stands for a piece of work that is no object of its own.
class ProfilableSurrogate : public IProfilable {
public:
    ProfilableSurrogate(std::string name, Maybe<const IProfilable> parent) : m_name(std::move(name)), m_parent(parent) {}

    std::string ProfilableName() const override { return m_name; }
    Maybe<const IProfilable> ProfilableParent() const override { return m_parent; }

private:
    std::string m_name;
    Maybe<const IProfilable> m_parent;
};

enum class WorkProfileStatusEnum { Resting, Working, Invalid };

// How often somebody worked, and how long in all. Work within work of the same one counts once.
class WorkProfile {
public:
    explicit WorkProfile(const IProfilable* profilable = nullptr) : m_profilable(profilable) {}

    void Start(std::int64_t tick);
    void End(std::int64_t tick);
    void Clear();

    int Count() const { return m_count; }
    std::int64_t TotalTicks() const { return m_totalTicks; }
    // Whether the work rests or is under way; Invalid when it was ended more often than started.
    WorkProfileStatusEnum Status() const;
    std::string ToText() const;

private:
    const IProfilable* m_profilable;
    std::int64_t m_startingTick = 0;
    std::int64_t m_totalTicks = 0;
    int m_count = 0;
    int m_depth = 0;
};

enum class ProfilerStateEnum { Ready, Profiling, Finished };

// Measures one frame of the session, leg by leg: what is left of it goes to the evaluation of moves. The profiler can measure the work of
// single objects besides. Times are in ticks of 100 ns.
class MatchGameProfiler {
public:
    explicit MatchGameProfiler(const MatchLife& match) : m_match(match) {}

    ProfilerStateEnum State() const { return m_state; }
    void Reset();
    void Start();
    // The time since the last leg, or since the start.
    std::int64_t NextLeg();
    void End();
    std::int64_t ProfilingTicks() const;

    void OnWorkStarted(const IProfilable& profilable);
    void OnWorkEnded(const IProfilable& profilable);
    // Does the work and measures it as somebody's.
    template <class Work>
    decltype(auto) Measure(const IProfilable& profilable, Work work) {
        OnWorkStarted(profilable);
        const engine::Undo end([&] { OnWorkEnded(profilable); });
        return work();
    }
    const engine::OrderedMap<const IProfilable*, WorkProfile>& WorkProfiles() const { return m_work; }
    // The profiles of work that somebody started and has not ended, or ended too often.
    std::vector<const WorkProfile*> FindIncompleteOrInvalidWorkProfiles() const;
    std::int64_t GetTotalTicks() const;
    // Writes a line for each profile that passes the filter.
    std::string BuildReport(const std::function<bool(const IProfilable&)>& filter = {}) const;
    // Forgets the profiles, or keeps them and starts them anew.
    void ResetWorkProfiles(bool forget);

private:
    const MatchLife& m_match;
    ProfilerStateEnum m_state = ProfilerStateEnum::Ready;
    std::int64_t m_tickStarted = 0;
    std::int64_t m_tickLeg = 0;
    std::int64_t m_tickEnded = 0;
    engine::OrderedMap<const IProfilable*, WorkProfile> m_work;
};

class MatchGameProfilingUtils {
public:
    // How many ancestors an object has, 100 at the most.
    static int GetParentalDepth(const IProfilable& profilable);
};

}  // namespace match3
