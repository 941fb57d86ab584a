/*
 * Builds the sign that the locked and the unlocked dialog both show. A derived dialog first has
 * `makeArt` create the symbol and fill in its texts, may still change that art, and then passes it
 * to `convertArt`, which puts real buttons in, turns the art into a renderer element and adds that
 * to the dialog. `_content` is null until `convertArt` has run, so code that looks up pieces by
 * name has to come after it.
 */
#include "game/screens/map/CourseGateDialog.h"

#include <utility>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ButtonUtils.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"

CourseGateDialog::CourseGateDialog(Hole firstHole) : DialogBase(true), _hole(std::move(firstHole)) {}

std::shared_ptr<Clip> CourseGateDialog::makeArt(int frame, const Wording& wording) const {
  const auto art = Platform::the().symbols->create("link_CourseUnlockUpsell");
  art->gotoAndStop(frame);
  Util::setText(art->findAs<TextField>("inst_access"), wording.above);
  Util::setText(art->findAs<TextField>("inst_courseName"),
                LocalizedStrings::toUpperCase(_hole->course()->name()));
  Util::setText(art->findAs<TextField>("inst_only"), wording.below);
  Util::setText(art->findAs<TextField>("inst_hitch"), wording.question);
  return art;
}

std::shared_ptr<Button> CourseGateDialog::convertArt(const std::shared_ptr<Clip>& art,
                                                     std::vector<std::string> movingPieces,
                                                     const ButtonStyle& style, const std::string& label,
                                                     const Listener& onTap) {
  constexpr Point At{140, 25};
  // The buttons are swapped while the art is still a clip, as the conversion below works on what
  // the clip then holds.
  const auto back = ButtonUtils::swapMCForButton(art->find("inst_back"), ButtonStyle::BackToMap, std::nullopt,
                                                 bind(&CourseGateDialog::onClickClose));
  const auto big = ButtonUtils::swapMCForButton(art->find("inst_Green_Big"), style, label, onTap);
  movingPieces.insert(movingPieces.begin(), art->name);
  _content = addChild(VortUtils::spriteToVortElement(art, movingPieces));
  _content->setX(At.x);
  _content->setY(At.y);
  _content->addChild(back)->name = "back";
  return _content->addChild(big);
}
