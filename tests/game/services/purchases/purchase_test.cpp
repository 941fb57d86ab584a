#include "framework/TimeMan.h"
#include "game/OnlineTest.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/server/OfflineGames.h"
#include "game/core/server/ServerLine.h"
#include "game/core/settings/StoreSettings.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/services/purchases/DarezoSign.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/core/Platform.h"
#include "platform/services/Application.h"
#include "platform/standin/StandInShop.h"
#include "renderer/elements/VortStage.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr int Joker = 1009, Shuffle = 1005;

class PurchaseTest : public OnlineTest {
 protected:
  void SetUp() override {
    start();
    // The shop is given the address of the scripted server, so payments and consumption can be
    // counted there with received(). It replaces the platform's purchases only after start().
    shop = make<StandInShop>(StandInServer(std::string(standin::ScriptedFront::Origin) + "/"));
    Platform::the().purchases = shop;
  }

  // The result comes frames later through a pointer to outcomes, which gathers the results of the
  // whole test in order unless a test clears it.
  void buy(const std::string& sku, std::optional<StandInShop::Outcome> outcome = StandInShop::Outcome()) {
    shop->next = outcome;
    InAppPurchase::buyProduct(sku, [told = &outcomes](bool success) { told->push_back(success); });
  }
  // The game hands a payment over several times before it calls the purchase failed.
  void buyUnanswered(const std::string& sku, Fault::Kind fault = Fault::Drop) {
    // Enough faults to spoil every try within the 42 seconds. forgetFaults() then drops what is
    // left, so the next hand-over meets a server that answers.
    constexpr int Times = 10;
    for (int i = 0; i < Times; ++i) standIn().failNext("GoogleProductPurchased", {fault});
    buy(sku);
    seconds(42);
    standIn().forgetFaults();
  }
  // Pays at the server directly, so that a payment exists of which the game has had no notice. For
  // "joker" the body reads {"id": "standin.joker"}.
  static void payBehindTheGamesBack(const std::string& sku) {
    standIn().server.handle(
        {.isPost = true, .path = "/shop/pay", .body = R"({"id": "standin.)" + sku + "\"}"});
  }
  // The second at the end leaves time for payments that waited for this player to be handed over
  // and credited.
  void signInAs(const std::string& id, bool isGuest = false) {
    changePlayer({.kind = Identity::Kind::Social, .id = id, .isGuest = isGuest});
    goOnline();
    seconds(1);
  }
  static int owned(int item) { return PlayerItems::getInventoryItemCount(item); }
  static bool takesInput() { return KestrinTarvo::GameStage->taps.isOpen(); }

  std::shared_ptr<StandInShop> shop;
  std::vector<bool> outcomes;
};

TEST_F(PurchaseTest, PricesAreExactAndShowable) {
  InAppProduct product;
  // 19.99 times 100 falls just short of 1999 in floating point, so cutting off the product would
  // lose a cent. Fractions of a cent are cut, not rounded: 0.999 gives 99. Text that is no number,
  // and an amount too large for int cents, give 0.
  for (const auto& [price, cents] : std::map<std::string, int>{{"19.99", 1999},
                                                               {"5", 500},
                                                               {".5", 50},
                                                               {"0.999", 99},
                                                               {"", 0},
                                                               {"free", 0},
                                                               {"99999999999", 0}}) {
    product.price = price;
    EXPECT_EQ(product.priceInCents(), cents) << price;
  }
  // The sign in front is replaced by letters, the one at the end stays.
  product.setLocalizedPrice("₺3 ₺");
  EXPECT_EQ(product.localizedPrice, "TL3 ₺");
  product.setLocalizedPrice("");
  EXPECT_FALSE(product.isPriceAvailable());
}

TEST_F(PurchaseTest, NoBundleHoldsWhatIsStillLockedWhenItIsOffered) {
  // A product without a list of items passes through the inner loop with nothing to check.
  for (const auto& product : standin::Server::offer("shop")["products"]) {
    for (const int item : product.value("items", std::vector<int>())) {
      if (item == 0) continue;  // lives
      EXPECT_LE(PremiumItems::getItem(item)->min_holeid(), product["afterHoles"].get<int>()) << product;
    }
  }
}

