#pragma once

#include <memory>

#include "game/app/Launcher.h"
#include "platform/display/Bitmap.h"

class Picture;

// The application on a device: checks the storage, shows the maker's splash while the first answers come in,
// and reacts to being sent to the background and brought back.
class KestrinTarvoMobile : public Launcher {
 public:
  void setUp() override;

  void exit() override;
  void callWhenSeen(const Callback<>& step) override;

  // For at least that long. onShown: when the picture stands, or could not be read.
  void showTAVSplash(double minSeconds, const Callback<>& onShown = nullptr);
  void hideTAVSplash();

 protected:
  bool canRun() override;
  void start() override;
  void startDevice();  // all of it but the splash

 private:
  void showStorageMessage(const std::string& message);
  void showSplashPicture(const std::shared_ptr<Bitmap>& picture, const Callback<>& onShown);
  void removeSplash();

  void initNetworkedComponents();
  void onAnswer();
  void onAllAnswered(bool hasLostLogin);
  void checkIdealFrameRate();
  void checkForOrientationChange();

  void onClosing(Event& closing);
  void onSuspend();
  void onResume();

  std::shared_ptr<DisplayContainer> _splash;
  double _splashEndsAtMs = 0;  // run time
  Callback<> _whenSeen;        // waits for the splash to go
  int _awaitedAnswers = 0;
  bool _started = false;
  bool _suspended = false;
  bool _startOnResume = false;
  double _suspendedAtMs = 0;
};
