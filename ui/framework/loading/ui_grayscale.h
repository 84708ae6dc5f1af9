#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/drawing/material.h"

namespace zr {

// A material for the interface, blended like everything there. Without a shader it is the grey one.
std::shared_ptr<Material> MakeInterfaceMaterial(std::shared_ptr<Shader> shader);

// Greys all images below its object through one material.
class UIGrayscale : public Component {
 public:
  static void Describe(FieldTable& table);

  void SetGrayscale(bool on) { SetGrayscale(on ? _grayscale : 0.0f); }
  virtual void SetGrayscale(float amount);

  void OnCreated() override { MakeMaterial(); }
  void OnStarted() override { Setup(); }

 protected:
  Material& MakeMaterial();
  void Setup();

  std::shared_ptr<Shader> _shader;
  float _grayscale = 0.9f;
  std::vector<Ref<Image>> _skipImages;  // left alone
  std::shared_ptr<Material> _material;
};

// The same with a tint.
class UIGrayscaleWithTint : public UIGrayscale {
 public:
  static void Describe(FieldTable& table);

  using UIGrayscale::SetGrayscale;
  void SetGrayscale(bool on) { SetGrayscale(on ? _grayscale : 0.0f, _tintColor, _toneColor, _brightness); }
  void SetGrayscale(float amount, const Color& tint, const Color& tone, float brightness);

 private:
  Color _tintColor, _toneColor;
  float _brightness = 1;
};

// Greys named groups of images and labels, for code.
class UIGrayscaleController {
 public:
  explicit UIGrayscaleController(std::string grayscaleValueName = "_Grayscale")
      : _grayscaleValueName(std::move(grayscaleValueName)) {}

  void AddGroup(const std::string& name, std::vector<Ref<Image>> images, std::vector<Ref<Label>> labels,
                std::shared_ptr<Shader> shader, float level, bool saveLabelColors);
  // `reattach` puts the group's material on its images again.
  void SetGrayscale(std::string_view name, bool on, bool reattach = false);
  void SetGroupMaterialFloat(std::string_view name, std::string_view valueName, float value);
  void Clear() { _groups.clear(); }

 private:
  struct GrayscaleGroup {
    std::vector<Ref<Image>> Images;
    std::vector<Ref<Label>> Labels;
    float GrayscaleLevel = 1;
    std::shared_ptr<Material> Mat;
    std::vector<Color> LabelColors;  // one for each label, if saved
    bool IsLabelColorsSaved = false;
  };
  std::map<std::string, GrayscaleGroup, std::less<>> _groups;
  std::string _grayscaleValueName;
};

}  // namespace zr
