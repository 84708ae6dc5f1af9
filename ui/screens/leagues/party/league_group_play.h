#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "ui/screens/social/friends/friend_group.h"

namespace zr {

class Button;
class Image;
class Label;
class LeagueGroupPlayerCard;
class LeagueScreenV4;
class WidgetsTopInfoController;

// The party's panel on the league screen. With a second member, the race button makes way for the ready button, and
// each member's game starts the race as soon as it sees everybody ready.
class LeagueGroupPlay : public Component {
 public:
  std::function<void()> onReadyPressed;  // without effect

  void Repaint();
  void UpdateState();
  static bool HaveEnoughPlayersForGame();
  static bool GroupWasCreated();
  void Clear();

  void OnReadyClick();
  void OnNotReadyClick();
  void OnLeaveClick();
  void LeaveGroup();  // and the league screen

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  static bool IsReady();
  void AskFor(FriendGroup::ReadyState state);
  void RepaintCards();
  Routine UpdateBackButtonLock();
  Ref<LeagueScreenV4> LeagueScreen() const;
  void ClearBlocker();

  // --- settings ---
  Ref<SceneObject>
      raceBtn;  // holds the league screen's button, which that screen hides for reasons of its own
  Ref<Button> readyBtn, notReadyBtn, leaveBtn;
  Ref<SceneObject> panelTolock;  // without effect: the whole screen is locked
  Ref<Label> headerLabel;
  Ref<SceneObject> cityFrame;  // around the picture
  Ref<Image> cityPicture;
  std::string soloText = "Solo race", teamText = "Team race";  // text keys
  std::vector<Ref<LeagueGroupPlayerCard>> items;               // for the places beside the player's own

  // --- state ---
  Ref<WidgetsTopInfoController> topInfo;
  bool _isCleared = true;  // hidden, or its race has started
  // The race button comes where the ready button was, and must not catch a tap that was meant for that one.
  bool _hadFriends = false, _isRaceHeldBack = false;
};

}  // namespace zr
