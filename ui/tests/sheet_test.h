#pragma once

#include "ui/examples/sheet.h"
#include "ui/tests/screen_driver.h"

namespace zr {

// A test of pieces that lie on a sheet (ui/examples/sheet.h).
class SheetTest : public ScreenTest {
 protected:
  void Show(const std::string& lines) {
    sheet = OpenSheet(lines);
    Frames(2);
  }
  Ref<SceneObject> At(std::string_view path) const {
    return sheet->Object().Find("safeArea/" + std::string(path));
  }
  template <class T>
  T& On(std::string_view path) const {
    return *At(path)->Get<T>();
  }

  Ref<BaseScreen> sheet;
};

}  // namespace zr
