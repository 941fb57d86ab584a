#include "drive/Sight.h"
#include "game/OnlineTest.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/StoreSettings.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/store/BundleDialog.h"
#include "game/hole/store/ItemBuying.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/store/StoreInHoleBottomDialogFullscreenTiered.h"
#include "game/hole/store/StoreInHoleItemBase.h"
#include "game/kit/ui/Button.h"
#include "game/services/marketing/TapjoyInterface.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/core/Platform.h"
#include "platform/data/ValueCodec.h"
#include "platform/standin/StandInOfferWall.h"
#include "platform/standin/StandInShop.h"
#include "renderer/elements/VortStage.h"

namespace {

class OffersTest : public OnlineTest {
 protected:
  static constexpr int Shuffle = 1005, AntiHazard = 1006, Joker = 1009;

  void SetUp() override {
    start();
    shop = make<StandInShop>(StandInServer(std::string(standin::ScriptedFront::Origin) + "/"));
    Platform::the().purchases = shop;
  }

  static void listProducts(const char* json) {
    messages::StoreProducts products;
    standin::fill(products, {{"other_products", Json::parse(json)}});
    InAppPurchase::init(products);
  }

  void startHole() {
    for (int won = 1; won <= 30; ++won) PlayerItems::updateHole(won, 30000, 3);
    session->startHole(30);
    seconds(8);
  }

  // Gives null when nothing has the name and also when what has it is no Button.
  static std::shared_ptr<Button> button(const std::string& name) {
    const auto found = Sight().named(name);
    return found.empty() ? nullptr : std::dynamic_pointer_cast<Button>(found.front());
  }
  void press(const std::string& name) { session->tap(Sight().aimAt(Sight().named(name))); }

  // Each place adds its text and a space, so expected strings end with one; "none" means that the
  // tier names no offers at all.
  static std::string offersOf(int item) {
    const auto offers = TierOffers::of(*PremiumItems::getItem(item));
    std::string text;
    for (const auto& [kind, sku] : offers.value_or(TierOffers()).places) {
      text += kind == TierOffers::Kind::Pack ? sku : kind == TierOffers::Kind::Bundle ? "BUNDLE" : "FREE";
      text += ' ';
    }
    return offers ? text : "none";
  }

  std::shared_ptr<StandInShop> shop;
};

TEST_F(OffersTest, ABundleAddsUpItsContentsAndSavesExactly) {
  // Worth is the sum of single prices. Five jokers at 1.00 against 4.00 save 20 percent. In
  // "thirds" the missing third quantity counts as 1, so nine shuffles at a third each make 3.00
  // against 2.70, or 10 percent. "dear" costs 1.01 for 1.00, and -5 fits a rounding down to steps
  // of five.
  listProducts(R"([
    {"sku": "joker", "fb_price": "1.00"}, {"sku": "lives-fill", "fb_price": "5.00"},
    {"sku": "shuffle", "fb_price": "1.00", "quantity": 3}, {"sku": "bullseye", "fb_price": "1.00", "quantity": 0},
    {"sku": "a", "fb_price": "4.00", "item_ids": [1009], "quantities": [5]},
    {"sku": "thirds", "fb_price": "2.70", "item_ids": [1005, 1005, 1005], "quantities": [1, 7]},
    {"sku": "dear", "fb_price": "1.01", "item_ids": [1009]},
    {"sku": "worthless", "fb_price": "1.00", "item_ids": [1010, 1004]},
    {"sku": "mixed", "fb_price": "3", "item_ids": [1009, 1009, 77, 0, 1005], "quantities": [2, 1, 1, 3, 0]},
    {"sku": "alone", "fb_price": "1", "item_ids": [0], "quantities": [1]}])");
  const auto contents = [](const char* sku) { return BundleContents(InAppPurchase::getProductBySKU(sku)); };
  EXPECT_EQ(contents("a").savingsPercent(), 20);
  EXPECT_EQ(contents("thirds").savingsPercent(), 10);
  EXPECT_EQ(contents("dear").savingsPercent(), -5);
  EXPECT_EQ(contents("worthless").savingsPercent(), 0);
  EXPECT_EQ(contents("mixed").savingsPercent(), 50);
  // The two joker entries are added up, while the unknown item 77 and the shuffle with quantity 0
  // get no line.
  EXPECT_THAT(contents("mixed").lines(), testing::ElementsAre("Joker's Wild x3", "Lives x3"));
  EXPECT_THAT(contents("alone").lines(), testing::ElementsAre("Life x1"));
  EXPECT_TRUE(contents("mixed").hasLives());
}