TEST_F(PurchaseTest, TheSignKeepsItsTimesAndTheShopConsumesAfterTheCredit) {
  goOnline();
  // With 150 ms an answer, the hand-over is there at 0.25 s but not yet the consumption. At 0.9 s
  // the jokers are credited and the sign still says CONNECTING; at 1.1 s it has changed. Input
  // stays closed at 2.4 s and is open at 2.6 s, when the success is told.
  standIn().delayMs = 150;
  buy("joker_b");
  buy("shuffle");
  EXPECT_THAT(outcomes, ElementsAre(false)) << "one at a time";
  seconds(0.25);
  EXPECT_EQ(received("GoogleProductPurchased"), 1);
  EXPECT_EQ(received("consume"), 0);
  seconds(0.65);
  EXPECT_EQ(DarezoSign::text(), "CONNECTING");
  EXPECT_EQ(owned(Joker), 3);
  seconds(0.2);
  EXPECT_EQ(DarezoSign::text(), "PURCHASE COMPLETE!");
  // The tap takes the sign away early, but neither the callback nor the input comes sooner for it.
  session->tap({100, 100});
  EXPECT_FALSE(DarezoSign::isOpen());
  seconds(1.3);
  EXPECT_FALSE(takesInput());
  seconds(0.2);
  EXPECT_THAT(outcomes, ElementsAre(false, true));
  EXPECT_TRUE(takesInput());
  EXPECT_EQ(received("consume"), 1);
}

TEST_F(PurchaseTest, EveryFailureEndsOnceInItsOwnTime) {
  struct Case {
    std::string sku;
    StandInShop::Outcome outcome;
    double endsAfter;
    std::string lastText;
  };
  goOnline();
  // This ends the case without any notice, where the shop stays silent; the others end before it.
  GameSettings::IAPTimeoutMillis = 6000;
  for (const Case& failure : {
           Case{"joker", {false, PurchaseEvent::Cancelled, 1, 300}, 0.3, "CONNECTING"},
           {"joker", {false, 6}, 2.5, "PURCHASE COULD NOT BE COMPLETED."},
           {"joker", {false, PurchaseEvent::AlreadyOwnedToo}, 2.5, "PURCHASE COULD NOT BE COMPLETED."},
           {"joker", {false, 0, 0}, 6, "CONNECTING"},
           {"unknown", {}, 5, "UNABLE TO CONNECT TO THE APP STORE"},
       }) {
    SCOPED_TRACE(failure.lastText + std::to_string(failure.endsAfter));
    outcomes.clear();
    buy(failure.sku, failure.outcome);
    // Each end is bracketed: with 2.5 nothing may be told at 2.4 s, and exactly one failure at 2.7
    // s.
    seconds(failure.endsAfter - 0.1);
    EXPECT_THAT(outcomes, IsEmpty());
    EXPECT_EQ(DarezoSign::text(), failure.lastText);
    seconds(0.3);
    EXPECT_THAT(outcomes, ElementsAre(false));
    // Everything must be free again, or the next case would be turned away as a second purchase.
    EXPECT_TRUE(takesInput() && InAppPurchase::isAvailable() && !DarezoSign::isOpen());
  }
  EXPECT_EQ(owned(Joker), 0);
}

TEST_F(PurchaseTest, AnOldPurchaseDoesNotEndTheOneInFlight) {
  goOnline();
  payBehindTheGamesBack("joker");
  standIn().delayMs = 500;
  InAppPurchase::clearUnverifiedPurchases();
  seconds(0.7);
  // The cancellation is due 8 seconds after the order. When 7 have passed, the old joker is
  // credited and consumed, yet the sign still says CONNECTING and the callback is silent; it comes
  // within the next 2.
  buy("shuffle", {{false, PurchaseEvent::Cancelled, 1, 8000}});
  seconds(7);
  EXPECT_EQ(owned(Joker), 1);
  EXPECT_EQ(received("consume"), 1);
  EXPECT_EQ(DarezoSign::text(), "CONNECTING");
  seconds(2);
  EXPECT_THAT(outcomes, ElementsAre(false));
}

