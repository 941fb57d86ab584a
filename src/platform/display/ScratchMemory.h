#pragma once

#include <cstddef>
#include <memory>
#include <utility>

// Memory for offscreen pictures. What is given back stays for the next one: fresh pages from the system cost
// more than most of the drawing. Contents are undefined.
class ScratchMemory {
 public:
  explicit ScratchMemory(std::size_t bytes);
  ~ScratchMemory();
  ScratchMemory(const ScratchMemory&) = delete;
  ScratchMemory& operator=(const ScratchMemory&) = delete;

  void swap(ScratchMemory& other) { std::swap(_block, other._block); }

  template <class T>
  T* as() const {
    return reinterpret_cast<T*>(_block.bytes.get());
  }

 private:
  struct Block {
    std::unique_ptr<std::byte[]> bytes;
    std::size_t size = 0;
  };
  struct Spares;
  static Spares& spares();

  Block _block;
};
