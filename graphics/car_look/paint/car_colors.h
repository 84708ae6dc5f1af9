#pragma once

#include "platform/particles/gradient.h"
#include "platform/scene/object.h"

namespace zr {

// The colours of the debris that a car sheds when it is hit.
class CarColors : public Component {
 public:
  const Gradient& DebrisColor() const { return _debrisColors; }
  void CopyFrom(const CarColors& source) { _debrisColors = source._debrisColors; }

  static void Describe(FieldTable& table) { table.Field("debrisColors", &CarColors::_debrisColors); }

 private:
  Gradient _debrisColors{{0.5f, 0.5f, 0.5f, 1}, {0.5f, 0.5f, 0.5f, 1}};
};

}  // namespace zr
