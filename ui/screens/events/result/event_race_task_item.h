#pragma once

#include <string>

#include "platform/scene/object.h"

namespace zr {

class Image;
class Label;

// One line of the statistics after an event's race.
class EventRaceRewardTaskItem : public Component {
 public:
  struct Palette {
    Color stick1, stick2, back, text;
    static void Describe(FieldTable& table);
  };

  // Shows `value` times `factor`. The postfix is a key of the text table, or empty.
  void Repaint(const std::string& name, int value, bool highlighted, float factor,
               const std::string& postfix);
  static std::string ValueText(int value, float factor);
  static void Describe(FieldTable& table);

 private:
  Palette _disabledPalette, _enabledPalette;
  Ref<Label> _taskNameLabel, _taskRewardLabel;
  Ref<Image> _stick1, _stick2, _back;
};

}  // namespace zr
