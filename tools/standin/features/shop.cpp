// The shop's other half, which keeps orders and takes no money; and the game server's side of a purchase,
// which credits each order once.

#include "standin/features/shop.h"

#include <algorithm>

#include "standin/Features.h"
#include "standin/Server.h"
#include "standin/features/debugCommands.h"
#include "standin/features/holes.h"

namespace standin {
namespace {

constexpr int UnknownProduct = 4, AlreadyOwned = 7, NotOwned = 8;  // the shop's codes
constexpr std::string_view ShopIdPrefix = "standin.";

// offers/shop.json, with a product for each pack of an item and for each course.
struct Shop {
  Shop();
  const Json* product(const std::string& shopId) const;

  const Json offer = Server::offer("shop");
  Json products = offer["products"];
};

std::string shopIdOf(const Json& product) {
  return std::string(ShopIdPrefix) + product["sku"].get<std::string>();
}

Shop::Shop() {
  for (const Json& item : offer["items"]) {
    for (const Json& pack : offer["packs"][item["packs"].get<std::string>()]) {
      products.push_back({{"sku", item["sku"].get<std::string>() + pack["ending"].get<std::string>()},
                          {"title", item["title"].get<std::string>() + " x" + pack["quantity"].dump()},
                          {"price", pack["price"]},
                          {"quantity", pack["quantity"]},
                          {"items", Json::array({item["id"]})}});
    }
  }
  for (const Json& course : offer["courses"]["ids"]) {
    products.push_back({{"sku", "course-unlock-" + course.dump()},
                        {"title", "A flight to course " + course.dump()},
                        {"price", offer["courses"]["price"]},
                        {"course", course}});
  }
}

const Json* Shop::product(const std::string& shopId) const {
  const auto found = std::find_if(products.begin(), products.end(),
                                  [&](const Json& product) { return shopIdOf(product) == shopId; });
  return found == products.end() ? nullptr : &*found;
}

// The shop.

Json shopRefusal(int code, const char* text) {
  return {{"code", code}, {"text", text}};
}

Json shopDetails(Server&, const Shop& shop, const std::string&) {
  Json details = Json::array();
  for (const Json& product : shop.products) {
    details.push_back({{"id", shopIdOf(product)},
                       {"price", "$" + product["price"].get<std::string>()},
                       {"title", product["title"]}});
  }
  return {{"products", details}};
}

// Of one product, or of all.
Json ownedOrders(Server& server, const Shop&, const std::string& id) {
  Json records = Json::array();
  for (const Row& row : server.db.run(
           "SELECT product, receipt, signature FROM orders WHERE NOT consumed AND ? IN ('', product)",
           {id})) {
    records.push_back({{"id", row[0].text()}, {"receipt", row[1].text()}, {"signature", row[2].text()}});
  }
  return {{"records", records}};
}

Json payOrder(Server& server, const Shop& shop, const std::string& id) {
  if (!shop.product(id)) return shopRefusal(UnknownProduct, "No such product.");
  if (!ownedOrders(server, shop, id)["records"].empty()) return shopRefusal(AlreadyOwned, "Already owned.");
  const int number = server.db.first("SELECT COUNT(*) + 1 FROM orders")->front().integer();
  const Json receipt = {{"orderId", number}, {"productId", id}, {"purchaseTime", server.nowMs()}};
  server.db.run("INSERT INTO orders VALUES (?, ?, hex(randomblob(16)), 0, 0)", {id, jsonText(receipt)});
  return ownedOrders(server, shop, id);
}

Json consumeOrder(Server& server, const Shop&, const std::string& id) {
  server.db.run("UPDATE orders SET consumed = 1 WHERE product = ? AND NOT consumed", {id});
  return server.db.changedRows() > 0 ? Json::object() : shopRefusal(NotOwned, "Not owned.");
}

// The game server.

void listProducts(const Shop& shop, messages::StoreProducts& list) {
  for (const Json& product : shop.products) {
    messages::OtherStoreProduct& record = *list.add_other_products();
    record.set_sku(product["sku"].get<std::string>());
    record.set_google_id(shopIdOf(product));
    record.set_fb_price(product["price"].get<std::string>());
    record.set_quantity(product.value("quantity", 1));
    for (const int item : product.value("items", Json::array())) record.add_item_ids(item);
    for (const int count : product.value("quantities", Json::array())) record.add_quantities(count);
  }
}

void grantProduct(Player& player, const Json& product) {
  player.lives();  // those that came back under the old cap
  if (product.value("extraLife", false))
    player.owns.set_unlock_bits(player.owns.unlock_bits() | Player::ExtraLife);
  player.unlockCourse(product.value("course", 0));

  if (product.value("fillsLives", false)) player.addLives(std::max(0, player.mostLives() - player.lives()));
  const auto items = product.value("items", std::vector<int>());
  auto counts = product.value("quantities", std::vector<int>());
  counts.resize(items.size(), 1);
  for (std::size_t i = 0; i < items.size(); ++i) {
    player.addItem(items[i], counts[i] * product.value("quantity", 1));
  }
}

void creditOrder(const Shop& shop, Call& call, const messages::GoogleProductPurchased& purchase) {
  Database& db = call.server.db;
  const auto order =
      db.first("SELECT rowid, player FROM orders WHERE product = ? AND receipt = ? AND signature = ?",
               {purchase.sku(), purchase.data(), purchase.signature()});
  const Json* const product = shop.product(purchase.sku());
  if (!order || !product) throw Refusal{messages::ErrorReply::CHEAT, "The shop knows no such purchase"};
  if ((*order)[1].integer() != 0) return;
  db.run("UPDATE orders SET player = ? WHERE rowid = ?", {call.player->id, (*order)[0].integer()});
  grantProduct(*call.player, *product);
}

// What a bundle holds unlocks on the way over the map. Who arrives far ahead is asked only after as many
// holes.
int holesForBundles(Call& call) {
  return call.server.db
      .first(
          "SELECT min(count, max(hole)) FROM holes_ended JOIN results USING (player)"
          " WHERE player = ? AND stars > 0 AND hole <= ?",
          {call.player->id, LastMapHole})
      ->front()
      .integer();
}

// The bundles come one after the other: each when he is far enough and has bought those before it.
messages::SegmentReply offerTiers(const Shop& shop, Call& call) {
  Database& db = call.server.db;
  const auto forced = db.first("SELECT store, bundle FROM forced_tiers");
  const int holes = holesForBundles(call);
  int bundle = -1;
  for (const Json& product : shop.products) {
    if (bundle >= 0 || !product.contains("tier")) continue;
    const bool isDue = forced ? product["tier"] == (*forced)[1].integer() : holes >= product["afterHoles"];
    const bool isBought = db.first("SELECT 1 FROM orders WHERE player = ? AND product = ?",
                                   {call.player->id, shopIdOf(product)})
                              .has_value();
    if (isDue && !isBought) bundle = product["tier"];
  }
  const int store = forced ? forced->front().integer() : shop.offer["storeTier"].get<int>();
  messages::SegmentReply tiers;
  tiers.set_store(static_cast<messages::SegmentReply::PowerupStoreSegmentKey>(store));
  tiers.set_bundle(static_cast<messages::SegmentReply::BundleSegmentKey>(bundle));
  return tiers;
}

}  // namespace

void setOfferTiers(Server& server, int store, int bundle) {
  server.db.run("DELETE FROM forced_tiers");
  server.db.run("INSERT INTO forced_tiers VALUES (?, ?)", {store, bundle});
}

void addShop(Server& server) {
  using namespace messages;
  server.db.run(
      "CREATE TABLE IF NOT EXISTS orders (product TEXT, receipt TEXT, signature TEXT, consumed INTEGER,"
      " player INTEGER)");  // 0 until it is credited
  server.db.run("CREATE TABLE IF NOT EXISTS holes_ended (player INTEGER PRIMARY KEY, count INTEGER)");
  server.db.run("CREATE TABLE IF NOT EXISTS forced_tiers (store INTEGER, bundle INTEGER)");
  const auto shop = std::make_shared<const Shop>();

  for (const auto& [name, operation] : {std::pair{"details", &shopDetails},
                                        {"pay", &payOrder},
                                        {"owned", &ownedOrders},
                                        {"consume", &consumeOrder}}) {
    server.route(std::string("/shop/") + name, [&server, shop, run = operation](const Request& request) {
      const auto question = parseJson(request.body);
      if (!question || !question->is_object()) return Response{.status = 400};
      return Response{.body = jsonText(run(server, *shop, question->value("id", ""))),
                      .contentType = "application/json"};
    });
  }

  server.on<GetGameSettings, GetGameSettingsReply>(
      [shop](Call&, auto&, auto& reply) { listProducts(*shop, *reply.mutable_store_products()); },
      Server::Access::Anybody);
  server.on<GetGameData, GetGameDataReply>([shop](Call& call, auto&, auto& reply) {
    listProducts(*shop, *reply.mutable_store_products());
    *reply.mutable_segment_data() = offerTiers(*shop, call);
  });
  server.on<GameEnd, GameEndReply>([shop](Call& call, auto&, auto& reply) {
    call.server.db.run("INSERT INTO holes_ended VALUES (?, 1) ON CONFLICT DO UPDATE SET count = count + 1",
                       {call.player->id});
    *reply.mutable_segment_data() = offerTiers(*shop, call);
  });
  server.on<GoogleProductPurchased, GetPlayerInfoReply>([shop](Call& call, auto& purchase, auto& reply) {
    creditOrder(*shop, call, purchase);
    *reply.mutable_player_info() = call.player->info();
  });
  onDebugCommand(server, "iTunesItem", [shop](Call& call, const std::string& id) {
    if (const Json* const product = shop->product(id)) grantProduct(*call.player, *product);
  });
}

}  // namespace standin
