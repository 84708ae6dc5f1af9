#pragma once

#include <string>
#include <vector>

#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"

namespace zr {

// The colours of a row of stars, by how many are lit: content/ScreenData/UIStarsData.json.
struct UIStarsData : Asset {
  std::vector<Color> colors;  // the first is for one star

  Color GetColorByIdx(int count) const;  // the nearest colour that the list has; white for an empty list
  static void Describe(FieldTable& table);
};

// Colours a row of stars by the number of its active children.
class UIStars : public Component {
 public:
  int GetActiveCount() const;
  void UpdateColor();

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<Image>> _setupColorOnlyThese;  // empty: every active image below the object
  bool _checkChildren = true;
  int _activeCount = 0;
};

// A fixed row of stars, which can appear with an animation.
class UIThreeStars : public Component {
 public:
  std::vector<Ref<SceneObject>> stars;

  void Set(int count, bool withEffect = false);
  void SetActive(bool active);
  void SetActiveStars(const std::vector<bool>& flags);  // does nothing unless there is one for each star
  void SetActiveStar(int index);                        // and hides the others
  static void Describe(FieldTable& table);

 private:
  Ref<Animator> _animator;
  std::vector<std::string> _animTriggers;  // for one star, two stars, ...
};

}  // namespace zr
