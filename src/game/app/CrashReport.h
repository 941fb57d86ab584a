#pragma once

#include <string>

// Tells the server and the analytics service of errors that nothing has handled.
class CrashReport {
 public:
  CrashReport() = delete;

  static void listen();  // for the first uncaught error of the run
  static void reportError(const std::string& text);
};
