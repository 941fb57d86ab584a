/*
 * Moves each job from `_waiting` over a worker to `_ended`, from where `run` takes it to call its
 * answer on the caller's thread. `_mutex` guards the queues, the busy lanes and the count of
 * running jobs, but is free while jobs and answers run, so both may post.
 */
#include "platform/core/BackgroundWork.h"

#include <algorithm>
#include <exception>
#include <utility>

#include "platform/core/EventDispatcher.h"

BackgroundWork::BackgroundWork(int threads) {
  for (int i = 0; i < threads; ++i) _threads.emplace_back([this] { workOnJobs(); });
}

void BackgroundWork::close() {
  {
    const std::lock_guard lock(_mutex);
    _closing = true;
  }
  _changed.notify_all();
  for (std::thread& thread : _threads) thread.join();
  _threads.clear();
  for (Job& job : std::exchange(_waiting, {})) perform(job);  // only without threads
  _ended.clear();
}

void BackgroundWork::post(std::function<void()> job, std::function<void()> answer, std::string lane) {
  {
    const std::lock_guard lock(_mutex);
    _waiting.push_back({std::move(job), std::move(answer), std::move(lane), nullptr});
  }
  _changed.notify_one();
}

void BackgroundWork::run() {
  std::vector<Job> ended;
  {
    const std::lock_guard lock(_mutex);
    if (_threads.empty()) {
      for (Job& job : _waiting) _ended.push_back(std::move(job));
      _waiting.clear();
    }
    // Taken out in one go: an answer can post without blocking on the mutex.
    ended.swap(_ended);
  }
  for (Job& job : ended) {
    if (_threads.empty()) perform(job);
    // A failed job is reported and its answer is still called.
    if (job.error) reportUncaughtError(job.error);
    try {
      if (job.answer) job.answer();
    } catch (...) {
      reportUncaughtError(std::current_exception());
    }
  }
}

bool BackgroundWork::idle() const {
  const std::lock_guard lock(_mutex);
  return _waiting.empty() && _ended.empty() && _working == 0;
}

void BackgroundWork::perform(Job& job) {
  try {
    job.work();
  } catch (...) {
    job.error = std::current_exception();
  }
}

std::deque<BackgroundWork::Job>::iterator BackgroundWork::nextJob() {
  // The first job whose lane is free: with lane A busy and A, B, A waiting, B is taken and both A
  // jobs keep their order.
  return std::find_if(_waiting.begin(), _waiting.end(),
                      [this](const Job& job) { return job.lane.empty() || !_busyLanes.contains(job.lane); });
}

void BackgroundWork::workOnJobs() {
  std::unique_lock lock(_mutex);
  while (true) {
    const auto next = nextJob();
    if (next == _waiting.end()) {
      // When closing, a worker still stays while jobs wait for a busy lane.
      if (_closing && _waiting.empty()) return;
      _changed.wait(lock);
      continue;
    }
    Job job = std::move(*next);
    _waiting.erase(next);
    if (!job.lane.empty()) _busyLanes.insert(job.lane);
    ++_working;
    lock.unlock();
    perform(job);
    lock.lock();
    --_working;
    _busyLanes.erase(job.lane);
    // Kept whole: what the job holds belongs to the game's thread and is let go there.
    _ended.push_back(std::move(job));
    _changed.notify_all();  // the lane is free
  }
}
