// The campaign service. A campaign is a JSON file with "vars" and "messages", the same for every player, and
// the files beside it.

#include "standin/features/campaign.h"

#include <filesystem>

#include "platform/data/Files.h"
#include "standin/Content.h"
#include "standin/Features.h"
#include "standin/Server.h"

namespace standin {
namespace {

using Path = std::filesystem::path;

constexpr const char* CampaignPath = "/api";
constexpr const char* CampaignAppId = "standin-app";
constexpr const char* CampaignClientKey =
    "standin-key";  // guards nothing: it shows that the game sends its key
constexpr int CampaignActionsKept = 100;

Path offeredCampaign(const std::string& name) {
  return Path(Server::offersFolder()) / "campaign" / name;
}

// The choice is looked up in the database for each request, so runCampaign takes effect at the
// next one. With no row the quiet campaign runs.
Path runningCampaign(Server& server) {
  const auto chosen = server.db.first("SELECT file FROM campaign");
  return chosen ? Path(chosen->front().text()) : offeredCampaign("quiet.json");
}

// Files come from the folder of the running campaign, so the same name can give another file once
// the campaign changes.
Response campaignFile(Server& server, const std::string& name) {
  if (!isSafeFileName(name)) return {.status = 404};
  Path file = runningCampaign(server).parent_path() / name;
  if (is_regular_file(file)) return {.body = contentOf(file)};
  // replace_extension changes the path itself, so the next line reads the SVG. A missing
  // "logo.png" is thus drawn from "logo.svg", while a PNG that exists has already been returned
  // above.
  if (file.extension() == ".png" && is_regular_file(file.replace_extension(".svg")))
    return {.body = pngOf(contentOf(file)), .contentType = "image/png"};
  return {.status = 404};
}

Json answerCampaignAction(Server& server, const Json& action) {
  server.db.run("INSERT INTO campaign_actions (action) VALUES (?)", {jsonText(action)});
  // The row just added has the highest id. If that is 250, ids up to 150 go and the 100 from 151
  // to 250 stay.
  server.db.run("DELETE FROM campaign_actions WHERE id <= ?", {server.db.lastRowId() - CampaignActionsKept});
  Json response = {{"success", true}};
  // Other actions are only recorded and acknowledged; these two also get the campaign's content.
  if (action.at("action") != "start" && action.at("action") != "getVars") return response;
  // The file is read anew each time, so an edit shows without a restart. One that holds no JSON
  // object is answered as a failure.
  const auto campaign = parseJson(contentOf(runningCampaign(server)));
  if (!campaign || !campaign->is_object()) return {{"success", false}};
  response.update(*campaign);
  return response;
}

Response answerCampaignRequest(Server& server, const Request& request) {
  if (request.field("appId") != CampaignAppId || request.field("clientKey") != CampaignClientKey)
    return {.status = 403};
  // A download names its file in the request's fields, so it is answered before the body has to be
  // a valid batch.
  if (request.field("action") == "downloadFile") return campaignFile(server, request.field("filename"));
  const auto batch = parseJson(request.body);
  if (request.field("action") != "multi" || !batch || !batch->contains("data")) return {.status = 400};
  Json reply = {{"response", Json::array()}};
  // There is one response for each action, in the order of the batch.
  for (const Json& action : batch->at("data"))
    reply["response"].push_back(answerCampaignAction(server, action));
  return {.body = jsonText(reply), .contentType = "application/json"};
}

}  // namespace

// The path is stored as an absolute one, since a relative one would depend on the working
// directory of whichever process reads it later. The check comes before the DELETE, so a wrong
// name leaves the running campaign in place.
void runCampaign(Server& server, const std::string& file) {
  const Path path = is_regular_file(Path(file)) ? absolute(Path(file)) : offeredCampaign(file);
  if (!is_regular_file(path)) throw std::runtime_error("no campaign " + file);
  server.db.run("DELETE FROM campaign");
  server.db.run("INSERT INTO campaign VALUES (?)", {path.string()});
}

Json campaignActions(Server& server) {
  Json actions = Json::array();
  // Each row was written by jsonText in answerCampaignAction, which is why the parsed value is
  // used without a test.
  for (const Row& row : server.db.run("SELECT action FROM campaign_actions ORDER BY id"))
    actions.push_back(*parseJson(row.front().text()));
  return actions;
}

void addCampaign(Server& server) {
  server.db.run("CREATE TABLE IF NOT EXISTS campaign (file TEXT)");
  server.db.run("CREATE TABLE IF NOT EXISTS campaign_actions (id INTEGER PRIMARY KEY, action TEXT)");
  // The game learns here the address, id and key that answerCampaignRequest then expects of it.
  server.configuration["LeanPlumURL"] = server.options.origin + CampaignPath;
  server.configuration["LeanPlumAppID"] = CampaignAppId;
  server.configuration["LeanPlumClientKey"] = CampaignClientKey;
  // bind_front copies its arguments, so std::ref is needed to pass on this very server.
  server.route(CampaignPath, std::bind_front(&answerCampaignRequest, std::ref(server)));
}

}  // namespace standin
