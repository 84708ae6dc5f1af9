#pragma once

#include <any>
#include <string>
#include <string_view>

#include "foundation/scenes/scene_name.h"
#include "foundation/upward.h"
#include "platform/core/notification.h"
#include "platform/scene/routine.h"

// What scene loads, race starts and deep links need of the layers above. Each answers for itself with Upward::Offer;
// until then nothing happens.

namespace zr {

// The stack of screens. Screens go by their class names.
class ScreenPartner {
 public:
  virtual ~ScreenPartner() = default;

  virtual Routine LoadBackground();  // the picture behind the loading screen
  virtual void ShowNetworkIssueBackground() {}
  virtual void UnloadAllScreens() {}                        // destroys them
  virtual void ClearStackScreens() {}                       // hides them
  virtual void PrewarmScreen(std::string_view /*name*/) {}  // made and in the stack, but not shown
  virtual void PushScreen(std::string_view /*name*/, const std::any& /*context*/) {}
};

class SeasonPartner {
 public:
  virtual ~SeasonPartner() = default;
  virtual SceneName TrySwitchScene(SceneName scene) const { return scene; }
};

class GameServerPartner {
 public:
  virtual ~GameServerPartner() = default;
  virtual bool IsDisconnected() const { return false; }
  virtual void SaveProfile() {}

  static inline Notification<> onSyncSuccess;  // raised after every successful synchronisation
};

// Quality levels of the graphics.
class GraphicsPartner {
 public:
  virtual ~GraphicsPartner() = default;
  virtual void SetShouldLoadObstacles(bool) {}  // off on devices with little memory
  virtual void LoadQualityProfile() {}
};

class RacePartner {
 public:
  virtual ~RacePartner() = default;

  virtual bool IsRaceOn() const { return false; }  // a race exists and runs
  virtual void SetRaceActive(bool) {}
  virtual void ClearSelectedRace() {}  // and its mode
  virtual void SelectTutorialRace() {}
  virtual void ForgetCars() {}
  virtual void CreateOfflineTeams() {}  // when the race is one of several players
  virtual void CreateFakeMultiplayerTeams() {}
  // --- the race network ---
  virtual void Shutdown() {}
  virtual bool CreateServer(int /*port*/, bool /*withLocalClient*/) { return false; }
  virtual void LoadLevel(SceneName) {}  // here and on the clients
  virtual void JoinServer(const std::string& /*ip*/, int /*port*/) {}
  virtual void StartMatching() {}  // once the friends' profiles are there
};

}  // namespace zr
