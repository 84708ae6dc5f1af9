#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/canvas/graphic.h"
#include "platform/drawing/material.h"

namespace zr {

// Switches groups of images and texts between named looks: a colour and a material each. Looks of the same shader and
// values share one material, everywhere.
class UIShaderStateController : public Component {
 public:
  struct FloatValue {
    std::string ValueName;
    float Value = 0;
    static void Describe(FieldTable& table);
  };
  struct ColorValue {
    std::string ColorName;
    Color Value;
    static void Describe(FieldTable& table);
  };
  struct ImagesState {
    std::vector<Ref<Image>> Images;
    std::shared_ptr<Shader> shader;
    std::vector<FloatValue> FloatValues;
    std::vector<ColorValue> ColorValues;
    Color color;                         // given to the images
    std::shared_ptr<Material> material;  // made when it is first needed
    static void Describe(FieldTable& table);
  };
  struct LabelState {
    Ref<Graphic> Label;
    Color color;
    static void Describe(FieldTable& table);
  };
  struct State {
    std::string StateName;
    std::vector<ImagesState> ImageStates;
    std::vector<LabelState> LabelStates;
    static void Describe(FieldTable& table);
  };
  struct GroupStates {
    std::string GroupName;
    std::vector<State> States;
    static void Describe(FieldTable& table);
  };

  static void Describe(FieldTable& table);

  std::vector<GroupStates> Groups;

  bool ApplyState(std::string_view group, std::string_view state);  // false when one of them is unknown
  void ApplyState(int group, int state);
  // Forgets the shared materials, at every change of scenes. Controllers keep theirs.
  static void ClearStaticResources();

  void OnStarted() override { Initialize(); }

 private:
  void Initialize();
  bool _initialized = false;
};

}  // namespace zr