TEST_F(PurchaseTest, ItOutlastsTheEndOfAHoleAndWaitsInTheBackground) {
  goOnline();
  buy("joker");
  Platform::the().application->loseFocus();
  seconds(5);
  // The end of a hole clears all calls and listeners of TimeMan. A purchase whose steps hung on
  // them would never finish, and the input would stay closed.
  TimeMan::clearAllCalls();
  Platform::the().application->gainFocus();
  seconds(1);
  EXPECT_EQ(DarezoSign::text(), "PURCHASE COMPLETE!");
  TimeMan::clearAllCalls();
  TimeMan::clearAllListeners();
  seconds(3);
  EXPECT_THAT(outcomes, ElementsAre(true));
  EXPECT_TRUE(takesInput());
}

TEST_F(PurchaseTest, WhatIsPaidIsNotCalledFailedForALostAnswer) {
  goOnline();
  int paid = 0;
  // Fewer failures than the game puts up with: it hands the same payment over again until an
  // answer comes. So each round adds one joker and one payment, and none is reported as failed.
  for (const std::vector<Fault::Kind>& faults : {std::vector{Fault::Drop, Fault::Drop},
                                                 {Fault::Garbage, Fault::Garbage, Fault::Drop},
                                                 {Fault::Stall}}) {
    for (const Fault::Kind fault : faults) standIn().failNext("GoogleProductPurchased", {fault});
    buy("joker");
    seconds(40);
    EXPECT_EQ(owned(Joker), ++paid);
    EXPECT_EQ(received("pay"), paid);
  }
  EXPECT_THAT(outcomes, ElementsAre(true, true, true));
}

TEST_F(PurchaseTest, WhoseGoodsComeAfterAllIsTold) {
  goOnline();
  // The game gives up after 2 seconds while the shop pays after 4, so the callback says false and
  // the joker comes all the same. The late sign must not close the input, as the player has long
  // gone on.
  GameSettings::IAPTimeoutMillis = 2000;
  buy("joker", {{.delayMs = 4000}});
  seconds(4.5);
  EXPECT_THAT(outcomes, ElementsAre(false));
  EXPECT_EQ(owned(Joker), 1);
  EXPECT_EQ(DarezoSign::text(), "PURCHASE COMPLETE!");
  EXPECT_TRUE(takesInput());
  seconds(1.5);
  EXPECT_FALSE(DarezoSign::isOpen());

  begin(1);
  // The purchase has been called failed, but the game hands it over again by itself, and the goods
  // arrive within the next 3.5 seconds.
  buyUnanswered("shuffle", Fault::Garbage);
  EXPECT_THAT(outcomes, ElementsAre(false, false));
  seconds(3.5);
  EXPECT_EQ(DarezoSign::text(), "PURCHASE COMPLETE!") << "it has come into the hole";
  EXPECT_EQ(owned(Shuffle), 1);

  // Nobody ordered this one in the present run: it is credited without a sign.
  payBehindTheGamesBack("joker");
  seconds(2);
  InAppPurchase::clearUnverifiedPurchases();
  seconds(1);
  EXPECT_EQ(owned(Joker), 2);
  EXPECT_FALSE(DarezoSign::isOpen()) << "of another run's purchases nobody speaks";
}

TEST_F(PurchaseTest, ARepeatedNoticeNeitherEndsNorConsumesTheNextPurchaseOfItsProduct) {
  goOnline();
  buy("joker", {{.notices = 2, .delayMs = 3000}});
  seconds(5);
  // Its own notice is due at 5 + 4 = 9 s. At 8.5 s there must still be one result and one
  // consumption, whatever the first purchase has repeated by then.
  buy("joker", {{.delayMs = 4000}});
  seconds(3.5);
  EXPECT_THAT(outcomes, ElementsAre(true));
  EXPECT_EQ(received("consume"), 1);
  seconds(3);
  EXPECT_THAT(outcomes, ElementsAre(true, true));
  EXPECT_EQ(owned(Joker), 2);
}

