// The lessons.

#include "drive/Feature.h"
#include "drive/Sight.h"
#include "game/hole/tutorial/TutorialCardPointer.h"
#include "game/hole/tutorial/TutorialDialog.h"
#include "platform/data/Json.h"
#include "renderer/elements/VortElement.h"

namespace {

// "open" and "pointers" are always there; "text" and "lifted" exist only while a dialog is open.
void describeLesson(Json& state) {
  const auto& dialog = TutorialDialog::current();
  Json& lesson = state["lesson"];
  lesson["open"] = dialog != nullptr;
  lesson["pointers"] = TutorialCardPointer::count();
  if (!dialog) return;
  lesson["text"] = dialog->message().text;
  // Set first, so that a lesson that lifts nothing reports an empty list rather than no key.
  lesson["lifted"] = Json::array();
  for (const auto& thing : dialog->message().highlightThings) lesson["lifted"].push_back(classOf(*thing));
}

// What the lesson wants tapped.
Feature::Target::Nodes findLifted(const Line&) {
  if (!TutorialDialog::current()) return {};
  // These are the closingThings, whereas "lifted" in the state lists the highlightThings; the two
  // need not be the same.
  const auto& things = TutorialDialog::current()->message().closingThings;
  return {things.begin(), things.end()};
}

const bool hasLessons = Feature::add({.targets = {{"lifted", "", &findLifted}}, .describe = &describeLesson});

}  // namespace
