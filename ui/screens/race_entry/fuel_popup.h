#pragma once

#include <functional>
#include <string>

#include "foundation/time/unbiased_time.h"
#include "services/ads/ads_manager.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class CollectionsSmallShieldView;
class Label;
class WatchAdButton;

// The player's tickets, the time until the next one, and the two ways to more: an ad and the shop.
class FuelPopup : public SimpleScreen<FuelPopup> {
 public:
  enum class OpenFrom { Garage, ResultScreen };

  static void Open(bool notEnoughTickets = false);

  // Also tells what the race costs. After a refill it closes by itself, and `onTicketsRefilled` runs once.
  static void OpenFromResultScreen(std::function<void()> onTicketsRefilled, int raceCostInTickets);

  void Repaint();
  void Refill();
  void GoToTicketsSectionInShop();
  void OnClickCollectionBonusesInfoIcon();

  using SimpleScreen::OnShow;
  void OnShow() override { Repaint(); }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void OpenAs(OpenFrom openFrom, std::function<void()> onTicketsRefilled);
  void RepaintStateDependentStuff();
  void RepaintTimer(TimeSpan span);
  void ActivateAdsButton();
  Ref<WatchAdButton> AdsButton() const;
  void OnAdSuccessShown(const AdsManager::Done& done, const std::function<void()>& onTicketsRefilled);
  void OnRefillAnimationIsOver();
  static void AnalyticsBeforeClaim();
  static void AnalyticsOnClaim(int tickets, AdsManager::Placement placement);

  // --- settings ---
  Ref<Button> _btnClose, _areaClose, _btnRefill;
  Ref<Label> _timerLabel, _boostersLabel, _refillForAdAmountLabel, _ticketsForRace;
  Ref<CollectionsSmallShieldView> _collectionBonusesInfoIcon;
  Ref<WatchAdButton> _refillForAdButton, _refillForAdOnResultButton;
  std::string _timerText = "Next ticket in {0}", _ticketsText = "+{0}",
              _raceCostText = "Tickets needed for this race: {0}";

  // --- state ---
  OpenFrom _openFrom = OpenFrom::Garage;
  int _raceCostInTickets = 0;
  std::function<void()> _onTicketsRefilled;  // set by a refill
  int _nextTime = 0;                         // seconds, as last painted
};

}  // namespace zr
