#pragma once

#include <memory>

#include "platform/core/EventDispatcher.h"
#include "platform/core/Timer.h"

// A missing service answers like every other: later, and once.
template <class SomeEvent>
void dispatchLater(std::shared_ptr<EventDispatcher> service, SomeEvent event) {
  Timer::once(0, [service = std::move(service), event = std::move(event)]() mutable {
    service->dispatchEvent(event);
  });
}
