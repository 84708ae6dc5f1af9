#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "ui/screens/results/common/race_result_screen.h"

namespace zr {

namespace schema {
struct Mail;
struct TLeagueStatusResponse;
struct TLootbox;
struct TTrophyRoadMilestone;
}  // namespace schema

class Button;
class ClipPlayer;
class Image;
class Label;
class LeagueRewardScreenBottom;
class LeagueRewardTrophyRoad;
class LeaguesRewardScreenV2Header;
class ResultScreenFriendReadyCard;

// What a league race has brought: trophies, the way on the trophy road, and a box. The race's mail is claimed when the
// player leaves, for the league's screen or for the next race. A party races again once all its members are ready.
class LeaguesRewardScreen_V2 : public RaceResultScreen<LeaguesRewardScreen_V2> {
 public:
  static Ref<LeaguesRewardScreen_V2> Open(std::shared_ptr<schema::Mail> mail);

  // The race's box has found no slot and was opened at once.
  static bool LootboxPickedUp();
  static void SetLootboxPickedUp(bool isPickedUp);

  void Repaint();
  void RepaintTutorial(bool isMvp);  // after the player's first league race, which has no mail

  // --- what the buttons do ---
  void PlayAgainPressed();
  void PlayAgain();
  void Next();
  void ShowMeOrTrophyRoad();
  static void OnInfo();
  static void OnOpenNow(std::shared_ptr<schema::TLootbox> lootbox);

  using BaseScreen::OnShow;
  void OnShow() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;  // lost trophies are on offer for some minutes only
  static void Describe(FieldTable& table);

 private:
  void OnBackKey() override { Next(); }
  void OnUpdateLeagueStatus(const schema::TLeagueStatusResponse& status) { RepaintLeagueStatus(status); }
  void OnNewMail(schema::Mail& mail);

  // --- painting ---
  void RepaintCurrentStatus();
  void RepaintLeagueStatus(const schema::TLeagueStatusResponse& status);
  void RepaintHeader(int delta);
  void RepaintTrophyRoad(int currentCups);
  void RepaintBottom(int delta);
  void RepaintFriendsStatus();
  void RepaintMVPContainerOrInfo();
  void RepaintLootbox(const std::shared_ptr<schema::TLootbox>& lootbox);
  void ShowLootbox(const std::string& iconId, bool isMvp);
  void HideUntilLaidOut();

  // --- leaving ---
  void AnimateOut(std::function<void()> then);
  void ComeBack();
  void StartNextRace();
  void ClaimCoinsFromRoad(const schema::TTrophyRoadMilestone& milestone);

  // --- settings ---
  Ref<Button> _btnPlayAgain, _btnNext, _btnAdd, _btnInfo, _openNowButton;
  Ref<LeaguesRewardScreenV2Header> _header;
  Ref<LeagueRewardTrophyRoad> _trophyRoad;
  Ref<LeagueRewardScreenBottom> _bottom;
  Ref<Image> _lootboxIcon;
  Ref<SceneObject> _mvpIcon, _nomoreEmptySlots, _rewardsLabel, _lootboxContainer, _winOrBecomeMVPContainer,
      _openNowText, _openedMark;
  Ref<SceneObject> _boosterHolder;  // may be missing
  Ref<Label> _addButtonLabel, _gearsLabel;
  Ref<Animator> _animator;
  Ref<ClipPlayer> _lootboxAnimation;
  float _exitAnimDuration = 1, _lootboxAnimDelay = 1;                // seconds
  std::vector<Ref<ResultScreenFriendReadyCard>> _friendsReadyState;  // one for each place in a party

  // --- state ---
  int _trophiesRecoverCount = 0;
  bool _gotoProfile = false;  // the bottom bar leads to the trophy road
  bool _isTrophiesRecovered = false;
  bool _isLeaving = false;
  bool _isTakingReward = false;  // before the next race
};

}  // namespace zr
