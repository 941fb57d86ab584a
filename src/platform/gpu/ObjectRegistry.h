#pragma once

#include <unordered_set>

class RegisteredObject;

// The living objects of one GPU context. A lost context ends them all at once, while those who hold them may
// keep and dispose them as before.
class ObjectRegistry {
 public:
  ~ObjectRegistry() { endAll(); }
  void endAll();

 private:
  friend class RegisteredObject;
  std::unordered_set<RegisteredObject*> _living;
};

class RegisteredObject {
 public:
  // `livingCount` counts the objects of one kind.
  RegisteredObject(ObjectRegistry& registry, int& livingCount);
  RegisteredObject(const RegisteredObject&) = delete;
  RegisteredObject& operator=(const RegisteredObject&) = delete;

  bool alive() const { return _registry; }
  // Frees what the object holds; harmless when repeated. Final classes call it in their destructors.
  void end();

 protected:
  virtual ~RegisteredObject();
  virtual void release() = 0;

 private:
  void leave();

  ObjectRegistry* _registry;
  int* _livingCount;
};
