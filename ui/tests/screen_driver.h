#pragma once

#include <gtest/gtest.h>

#include <string>
#include <string_view>
#include <vector>

#include "platform/canvas/rectangle.h"
#include "platform/core/log.h"
#include "platform/input/input.h"
#include "platform/scene/world.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

// A world under test in which a player taps. Controls go by their fields: Click("WarningPopup.okBtn").
class ScreenTest : public testing::Test {
 protected:
  ScreenTest() {
    Screen::Set(1280, 720);
    _token = AddLogListener([this](LogLevel level, std::string_view text) {
      if (level == LogLevel::Error) errors.emplace_back(text);
    });
  }
  ~ScreenTest() override { RemoveLogListener(_token); }

  static ScreenController& Stack() { return ScreenController::Instance(); }

  void Pass(float seconds) {
    for (int frames = RoundToInt(seconds * 50); frames > 0; --frames) world.Frame(0.02);
  }

  // The object that a reference field of some living component points at.
  Ref<SceneObject> Find(std::string_view typeAndField) const {
    const size_t dot = typeAndField.rfind('.');
    for (const Ref<Component>& component : world.FindAll<Component>())
      if (component->Type().name == typeAndField.substr(0, dot))
        if (const FieldInfo* field = component->Type().Find(typeAndField.substr(dot + 1)))
          return ObjectOf(*field, reinterpret_cast<const char*>(component.Get()) + field->offset);
    return {};
  }
  // Every Ref<T> to a component or object has the same shape.
  static Ref<SceneObject> ObjectOf(const FieldInfo& field, const void* place) {
    if (field.type->kind != ValueKind::Reference) return {};
    if (field.type->record().from == TypeOf<SceneObject>().from)
      return *static_cast<const Ref<SceneObject>*>(place);
    const auto& reference = *static_cast<const Ref<Component>*>(place);
    return reference ? Ref<SceneObject>(reference->Object()) : Ref<SceneObject>();
  }

  void Tap(Vec2 pixel) {
    Input::PushTouch(0, Touch::Phase::Began, pixel);
    world.Frame();
    Input::PushTouch(0, Touch::Phase::Ended, pixel);
    world.Frame();
  }
  void Click(std::string_view typeAndField) {
    Ref<SceneObject> object = Find(typeAndField);
    ASSERT_TRUE(object && object->IsActiveInHierarchy()) << typeAndField;
    Tap(object->Get<AnchoredRect>()->ScreenRect().Center());
  }

  World world;
  std::vector<std::string> errors;

 private:
  int _token;
};

}  // namespace zr
