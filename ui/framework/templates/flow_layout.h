#pragma once

#include "platform/canvas/layout.h"

namespace zr {

// Children at the sizes that they prefer, row after row like words; centred rows are filled evenly. When there are too
// many, all of them shrink until they fit; a flexible one takes the room that is left.
class FlowLayout : public LayoutGroup {
 public:
  static void Describe(FieldTable& table);

  Vec2 spacing{24, 24};
  float smallestScale = 0.35f;

  LayoutSize SizeAlong(Axis axis) override;
  void Arrange(Axis axis) override;

 private:
  struct Row {
    size_t begin = 0, end = 0;
    Vec2 size;
  };
  std::vector<Row> Rows(const std::vector<AnchoredRect*>& children, float width) const;
  void Balance(const std::vector<AnchoredRect*>& children, std::vector<Row>& rows) const;
};

// A turning ring of dots.
class Spinner : public Component {
 public:
  static void Describe(FieldTable& table);
  float turnsPerSecond = 0.8f;
  void OnCreated() override;
  void OnFrame() override;
};

}  // namespace zr
