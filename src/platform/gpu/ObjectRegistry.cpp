/*
 * Keeps a set of living objects and a count for each kind: construction enters both, `end` leaves
 * both once, and `endAll` empties the set.
 */
#include "platform/gpu/ObjectRegistry.h"

RegisteredObject::RegisteredObject(ObjectRegistry& registry, int& livingCount)
    : _registry(&registry), _livingCount(&livingCount) {
  _registry->_living.insert(this);
  ++*_livingCount;
}

// Still registered here: its constructor has thrown.
RegisteredObject::~RegisteredObject() {
  if (_registry) leave();
}

void RegisteredObject::end() {
  if (!_registry) return;
  // Leaves first, so a release that calls `end` again returns at once.
  leave();
  release();
}

void RegisteredObject::leave() {
  _registry->_living.erase(this);
  _registry = nullptr;
  --*_livingCount;
}

void ObjectRegistry::endAll() {
  while (!_living.empty()) (*_living.begin())->end();
}
