#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// The services that the program gets from the device. One set is installed at start-up (`Platform::install`)
// by the program, by `drive` or by a test, which can put a scripted stand-in in any place.

class Clock;
class Random;
class Timers;
class Display;
class Application;
class Gpu;
class SymbolLibrary;
class Files;
class HttpClient;
class Sound;
class LocaleServices;
class ObjectStores;
class Fonts;
class SystemBrowser;
class EncryptedStore;
class BackgroundWork;
class NativeExtensions;
class Purchases;
class LocalNotifications;
class WebViews;
class OfferWall;
class Attribution;
class Advertising;
class GameServices;

struct Platform {
  std::shared_ptr<Clock> clock;
  std::shared_ptr<Random> random;
  std::shared_ptr<Timers> timers;
  std::shared_ptr<Application> application;
  std::shared_ptr<Display> display;
  std::shared_ptr<Gpu> gpu;
  std::shared_ptr<Fonts> fonts;
  std::shared_ptr<SymbolLibrary> symbols;
  std::shared_ptr<Files> files;
  std::shared_ptr<HttpClient> http;
  std::shared_ptr<Sound> sound;
  std::shared_ptr<LocaleServices> locale;
  std::shared_ptr<ObjectStores> stores;
  std::shared_ptr<EncryptedStore> secrets;
  std::shared_ptr<SystemBrowser> browser;
  std::shared_ptr<BackgroundWork> work;
  // Outside services that a device may lack: see AbsentServices.h.
  std::shared_ptr<NativeExtensions> extensions;
  std::shared_ptr<Purchases> purchases;
  std::shared_ptr<LocalNotifications> notifications;
  std::shared_ptr<WebViews> webViews;
  std::shared_ptr<OfferWall> offerWall;
  std::shared_ptr<Attribution> attribution;
  std::shared_ptr<Advertising> advertising;
  std::shared_ptr<GameServices> gameServices;

  // The installed set; empty places before `install`.
  static Platform& the();
  static void install(Platform services) { the() = std::move(services); }
};