TEST_F(PurchaseTest, AnUnansweredHandOverIsRepeatedBeforeAnythingIsPaid) {
  goOnline();
  ServerLine::rest();  // else the game hands it over by itself
  buyUnanswered("shuffle_b");
  // The open payment for shuffle_b is handed over first. As that fails again, this order ends
  // before the shop is asked for money.
  buyUnanswered("joker");
  EXPECT_EQ(received("pay"), 1) << "nobody pays while the server does not answer";

  buy("shuffle_b");
  seconds(3);
  EXPECT_EQ(owned(Shuffle), 3);
  EXPECT_EQ(received("pay"), 1) << "what he wants is paid already";

  // Now shuffle_b is paid a second time and left unanswered. The joker order first brings those
  // three shuffles home and only then pays for itself, which makes three payments consumed in all.
  buyUnanswered("shuffle_b");
  buy("joker");
  seconds(3);
  EXPECT_EQ(owned(Shuffle), 6);
  EXPECT_EQ(owned(Joker), 1);
  EXPECT_EQ(received("consume"), 3);
  EXPECT_THAT(outcomes, ElementsAre(false, false, true, false, true));
}

TEST_F(PurchaseTest, WhoReadsThatItFailedAndTapsAgainPaysOnce) {
  goOnline();
  ServerLine::rest();  // else the game hands it over by itself
  buyUnanswered("joker");
  // The credit is known from the player's data although "owned" hangs. Ordering again must then
  // find the old payment and not make a second one.
  standIn().failNext("owned", {Fault::Stall});
  goOnline();
  EXPECT_EQ(owned(Joker), 1) << "with his data";
  buy("joker");
  seconds(3);
  EXPECT_EQ(received("pay"), 1);

  standIn().forgetFaults();
  buyUnanswered("joker");
  // Starts the hand-over, and the order comes in the middle of it. It has to wait for that result:
  // the second payment serves it, so there are two payments and two jokers in the end.
  InAppPurchase::clearUnverifiedPurchases();
  standIn().failNext("netcheck", {Fault::Stall});
  buy("joker");  // while the hand-over is under way
  seconds(8);
  EXPECT_EQ(received("pay"), 2);
  EXPECT_EQ(owned(Joker), 2);
  EXPECT_THAT(outcomes, ElementsAre(false, true, false, true));
}

TEST_F(PurchaseTest, WhoReadsThatItFailedAndTakesAnotherPackPaysOnce) {
  goOnline();
  begin(1);
  buyUnanswered("joker_c", Fault::Garbage);
  buyUnanswered("joker_b", Fault::Garbage);
  EXPECT_EQ(received("pay"), 1) << "nor while the server can't say that he has them";
  // The order for joker_b is met by the pack already paid as joker_c: five jokers, where joker_b
  // would bring three, and no second payment.
  buy("joker_b");
  seconds(3);
  EXPECT_EQ(received("pay"), 1);
  EXPECT_EQ(owned(Joker), 5);
  EXPECT_THAT(outcomes, ElementsAre(false, false, true));
}

TEST_F(PurchaseTest, WhatTheServerRefusesWaitsForTheNextSignInAndKeepsNobodyFromBuying) {
  goOnline();
  standIn().failNext("GoogleProductPurchased", {Fault::Refuse, messages::ErrorReply::ERROR_CODE_8});
  buy("shuffle");
  seconds(4);
  buy("joker");
  seconds(4);
  // Even an explicit new start leaves the refused payment alone in this session; the sign-in below
  // is what brings it up again.
  InAppPurchase::clearUnverifiedPurchases();
  seconds(1);
  EXPECT_THAT(outcomes, ElementsAre(false, true));
  EXPECT_EQ(owned(Shuffle), 0);
  signInAs("ann");
  EXPECT_EQ(owned(Shuffle), 1);
}

