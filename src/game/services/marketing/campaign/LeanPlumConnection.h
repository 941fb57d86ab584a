#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/Callback.h"
#include "platform/data/FormEncoding.h"
#include "platform/data/Value.h"

struct NetError;
class Timer;

// The line to the campaign service. Actions wait in a queue and leave together, one batch at a time; the
// responses of a batch belong to its actions by position. Nothing is sent twice.
class LeanPlumConnection : public Object {
 public:
  static constexpr int SEND_QUEUE_INTERVAL_SECONDS = 600;
  static constexpr std::size_t MAX_QUEUE_LENGTH = 10;

  // The response to one action; none when its batch has failed or the reply had none for it.
  using OnResponse = Callback<const ValueMap*>;

  LeanPlumConnection(std::string deviceId, std::string deviceName);
  void setUp() override;

  const std::string& deviceId() const { return _deviceId; }

  void queue(const std::string& action, ValueMap parameters, const OnResponse& callback);
  void sendQueue();  // unless a batch is on its way
  void startTimer();
  void stopTimer();

  // A request of its own, beside the batches.
  void downloadFile(const std::string& filename, const Callback<const Bytes*>& onComplete) const;

 private:
  struct LeanPlumRequest {
    ValueMap urlvars;
    OnResponse callback;
    const std::string& action() const { return urlvars["action"].text(); }
  };

  FormFields requestFields(const std::string& action) const;
  void onBatchReply(const Bytes* body, const NetError* error);

  std::string _deviceId, _deviceName;
  std::vector<LeanPlumRequest> _queue;
  std::vector<LeanPlumRequest> _batch;  // sent, and not answered yet
  std::shared_ptr<Timer> _timer;
};
