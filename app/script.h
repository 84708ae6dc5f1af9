#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace zr {

// What a player would do, written down, for pictures and tests without one. The lines run one after the other:
//
//   wait Garage_new              # until that scene, maybe a season's, stands or that screen is on top, 60 seconds at most
//   controls                     # prints what can be tapped now
//   tap PlayButtonView.button    # see NamedControls; fails if the control is missing, disabled or covered
//   await WarningPopup.okBtn     # until that control can be tapped; fails after 60 seconds
//   type AB12CD                  # into the text field that was tapped last
//   wait 2.5                     # seconds
//   adult                        # passes the age gate and declines personal ads, if the account is new
//   cheat mid_game               # some weeks of play, or an item such as Coin#500, from the game server that ./play starts
//                                # for a script; any other one needs --developer
//   back                         # the device's back key
//   key Left down                # down, up, or nothing for a short press; keys as in the enumeration Key
//   touch 0 began 320 40         # finger, began/moved/ended, pixels with y up
//   match                        # searches an online league race, as the league screen does
//   race-time 12                 # waits until a race has run for so many seconds: in an online race, the same tick for all
//   lesson Step2Nitro            # with --tutorial: waits until that step runs and has stopped the race
//   standings                    # waits until everybody has finished, and prints the places
//   say done                     # prints the word, for a program that watches this one
//   screenshot bend.png
//   quit
//
// A line that begins with a number waits for that frame first.
class Script {
 public:
  static Script Parse(std::string_view text);  // throws std::invalid_argument, which names the line

  // Call it before each frame. Throws std::runtime_error, which names the line, when a step fails.
  void Play();
  bool IsOver() const { return _next == _steps.size(); }
  double LongestFrame() const;  // in seconds: a longer one would pass the race time that the script waits for

 private:
  struct Step {
    // Runs before each frame until it answers true. It is told how many real seconds ago it first ran.
    std::function<bool(double seconds)> run;
    std::string line;               // for messages
    std::optional<float> raceTime;  // that it waits for, seconds
  };

  std::vector<Step> _steps;

  size_t _next = 0;
  double _stepStart = 0;  // real seconds
};

void SaveScreenshot(const std::string& file);  // throws std::runtime_error when it can't be written

}  // namespace zr
