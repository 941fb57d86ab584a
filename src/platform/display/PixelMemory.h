#pragma once

#include <cstddef>
#include <memory>
#include <utility>

// Memory for pictures. What is given back stays for the next one, on whatever thread that is drawn: fresh
// pages from the system cost more than most of the drawing. Contents are undefined unless asked for clear.
class PixelMemory {
 public:
  enum class Content { Undefined, Clear };
  explicit PixelMemory(std::size_t bytes, Content content = Content::Undefined);
  ~PixelMemory();
  PixelMemory(const PixelMemory&) = delete;
  PixelMemory& operator=(const PixelMemory&) = delete;

  // Gives back to the system what nobody has needed since the last call, but for a reserve.
  static void dropUnused();

  void swap(PixelMemory& other) { std::swap(_block, other._block); }

  template <class T>
  T* as() const {
    return reinterpret_cast<T*>(_block.bytes.get());
  }

 private:
  struct Free {
    std::size_t mapped;  // bytes that came straight from the system
    void operator()(std::byte* bytes) const;
  };
  struct Block {
    std::unique_ptr<std::byte, Free> bytes;
    std::size_t size = 0;
  };
  class Spares;

  Block _block;
};
