#pragma once

#include <optional>
#include <vector>

#include "rendering/post/post_processor.h"

namespace zr {

// A look that takes over some of a view's values while it plays: it eases them towards its own, or blends between what
// it found and its own by a factor that its owner sets. Of the sets that want to play, only those of the highest
// priority do; the others wait until these have ended.
class PostProcessorParams : public Component {
 public:
  enum class Action {
    DontChange,
    CopyFromPostprocessor,  // the target is what the post-processor has when the set starts
    UserValue,
  };

  struct StoredParams {
    PostProcessor::BlurTechnique blurTechnique;
    float bloomIntensity;
    Color colorize;
    VignetteParams vignette;
    float wobblingIntensity;
  };

  // The sets that want to play, in the order of their coming.
  class ParamsStack {
   public:
    bool Push(PostProcessorParams& params);  // whether it plays now
    void Pop(PostProcessorParams& params);

   private:
    std::vector<Ref<PostProcessorParams>> _paramsStack;
    int _maxPriority = 0;
  };

  Action blurTechniqueAction = Action::DontChange, bloomIntensityAction = Action::DontChange;
  Action colorizeAction = Action::DontChange, vignetteColorAction = Action::DontChange;
  Action vignetteBeginRadiusAction = Action::DontChange, vignetteExpandRadiusAction = Action::DontChange;
  PostProcessor::BlurTechnique blurTechnique = PostProcessor::BlurTechnique::Radial;
  float bloomIntensity = 1;
  Color colorize{1, 1, 1, 0};
  float vignetteBeginRadius = 1, vignetteExpandRadius = 1;
  Color vignetteColor{0, 0, 0, 0};
  float wobblingIntensity = 0;  // only PushParams applies it
  float time = 0.5f;            // seconds; the easing ends after four times as long
  bool activateOnStart = false, activateOnEnable = false;
  int cameraId = 0;  // the context that it acts on

  void Activate(bool useExternalFactor, float externalFactor, bool storeParams, int priority);
  void SetFactor(float factor) { _externalFactor = factor; }
  void SetActivationByCar() { activateOnStart = activateOnEnable = false; }
  bool IsPlaying() const { return _isPlayingFlag; }
  void SetPlaying(bool playing);

  void LoadParametersFromPostProcessor(PostProcessor& postProcessor);
  void SaveParams(PostProcessor& postProcessor);
  // saves, then writes all its values, whatever the actions say.
  void PushParams(PostProcessor& postProcessor);
  void PopParams(PostProcessor& postProcessor);  // writes back what was saved, and stops

  void OnStarted() override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  CameraContext& ContextOf(PostProcessor& postProcessor) const;
  void Write(PostProcessor& postProcessor, const StoredParams& values) const;
  void StartByItself(bool activate);

  std::optional<StoredParams> _storedParams;
  int _priority = 0;
  bool _isPlayingFlag = false;
  float _time = 0;  // seconds since it was activated
  bool _useExternalFactor = false;
  float _externalFactor = 0;
};

}  // namespace zr
