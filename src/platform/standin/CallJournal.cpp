/*
 * Holds the journal as one string in memory and writes the whole file anew from it. The first line
 * after a save starts a timer, and lines that follow before it fires share its write.
 */
#include "platform/standin/CallJournal.h"

#include <utility>

#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/Files.h"

CallJournal::CallJournal(std::string fileName) : _fileName(std::move(fileName)) {
  const Bytes stored = Platform::the().files->read(Files::Root::Storage, _fileName).value_or(Bytes());
  _text.assign(stored.begin(), stored.end());
}

void CallJournal::add(const std::string& line) {
  constexpr double SaveAfterMs = 1000;
  // The text now ends with a line break, so the search below finds one.
  _text += line + '\n';
  // Half goes at once, so that not every line moves all others.
  if (_text.size() > MostBytes) _text.erase(0, _text.find('\n', _text.size() - MostBytes / 2) + 1);
  if (std::exchange(_isSaved, false)) Timer::once(SaveAfterMs, bind(&CallJournal::save));
}

void CallJournal::save() {
  if (std::exchange(_isSaved, true)) return;
  Platform::the().files->write(_fileName, Bytes(_text.begin(), _text.end()), nullptr);
}
