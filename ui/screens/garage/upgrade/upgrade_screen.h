#pragma once

#include <memory>
#include <string>

#include "schema/enumerations/common.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class OwnedCar;
class StarUpPopup;
class UpgradeScreenView;
struct UpgradeScreenViewModel;

// One car on the main platform, with its levels and stars to buy, the way to its skins, and the button that selects it.
// A level takes two taps: the first shows what it would bring. The car shown outlasts the screen's closing.
//
// Selecting returns to the screen that waits for a car: one whose flag in MenuSelection is set, else the league's.
class UpgradeScreen : public SimpleScreen<UpgradeScreen> {
 public:
  using CarPtr = std::shared_ptr<OwnedCar>;

  bool buttonsAreBlocked = false;  // by the upgrade lesson

  // These give null and do nothing while the feature is locked.
  static Ref<UpgradeScreen> Open(CarPtr car);
  static Ref<UpgradeScreen> Open(schema::CarBaseId baseId);
  static Ref<UpgradeScreen> OpenRecent();  // the player's current car when none was shown yet
  static bool CanBeOpened();

  static const CarPtr& Car();
  static schema::CarBaseId CurrentCarId();  // None without a car
  static void SetCar(CarPtr car);
  static void ResetData() { SetCar(nullptr); }

  // --- what the buttons do ---
  void Upgrade();
  void OpenStarUpPopup();
  void UpgradeStars();
  void Select();
  void Skins();
  void OnEnhancementGotoClicked();
  void WayToEarn();
  void WayToEarnLevelResource(const std::string& resourceIdCount);
  void WayToEarnStarResource(const std::string& modelName);

  void OnCreated() override;
  void OnShow(bool backNavigation) override;
  Routine RepaintAsync() override;
  void HandleBackPressed(OnComplete onComplete) override;  // closes the star-up popup first
  void OnDestroyed() override { ResetData(); }
  static void Describe(FieldTable& table);

 private:
  static void UpdateCarProfile();
  void OnSynchronised();
  UpgradeScreenViewModel BuildViewModel();
  void UpgradeLevel();
  void OnUpgradeFailed();
  static void GoToGarage();

  Ref<UpgradeScreenView> _view;
  Ref<StarUpPopup> _starUpPopup;
  std::string _upgradeFailedText = "The upgrade didn't go through. Please try again.";

  bool _waitForConfirmation = false;  // between the two taps of a level
  bool _waitServerResponse = false;
  bool _isStarOnItsWay = false;  // also while the player is elsewhere, who could pay for a second one
  bool _showStarGetFX = false;   // for the next repaint only
};

}  // namespace zr
