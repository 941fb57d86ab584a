// The maker's sign-in page, for devices without the social service. An e-mail address is enough for an
// account.

#include "standin/Features.h"
#include "standin/Server.h"
#include "standin/features/social.h"

namespace standin {
namespace {

Response pageSaying(const std::string& line) {
  return {.body = "<!DOCTYPE html>\n<html><head><title>Sign in</title></head><body>\n<p>" + line + R"(</p>
<form method="post" action="index.html">
  <label>E-mail <input type="email" name="email"></label>
  <button>Sign in</button>
</form>
<small>This page is a stand-in. Nothing leaves this machine.</small>
</body></html>
)",
          .contentType = "text/html; charset=utf-8"};
}

Response answerSignInPage(Server& server, const Request& request) {
  constexpr int SeeOther = 303;
  if (!request.isPost)
    return pageSaying(
        "Any address makes an account, and the same address finds it again. There is no password.");
  const std::string email = request.field("email");
  if (email.find('@') == email.npos) return pageSaying("Please type an address, such as ann@example.org.");
  server.db.run("INSERT OR IGNORE INTO maker_accounts VALUES (?, ?)", {email, newToken()});
  const std::string token =
      server.db.first("SELECT token FROM maker_accounts WHERE email = ?", {email})->front().text();
  const FormFields result = {{"success", "true"}, {"username", email}, {"email", email}, {"token", token}};
  return {.status = SeeOther, .location = "done.html?" + formEncode(result)};
}

}  // namespace

void addSignInPage(Server& server) {
  server.db.run("CREATE TABLE IF NOT EXISTS maker_accounts (email PRIMARY KEY, token)");
  server.route(std::string(Server::AssetsPath) + "tavid/index.html",
               std::bind_front(&answerSignInPage, std::ref(server)));
  server.acceptsToken = [&server, others = server.acceptsToken](const messages::SignIn& who) {
    if (who.method() != messages::SignIn::TAVID_LOGIN) return others(who);
    return server.db
        .first("SELECT 1 FROM maker_accounts WHERE email = ? AND token = ?", {who.fbuid(), who.auth_key()})
        .has_value();
  };
}

}  // namespace standin
