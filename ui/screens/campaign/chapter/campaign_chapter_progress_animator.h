#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/animation/animator.h"

namespace zr {

class ActiveCampaignChapter;
class CanvasGroup;
class FormatLabel;
class Image;

// A panel that appears for a moment when the tier's progress has changed since its map was last shown.
class CampaignChapterProgressAnimator : public Component {
 public:
  void SetChapter(const std::shared_ptr<ActiveCampaignChapter>& chapter);

  void OnCreated() override { _animation->Stop(); }
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void StartAnimationProgress(int from, int to);
  Routine AnimateWhenReady(int to);
  void UpdateProgress(int percent);
  static bool IsScreenReady();

  // --- settings ---
  Ref<FormatLabel> _label;  // {0} the tier's name, {1} the percent
  Ref<Image> _bgImage;
  Ref<ClipPlayer> _animation;
  float _delayProgressAnimation = 1.25f;  // seconds for which the old percent is shown
  Ref<CanvasGroup> _canvas;
  std::vector<std::string> _tierNames;  // text keys, by car tier
  std::vector<Color> _tierColor;

  Routine _coroutine;
};

}  // namespace zr
