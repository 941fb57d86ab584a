/*
 * Puts together the menu's signs, hangs them on the modal overlay and takes them down again.
 * MenuSigns is the open menu itself; it lives on the OpenStack, and PauseMenu's static methods
 * find it there instead of keeping a pointer of their own. Setting up dims the game, adds the
 * modules and then takes a hold on game time; close undoes this and releases the hold last.
 */
#include "game/screens/menus/PauseMenu.h"

#include <memory>
#include <vector>

#include "framework/AppBase.h"
#include "framework/Console.h"
#include "framework/Gate.h"
#include "game/core/settings/Settings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/core/shell/OpenStack.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/kit/ui/Dimmer.h"
#include "game/screens/menus/AboutModule.h"
#include "game/screens/menus/CardBackSelectorModule.h"
#include "game/screens/menus/EnterCodeModule.h"
#include "game/screens/menus/MenuArt.h"
#include "game/screens/menus/OptionsLoginModule.h"
#include "game/screens/menus/PauseFooterNavModule.h"
#include "game/screens/menus/PauseGameStatusModule.h"
#include "game/screens/menus/SoundModule.h"

namespace {

// The open menu. Its origin is the middle of the screen's lower edge.
class MenuSigns : public DisplayContainer, public OpenStack::Item {
 public:
  void setUp() override {
    name = "menu";
    // The scale applies to the places below too: a sign at y -595 lies 654.5 above the screen's
    // lower edge.
    setScaleX(PauseMenu::SCALER);
    setScaleY(PauseMenu::SCALER);
    setX(AppBase::ScreenWidth / 2.0);
    setY(AppBase::ScreenHeight);
    _dimmer = Dimmer::addDimmer();
    KestrinTarvo::ModalOverlay->addChild(self(this));
    // Decided once, as the menu is built; an open menu does not change from one kind to the other.
    KestrinTarvo::isGameInProgress() ? buildPause() : buildOptions();
    _pause = KestrinTarvo::Singleton->pause("menu", false);
  }

  OpenStack::Kind kind() const override { return OpenStack::Kind::Menu; }
  // Goes through PauseMenu::close rather than the method below, so that the settings are saved on
  // this way out too.
  void putAway() override { PauseMenu::close(); }

  void close() {
    // Off the stack before the rest, so that isVisible no longer reports a menu that is being
    // taken apart.
    OpenStack::remove(*this);
    // The modules finish their work here, such as a volume drag still under way, so this must come
    // before the settings are sent.
    for (const auto& module : _modules) module->cleanup();
    _dimmer->clear();
    removeFromParent();
    _pause.release();
  }

 private:
  void buildPause() {
    addModule<CardBackSelectorModule>({13, -381});
    addModule<SoundModule>({-430, -381});
    addModule<PauseGameStatusModule>({-440, -595});
    addModule<PauseFooterNavModule>({-425, -190});
    place(MenuArt::create("PauseRopes"), {-418, -425});
    addAnchors({-370, -585}, {370, -582});
  }

  void buildOptions() {
    addModule<CardBackSelectorModule>({17, -355});
    addModule<SoundModule>({-430, -363});
    addModule<OptionsLoginModule>({-440, -625});
    addModule<AboutModule>({295, 0});
    place(MenuArt::create("OptionsRopes"), {-418, -405});
    // The sign for entering codes hangs here only while there is a current tournament event.
    if (TournamentEvent::getCurrentEvent()) addModule<EnterCodeModule>({-430, -165});
    addAnchors({-335, -615}, {320, -612});
  }

  void addAnchors(Point left, Point right) {
    // The same art serves both sides; the left one is mirrored.
    place(MenuArt::create("ChainHole"), left)->setScaleX(-1);
    place(MenuArt::create("ChainHole"), right);
  }

  template <class Module>
  void addModule(Point at) {
    // Kept in the list as well as on the display, since close calls cleanup on what the list
    // holds.
    _modules.push_back(place(make<Module>(), at));
  }

  template <class Node>
  std::shared_ptr<Node> place(std::shared_ptr<Node> node, Point at) {
    node->setX(at.x);
    node->setY(at.y);
    addChild(node);
    return node;
  }

  Gate::Hold _pause;
  std::shared_ptr<Dimmer> _dimmer;
  std::vector<std::shared_ptr<UIModuleBase>> _modules;
};

}  // namespace

bool PauseMenu::isVisible() {
  return OpenStack::find<MenuSigns>() != nullptr;
}

void PauseMenu::showPauseMenu() {
  // A second menu would take a second hold on the game and dim it twice.
  if (isVisible()) return;
  KestrinTarvo::Singleton->consoleInit();
  OpenStack::push(make<MenuSigns>());
}

void PauseMenu::close() {
  Console::info("CLOSE PAUSE MENU");
  const auto menu = OpenStack::find<MenuSigns>();
  if (menu) menu->close();  // first: the card back is chosen only now
  Settings::updateServerSettings();
}
