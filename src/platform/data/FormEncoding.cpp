/*
 * Converts between raw bytes and percent codes, and builds form texts on top of that. Pairs keep
 * their order and duplicates, because the fields are a list and not a map.
 */
#include "platform/data/FormEncoding.h"

#include <algorithm>
#include <cctype>
#include <charconv>

std::string percentEncode(std::string_view text, std::string_view keep) {
  constexpr std::string_view Digits = "0123456789ABCDEF";
  constexpr std::string_view Plain = "-._~";
  std::string encoded;
  for (const char letter : text) {
    const auto byte = static_cast<unsigned char>(letter);
    // The bound keeps bytes above ASCII from passing as letters in some locales.
    const bool plain = byte < 0x80 && (std::isalnum(byte) || Plain.find(letter) != Plain.npos);
    if (plain || keep.find(letter) != keep.npos) {
      encoded += letter;
    } else {
      // One digit for each half of the byte: 0xE9 gives 14 and 9, thus "%E9".
      encoded += {'%', Digits[byte >> 4], Digits[byte & 15]};
    }
  }
  return encoded;
}

std::string percentDecode(std::string_view text) {
  std::string decoded;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '%' && i + 2 < text.size()) {
      unsigned byte = 0;
      const char* end = text.data() + i + 3;
      // Both digits must be used up: "%4G" stops after the 4 and is copied unchanged.
      if (std::from_chars(text.data() + i + 1, end, byte, 16).ptr == end) {
        decoded += static_cast<char>(byte);
        i += 2;
        continue;
      }
    }
    decoded += text[i];
  }
  return decoded;
}

std::string formEncode(const FormFields& fields) {
  std::string encoded;
  for (const auto& [name, value] : fields) {
    if (!encoded.empty()) encoded += '&';
    encoded += percentEncode(name) + "=" + percentEncode(value);
  }
  return encoded;
}

FormFields formDecode(std::string_view text) {
  const auto decode = [](std::string_view part) {
    std::string plain(part);
    // Done before decoding, so that a real plus, sent as "%2B", isn't turned into a blank.
    std::replace(plain.begin(), plain.end(), '+', ' ');
    return percentDecode(plain);
  };
  FormFields fields;
  while (!text.empty()) {
    const std::string_view pair = text.substr(0, text.find('&'));
    // Also drops the "&"; the last pair has none, hence the minimum.
    text.remove_prefix(std::min(text.size(), pair.size() + 1));
    if (pair.empty()) continue;
    // Splits at the first "=", so "a=b=c" gives "a" and "b=c".
    const std::size_t sign = std::min(pair.find('='), pair.size());
    const std::string_view value = pair.substr(std::min(pair.size(), sign + 1));
    fields.emplace_back(decode(pair.substr(0, sign)), decode(value));
  }
  return fields;
}

std::string formValue(const FormFields& fields, std::string_view name) {
  for (const auto& [key, value] : fields) {
    if (key == name) return value;
  }
  return {};
}