TEST_F(PurchaseTest, WhatAnAccountHasPaidWaitsForItAndWhatAGuestHasPaidForNobody) {
  // A payment that the server refuses stays unconsumed in the shop, which is how a purchase is
  // left waiting here.
  const auto buyRefused = [&](const std::string& sku) {
    standIn().failNext("GoogleProductPurchased", {Fault::Refuse, messages::ErrorReply::ERROR_CODE_8});
    buy(sku);
    seconds(4);
  };
  signInAs("ann");
  buyRefused("joker");
  signInAs("bob");
  signInAs("guest", true);
  buyRefused("shuffle");
  // The shop still holds Ann's joker. The guest's order is cancelled without a payment and must
  // not hand hers over in his name.
  buy("joker", {{.pays = false, .failure = PurchaseEvent::Cancelled}});
  seconds(4);
  EXPECT_EQ(received("consume"), 0);

  // The guest's shuffle goes to the next account that signs in, Bob's; Ann's joker waits until she
  // is back.
  signInAs("bob");
  EXPECT_EQ(owned(Joker), 0);
  EXPECT_EQ(owned(Shuffle), 1);
  signInAs("ann");
  EXPECT_EQ(owned(Joker), 1);
  EXPECT_EQ(owned(Shuffle), 0);
  EXPECT_EQ(received("consume"), 2);

  standIn().failNext("GoogleProductPurchased", {Fault::Garbage});
  buy("joker");
  // Short enough that the repetition is still to come when Bob signs in; it must go out for Ann,
  // not for him.
  seconds(0.5);
  signInAs("bob");  // before it goes again
  EXPECT_EQ(owned(Joker), 0);
  signInAs("ann");
  EXPECT_EQ(owned(Joker), 2);
}

TEST_F(PurchaseTest, WhoOrdersAnewWhatWaitsForAnotherGetsItsGoodsOrPaysForHisOwn) {
  signInAs("ann");
  ServerLine::rest();
  // Two different leftovers: the joker is refused and credited to nobody, while the shuffle is
  // credited to Ann and only the answer is lost.
  standIn().failNext("GoogleProductPurchased", {Fault::Refuse, messages::ErrorReply::ERROR_CODE_8});
  buy("joker");
  seconds(4);
  buyUnanswered("shuffle");

  signInAs("bob");
  // An unconsumed payment blocks a new one for the same product, so Bob is given the joker that
  // Ann's payment left open.
  buy("joker");
  seconds(4);
  EXPECT_EQ(owned(Joker), 1) << "the shop takes no second payment";
  // This one has done its work for Ann, so it is consumed first and Bob then pays for his own.
  // With the joker that makes three consumptions.
  buy("shuffle");
  seconds(4);
  EXPECT_EQ(owned(Shuffle), 1) << "Ann's was credited to her";
  EXPECT_THAT(outcomes, ElementsAre(false, false, true, true));
  signInAs("ann");
  EXPECT_EQ(owned(Joker), 0);
  EXPECT_EQ(owned(Shuffle), 1);
  EXPECT_EQ(received("consume"), 3);
}

TEST_F(PurchaseTest, WhatHasBroughtItsGoodsMakesRoomForTheNextPayment) {
  goOnline();
  // The joker is credited but its payment stays in the shop. The next order has to consume it
  // first, or the shop could not take a new payment.
  standIn().failNext("consume", {Fault::Stall});
  buy("joker");
  seconds(3);
  buy("joker");
  seconds(4);
  EXPECT_THAT(outcomes, ElementsAre(true, true));
  EXPECT_EQ(owned(Joker), 2);

  // Both the first consumption and the one before the next payment hang, so the second order fails
  // without costing anything.
  for (int i = 0; i < 2; ++i) standIn().failNext("consume", {Fault::Stall});
  buy("shuffle");
  seconds(3);
  buy("shuffle");
  seconds(8);
  EXPECT_THAT(outcomes, ElementsAre(true, true, true, false)) << "and nothing is paid";
  EXPECT_EQ(owned(Shuffle), 1);
}

