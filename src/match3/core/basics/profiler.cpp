/*
 * Measures time in two independent ways, both read from the match's tick clock. The frame timer
 * runs from Ready through Profiling to Finished and needs a Reset before it can start again. The
 * work profiles are kept per object in a map keyed by its address, in whatever state the timer is.
 * An object must outlive its profile, because reports ask it for its name.
 */
#include "match3/core/basics/profiler.h"

#include <fmt/core.h>

namespace match3 {

void WorkProfile::Start(std::int64_t tick) {
    // Only the outermost start takes the time and counts. Starts at 10 and 12 with ends at 20 and
    // 25 give one call of 15 ticks.
    if (m_depth++ != 0) return;
    m_startingTick = tick;
    ++m_count;
}

void WorkProfile::End(std::int64_t tick) {
    if (--m_depth == 0) m_totalTicks += tick - m_startingTick;
}

void WorkProfile::Clear() { *this = WorkProfile(m_profilable); }

WorkProfileStatusEnum WorkProfile::Status() const {
    if (m_depth == 0) return WorkProfileStatusEnum::Resting;
    return m_depth > 0 ? WorkProfileStatusEnum::Working : WorkProfileStatusEnum::Invalid;
}

std::string WorkProfile::ToText() const {
    return fmt::format("{}: {} ticks / {} calls", m_profilable ? m_profilable->ProfilableName() : "", m_totalTicks, m_count);
}

void MatchGameProfiler::Reset() {
    // Work profiles survive this; ResetWorkProfiles deals with them.
    End();
    m_state = ProfilerStateEnum::Ready;
}

void MatchGameProfiler::Start() {
    if (m_state != ProfilerStateEnum::Ready) return;
    m_tickStarted = m_tickLeg = m_match.SystemTicks();
    m_state = ProfilerStateEnum::Profiling;
}

std::int64_t MatchGameProfiler::NextLeg() {
    if (m_state != ProfilerStateEnum::Profiling) return 0;
    const std::int64_t now = m_match.SystemTicks();
    // Reads the old mark and sets the new one in one step, so successive legs join without a gap.
    return now - std::exchange(m_tickLeg, now);
}

void MatchGameProfiler::End() {
    if (m_state != ProfilerStateEnum::Profiling) return;
    m_tickEnded = m_match.SystemTicks();
    m_state = ProfilerStateEnum::Finished;
}

std::int64_t MatchGameProfiler::ProfilingTicks() const {
    if (m_state == ProfilerStateEnum::Ready) return 0;
    return (m_state == ProfilerStateEnum::Finished ? m_tickEnded : m_match.SystemTicks()) - m_tickStarted;
}

void MatchGameProfiler::OnWorkStarted(const IProfilable& profilable) {
    if (!m_work.Contains(&profilable)) m_work.Set(&profilable, WorkProfile(&profilable));
    // The clock is read after the lookup, so making a new profile is not measured as part of this
    // work.
    m_work.At(&profilable).Start(m_match.SystemTicks());
}

void MatchGameProfiler::OnWorkEnded(const IProfilable& profilable) {
    // An object without a profile is passed over, as when the profiles were forgotten while it
    // worked.
    if (WorkProfile* profile = m_work.Find(&profilable)) profile->End(m_match.SystemTicks());
}

std::vector<const WorkProfile*> MatchGameProfiler::FindIncompleteOrInvalidWorkProfiles() const {
    std::vector<const WorkProfile*> found;
    for (const auto& [profilable, profile] : m_work) {
        if (profile.Status() != WorkProfileStatusEnum::Resting) found.push_back(&profile);
    }
    return found;
}

std::int64_t MatchGameProfiler::GetTotalTicks() const {
    std::int64_t total = 0;
    // Work of one object inside that of another counts for both, so the sum can exceed the time
    // that passed.
    for (const auto& [profilable, profile] : m_work) total += profile.TotalTicks();
    return total;
}

std::string MatchGameProfiler::BuildReport(const std::function<bool(const IProfilable&)>& filter) const {
    std::string report;
    for (const auto& [profilable, profile] : m_work) {
        if (!filter || filter(*profilable)) report += profile.ToText() + "\n";
    }
    return report;
}

void MatchGameProfiler::ResetWorkProfiles(bool forget) {
    if (forget) m_work.Clear();
    // Clearing also sets the depth to zero, so work under way at this moment turns its profile
    // Invalid when it ends.
    for (auto& [profilable, profile] : m_work) profile.Clear();
}

int MatchGameProfilingUtils::GetParentalDepth(const IProfilable& profilable) {
    int depth = 0;
    // The limit ends the walk even if the parents form a circle.
    for (Maybe<const IProfilable> parent = profilable.ProfilableParent(); parent && depth < 100; parent = parent->ProfilableParent())
        ++depth;
    return depth;
}

}  // namespace match3
