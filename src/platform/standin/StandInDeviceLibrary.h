#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "platform/services/NativeExtensions.h"
#include "platform/standin/CallJournal.h"
#include "platform/standin/ServiceScene.h"

// The stand-in for the maker's device library. It writes the calls that it gets into a journal, one JSON list
// a line, and sends nothing anywhere. It has no interstitial and no push message unless `drive` or a test
// gives it one.
class StandInDeviceLibrary : public ExtensionContext {
 public:
  static constexpr const char* JournalFile = "device-library.log";

  // What a placement gets in place of "there is nothing to show".
  struct Interstitial {
    enum class Kind { Shown, Fails, NeverAnswers } kind = Kind::Shown;
    std::string productId = {};  // of the shop; empty: it sells nothing
  };

  static const std::shared_ptr<StandInDeviceLibrary>& instance();  // a device has one

  Value call(std::string_view method, const ValueList& arguments) override;

  std::string model = "Stand-in";
  bool isSilent = false;                              // it reports nothing at all
  std::map<std::string, Interstitial> interstitials;  // by placement
  std::function<void(std::string_view method, const ValueList& arguments)> onCall;
  void tellLater(std::string code, std::string level);
  std::string journal() const { return _journal ? _journal->text() : ""; }

 private:
  ValueMap profile() const;
  void record(std::string_view method, const ValueList& arguments);
  void showPage(const std::string& title);
  void closePage();
  void answerPlacement(const std::string& placement);
  void onInterstitialButton(const std::string& button);
  void tellOfContent(const char* type, const ValueMap& data);
  void endContent(const char* type, const char* trigger);

  std::shared_ptr<CallJournal> _journal;
  std::shared_ptr<ServiceScene> _scene;
  std::string _placement;  // the last that was asked for
};
