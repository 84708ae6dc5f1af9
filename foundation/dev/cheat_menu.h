#pragma once

#include <string>
#include <vector>

#include "foundation/startup/singletons.h"

namespace zr {

class Camera;
class DeviceTime;
class FpsMeter;

// The frame of the developers' menu: its pages' names, its size and the timing of its gestures. The pages themselves
// are not part of the game. While the menu shows, time stands still and some screens take no touches.
class CheatMenu : public SingletonDestructible<CheatMenu> {
 public:
  // clang-format off
  enum class State {
    Waiting, Main, Money, Exp, DailyVaziruru, RaceCam, Race, PlayerInput, Upgrade, Tickets, Lootboxes = 11,
    DailyTasks, Time, Campaign, CollectorLevel, League, Score, Sound, Shop, BackendSuite, AdNetworks, Replay,
    Tutorial, DailyReward, Vfx, News, GlobalEvents, Halloween, Debug, GraphicsDebug, Friends, Screens,
    SocialNetwork, StartChallengeRace, SelectBackend, TestCollections, TestAchievements, Bonuses, Cars,
    ServerTime, InGameBonuses, Stars, Ads, Offers, DailyChallenge, WeeklyChallenge, CustomerSupport, Seasons,
    BuySkins, RatingInfluence, OfferWall,
  };
  // clang-format on

  int cheatMenuFontSize = 10;
  float swipeTime = 0.75f, holdTime = 0.5f;  // seconds
  std::string testSound = "Play_Footstep", secondTestSound = "Play_Footstep";
  Ref<Camera> clearCamera;
  Ref<FpsMeter> fpsMeter;
  Ref<DeviceTime> deviceTime;

  Vec2 scrollPos;  // of the current page

  // Visibility outlives the scene and its menu. Hiding restores the time scale from before.
  static bool IsVisible();
  static void SetVisible(bool visible);

  State GetState() const { return _menuState; }
  void SetState(State state);  // scrolls back to the top

  static bool IsLandscape();
  int Width() const { return IsLandscape() ? _width : _height; }  // pixels
  int Height() const { return IsLandscape() ? _height : _width; }

  static void Describe(FieldTable& table);

 private:
  int _width = 500, _height = 250;  // pixels, in landscape
  State _menuState = State::Main;
};

}  // namespace zr
