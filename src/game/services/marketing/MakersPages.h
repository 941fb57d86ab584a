#pragma once

// The maker's pages: the device library shows them where that is wanted and there, else the browser at their
// addresses. What has no address says the essential in a message box.
class MakersPages {
 public:
  MakersPages() = delete;

  static void showTerms();
  static void showSupport();
  static void showPrivacy();
};
