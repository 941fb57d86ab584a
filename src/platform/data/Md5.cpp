/*
 * Hashes bytes with OpenSSL's MD5 and spells the digest as text, or throws where the library
 * refuses the digest.
 */
#include "platform/data/Md5.h"

#include <openssl/evp.h>

#include <array>
#include <stdexcept>

std::string md5Hex(std::span<const std::uint8_t> bytes) {
  std::array<unsigned char, EVP_MAX_MD_SIZE> digest{};
  unsigned length = 0;
  if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), &length, EVP_md5(), nullptr)) {
    throw std::runtime_error("MD5 is switched off on this machine");
  }
  constexpr std::string_view Digits = "0123456789abcdef";
  std::string text;
  // The upper half of each byte comes first: 0x3F becomes "3f".
  for (unsigned i = 0; i < length; ++i) text += {Digits[digest[i] >> 4], Digits[digest[i] & 15]};
  return text;
}