TEST_F(OffersTest, ATierNamesThreeOffersOrFallsBack) {
  Platform::the().offerWall = make<StandInOfferWall>(StandInServer(""));
  GameSettings::configure(valueFromJson({{"TapjoyAppID", "wall"}}).map());
  TapjoyInterface::init();
  goOnline();
  PlayerItems::setPowerupStoreOffers(1);
  EXPECT_EQ(offersOf(Shuffle), "shuffle shuffle_b FREE ");
  EXPECT_EQ(offersOf(AntiHazard), "antihazard antihazard_b antihazard_c ");
  PlayerItems::setBundleOffers(0);
  // With this position the bundle takes the third place, where the offer wall stood. Once the net
  // is gone there is no wall, so the bundle moves to the first place and shuffle_c returns to the
  // third.
  GameSettings::FullScreenBundleStoreSpecialOfferPosition = -4;
  EXPECT_EQ(offersOf(Shuffle), "shuffle shuffle_b BUNDLE ") << "in the offer wall's place";
  KestrinTarvo::NetAvailable = false;
  EXPECT_EQ(offersOf(Shuffle), "BUNDLE shuffle_b shuffle_c ");

  PlayerItems::setPowerupStoreOffers(3);
  EXPECT_EQ(offersOf(Joker), "joker joker_c joker_d ");
  PlayerItems::setPowerupStoreOffers(9);
  EXPECT_EQ(offersOf(Joker), "joker joker_b joker_c ");
  // A tier with one SKU cannot fill three places, so the item has no tier offers and show() opens
  // the single offer instead.
  GameSettings::PowerupStoreTiers = valueFromJson(Json::parse(R"([{"tier": 0, "skuAddons": [""]}])")).list();
  EXPECT_EQ(offersOf(Joker), "none");
  StoreInHoleBottomDialogFullscreenTiered::show(*PremiumItems::getItem(Joker));
  seconds(1);
  EXPECT_TRUE(button("inst_advanceBtn")) << "the single offer";
}

TEST_F(OffersTest, WhatHasNoPriceOrNoGoodsStaysOffAlsoAfterAFailure) {
  standIn().isOn = true;
  listProducts(R"([{"sku": "joker", "google_id": "standin.joker"}, {"sku": "joker_b", "google_id": "unsold"},
                   {"sku": "joker_c", "google_id": "standin.joker_c", "quantity": 0}])");
  StoreInHoleBottomDialogFullscreenTiered::show(*PremiumItems::getItem(Joker));
  seconds(1);
  shop->next = {{.pays = false, .failure = 6}};
  press("inst_BuyButton0");
  seconds(3.2);
  EXPECT_EQ(Sight().named("statusPlank").size(), 1u);
  // The failed purchase gives the buttons back, but just the first has both a price and goods; the
  // other two must stay off.
  EXPECT_TRUE(button("inst_BuyButton0")->interactive);
  EXPECT_FALSE(button("inst_BuyButton1")->interactive);
  EXPECT_FALSE(button("inst_BuyButton2")->interactive);
  seconds(3.2);
  EXPECT_TRUE(Sight().named("statusPlank").empty());

  int closes = 0;
  EXPECT_FALSE(BundleDialog::show("", "map", [&] { ++closes; }));
  // Neither call leaves a dialog open, yet both must run the close callback, or a caller waiting
  // for it would hang.
  BundleDialog::show("unknown", "map", [&] { ++closes; });
  seconds(1);
  EXPECT_EQ(closes, 2);
  EXPECT_FALSE(DialogBase::isActive());
}

// Whoever closes an offer, and when: what is bought shows, the dialog is gone, and the store takes taps.
struct Interruption {
  int storeTier, item;
  const char* buyButton;
};
// GoogleTest finds this by the argument's type and uses it to show the parameter in its output.
void PrintTo(const Interruption& interruption, std::ostream* out) {
  *out << interruption.buyButton;
}
class InterruptedOfferTest : public OffersTest, public testing::WithParamInterface<Interruption> {};

