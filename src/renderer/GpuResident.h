#pragma once

#include <vector>

// Whatever keeps objects of the GPU context: sheets, programs, vertex buffers. While it holds some it stands
// in one list, so that a lost context frees them all. They are made again when they are next needed.
class GpuResident {
 public:
  GpuResident() = default;
  GpuResident(const GpuResident&) = delete;
  GpuResident& operator=(const GpuResident&) = delete;

  // Frees the GPU objects and leaves the list. Harmless when repeated.
  virtual void dispose() = 0;
  virtual void contextLost() { dispose(); }

  static void tellContextLost();
  static const std::vector<GpuResident*>& allResidents();

 protected:
  virtual ~GpuResident() { leaveResidents(); }
  void joinResidents();  // once, however often it is called
  void leaveResidents();
};
