#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Grouped integers in the form of one locale; names the locale really used.
class NumberFormatter {
 public:
  virtual ~NumberFormatter() = default;
  virtual std::string format(std::int32_t number) const = 0;
  virtual std::string locale() const = 0;
};

// Date and time of day in the device's time zone.
class DateTimeFormatter {
 public:
  virtual ~DateTimeFormatter() = default;
  virtual std::string format(double msSince1970) const = 0;
};

// Locales are named "fr", "fr-CA" or "pt_BR". For an unknown one English serves.
class LocaleServices {
 public:
  virtual ~LocaleServices() = default;
  virtual std::vector<std::string> preferredLanguages() const = 0;
  virtual std::string upperCase(std::string_view text, std::string_view locale) const = 0;
  virtual std::shared_ptr<NumberFormatter> numberFormatter(std::string_view locale) const = 0;
  virtual std::shared_ptr<DateTimeFormatter> dateTimeFormatter(std::string_view locale) const = 0;
};

// `languages` empty: the system's own (LANGUAGE, LC_ALL, LC_MESSAGES, LANG).
std::shared_ptr<LocaleServices> makeLocaleServices(std::vector<std::string> languages = {});

// Case without a locale, for composed keys and searches: "i" is "I" everywhere.
std::string plainUpperCase(std::string_view text);
std::string plainLowerCase(std::string_view text);
std::string trimmed(std::string_view text);
