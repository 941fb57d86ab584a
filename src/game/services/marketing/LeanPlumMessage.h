#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/Gate.h"
#include "game/services/marketing/campaign/LeanPlumMessageLimit.h"
#include "game/services/marketing/campaign/LeanPlumMessageTrigger.h"
#include "platform/core/Event.h"
#include "platform/data/Value.h"

class DisplayObject;
class LeanPlumAction;

// An in-app message of the campaign service, and the registry of those that its last reply has listed. The
// game names a placement; the first message whose trigger and limit allow it shows on the overlay, and the
// game is paused until it has gone. It stays until it is closed, whoever plays by then. The four kinds and
// their looks are in campaign/.
//
//   LeanPlumMessage::show("resume");
class LeanPlumMessage : public Object {
 public:
  using Ptr = std::shared_ptr<LeanPlumMessage>;
  using Action = std::shared_ptr<const LeanPlumAction>;

  static constexpr std::string_view MESSAGE_INTERSTITIAL = "Interstitial";
  static constexpr std::string_view MESSAGE_ALERT = "Alert";
  static constexpr std::string_view MESSAGE_CONFIRM = "Confirm";
  static constexpr std::string_view MESSAGE_CENTER_POPUP = "Center Popup";

  // Replaces the registry by the "messages" of a response, in their order. Stored counts of others are lost.
  static void init(const ValueMap& response);
  static Ptr fromVars(std::string_view kind, const ValueMap& vars);  // none of an unknown kind
  static Ptr getMessageByID(std::string_view id);

  static bool hasMessageForPlacement(const std::string& placement);
  // Ends in one "closed" or "error" of that placement (LeanPlumEvent). The error comes at once when nothing
  // qualifies or another message is showing.
  static void show(const std::string& placement);
  static void showMessage(const Ptr& message);  // whatever its limit says, also over another one
  static const std::vector<Ptr>& showing();     // those that wait for their picture included
  static bool isShowing() { return !showing().empty(); }

  static std::vector<Ptr> getInboxMessages();
  static int getNumUnreadInboxMessages();

  const std::string& getTitle() const { return _title; }
  const std::string& getBody() const { return _message; }
  int getShownCount() const;  // to the current player, in all
  bool shouldShow(const std::string& placement) const;

  void close(const Action& action = nullptr);

 protected:
  // Ends in `open` or `error`, at once or later.
  virtual void display() = 0;
  void open(const std::shared_ptr<DisplayObject>& view);
  void error();

  void onClickAccept(Event& tap);
  void onClickClose(Event& tap);

  // The fallback stands in for a missing key only, not for an empty text.
  static std::string textIn(const ValueMap& fields, std::string_view key, std::string_view fallback = "");

  std::string _title, _message;
  Action _acceptAction;

 private:
  static Ptr fromJSON(const std::string& id, const ValueMap& json);
  void begin(const std::string& placement);
  void end(const char* eventType, const Action& action);
  const ValueMap& storedCounts() const;
  void incrementShownCount();

  std::string _id;
  LeanPlumMessageTrigger _trigger;
  LeanPlumMessageLimit _limit;
  int _shownCountThisSession = 0;

  std::string _placement;  // at which it is showing
  Gate::Hold _pause;
  std::shared_ptr<DisplayObject> _view;
};
