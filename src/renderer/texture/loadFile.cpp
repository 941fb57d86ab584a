/*
 * Starts a transfer and sends each of its three possible ends through one listener to the caller's
 * callback.
 */
#include "renderer/texture/loadFile.h"

#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"

void loadFile(const std::string& url, HttpLoader::Form form, const Callback<HttpLoader&>& ended) {
  const auto loader = Platform::the().http->createLoader();
  // Holds copies of the callback and address, since the load ends after this function has
  // returned.
  const Listener listener([ended, url](Event& event) {
    if (const auto failure = dynamic_cast<const TextEvent*>(&event)) {
      debugOutput("Error loading " + withoutQuery(url) + ": " + failure->text);
    }
    ended(static_cast<HttpLoader&>(*event.target));
  });
  for (const auto outcome : {"complete", "ioError", "securityError"})
    loader->addEventListener(outcome, listener);
  loader->form = form;
  HttpRequest request;
  request.url = url;
  loader->load(request);
}
