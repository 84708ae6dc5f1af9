#pragma once

#include <memory>
#include <vector>

#include "platform/scene/object.h"

// Both components switch the season's art on as soon as SeasonsManager uses it, and never off again.
namespace zr {

struct ColorAsset;

class SeasonsGameObjectSwitcher : public Component {
 public:
  std::vector<Ref<SceneObject>> commonGameObjects, seasonsGameObjects;

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void Apply(bool isSeasonArt);

  bool _switchApplied = false;
};

// Tints the image on its object.
class SeasonsCustomColor : public Component {
 public:
  std::shared_ptr<ColorAsset> color;

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  bool _customColorApplied = false;
};

}  // namespace zr
