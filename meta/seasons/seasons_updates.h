#pragma once

#include <deque>
#include <memory>
#include <string_view>

#include "platform/core/life.h"
#include "schema/types/seasons_calls.h"

namespace zr {

// One thing to do about a change of the season's progress that the game server has pushed.
class BaseUpdateEventHandler {
 public:
  explicit BaseUpdateEventHandler(schema::TSeasonProgressUpdateEvent event) : _event(std::move(event)) {}
  virtual ~BaseUpdateEventHandler() = default;

  virtual std::string_view Name() const = 0;
  virtual bool CanHandle() const = 0;  // now
  virtual void Handle() = 0;

 protected:
  schema::TSeasonProgressUpdateEvent _event;
};

// Shows what a new pass has brought, once no race, popup or other reward is in the way.
class UpdateEventPopupHandler : public BaseUpdateEventHandler {
 public:
  using BaseUpdateEventHandler::BaseUpdateEventHandler;
  std::string_view Name() const override { return "UpdateEventPopupHandler"; }
  bool CanHandle() const override;
  void Handle() override;
};

class LevelUpPopupHandler : public UpdateEventPopupHandler {
 public:
  using UpdateEventPopupHandler::UpdateEventPopupHandler;
  std::string_view Name() const override { return "LevelUpPopupHandler"; }
  void Handle() override;
  void AddRewardsOf(const schema::TSeasonProgressUpdateEvent& event);
};

// Reports gained experience, except that of daily tasks, which report their own.
class ExpAnalyticHandler : public BaseUpdateEventHandler {
 public:
  using BaseUpdateEventHandler::BaseUpdateEventHandler;
  static bool IsDailyTask(std::string_view sourceId);  // a task type's name, "_" and a number
  std::string_view Name() const override { return "ExpAnalyticHandler"; }
  bool CanHandle() const override { return true; }
  void Handle() override;
};

// Queues the handlers of the pushes and runs them one at a time, each when it can.
class SeasonsUpdates : public Living {
 public:
  void EnqueueUpdate(const schema::TSeasonProgressUpdateEvent& event);
  void Tick();  // the first handler runs a frame later, if it still can

 private:
  bool CanHandleFirst() const { return !_handlers.empty() && _handlers.front()->CanHandle(); }
  void TryHandle();

  std::deque<std::unique_ptr<BaseUpdateEventHandler>> _handlers;
};

}  // namespace zr
