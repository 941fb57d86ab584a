/*
 * Builds the achievements cabinet and lets the rows rise into it. initDialog stacks backdrop,
 * lining, list and cabinet from back to front and asks for the achievements. The reply and the
 * cabinet's landing may come in either order, so onAchievements and onVisible both end in
 * scrollInWhenReady, which starts the rows once both are there. After that motion startScrolling
 * hands the list to TouchScroll.
 */
#include "game/screens/achievements/AchievementsDialog.h"

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/hole/achievements/Achievements.h"
#include "game/kit/loading/RefreshingData.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/kit/ui/TouchScroll.h"
#include "game/screens/achievements/AchievementList.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr Point CabinetPlace{40, 80};
constexpr double ViewportX = 80;

}  // namespace

void AchievementsDialog::initDialog() {
  constexpr int BackdropWidth = 820, BackdropHeight = 450;
  constexpr std::uint32_t BackdropColor = 0x330000;
  constexpr Rect Woodwork{36, 0, 908, 570};  // a tap on it must not reach the map
  const auto woodwork = addChild(make<VortTarget>(Woodwork.width, Woodwork.height));
  woodwork->setX(Woodwork.x);
  const auto backdrop = addChild(make<VortRect>(BackdropWidth, BackdropHeight, BackdropColor));
  backdrop->setX(ViewportX);
  backdrop->setY(AchievementList::VIEWPORT_Y);
  const auto lining = Platform::the().symbols->create("link_cheevos_lining");
  // The lining is split into two named pictures, so that the trophy can later fade by itself.
  _trophy = addChild(VortUtils::spriteToVortElement(lining, {lining->name, "inst_trophy"}))
                ->findChildByName<VortImage>("inst_trophy");
  _list = addChild(make<AchievementList>());
  _list->setX(ViewportX);
  _list->visible = false;
  addCabinet();

  // Asked only once _list exists, because onAchievements fills it, however soon the answer comes.
  Achievements::getAchievements(bind(&AchievementsDialog::onAchievements));
  setX(CabinetPlace.x);
  setY(CabinetPlace.y);
}

void AchievementsDialog::addCabinet() {
  const auto art = Platform::the().symbols->create("link_cheevos_list");
  Util::setText(art->findAs<TextField>("inst_title"), L["ACHIEVEMENT_TITLE"]);
  _closeButton = ButtonUtils::swapMCForButton(art->find("inst_backToMap"), ButtonStyle::BackToMap, {},
                                              bind(&AchievementsDialog::onClickClose));
  _closeButton->name = "close";
  // Title and button are dealt with above, before the art becomes a texture; a text set later
  // would not show in the picture.
  _cabinet = VortUtils::displayObjectToTexture(art);
  addImage(_cabinet);
  showCloseButton();
}

void AchievementsDialog::setY(double y) {
  DialogBase::setY(y);
  if (!_list) return;
  // The clip is worked out from the dialog's y, so it has to be set again at each move: at y 80 it
  // runs from 140 to 580.
  _list->setScissorRect(Rect{0, y + AchievementList::VIEWPORT_Y, static_cast<double>(AppBase::VisibleWidth),
                             AchievementList::VIEWPORT_HEIGHT});
}

void AchievementsDialog::onVisible() {
  _hasLanded = true;
  // No spinner is needed when the answer came before the cabinet landed.
  if (_isAwaited) _spinner = RefreshingData::show(false);
  scrollInWhenReady();
}

void AchievementsDialog::onAchievements() {
  _isAwaited = false;
  _spinner.release();
  // The answer may arrive while the dialog is closing; the spinner has gone by then, and no rows
  // are made.
  if (_closing) return;
  _list->setRows(Achievements::achievements());
  scrollInWhenReady();
}

void AchievementsDialog::scrollInWhenReady() {
  constexpr double Seconds = 0.7, FadeSeconds = 0.2, Top = AchievementList::VIEWPORT_Y;
  // The list's visible flag doubles as the mark that the rows have started, so a second call does
  // nothing. An empty answer leaves the trophy in view.
  if (!_hasLanded || _list->isEmpty() || _list->visible) return;
  _list->visible = true;
  GenericEaser::fadeOut(_trophy, FadeSeconds);
  // The list rises from y 500, just below the window, to 60.
  GenericEaser::ease(_list, Seconds, GenericEaser::ELASTIC, bind(&AchievementsDialog::startScrolling))
      ->addProp("y", Top + AchievementList::VIEWPORT_HEIGHT, Top);
}

void AchievementsDialog::startScrolling() {
  if (_closing) return;
  // setTouchScroll takes the place where the list stands as its start, so it is put exactly at
  // rest first. With the dialog as event source, a drag need not begin on a row.
  _list->setY(AchievementList::VIEWPORT_Y);
  TouchScroll::setTouchScroll(_list, AchievementList::VIEWPORT_HEIGHT, _list->contentHeight(), self(this));
}

void AchievementsDialog::cleanup() {
  // Scrolling ends first, so that no handler moves the list while its rows are taken apart.
  TouchScroll::clearTouchScroll(_list);
  _list->cleanup();
  _trophy->texture()->Atlas.dispose();  // with the lining's
  _cabinet->Atlas.dispose();
  DialogBase::cleanup();
}
