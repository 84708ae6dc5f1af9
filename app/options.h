#pragma once

#include <optional>
#include <string>
#include <vector>

namespace zr {

// What stands behind ./play on the command line.
struct Options {
  int width = 0, height = 0;  // pixels; 0: 1280 x 720, or less on a small screen or a slow machine
  int frames = 0;             // ends after so many; 0: when the player quits
  std::string screenshot;     // PNG of the last frame
  std::string recordSound;    // WAV of all that is heard
  std::string script;         // scripted input, see script.h
  std::string scene;          // content/scenes/<name>; empty: the game's first one
  std::string data;           // folder of the player's files; empty: the user's usual one
  std::string server;         // address of the game server; empty: the one in the settings
  std::string race;           // a race to run on its own, or "list"
  std::string car;            // that the player drives in it; empty: his own
  int seed = 0;               // of the random numbers; 0: another one in each run
  bool tutorial = false;      // is played also with a script or another first scene
  bool autopilot = false;     // the AI drives the player's car
  bool undrawn = false;       // nothing is drawn, and frames follow each other at once
  bool offScreen = false;     // also where there is a display
  bool fullScreen = false;    // F11 changes it
  bool figures = false;       // prints the speed at the end
  bool verbose = false;       // prints warnings and the steps of the start, not only errors
  int speed = 1;              // of online races, which all their processes must share

  // --- as a race server ---
  bool raceServer = false;
  int port = 7777;                 // UDP; 0: any free one
  int ports = 1;                   // that may be tried from there on
  std::string listen = "0.0.0.0";  // the network interface; this one stands for all
  std::string logFolder;           // empty: it keeps no log file
  std::string route;               // in place of the race's own

  // Whether nobody has to be there: after some frames, a script or a race that the AI drives.
  bool EndsByItself() const { return frames || !script.empty() || (autopilot && !race.empty()); }

  // None when the program has only to print its help; throws std::invalid_argument with a text for the player.
  static std::optional<Options> Parse(const std::vector<std::string>& arguments);
  static std::string Help();

  // Of the player's files. Each game server has accounts of its own, so each but this machine's has a folder inside. Empty for
  // a race on its own, which leaves the player's files alone: the world then makes a temporary one.
  std::string DataFolder() const;
  std::string ServerFolder() const;  // the name of that folder inside; empty for this machine's game server
};

}  // namespace zr
