#pragma once

#include <functional>
#include <string>
#include <vector>

#include "services/ads/ads_manager.h"
#include "ui/screens/race_entry/animated_popup.h"

namespace zr {

class Button;
class Label;

// Gives back the trophies that a league race has cost, for an ad or for gears. The game server decides whether it may.
class SaveTrophiesScreen : public AnimatedPopup<SaveTrophiesScreen> {
 public:
  static void Open(int trophiesCount, std::function<void()> onRecover);

  void Repaint();
  void OnWatchAd();
  void OnRestore();
  void OnCancel() {
    AnimateOut([] { Close(); });
  }

  void OnEnabled() override;
  void OnFrame() override;  // closes it once it is too late
  static void Describe(FieldTable& table);

 private:
  void RestoreForAd(const AdsManager::Done& done);
  void OnRestored();
  static void AnalyticsBeforeClaim();
  static void AnalyticsOnClaim(int cups);

  // --- settings ---
  Ref<Button> _btnWatchAd, _btnRestore;
  std::vector<Ref<Button>> _closeBtns;
  Ref<Label> _priceLabel, _triesLabel, _messageLabel;
  std::string _messageText = "Get back the {0} trophies that you lost in this race!";
  std::string _priceText = "<sprite=\"Atlas_for_tags\" name=\"vaziruru_currency\"> <color={1}>{0}</color>";
  std::string _triesText = "Tries left: <color={2}>{0}/{1}</color>";

  // --- state ---
  int _trophiesCount = 0;
  std::function<void()> _onRecover;
};

}  // namespace zr
