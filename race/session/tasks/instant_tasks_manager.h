#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/settings/score_settings.h"
#include "foundation/startup/singletons.h"
#include "race/session/tasks/instant_task.h"

namespace zr {

class CarController;

// A trigger on the track that offers a task to every car that drives through it.
class InstantTaskTrigger : public Component {
 public:
  InstantTaskType taskType = InstantTaskType::CollectCoins;

  static inline Notification<InstantTaskType, Participant&> onEnter;

  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);
};

// Hands out the tasks of the track's triggers, one to a participant at a time, and advances those of the racers while
// the race is on. The end of a task is announced one frame after it was decided.
class InstantTasksManager : public SingletonDestructible<InstantTasksManager> {
 public:
  using TaskEvent = Notification<Participant&, const InstantTaskSettings&>;
  TaskEvent onTaskReceive, onTaskComplete, onTaskFail, onTimeUp;
  Notification<int /*actionsComplete*/> onPlayerTaskActionExecuted;

  // None, with an error, for a type that the settings don't list.
  static std::unique_ptr<InstantTask> GetTaskByType(InstantTaskType type, Participant& participant);

  void LateInit() override;
  void OnFrame() override;

 private:
  struct Holder {
    Ref<Participant> participant;
    bool isRegistered = false;  // one of the racers; the tasks of others don't advance
    std::unique_ptr<InstantTask> task;
  };

  Holder& HolderOf(Participant& participant);
  void OnAttachParticipantToCar(CarController& car, bool isPitStop);
  void OnReplaceOpponentInRace(const std::string& previousId, Participant& newParticipant);
  void OnTriggerEntered(InstantTaskType type, Participant& participant);
  bool Advance(Participant& participant, InstantTask& task);

  std::vector<Holder> _holders;
};

}  // namespace zr
