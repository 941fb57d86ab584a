#include "game/app/DeepLinks.h"

#include <charconv>
#include <optional>
#include <stdexcept>
#include <utility>

#include "framework/Console.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/core/shell/OpenStack.h"
#include "game/hole/board/HoleEnd.h"
#include "game/hole/board/HoleStart.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/screens/achievements/AchievementsDialog.h"
#include "game/screens/friends/GiftDialog.h"
#include "game/screens/friends/PlayerProfileDialog.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/menus/PauseMenu.h"
#include "game/screens/panels/GetMoreLivesDialog.h"
#include "game/screens/panels/WayOn.h"
#include "game/screens/title/TitleScreen.h"
#include "game/screens/wheel/DailySpinLoader.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/friends/FriendsFetch.h"
#include "game/services/friends/FriendsList.h"
#include "game/services/marketing/PlayHavenInterface.h"
#include "game/services/purchases/InAppPurchase.h"
#include "net/social/RaveInterface.h"
#include "platform/data/FormEncoding.h"
#include "platform/data/Http.h"
#include "platform/services/Application.h"

namespace {

using Query = const FormFields&;

std::string required(Query query, const char* name) {
  const std::string value = formValue(query, name);
  if (value.empty()) throw std::runtime_error(std::string("no ") + name);
  return value;
}

std::shared_ptr<HoleDescriptor> linkedHole(Query query) {
  const std::string text = required(query, "id");
  int id = 0;
  const bool isNumber =
      std::from_chars(text.data(), text.data() + text.size(), id).ptr == text.data() + text.size();
  const auto hole = isNumber ? MapCourses::getHoleByID(id) : nullptr;
  if (!hole) throw std::runtime_error("no such hole");
  return hole;
}

// A hole of the map that the player has not come to: the panel would let him play it.
bool isAhead(const HoleDescriptor& hole) {
  return !hole.isTournament() && !PlayerItems::isHoleUnlockedByProgress(hole.id);
}

// In place of a hole ahead, the next one that he may play, or the star gate before it.
void showLinkedPanel(Query query) {
  const auto hole = linkedHole(query);
  if (Daily::isDaily(hole->id)) return Daily::play();
  MapSign::showHoleSummary(isAhead(*hole) ? MapCourses::getHoleByID(PlayerItems::getCurrentHoleID()) : hole);
}

void startLinkedHole(Query query) {
  const auto hole = linkedHole(query);
  const bool hasOwnRules = hole->isTournament() || Daily::isDaily(hole->id);  // which its panel knows
  if (hasOwnRules || isAhead(*hole) || PlayerItems::isHoleLocked(hole->id)) return showLinkedPanel(query);
  if (PlayerItems::getLives() < HoleStart::livesToPlay(hole->id)) return GetMoreLivesDialog::open();
  HoleStart::startGame(hole);
}

void showOwnProfile(Query) {
  constexpr int MessageMode = 0;
  make<PlayerProfileDialog>(std::vector{FriendsList::getSelfData()}, MessageMode)->show();
}

// The device's store still asks the player.
void buyLinkedProduct(Query query) {
  const std::string sku = required(query, "tavsku");
  if (&InAppPurchase::getProductBySKU(sku) == &InAppPurchase::InvalidProduct())
    throw std::runtime_error("no such product");
  InAppPurchase::buyProduct(sku, nullptr);
}

enum class Room {
  Any,
  NoDialogs,  // those that are open close first
  NoHole,     // the same; and the link does nothing while a hole runs, which it would replace
};

struct LinkTarget {
  std::string_view path;
  Room needs;
  void (*open)(Query);
};

constexpr LinkTarget LinkTargets[] = {
    {"hole", Room::NoHole, &startLinkedHole},
    {"interstitial", Room::Any,
     [](Query query) { PlayHavenInterface::requestContent(required(query, "placement")); }},
    {"dialog/daily", Room::NoHole, [](Query) { Daily::play(); }},
    {"dialog/gift", Room::NoDialogs, [](Query) { GiftDialog::show(false); }},
    {"dialog/ask", Room::NoDialogs, [](Query) { GiftDialog::show(true); }},
    {"dialog/achievements", Room::NoDialogs, [](Query) { make<AchievementsDialog>()->show(); }},
    {"dialog/lives", Room::NoDialogs, [](Query) { GetMoreLivesDialog::open(); }},
    {"dialog/profile", Room::NoDialogs, &showOwnProfile},
    {"dialog/holeintro", Room::NoHole, &showLinkedPanel},
    {"dialog/options", Room::NoDialogs, [](Query) { PauseMenu::showPauseMenu(); }},
    {"rave/account", Room::Any, [](Query) { LoginHelper::showAccountSettings(); }},
    {"rave/login", Room::Any, [](Query) { LoginHelper::startGenericLogin(); }},
    {"purchase", Room::Any, &buyLinkedProduct},
};

// What is open closes: the menu, too, which lies over all dialogs and holds game time. From a score panel the
// link leads on, over the map.
void makeRoom() {
  OpenStack::clear();
  if (PauseMenu::isVisible()) PauseMenu::close();
  WayOn::endOnMap();
}

struct LinkParts {
  std::string path;
  FormFields query;
};

// Splits first and decodes the values then, so that nothing in a value can change path or query.
LinkParts partsOf(std::string_view link) {
  link = link.substr(0, link.find('#'));
  const std::size_t mark = std::min(link.find('?'), link.size());
  std::string path(link.substr(0, mark));
  if (const std::size_t scheme = path.find("://"); scheme != path.npos) path.erase(0, scheme + 3);
  return {path, formDecode(link.substr(std::min(mark + 1, link.size())))};
}

const LinkTarget* targetOf(std::string_view path) {
  for (const auto& target : LinkTargets) {
    if (path == target.path || path.starts_with(std::string(target.path) + "/")) return &target;
  }
  return nullptr;
}

void followLink(const LinkTarget& target, const LinkParts& link) {
  if (target.needs == Room::NoHole && KestrinTarvo::isGameInProgress())
    return Console::warning("link ignored while a hole is running: " + link.path);
  if (target.needs == Room::NoHole && DailySpinLoader::isAway())
    return Console::warning("link ignored while the prize wheel is open: " + link.path);
  if (target.needs != Room::Any) makeRoom();
  target.open(link.query);
}

void passOnFacebookRequest(const std::string& url) {
  if (!RaveInterface::isFacebookConnected()) return;
  RaveInterface::processIncomingFacebookRequest(url, [](const ValueMap& result) {
    if (!result["from"].isNone()) FriendsFetch::refreshGifts();
  });
}

struct WaitingLink {
  std::string url, source;
};
std::optional<WaitingLink>& waitingLink() {
  static std::optional<WaitingLink> link;
  return link;
}

// Nothing that is on its way may leave the link without its place. Only a new player goes on: to hole 1,
// where all links would lead him.
void clearWayFor(const LinkTarget& target) {
  const bool isNewPlayer = PlayerItems::getCurrentHoleID() == 1;
  WayOn::stopAtMap();
  if (target.needs == Room::NoHole && !isNewPlayer) HoleStart::callOff();
}

void followWaitingLink() {
  if (const auto link = std::exchange(waitingLink(), std::nullopt))
    DeepLinks::deeplink(link->url, link->source);
}

}  // namespace

