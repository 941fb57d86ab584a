#pragma once

#include <functional>
#include <vector>

// Calls job(0) to job(count - 1), each in a process of its own, for a process holds one game; so many at
// once. Returns the numbers of those that did not end well: they threw, which is printed, or crashed.
std::vector<int> runInProcesses(int count, int atOnce, const std::function<void(int number)>& job);
