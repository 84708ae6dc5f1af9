#pragma once

#include <vector>

#include "platform/animation/tween.h"
#include "platform/scene/object.h"

namespace zr {

// What the middle of the top bar shows. The entry for All lists everything that any layout switches.
enum class TopBarLayouts {
  None = -1,
  All,
  Default,
  RequiredAndRecommendedCar,
  Shop,
  DailyChallenges,
  WeeklyChallenges,
  CampaignMap
};

// Changes the bar's content out of sight: it waits, slides the bar up, switches its objects and slides it back.
class TopBarLayoutSwitch : public Component {
 public:
  struct TopBarLayoutItems {
    TopBarLayouts layout = TopBarLayouts::None;
    std::vector<Ref<SceneObject>> items;
    static void Describe(FieldTable& table);
  };

  static TopBarLayouts LayoutForScreens();  // that suits the screens which are open
  static TopBarLayouts CurrentLayout();     // of every bar; it changes before the slide begins
  void SelectLayout(TopBarLayouts layout);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void ShowContent(TopBarLayouts layout);
  Tween Slide(float height, float seconds, Ease ease);

  // --- settings; times in seconds ---
  std::vector<TopBarLayoutItems> _layouts;
  float _hideDuration = 0.25f, _showDuration = 0.25f;
  Ease _hideEase = Ease::Linear, _showEase = Ease::Linear;
  float _effectDelay = 1, _effectDelayIfSkipHide = 0.5f;
  float _hideHeight = 100;  // canvas units

  Tween _slide;
};

}  // namespace zr
