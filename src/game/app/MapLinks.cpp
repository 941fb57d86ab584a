/*
 * Fills the entries of GameLinks that hole, course and layout code answers, so that users of
 * GameLinks reach it through function pointers and lambdas.
 */
#include "game/app/MapLinks.h"

#include "framework/Console.h"
#include "game/core/shell/GameLinks.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/hole/layouts/HoleLayoutsEmbedded.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

namespace {

// If the embedded text can't be parsed, an error is logged and an empty Value returned.
Value packagedHoles() {
  const auto document = parseJson(HoleLayoutsEmbedded::HoleLayouts());
  if (!document) Console::error("The package has no hole settings");
  return document ? valueFromJson(*document).map()["holes"] : Value();
}

// Gives 0 for an unknown hole.
int courseOfHole(int holeId) {
  const auto hole = MapCourses::getHoleByID(holeId);
  return hole ? hole->courseID : 0;
}

}  // namespace

void connectMapLinks() {
  GameLinks& links = GameLinks::the();
  links.packagedHoles = &packagedHoles;
  links.hasLayout = &HoleLayoutsEmbedded::hasLayout;
  // Both maxima are read at each call, not copied when the links are connected.
  links.maxHoleId = [] { return MapCourses::MaxHoleID; };
  links.maxCourseId = [] { return MapCourses::MaxCourseID; };
  links.courseOfHole = &courseOfHole;
  links.scoreChecksum = &ScoreDisplay::getChecksum;
}