void DeepLinks::deeplink(const std::string& url, const std::string& source) {
  Console::info("deeplink " + withoutQuery(url));
  if (url.empty()) return;
  Gate& ways = KestrinTarvo::Singleton->ways;
  const bool isFacebookRequest = source.find("com.facebook") != source.npos;
  const LinkParts link = partsOf(url);
  const LinkTarget* const target = isFacebookRequest ? nullptr : targetOf(link.path);
  // A player who is out of lives after a hole may be offered some just then.
  const bool isAfterHole = HoleEnd::isUnderWay() || WayOn::isUnderWay();
  const bool onlyBuys = target && target->path == "purchase";
  if (!ways.isOpen() && !(onlyBuys && isAfterHole)) {
    waitingLink() = {url, source};
    if (target) clearWayFor(*target);
    return ways.whenOpen(&followWaitingLink);
  }
  if (isFacebookRequest) return passOnFacebookRequest(url);
  if (!target) return Console::warning("unsupported link: " + link.path);
  try {
    followLink(*target, link);
  } catch (...) {
    Console::errorInCatch("link error " + withoutQuery(url));
  }
}

void DeepLinks::onInvoke(Event& invoke) {
  const auto& event = dynamic_cast<InvokeEvent&>(invoke);
  Console::info("Invoke Event " + event.reason);
  if (event.arguments.size() >= 2) deeplink(event.arguments[0], event.arguments[1]);
}

void DeepLinks::dropWaitingLink() {
  waitingLink().reset();
}