TEST_P(InterruptedOfferTest, LeavesTheStoreWhole) {
  const auto [tier, item, buyButton] = GetParam();
  goOnline();
  PlayerItems::setPowerupStoreOffers(tier);
  PlayerItems::setBundleOffers(0);
  startHole();
  const auto store = Session::board()->Store;
  shop->next = StandInShop::Outcome();
  store->getStoreItem(item)->showDialog();
  seconds(2);
  // A weak pointer, taken before the purchase, so the test itself does not keep the dialog alive
  // and can see whether something else does.
  const std::weak_ptr<DialogBase> dialog = DialogBase::currentDialog();
  press(buyButton);
  seconds(0.5);
  DialogBase::closeAll();
  seconds(5);
  EXPECT_GT(PlayerItems::getInventoryItemCount(Shuffle), 0);
  EXPECT_FALSE(store->getStoreItem(Shuffle)->isDisplayPaused());
  EXPECT_TRUE(store->taps.isOpen() && KestrinTarvo::GameStage->taps.isOpen());
  EXPECT_TRUE(dialog.expired());
  EXPECT_FALSE(DialogBase::isActive());
}

INSTANTIATE_TEST_SUITE_P(EveryKind, InterruptedOfferTest,
                         testing::Values(Interruption{-1, 1005, "inst_advanceBtn"},
                                         Interruption{0, 1005, "inst_BuyButton1"},
                                         Interruption{0, 1013, "inst_buyButton"}));

TEST_F(OffersTest, ALinkOpensTheBundleThatCameDuringTheHole) {
  goOnline();
  startHole();
  PlayerItems::setBundleOffers(0);
  Offer::openBundle();
  seconds(1);
  EXPECT_TRUE(BundleDialog::isShowing());
}

TEST_F(OffersTest, WhatItsHoleCanNoLongerUseStaysThePlayers) {
  goOnline();
  for (const bool isStartedAgain : {false, true}) {
    startHole();
    std::vector<bool> outcomes;
    // The purchase takes 4 s and the hole is left or restarted after 3.5 s, so the goods arrive
    // when the hole that ordered them is gone. The callback must report them as unused, and the
    // unit stays in the inventory.
    shop->next = {{.delayMs = 4000}};
    ItemBuying::buyItemWithCallback(*PremiumItems::getItem(isStartedAgain ? Shuffle : Joker),
                                    [&](bool used) { outcomes.push_back(used); });
    seconds(3.5);
    isStartedAgain ? session->startHole(30) : Session::board()->exitGame();
    seconds(8);
    EXPECT_THAT(outcomes, testing::ElementsAre(false));
    EXPECT_TRUE(KestrinTarvo::GameStage->taps.isOpen());
  }
  EXPECT_EQ(PlayerItems::getInventoryItemCount(Joker), 1);
  EXPECT_EQ(PlayerItems::getInventoryItemCount(Shuffle), 1);
}

TEST_F(OffersTest, CoinsBuyAtADiscountWhatThePlayerCouldAffordWithout) {
  PremiumItems::Item item = *PremiumItems::getItem(Shuffle);
  item.set_price_currency(PremiumItems::Item::COINS);
  item.set_price(0, 150);
  PremiumItems::setPremiumItems({item});
  startHole();
  std::vector<bool> outcomes;
  const auto buy = [&](int coins) {
    PlayerItems::setBucks(coins);
    ItemBuying::buyItemWithCallback(
        item, [&](bool used) { outcomes.push_back(used); }, 0, 0.25);
  };
  // A quarter off 150 is 112.5. With 149 coins canBuy() agrees, but the purchase is refused,
  // because the player must own the full price. With 150 it goes through for 112, which leaves 38,
  // and the unit is used at once.
  buy(149);
  EXPECT_TRUE(ItemBuying::canBuy(Shuffle, 0, 0.25));
  EXPECT_FALSE(ItemBuying::isActive(&item));
  buy(150);
  EXPECT_THAT(outcomes, testing::ElementsAre(false, true));
  EXPECT_EQ(PlayerItems::getBucks(), 38);
  EXPECT_EQ(PlayerItems::getInventoryItemCount(Shuffle), 0);
  EXPECT_TRUE(ItemBuying::isActive(&item));
}

}  // namespace
