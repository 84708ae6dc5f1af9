#pragma once

#include <string_view>

#include "foundation/upward/features.h"
#include "platform/scene/object.h"

namespace zr {

class AutoOpenOfferPopup;
class GarageScreen;
class OfferNotificationWidget;

// Brings the meta-game up to date when the garage opens, and after each repaint of the main menu opens the one popup that
// is due, if any. Nothing here waits for the game server, so a call that fails holds nothing up.
class GarageStarter : public Component {
 public:
  static constexpr std::string_view sessionToUnlockNewsKeySetting = "SessionToUnlockNewsPopup";

  static bool IsFirstLoaded();  // the garage has been started in this run of the program

  void OnCreateGarage(GarageScreen& screen);
  void TryAutoOpenScreenOrPopup();
  bool HasAutoOpenOffers() const;
  static void AutolaunchLocalNetworkRace();  // for developers: joins a race server on this machine

  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  static Routine WarmIcons();
  void OnFeatureChanged(Feature);
  static void TryShowGlobalEventScreen();
  void TryConvertSeasonalCurrency();
  static void OpenFirstDuePopup();
  static bool TryShowPromoRewards();
  static bool IsNewsDue();
  static void ShowNews();

  float _checkDelay = 5;  // seconds between two looks for a new season
  Ref<AutoOpenOfferPopup> _autoOpenOfferPopup;
  Ref<OfferNotificationWidget> _offerNotificationWidget;

  Ref<GarageScreen> _garageScreen;
  bool _halloweenShown = false;    // the conversion was tried
  double _lastCheckTimestamp = 0;  // real time
  Routine _popupLook;              // in the next frame
};

// During the first-run tutorial, sends the player from the garage on to the unpacking of the first car.
class GarageTutorial : public Component {
 public:
  struct HandleResult {
    bool isHandling = false, isRedirected = false;
  };

  HandleResult TryHandle();

 private:
  bool _hasRedirected = false;
};

}  // namespace zr
