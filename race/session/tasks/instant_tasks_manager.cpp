/*
 * Connects the triggers on the track with the tasks of the participants. A trigger raises a static
 * event, the manager creates the task in the participant's holder, and OnFrame advances the tasks
 * of registered racers and clears those that are over. Registration comes from the events of the
 * race: a car getting its participant, or an opponent being replaced. Holders can exist before
 * registration, since a trigger creates one as well.
 */
#include "race/session/tasks/instant_tasks_manager.h"

#include "foundation/settings/gameplay_settings.h"
#include "platform/core/log.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"

namespace zr {

void InstantTaskTrigger::OnTriggerEnter(Collider& other) {
  const Ref<CarController> car = other.Get<CarController>();
  // Contacts by anything but a car with a participant are ignored.
  if (car && car->Player()) onEnter.SafetyInvoke(taskType, *car->Player());
}

void InstantTaskTrigger::Describe(FieldTable& table) {
  table.Field("taskType", &InstantTaskTrigger::taskType);
}
template struct Registered<InstantTaskTrigger>;

// The null result for a type without settings leaves the holder empty, so a later trigger can
// still fill it.
std::unique_ptr<InstantTask> InstantTasksManager::GetTaskByType(InstantTaskType type,
                                                                Participant& participant) {
  if (const InstantTaskSettings* settings = GameplaySettings::InstantTasks().GetTaskInfoByType(type))
    return InstantTask::Create(*settings, participant);
  LogError("The instant task {0} has no settings", type);
  return nullptr;
}

void InstantTasksManager::LateInit() {
  InstantTaskTrigger::onEnter.Add(this, &InstantTasksManager::OnTriggerEntered);
  if (const Ref<RaceEventsMediator> bus = RaceEventsMediator::Instance()) {
    bus->onAttachParticipantToCar.Add(this, &InstantTasksManager::OnAttachParticipantToCar);
    bus->onReplaceOpponentInRace.Add(this, &InstantTasksManager::OnReplaceOpponentInRace);
  }
}

// The reference points into a vector that may grow, so use it before the next call that can add or
// erase a holder.
InstantTasksManager::Holder& InstantTasksManager::HolderOf(Participant& participant) {
  const auto found = std::ranges::find(_holders, Ref(participant), &Holder::participant);
  return found != _holders.end() ? *found : _holders.emplace_back(participant);
}

// A racer who respawns is registered already, and keeps the task.
void InstantTasksManager::OnAttachParticipantToCar(CarController& car, bool isPitStop) {
  if (isPitStop || !car.Player() || car.Player()->isNotPlayable) return;
  // The limit counts opponents, so there is room for one racer more. With a limit of 5 the sixth
  // racer still finds 5 registered and gets in, and the seventh finds 6 and doesn't.
  if (std::ranges::count(_holders, true, &Holder::isRegistered) <= Race::Instance()->OpponentsLimit())
    HolderOf(*car.Player()).isRegistered = true;
}

void InstantTasksManager::OnReplaceOpponentInRace(const std::string& previousId,
                                                  Participant& newParticipant) {
  // Removes the replaced opponent together with the task, which frees the place that the newcomer
  // then takes without a check of the limit.
  std::erase_if(_holders, [&](const Holder& holder) {
    return !holder.participant || holder.participant->id == previousId;
  });
  HolderOf(newParticipant).isRegistered = true;
}

void InstantTasksManager::OnTriggerEntered(InstantTaskType type, Participant& participant) {
  // A participant who isn't registered gets a task too. It waits in the holder, but its time is
  // already running.
  std::unique_ptr<InstantTask>& task = HolderOf(participant).task;
  if (task) return;
  task = GetTaskByType(type, participant);
  if (task) onTaskReceive.SafetyInvoke(participant, task->Settings());
}

void InstantTasksManager::OnFrame() {
  if (!Race::Instance()) return Destroy(Ref(Object()));
  if (!Race::IsOn()) return;
  // The loop below dereferences the participants, so holders whose participant is gone have to go
  // first.
  std::erase_if(_holders, [](const Holder& holder) { return !holder.participant; });
  // By index, because listeners may add holders.
  for (size_t i = 0; i < _holders.size(); ++i)
    if (_holders[i].isRegistered && _holders[i].task && !Advance(*_holders[i].participant, *_holders[i].task))
      _holders[i].task = nullptr;
}

// False when the task is over.
bool InstantTasksManager::Advance(Participant& participant, InstantTask& task) {
  // These checks see what Process left behind in the previous frame. They come before the test of
  // IsActive, which would otherwise drop a finished task without telling anyone.
  if (task.IsCompleted()) onTaskComplete.SafetyInvoke(participant, task.Settings());
  if (task.IsFailed()) onTaskFail.SafetyInvoke(participant, task.Settings());
  // A task that reached its amount in its last moment counts as complete, not as late. The task of
  // avoiding damage needs this too, since it completes by running out of time.
  if (task.HasTimeExpired() && !task.IsCompleted()) onTimeUp.SafetyInvoke(participant, task.Settings());
  if (!task.IsActive()) return false;
  const int before = task.ActionsComplete();
  task.Process();
  // Compares whole numbers, so a distance that grows by a fraction of a yard isn't reported until
  // the integer changes.
  if (PlayerContext::IsPlayer(participant) && task.ActionsComplete() != before)
    onPlayerTaskActionExecuted.SafetyInvoke(task.ActionsComplete());
  return true;
}

template struct Registered<InstantTasksManager>;

}  // namespace zr
