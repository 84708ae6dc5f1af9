#pragma once

#include <functional>
#include <string>

#include "foundation/upward/features.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "ui/framework/widgets/widget_collection.h"

namespace zr {

namespace schema {
struct TLeagueStatusResponse;
}
class BaseUIProfileValue;
class CanvasGroup;
class NotificationLayerView;
class TopBarLayoutSwitch;
class UIGrayscale;

// The content of the top bar: the player's name and trophies, the badges, and what its buttons open. The balances on it
// look after themselves (BaseUIProfileValue).
class WidgetsTopInfoController : public Component, public IBackAction {
 public:
  void Repaint();
  void OnMovedToScreen();
  void Back() override;  // also the device's back key
  // While the blocker is on, a tap on the bar and the back key run the action instead.
  void SetBlocker(bool block, const Living* owner = nullptr, std::function<void()> onTap = {});
  Ref<Button> Blocker() const { return _blocker; }
  Ref<BaseUIProfileValue> GlintgoldPanel() const { return _glintgoldPanel; }
  Ref<BaseUIProfileValue> VaziruruPanel() const;
  static bool HaveNotCollectedRewards();  // on the trophy road
  void DisableInputWhenCheatMenu();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void RepaintDefaultLayout();
  void ShowPlayerName();
  void CheckNotifications();
  void OnLeagueStatus(const schema::TLeagueStatusResponse& status);
  void OnFeatureChanged(Feature) { Repaint(); }
  void WireButtons();
  void OpenProfile();
  void OpenTrophies();

  // --- controls ---
  Ref<Button> _btnStore, _btnCommunity, _btnSettings, _btnPlayer, _btnBack, _trophiesButton, _blocker;
  Ref<Button> _btnVehicleToken, _btnSupplyToken, _btnGlintgold, _btnVaziruru, _btnFuel, _btnAutoraceTickets;
  Ref<Label> _playerName, _trophies;
  Ref<NotificationLayerView> _shopNotify;
  Ref<SceneObject> _trophyNotify, _friendNotify, _helpshiftNotification, _playerInfoNotification;
  Ref<UIGrayscale> _playerGrayScale;
  Ref<BaseUIProfileValue> _glintgoldPanel;
  Ref<Image> _topBkg;
  std::vector<Ref<Image>> _frames;
  Ref<CanvasGroup> _topInfoRaycaster;  // lets touches find the bar
  Ref<TopBarLayoutSwitch> _layouts;

  // --- settings ---
  float _checkNotificationsDelay = 1;  // real seconds
  std::string _colorFrameNormal = "#008EBD", _colorFrameSpecialEvent = "#EFF1F6";
  std::string _colorBkgNormal = "#05111A", _colorBkgSpecialEvent = "#26478A";

  // --- state ---
  Ref<BaseScreen> _parentBaseScreen;
  double _timeLastCheckNotifications = 0;  // real time
};

}  // namespace zr
