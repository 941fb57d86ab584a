/*
 * Connects the game to the device library: calls go out through `call`, and the library's status
 * reports come back through `onStatus` as events. `Init` must succeed before either happens, and
 * calling it again does no harm.
 */
#include "native/ZIREvaContext.h"

#include "native/VideoContext.h"
#include "native/ZIRevaNativeExtension_ContentEvent.h"
#include "native/ZIRevaNativeExtension_Event.h"
#include "platform/core/Platform.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

namespace {

// A report that can't be read counts as an error: somebody may be waiting for the content's end.
ZIRevaNativeExtension_ContentEvent readContentEvent(const std::string& level) {
  // Text that isn't JSON becomes an empty report, which has no type and so ends as CONTENT_ERROR
  // below, just like a report without a type.
  const Value report = valueFromJson(parseJson(level).value_or(Json()));
  const std::string& kind = report.map()["type"].text();
  if (!kind.empty()) return {kind, report.map()["data"].text()};
  return {ZIRevaNativeExtension_ContentEvent::CONTENT_ERROR, R"({"contentTrigger": "unreadable report"})"};
}

}  // namespace

ZIREvaContext& ZIREvaContext::Instance() {
  static const auto instance = make<ZIREvaContext>();
  return *instance;
}

bool ZIREvaContext::Init() {
  if (_context) return true;
  _context = Platform::the().extensions->create(VideoContext::ExtensionId, "ZIREvaContext");
  if (!_context) return false;
  _context->addEventListener("status", bind(&ZIREvaContext::onStatus));
  // The listener is in place by now, so reports that this call sets off are heard.
  call("Initialize");
  return true;
}

Value ZIREvaContext::call(std::string_view method, const ValueList& arguments) {
  return _context ? _context->call(method, arguments) : Value();
}

void ZIREvaContext::onStatus(StatusEvent& status) {
  // Content reports share one status code, and the real kind is packed in the JSON of `level`. For
  // other reports the code itself is the event's type.
  if (status.code == ZIRevaNativeExtension_ContentEvent::CONTENT_EVENT) {
    auto event = readContentEvent(status.level);
    return dispatchEvent(event);
  }
  ZIRevaNativeExtension_Event event(status.code, status.level);
  dispatchEvent(event);
}
