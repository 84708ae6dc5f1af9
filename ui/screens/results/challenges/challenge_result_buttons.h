#pragma once

#include <functional>
#include <string>

#include "platform/content/resources.h"
#include "ui/widgets/buttons/watch_ad_action_button.h"

namespace zr {

class FormatLabel;

// The captions of the ad button before and after the claim, as keys of the text table.
struct ChallengeResultScreenLocalization : Asset {
  std::string adClaimText = "CLAIM", adClaimedText = "CLAIMED";

  static void Describe(FieldTable& table);
};

struct ChallengeResultButtonsModel {
  bool isEnoughTickets = false;
  int costInTickets = 0;
  bool isChallengeActive = false;          // the race may be restarted
  double raceBtnsAdsFadeDelaySeconds = 0;  // for which restart and next wait while the ad is on offer
  std::string adsReward;                   // a reward item; empty when no ad is on offer
  bool isAdSuccessShown = false;
  bool isAdsBtnInteractable = false;
  std::string adsBtnLabel;
};

class ChallengeResultButtonsModelHelper {
 public:
  void Init(int costInTickets);  // only the first call after a reset counts
  void InitModel(ChallengeResultButtonsModel& model);
  void UpdateModel(ChallengeResultButtonsModel& model, bool isChallengeActive,
                   const ChallengeResultScreenLocalization& localization);
  void Reset() { *this = {}; }

 private:
  static void InitAds(ChallengeResultButtonsModel& model);
  void UpdateTickets(ChallengeResultButtonsModel& model) const;
  static void UpdateAds(ChallengeResultButtonsModel& model,
                        const ChallengeResultScreenLocalization& localization);

  int _costInTickets = 0;
  bool _isInitialized = false, _isModelInitialized = false;
};

// Restart, the ad and next, below a challenge's result. Its layout is ui/results/challenge_buttons.
class ChallengeResultButtonsView : public Component {
 public:
  void Init(std::function<void()> onRestart, std::function<void()> onNext,
            WatchAdActionButton::Actions adActions);
  void Repaint(const ChallengeResultButtonsModel& model);
  void StopNonAdButtonsAnimate() { _nonAdButtonsAnimateTween.Stop(); }
  void SetNonAdButtonsInteractable(bool value);
  void ResetView();
  static void Describe(FieldTable& table);

 private:
  void RepaintTickets(const ChallengeResultButtonsModel& model);
  void RepaintWatchAdButton(const ChallengeResultButtonsModel& model);
  void AnimateNonAdButtonsInteractable(const ChallengeResultButtonsModel& model, bool instant);

  Ref<FormatLabel> _ticketsLabel;  // {0} the cost, {1} its colour as RRGGBB
  Color _notEnoughTicketsColor;
  Ref<Button> _restartBtn, _nextBtn;
  Ref<WatchAdActionButton> _watchAdActionBtn;

  Routine _nonAdButtonsAnimateTween;
  bool _isNonAdButtonsAnimated = false;
};

}  // namespace zr
