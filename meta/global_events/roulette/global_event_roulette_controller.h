#pragma once

#include <memory>

#include "meta/global_events/engine/global_event_controller.h"

namespace zr {

class IGlobalEventRoulette;

class IGlobalEventRouletteController {
 public:
  virtual ~IGlobalEventRouletteController() = default;

  // 0 is the left roulette, 1 the right one. Null when the event has no settings for it.
  virtual std::shared_ptr<IGlobalEventRoulette> GetRoulette(int index) const = 0;
};

// The roulettes of one global event, and their badge. It shows for a free attempt and for an affordable multi draw. An
// affordable single draw counts only until the player has made one in this session.
class GlobalEventRouletteController : public IGlobalEventController, public IGlobalEventRouletteController {
 public:
  static bool& RollRouletteInThisSession();

  void Update() override {}
  void SetEventType(GlobalEventRow event) override { _globalEventPrefab = std::move(event); }
  void Stop() override {}
  bool HasNotification() const override;
  std::shared_ptr<IGlobalEventRoulette> GetRoulette(int index) const override;

 private:
  GlobalEventRow _globalEventPrefab;
};

}  // namespace zr
