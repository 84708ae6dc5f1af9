#pragma once

#include <string>

#include "ui/framework/screens/base_screen.h"

namespace zr {

class UITab;
class UITabs;

// The news page and the player's letters, on a tab each. The tabs' pages look after themselves.
class InboxPopup : public SimpleScreen<InboxPopup>, public IMultiFrameScreen {
 public:
  static Ref<InboxPopup> ShowNews() { return ShowTab(&InboxPopup::_tabNews); }
  static Ref<InboxPopup> ShowMail() { return ShowTab(&InboxPopup::_tabMail); }

  std::string CurrentTabName() const override;
  static void Describe(FieldTable& table);

 private:
  static Ref<InboxPopup> ShowTab(Ref<UITab> InboxPopup::*tab);

  Ref<UITabs> _tabs;
  Ref<UITab> _tabNews, _tabMail;
};

// Shows its badge while a letter is unread or has something to claim.
class InboxButtonNotification : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void Repaint();

  Ref<SceneObject> _notification;

  std::unique_ptr<Living> _subscriptions;  // owns them while the component is enabled
};

// Asks for new letters every few seconds.
class MailUpdater : public Component {
 public:
  void OnEnabled() override { StartRoutine(Poll()); }
  void OnDisabled() override { StopAllRoutines(); }

 private:
  static Routine Poll();
};

}  // namespace zr
