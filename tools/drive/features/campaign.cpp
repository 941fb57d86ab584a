// The campaign service: what the stand-in gives, what it has heard, and the messages that show.

#include "standin/features/campaign.h"

#include "drive/Feature.h"
#include "drive/Sight.h"
#include "drive/StandIn.h"
#include "framework/TimeMan.h"
#include "game/core/settings/LocalStorage.h"
#include "game/kit/assets/Downloads.h"
#include "game/services/marketing/LeanPlumMessage.h"
#include "platform/data/ValueCodec.h"

namespace {

void describeCampaign(Json& state) {
  Json& campaign = state["campaign"];
  // Created up front, so that a list without entries reads as empty and isn't missing.
  for (const char* list : {"showing", "files", "actions"}) campaign[list] = Json::array();
  for (const auto& message : LeanPlumMessage::showing()) campaign["showing"].push_back(classOf(*message));
  for (const Downloads::Asset& asset : Downloads::records()) {
    // Other downloads share these records, so only those from this source are listed.
    if (asset->source == DownloadedAsset::SOURCE_LEANPLUM) campaign["files"].push_back(asset->filename);
  }
  for (const Json& action : standin::campaignActions(standIn().server)) {
    campaign["actions"].push_back(action["action"]);
    // Later actions overwrite earlier ones of the same name, which leaves the latest of each.
    campaign["last"][action["action"].get<std::string>()] = action;
  }
  campaign["vars"] = jsonFromValue(LocalStorage::abvars());
  campaign["counts"] = jsonFromValue(std::as_const(LocalStorage::Data())["LeanPlumMessages"]);
  campaign["unread"] = LeanPlumMessage::getNumUnreadInboxMessages();
  campaign["gamePaused"] = TimeMan::isPaused();
}

const bool hasCampaign = Feature::add(
    {.commands = {{"server campaign", "FILE", "the variables and messages that the campaign service gives",
                   [](Script&, const Line& line) { standin::runCampaign(standIn().server, line.word(0)); }}},
     .describe = &describeCampaign});

}  // namespace
