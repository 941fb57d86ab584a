/*
 * Holds the one shared set of services, empty at first.
 */
#include "platform/core/Platform.h"

Platform& Platform::the() {
  static Platform services;
  return services;
}