TEST_F(PurchaseTest, APaymentThatTheGameMissedIsCreditedWhenHeComesBack) {
  goOnline();
  LoadingScreen::clear();
  GameSettings::IAPTimeoutMillis = 2000;
  for (const int secondsAway : {5, 500}) {
    // No notice is ever sent, so the order runs into the 2-second limit; the payment is found only
    // when the game returns to the foreground.
    buy("joker", {{.notices = 0}});
    seconds(3);
    const int before = owned(Joker);
    Platform::the().application->enterBackground();
    session->host().clock().advance(secondsAway * 1000);
    Platform::the().application->returnFromBackground();
    seconds(2);
    EXPECT_EQ(owned(Joker), before + 1);
  }
  EXPECT_THAT(outcomes, ElementsAre(false, false));
}

TEST_F(PurchaseTest, ARefusedSignInIsNotTriedForEver) {
  changePlayer({.kind = Identity::Kind::Social, .id = "guest", .isGuest = true});
  standIn().server.acceptsToken = [](const messages::SignIn&) { return false; };
  payBehindTheGamesBack("joker");
  goOnline();
  seconds(5);
  // One sign-in is refused and the game does not keep asking: after 5 seconds there is still a
  // single look at what is owned.
  EXPECT_EQ(received("owned"), 1);

  standIn().server.acceptsToken = nullptr;
  seconds(15);  // the payment goes again by itself
  EXPECT_EQ(owned(Joker), 1) << "a guest gets an account for what he has paid";
}

TEST_F(PurchaseTest, TheServerCreditsNothingThatTheShopHasNotSigned) {
  goOnline();
  PurchaseEvent forged("purchaseSucceeded");
  // Neither record carries a signature of the shop. Both go to the server, which decides; without
  // its credit nothing may be consumed.
  forged.records = {{"standin.joker", "{}", "mine"}, {"other.game", "[]", ""}};
  shop->dispatchEvent(forged);
  seconds(1);
  EXPECT_EQ(received("GoogleProductPurchased"), 2) << "also what the table lacks is handed over";
  EXPECT_EQ(received("consume"), 0);
  EXPECT_EQ(owned(Joker), 0);
}

TEST_F(PurchaseTest, ALookUpIsAnsweredOnceWithOrWithoutAPrice) {
  std::vector<std::string> prices;
  const auto lookUp = [&] {
    InAppPurchase::getProductBySkuWithCallback(
        "joker", [&](const InAppProduct& product) { prices.push_back(product.localizedPrice); });
  };
  lookUp();
  seconds(0.5);
  EXPECT_THAT(prices, ElementsAre("Not Available")) << "offline";

  standIn().isOn = true;
  // This look-up hangs: no answer at 9.5 s, and in the end "Not Available". The next one gets the
  // price, so the stalled request spoils nothing for it.
  standIn().failNext("details", {Fault::Stall});
  lookUp();
  seconds(9.5);
  EXPECT_EQ(prices.size(), 1u);
  seconds(1);
  lookUp();
  seconds(11);
  EXPECT_THAT(prices, ElementsAre("Not Available", "Not Available", "$0.99"));
}

TEST_F(PurchaseTest, WithoutAShopNothingIsAvailable) {
  Platform::the().purchases = make<Purchases>();
  goOnline();
  buy("joker");
  seconds(5.5);
  EXPECT_THAT(outcomes, ElementsAre(false));
  EXPECT_FALSE(InAppPurchase::isAvailable());
  EXPECT_TRUE(takesInput());
}

// Players come and go on one device, and buy while games that they have lost wait to be handed in.
class PaidGoodsTest : public PurchaseTest {
 protected:
  struct Buyer {
    const char* name;
    bool isGuest;
    int holesWon;  // a guest who has come far enough has an account
  };
  struct Waiting {
    const char* name;
    int games;
    bool isLineDown;                        // else only the answers are lost
    double hours = 0;                       // since then; a life comes back in half of one
    std::vector<Fault::Kind> uploads = {};  // what becomes of the first ones
  };

