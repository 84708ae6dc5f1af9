#pragma once

#include <string>

#include "platform/scene/object.h"

namespace zr {

class Image;
class Label;

// The base of the panels that show somebody's collector level as a bar between this level and the next.
class CollectorLevelLabels : public Component {
 public:
  static void Describe(FieldTable& table);

 protected:
  void ShowCollectorLevel(int level, int points);

 private:
  Ref<Label> expLabel, levelLabel, nextLevelLabel;
  std::string expLabelTemplate = "{0}";
  Ref<Image> levelProgressBar;
};

}  // namespace zr
