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
  static constexpr const char* PlayerChanged = "playerChanged";  // who has asked is no longer here

  std::string kind;  // one of the above
  std::string text;
  int code = 0;  // of Server: an ErrorReply::ErrorCode; of Unreadable: the HTTP status, if there was one

  bool isRefusal(int errorCode) const { return kind == Server && code == errorCode; }
  bool isMissingFile() const {
    constexpr int Forbidden = 403, NotFound = 404, Gone = 410;  // some stores forbid what they don't have
    return kind == Unreadable && (code == Forbidden || code == NotFound || code == Gone);
  }
  std::string toString() const { return kind + " " + std::to_string(code) + " " + text; }
};