  // A new id for each arrival gives a player of whom the server knows nothing. The holes are won
  // before goOnline(), so they have to reach the server from the device.
  void arrive(const Buyer& buyer) {
    standIn().forgetFaults();
    LocalStorage::Data().clear();  // a guest would go on where the last one stood
    const std::string id = "player " + std::to_string(++_arrived);
    changePlayer({.kind = Identity::Kind::Social, .id = id, .isGuest = buyer.isGuest});
    for (int hole = 1; hole <= buyer.holesWon; ++hole) PlayerItems::updateHole(hole, 900, 3);
    goOnline();
  }
  // Leaves games that were played but not confirmed. With the line down nothing reaches the
  // server; otherwise one GameEnd is dropped for each game. Lives are counted up after the clock
  // has moved, and the line is up again at the end, so the uploads meet just the faults queued for
  // them.
  void lose(const Waiting& waiting) {
    standIn().isOn = !waiting.isLineDown;
    for (int i = 0; i < waiting.games; ++i) {
      if (!waiting.isLineDown) standIn().failNext("GameEnd", {Fault::Drop});
      begin(1);
      HoleReport::sendEndGameMessage(*Session::board());
      GameBoard::clearBoard();
    }
    session->host().clock().advance(waiting.hours * 3600e3);
    PlayerItems::updateLives();
    for (const Fault::Kind fault : waiting.uploads) standIn().failNext("SyncOfflinePlay", {fault});
    standIn().isOn = true;
  }
  // Stops at the first result or after 45 seconds. Without a result outcomes stays empty, and the
  // caller's comparison fails.
  void buyToTheEnd(const std::string& sku) {
    outcomes.clear();
    buy(sku);
    for (int waited = 0; outcomes.empty() && waited < 45; ++waited) seconds(1);
  }
  // Signs the same player in anew, so that what the server has kept can be compared with what the
  // game showed.
  void startAgain() {
    changePlayer(links->who);
    goOnline();
  }

 private:
  int _arrived = 0;
};

TEST_F(PaidGoodsTest, WhoeverBuysHasItAndLosesNoLifeByIt) {
  // More games than fit into one batch, so that the purchase meets an upload in several parts.
  constexpr int AllLives = 5, MoreThanOneUpload = OfflineGames::BatchSize + 5;
  standIn().delayMs = 200;
  for (const Buyer& buyer :
       {Buyer{"a guest without an account", true, 2}, {"a guest", true, 8}, {"Ann", false, 8}}) {
    for (const Waiting& waiting :
         {Waiting{"nothing", 0, false},
          {"a lost answer", 1, false},
          {"two games", 2, true},
          {"five games", 5, true},
          {"five games, an hour ago", 5, true, 1},
          {"the same, and no upload is answered", 5, true, 1, std::vector(5, Fault::Drop)},
          {"five games whose upload hangs", 5, true, 0, {Fault::Stall}},
          {"many games", MoreThanOneUpload, true}}) {
      for (const std::string sku : {"lives-fill", "joker_b", "lives-unlock"}) {
        SCOPED_TRACE(std::string(buyer.name) + ", " + waiting.name + ", " + sku);
        arrive(buyer);
        lose(waiting);
        // Read after the losses and before the purchase. A fill must give all five, the other
        // products must leave at least what was there; more is allowed, since lives also come back
        // with time.
        const int lives = sku == "lives-fill" ? AllLives : PlayerItems::getLives();
        const int jokers = sku == "joker_b" ? 3 : 0;
        buyToTheEnd(sku);
        EXPECT_THAT(outcomes, ElementsAre(true));
        EXPECT_GE(PlayerItems::getLives(), lives);
        EXPECT_EQ(owned(Joker), jokers);
        startAgain();
        EXPECT_GE(PlayerItems::getLives(), lives) << "after the next start";
        EXPECT_EQ(owned(Joker), jokers) << "after the next start";
        EXPECT_EQ(PlayerItems::getHighestHoleCompleted(), buyer.holesWon);
      }
    }
  }
}

}  // namespace
