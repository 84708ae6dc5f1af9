/*
 * Declares the models and views of a screen that announces newly unlocked content. The screen
 * model carries a title key and one optional part for each kind of announcement. The screen view
 * holds a matching child view for each part. Three of the children take their part as an optional,
 * so they also get told when there is nothing to show. The other four have no data to paint.
 */
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "ui/screens/campaign/tiers/campaign_main_view_model.h"
#include "ui/screens/leagues/modes/league_mode_screen.h"

namespace zr {

class Button;
class CampaignBlockView;
class CampaignChapterView;
class Label;

struct UnlockCampaignBlockViewModel {
  // Held by value, so the header of the campaign's model has to be included here; a forward
  // declaration can't name this nested type.
  CampaignMainScreenViewModel::Block desc;
};
struct UnlockCampaignChapterViewModel {
  CampaignMainScreenViewModel::Chapter desc;
};
struct UnlockLeagueSlotViewModel {
  // Both states of the slot travel together: the one now reached and the one before it.
  LeagueModeScreen::ModeSlotDesc descCurrent, descPrev;
};
// The four empty models carry no data: that the optional around one is set is the whole message.
struct UnlockChallengeViewModel {};
struct UnlockLeagueModeViewModel {};
struct UnlockWeeklyChallengeViewModel {};
struct UnlockRacePassViewModel {};

// At most one of its parts is set.
struct UnlockScreenViewModel {
  std::string title;  // a text key
  std::optional<UnlockCampaignBlockViewModel> campaignBlock;
  std::optional<UnlockCampaignChapterViewModel> campaignChapter;
  std::optional<UnlockChallengeViewModel> challenge;
  std::optional<UnlockLeagueModeViewModel> leagueMode;
  std::optional<UnlockLeagueSlotViewModel> leagueSlot;
  std::optional<UnlockWeeklyChallengeViewModel> weeklySlot;
  std::optional<UnlockRacePassViewModel> racePass;
};

// These three borrow the cell of the screen to which the announcement leads. Each hides without its part of the model.

class UnlockCampaignBlockView : public Component {
 public:
  void Repaint(const std::optional<UnlockCampaignBlockViewModel>& model);
  static void Describe(FieldTable& table);

 private:
  // The forward declaration above is enough for this reference; code that calls into the cell
  // needs its full header.
  Ref<CampaignBlockView> _blockView;
};

class UnlockCampaignChapterView : public Component {
 public:
  void Repaint(const std::optional<UnlockCampaignChapterViewModel>& model);
  static void Describe(FieldTable& table);

 private:
  Ref<CampaignChapterView> _chapterView;
};

class UnlockLeagueSlotView : public Component {
 public:
  void Repaint(const std::optional<UnlockLeagueSlotViewModel>& model);
  static void Describe(FieldTable& table);

 private:
  Ref<LeagueModeView> _modeView;
};

// These only mark the art of their announcement.
class UnlockChallengeModeView : public Component {};
class UnlockLeagueModeView : public Component {};
class UnlockWeeklyChallengeView : public Component {};
class UnlockRacePassView : public Component {};

class UnlockScreenView : public Component {
 public:
  void Init(std::function<void()> onGo, std::function<void()> onLater);
  // Takes the model by value because a routine can outlive the caller's statement, and a reference
  // could dangle after the first wait.
  Routine Repaint(UnlockScreenViewModel model);

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _title;
  Ref<UnlockLeagueModeView> _unlockLeagueModeView;
  Ref<UnlockChallengeModeView> _unlockChallengeModeView;
  Ref<UnlockLeagueSlotView> _unlockLeagueSlotView;
  Ref<UnlockCampaignChapterView> _unlockCampaignChapterView;
  Ref<UnlockCampaignBlockView> _unlockCampaignBlockView;
  Ref<UnlockWeeklyChallengeView> _unlockWeeklyChallengeView;
  Ref<UnlockRacePassView> _unlockRacePassView;
  Ref<Button> _laterButton, _goNowButton;

  std::function<void()> _onLater, _onGo;
};

}  // namespace zr
