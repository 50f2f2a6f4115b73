#pragma once

#include <benchmark/benchmark.h>
#include <time.h>

// What all threads have worked so far, in milliseconds: on a busy machine this tells more than the time that passed.
inline double WorkSoFar(clockid_t clock = CLOCK_PROCESS_CPUTIME_ID) {
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

// What the main thread alone has worked so far, in milliseconds.
inline double OwnWork() { return WorkSoFar(CLOCK_THREAD_CPUTIME_ID); }

// Measures frames with their pictures finished. CPU is the main thread's own share, "work" that of all threads together.
template <class DrawFrame>
void MeasureFrames(benchmark::State& state, DrawFrame&& drawFrame) {
    for (int i = 0; i < 10; ++i) drawFrame();
    const double before = WorkSoFar();
    for (auto _ : state) drawFrame();
    state.counters["work"] = (WorkSoFar() - before) / static_cast<double>(state.iterations());
    state.counters["frames/s"] = benchmark::Counter(static_cast<double>(state.iterations()), benchmark::Counter::kIsRate);
}
