#pragma once

#include <string>

#include "platform/core/Callback.h"
#include "platform/data/Value.h"

// How a stand-in on the device reaches its other half in tools/standin: one JSON object there, one back.
class StandInServer {
 public:
  explicit StandInServer(std::string url) : _url(std::move(url)) {}

  std::string addressOf(const std::string& path) const { return _url + path; }

  // Answers once, later: with none when the server can't be reached within a few seconds.
  void ask(const std::string& path, const ValueMap& question,
           const Callback<const ValueMap*>& onAnswer) const;

 private:
  std::string _url;
};
