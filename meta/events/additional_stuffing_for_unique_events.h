#pragma once

#include <string>

#include "platform/scene/object.h"

namespace zr {

// Marks a decoration of a race scene that belongs to a global event: it is shown while that event runs, and destroyed
// otherwise. As a rule the object is stored inactive and decided when the race applies its settings.
class AdditionalStuffingForUniqueEvents : public Component {
 public:
  std::string eventId;
  bool immediateInstance = false;  // decided as soon as it is created

  static void ActivateEvents();  // decides all others in the loaded scenes
  static void AnswerRaces();     // from now on races call that

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
