#pragma once

#include <array>
#include <memory>
#include <string>

#include "renderer/elements/VortElementContainer.h"

class Clip;
class TabButton;
class VortTextRendered;

// What lies on the panel of the lives dialog: the title, the two tabs, the box for the list, and in that the
// invitation to log in. It shows; the dialog listens and decides.
class GiftBoard : public VortElementContainer {
 public:
  static constexpr int TAB_FRIENDS = 0, TAB_INBOX = 1;

  explicit GiftBoard(int activeTab) : _activeTab(activeTab) {}
  void setUp() override;

  int activeTab() const { return _activeTab; }
  void activateTab(int index);  // with its title
  const std::shared_ptr<TabButton>& tab(int index) const { return _tabs.at(static_cast<std::size_t>(index)); }

  void showLoginPanel(bool shown) { _loginPanel->visible = shown; }
  const std::shared_ptr<VortElement>& facebookButton() const { return _facebookButton; }
  const std::shared_ptr<VortTexture>& heart() const { return _heart; }

 private:
  void addTabs(VortElementContainer& face, const Clip& art);

  int _activeTab;
  std::shared_ptr<VortTextRendered> _title;
  std::array<std::shared_ptr<TabButton>, 2> _tabs;
  std::shared_ptr<VortElement> _searchBox, _loginPanel, _facebookButton;
  std::shared_ptr<VortTexture> _heart;
};
