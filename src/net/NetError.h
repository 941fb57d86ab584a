#pragma once

#include <string>

// Why an exchange with a server brought no answer.
struct NetError {
  static constexpr const char* NotSent = "error";
  static constexpr const char* Io = "ioError";              // no connection, or no reply in time
  static constexpr const char* Unreadable = "unreadable";   // something has answered, but not what was asked
  static constexpr const char* Security = "securityError";  // the address may not be reached
  static constexpr const char* Server = "ServerError";      // the server's refusal, with its text and code
  static constexpr const char* SignInTimeout = "Time out waiting for Server";

  std::string kind;  // one of the above
  std::string text;
  int code = 0;  // an ErrorReply::ErrorCode

  bool isRefusal(int errorCode) const { return kind == Server && code == errorCode; }
  std::string toString() const { return kind + " " + std::to_string(code) + " " + text; }
};
