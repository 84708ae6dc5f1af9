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

class SeasonPartner {
 public:
  virtual ~SeasonPartner() = default;
  virtual SceneName TrySwitchScene(SceneName scene) const { return scene; }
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
