#pragma once

#include <memory>

#include "foundation/settings/score_settings.h"
#include "platform/core/life.h"

namespace zr {

class Participant;

// A short timed side task that one participant holds: to reach an amount of something before its time is up. It runs by
// the game's clock, so it doesn't expire during a pause.
class InstantTask : public Living {
 public:
  // Throws std::logic_error for a type that has no task.
  static std::unique_ptr<InstantTask> Create(const InstantTaskSettings& settings, Participant& participant);

  const InstantTaskSettings& Settings() const { return _settings; }
  int ActionsComplete() const { return ToInt(_actionsComplete); }
  bool HasTimeExpired() const;
  virtual bool IsCompleted() const { return _isCompleted; }
  virtual bool IsFailed() const { return false; }
  bool IsActive() const { return !HasTimeExpired() && !IsCompleted() && !IsFailed(); }

  void Process();  // once a frame while it is active

 protected:
  InstantTask(const InstantTaskSettings& settings, Participant& participant);
  virtual float MeasureProgress() = 0;  // the amount reached since the task began

  const Ref<Participant> _participant;

 private:
  const InstantTaskSettings& _settings;
  const double _lifetimeEnd;  // seconds of game time
  float _actionsComplete = 0;
  bool _isCompleted = false;
};

}  // namespace zr
