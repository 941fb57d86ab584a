#pragma once

#include <algorithm>
#include <ctime>
#include <vector>

enum class Threads { All, ThisOne };

// Time spent on the processor so far. Other programs on the machine hardly change it.
inline double processorMs(Threads threads) {
  timespec time{};
  clock_gettime(threads == Threads::All ? CLOCK_PROCESS_CPUTIME_ID : CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

template <class Work>
double measureMs(Threads threads, Work work) {
  const double begin = processorMs(threads);
  work();
  return processorMs(threads) - begin;
}

inline double median(std::vector<double> values) {
  const auto middle = values.begin() + static_cast<std::ptrdiff_t>(values.size() / 2);
  std::nth_element(values.begin(), middle, values.end());
  return *middle;
}
