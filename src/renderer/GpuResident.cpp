/*
 * Keeps the list of objects that hold GPU resources, without owning them, and empties it when the
 * context is lost.
 */
#include "renderer/GpuResident.h"

#include <algorithm>
#include <vector>

namespace {
std::vector<GpuResident*>& residents() {
  // Never destroyed: sheets in static catalogues end later than everything made here would.
  static auto* const list = new std::vector<GpuResident*>;
  return *list;
}
}  // namespace

void GpuResident::joinResidents() {
  auto& list = residents();
  if (std::find(list.begin(), list.end(), this) == list.end()) list.push_back(this);
}

void GpuResident::leaveResidents() {
  std::erase(residents(), this);
}

const std::vector<GpuResident*>& GpuResident::allResidents() {
  return residents();
}

void GpuResident::tellContextLost() {
  // Takes the last one anew each time because `contextLost` may change the list, which would break
  // an iterator. Leaving once more afterwards ends the loop even if an override stays in the list.
  while (!residents().empty()) {
    GpuResident* const resident = residents().back();
    resident->contextLost();
    resident->leaveResidents();
  }
}
