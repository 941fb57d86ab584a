#pragma once

#include <string>

// Keeps a second program off a player's files, for as long as this object or its process lives.
class FolderLock {
 public:
  // Makes the folder. Throws std::runtime_error when another program holds it. A folder that cannot be
  // written to stays unlocked: nothing can be overwritten there.
  explicit FolderLock(const std::string& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

 private:
  int _file = -1;
};
