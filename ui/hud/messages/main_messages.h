#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Animator;
class ClipPlayer;
class Collidable;
class Image;
class Label;
class Sprite;

// The large banners: who wrecked the player, whom the player wrecked, and which team is about to win. A banner's root
// may have a clip player, which plays when it shows.
class HUDMainMessages : public Component {
 public:
  struct EliminatedMessage {
    Ref<SceneObject> root;
    Ref<Label> header, name;  // the name's first text is its format: {0} the attacker, {1} the colour
    std::string sandwitchedTxt, eliminatedTxt;  // keys
    static void Describe(FieldTable& table);
  };
  struct EliminateOpponentMessage {
    Ref<SceneObject> root, topZone, bottomZone;  // the top zone shows from the second wreck in a row on
    Ref<Label> name, combo;
    float comboCollectDuration = 4, animationDurtation = 1;  // seconds
    std::vector<std::string> countDescription;               // keys, for one wreck, two, ...
    std::string teammateDescription;                         // key; such a wreck is no feat and doesn't count
    static void Describe(FieldTable& table);
  };
  struct TeamWinningMessage {
    Ref<SceneObject> root;
    Ref<Label> winTxt;
    Ref<Image> arrow;
    std::shared_ptr<Sprite> teamBlue, teamOrange;
    std::string winBlueText, winOrangeText;  // keys
    static void Describe(FieldTable& table);
  };

  Ref<SceneObject> crashed;
  EliminatedMessage eliminated;
  EliminateOpponentMessage eliminateOpponent;
  TeamWinningMessage teamWinning;
  Color colorBlue, colorOrange;  // of the player's side and of the other

  void HideAll();
  void ShowOpponentEliminated(bool isTeammate, const std::string& name);

  void OnCreated() override;
  void OnEnabled() override { HideAll(); }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  struct Wreck {
    bool isTeammate = false;
    std::string name;
    int count = 1;  // in a row; 0 for a team mate
  };

  static void ShowBanner(SceneObject& root);
  void CrashCameraOnActivate();
  void ShowEliminated(const std::string& headerKey) const;
  void OnDestructed(Collidable& victim, Ref<Collidable> attacker);
  void UpdateWrecks();
  void OnTeamScoreCritical(int team, bool isCritical);
  void UpdateTeams();

  std::string _eliminatedFormat;
  std::deque<Wreck> _wrecks;  // not yet shown
  int _wreckCount = 0;
  float _wreckTimer = 0, _teamTimer = 0;  // seconds left of the two banners
  int _criticalTeam = 0, _announcedTeam = 0;
  float _criticalSeconds = 0;  // for which that team has been critical
};

// A line on a coloured strip, which any part of the HUD can show.
class HUDNotificationMessage : public Component {
 public:
  enum class TypeMsg { Red, Black };
  struct ColorScheme {
    TypeMsg type = TypeMsg::Red;
    Color colorText, colorBg;
    static void Describe(FieldTable& table);
  };

  Ref<Label> text;
  Ref<Image> bg;
  Ref<ClipPlayer> animatin;  // its object is the banner
  std::vector<ColorScheme> schemes;

  // 0: until it is hidden or replaced.
  static void Show(TypeMsg type, const std::string& text, float seconds);
  static void Hide();

  void OnCreated() override { _instance = *this; }

  static void Describe(FieldTable& table);

 private:
  Routine ShowMsg(std::string message, float seconds);
  void HideMsg();

  static inline Ref<HUDNotificationMessage> _instance;
};

// Shows the race's announcements from one of their two queues, one at a time.
class HUDRaceNotifications : public Component {
 public:
  enum class NotificationsCollection { Common, Player };

  Ref<Animator> animatorBig;
  Ref<Label> label, labelName;  // the second may be unset, like the strip
  Ref<Image> blackStrip;
  float cooldown = 1.5f;  // seconds
  NotificationsCollection collectionType = NotificationsCollection::Common;

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  double _nextNotificationTime = 0;  // game time
};

}  // namespace zr
