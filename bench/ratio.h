// Measures a routine against something else in the same run, so that the machine doesn't count.
#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <string>
#include <vector>

namespace vantorel {

// Fails the benchmark for its time, unless VANTOREL_RESULTS_ONLY is set: on a machine that is
// busy with other things only results can be judged.
inline void TooSlow(benchmark::State& state, const std::string& what) {
  if (!std::getenv("VANTOREL_RESULTS_ONLY")) state.SkipWithError(what.c_str());
}

// Runs both in turn. "ratio" is how many times longer `ours` takes than `other`, median against
// median; the benchmark fails when that is more than `most`.
template <typename Clock = std::chrono::steady_clock, typename Ours, typename Other>
void MeasureRatio(benchmark::State& state, double most, Ours ours, Other other) {
  const auto seconds = [](auto& routine) {
    const auto start = Clock::now();
    routine();
    return std::chrono::duration<double>(Clock::now() - start).count();
  };
  const auto median = [](std::vector<double>& times) {
    const auto middle = times.begin() + times.size() / 2;
    std::nth_element(times.begin(), middle, times.end());
    return *middle;
  };
  // Once uncounted: the first trial has one round only, which must not be a cold one.
  ours();
  other();
  std::vector<double> oursTook, otherTook;
  for (auto _ : state) {
    oursTook.push_back(seconds(ours));
    otherTook.push_back(seconds(other));
  }
  const double ratio = median(oursTook) / median(otherTook);
  state.counters["ratio"] = ratio;
  if (ratio > most) TooSlow(state, "slower than allowed: ratio=" + std::to_string(ratio));
}

}  // namespace vantorel
