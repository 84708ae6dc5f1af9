#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/upward/features.h"
#include "meta/tutorial/tutorial_block_type.h"
#include "ui/tests/screen_driver.h"

namespace zr {

// What has to outlive the world of a LessonPlayer. With the environment variable LESSON_PICTURES it opens a display, and
// the player writes a picture of every step into that folder. LESSON_WIDTH gives the display another shape.
class LessonSurroundings {
 protected:
  LessonSurroundings();
  ~LessonSurroundings();

  std::string picturesFolder;
  TemporaryFolder savedGames;
};

// Plays like a beginner, against a real game server. It taps what the tutorial points at. When nothing is pointed at,
// it finishes races, collects what is offered and closes announcements; once the menus rest, it runs the test's errand.
// It fails the test when a hint is unreadable, covers its target or leaves the player nothing to tap.
class LessonPlayer : protected LessonSurroundings, public ScreenTest {
 protected:
  using Block = DynamicTutorialBlockType;

  void BeginSession();  // sets a new world up as the shipped game does
  // Both bring a new account to the garage with its first car.
  void PlayIntroRace();
  void StartAfterIntroRace();

  [[nodiscard]] bool PlayUntil(const std::function<bool()>& isDone, const std::function<void()>& errand = {});
  [[nodiscard]] bool PlayLesson(Block block, const std::function<void()>& errand = {});

  bool TapOnward();             // collects an offer or closes an announcement; false when there is none
  static void EndRaceForAll();  // the player comes in first

  void Restart();  // as after a crash: only what the game has written to its data folder remains
  void DropConnection();

  bool drivesRaces = false;    // the AI does; otherwise each race is won as soon as no lesson needs it
  bool isBestOfTeam = false;   // in the first league race
  bool putsLeaguesOff = true;  // when they are announced
  std::vector<std::string> shownSteps;  // the uids, in the order in which the player first saw them
  std::vector<Feature> unlocked;        // for good, in their order
  // What the game has asked the player to tap since the last race, each behind the name of its screen.
  std::vector<std::string> forcedTaps;
  int tutorialBoxesGot = 0;
  // Runs when a step is seen for the first time. It returns true if it has interrupted the game.
  std::function<bool(const std::string& uid)> onNewStep;

 private:
  void CountTutorialBoxes();
  static std::string ShownStep();  // empty while none shows its hint or comic
  bool Follow(const std::string& uid);
  void InspectHint(const std::string& uid) const;
  void NoteTap(std::string_view what);
  void TakePicture(const std::string& name);
  bool FinishRace();

  std::unique_ptr<Living> _session;
  std::string _lastStep;
  int _restarts = 0, _taps = 0, _tutorialBoxesHeld = 0;
};

}  // namespace zr
