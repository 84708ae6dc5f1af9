#pragma once

#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

class Participant;

// The box between a gate's posts. It tells who collects the gate, and lets nobody collect it again before having stayed
// away for two seconds.
class GateScoreTrigger : public Component {
 public:
  float colliderWidthOffset = 1;  // metres that it reaches beyond each post

  Notification<Participant&> onCollectedGate;

  void RevalidateTrigger(const Vec3& firstPost, const Vec3& secondPost);  // positions in the world
  void Disable();

  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  struct Entry {
    Ref<Participant> participant;
    double time = 0;  // seconds of game time
  };

  bool AssistInTutorial(const Participant& participant);
  double& LastEntryTime(Participant& participant);

  std::vector<Entry> _playersPassed;
};

}  // namespace zr
