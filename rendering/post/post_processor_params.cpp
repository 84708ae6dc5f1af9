/*
 * Moves a view's bloom, tint and vignette towards the values of a set, frame by frame, or mixes
 * them by a factor from outside. Activate stores the live values if a blend or the caller needs
 * them, switches the blur technique at once and enters the set in a shared stack, which hands out
 * the playing flag by priority. OnFrame works for sets with that flag and takes a set out when its
 * easing ends, so that waiting ones can resume. PushParams and PopParams are a separate route,
 * which swaps all values in one step and back again.
 */
#include "rendering/post/post_processor_params.h"

#include <algorithm>

#include "platform/core/time.h"
#include "platform/core/world_state.h"

namespace zr {

template struct Registered<PostProcessorParams>;

// A set that is already listed isn't added twice and keeps the flag it has. With priorities 0 and
// 2 listed, a new set with 1 is added but has to wait, while one with 3 takes the flag from both.
// Sets of equal priority play together.
bool PostProcessorParams::ParamsStack::Push(PostProcessorParams& params) {
  std::erase(_paramsStack, nullptr);
  if (std::ranges::find(_paramsStack, Ref(params)) != _paramsStack.end()) return params._isPlayingFlag;
  if (params._priority > _maxPriority) {
    _maxPriority = params._priority;
    for (const auto& other : _paramsStack)
      if (other->_priority < _maxPriority) other->_isPlayingFlag = false;
  }
  _paramsStack.push_back(params);
  return params._priority == _maxPriority;
}

void PostProcessorParams::ParamsStack::Pop(PostProcessorParams& params) {
  // Empty references go as well, since the loops below follow each one. The flag of the popped set
  // itself is left to SetPlaying.
  std::erase_if(_paramsStack, [&](const auto& other) { return !other || other == &params; });
  // Found anew whatever this set's priority is, since it may have been activated again with a lower one.
  _maxPriority = 0;
  // When a 3 leaves and 0, 2 and 2 remain, the maximum becomes 2 and both of those get their flag
  // back. The search starts at 0, so a new set with a negative priority waits even if it is alone.
  for (const auto& other : _paramsStack) _maxPriority = std::max(_maxPriority, other->_priority);
  for (const auto& other : _paramsStack)
    if (other->_priority >= _maxPriority) other->_isPlayingFlag = true;
}

void PostProcessorParams::SetPlaying(bool playing) {
  // The stack doesn't look at cameraId, so a set for one context can hold back a set for another.
  ParamsStack& stack = WorldState<ParamsStack>();
  if (!playing) stack.Pop(*this);
  // Push isn't called when stopping. When it returns false, the set stays listed and waits for Pop
  // to give it the flag.
  _isPlayingFlag = playing && stack.Push(*this);
}

CameraContext& PostProcessorParams::ContextOf(PostProcessor& postProcessor) const {
  // Nothing here selects the earlier context again, so a caller that needs it must do so itself.
  postProcessor.SelectActiveContext(cameraId);
  return postProcessor.Context();
}

void PostProcessorParams::LoadParametersFromPostProcessor(PostProcessor& postProcessor) {
  const CameraContext& context = ContextOf(postProcessor);
  const auto copy = [](Action action, auto& target, const auto& live) {
    if (action == Action::CopyFromPostprocessor) target = live;
  };
  copy(blurTechniqueAction, blurTechnique, postProcessor.blurTechnique);
  copy(bloomIntensityAction, bloomIntensity, context.bloomIntensity);
  copy(colorizeAction, colorize, context.colorize);
  copy(vignetteBeginRadiusAction, vignetteBeginRadius, context.vignette.beginRadius);
  copy(vignetteExpandRadiusAction, vignetteExpandRadius, context.vignette.expandRadius);
  copy(vignetteColorAction, vignetteColor, context.vignette.color);
}

void PostProcessorParams::SaveParams(PostProcessor& postProcessor) {
  const CameraContext& context = ContextOf(postProcessor);
  _storedParams = {postProcessor.blurTechnique, context.bloomIntensity, context.colorize, context.vignette,
                   context.wobblingIntensity};
}

void PostProcessorParams::Write(PostProcessor& postProcessor, const StoredParams& values) const {
  CameraContext& context = ContextOf(postProcessor);
  postProcessor.blurTechnique = values.blurTechnique;
  context.bloomIntensity = values.bloomIntensity;
  context.colorize = values.colorize;
  context.vignette = values.vignette;
  context.wobblingIntensity = values.wobblingIntensity;
}

void PostProcessorParams::PushParams(PostProcessor& postProcessor) {
  // Has to come before the writing, or PopParams would bring back this set's own values.
  SaveParams(postProcessor);
  Write(postProcessor, {blurTechnique,
                        bloomIntensity,
                        colorize,
                        {vignetteBeginRadius, vignetteExpandRadius, vignetteColor},
                        wobblingIntensity});
}

void PostProcessorParams::PopParams(PostProcessor& postProcessor) {
  if (_storedParams) Write(postProcessor, *_storedParams);
  SetPlaying(false);
}

void PostProcessorParams::Activate(bool useExternalFactor, float externalFactor, bool storeParams,
                                   int priority) {
  const Ref<PostProcessor> postProcessor = PostProcessor::Instance();
  if (!postProcessor) return;
  postProcessor->SelectActiveContext(cameraId);
  // OnFrame reads the stored values whenever the factor comes from outside, so they are saved then
  // even if the caller didn't ask for it. The blur technique is switched afterwards, so the
  // earlier one is what gets stored.
  if (useExternalFactor || storeParams) SaveParams(*postProcessor);
  if (blurTechniqueAction != Action::DontChange) postProcessor->blurTechnique = blurTechnique;
  // Must be set before SetPlaying, because Push compares it.
  _priority = priority;
  _useExternalFactor = useExternalFactor;
  _externalFactor = externalFactor;
  SetPlaying(true);
  _time = 0;
}

void PostProcessorParams::StartByItself(bool activate) {
  if (!PostProcessor::Instance()) return;
  // Targets marked CopyFromPostprocessor are read before activation. OnStarted comes here even
  // without activating, so that a later call of Activate finds them filled.
  LoadParametersFromPostProcessor(*PostProcessor::Instance());
  if (activate) Activate(false, 0, false, 0);
}

void PostProcessorParams::OnStarted() { StartByItself(activateOnStart); }

void PostProcessorParams::OnEnabled() {
  if (activateOnEnable) StartByItself(true);
}

// Also one that only waits leaves the stack, or it would hold back the sets below it.
void PostProcessorParams::OnDestroyed() { SetPlaying(false); }

void PostProcessorParams::OnFrame() {
  constexpr float easingTimes = 4;
  if (!_isPlayingFlag || !PostProcessor::Instance()) return;
  _time += Time::Delta();
  CameraContext& context = ContextOf(*PostProcessor::Instance());
  // With a time of 0 the first frame already ends the easing, so the division by it below isn't
  // reached.
  const bool hasEnded = !_useExternalFactor && _time >= easingTimes * time;
  // The flag goes now, but this last frame still blends, with a share of 1, and so lands exactly
  // on the target.
  if (hasEnded) SetPlaying(false);

  // With an outside factor the start is fixed: bloom from 1 to 3 at 0.25 gives 1.5 in every frame.
  // Otherwise the start is the live value, and the blur technique and wobbling are mere fillers
  // that no blend reads.
  const StoredParams from =
      _useExternalFactor ? *_storedParams
                         : StoredParams{{}, context.bloomIntensity, context.colorize, context.vignette, 0};
  // Each frame covers a part of what is left. With a time of 0.5 and frames of 0.02 seconds that
  // is 4%, so after 2 seconds, or 100 frames, less than 2% remains for the last step to close.
  const float share = _useExternalFactor ? _externalFactor : hasEnded ? 1 : Time::Delta() / time;
  const auto blend = [share](Action action, auto& live, const auto& start, const auto& target) {
    if (action != Action::DontChange) live = Lerp(start, target, share);
  };
  blend(bloomIntensityAction, context.bloomIntensity, from.bloomIntensity, bloomIntensity);
  blend(colorizeAction, context.colorize, from.colorize, colorize);
  blend(vignetteBeginRadiusAction, context.vignette.beginRadius, from.vignette.beginRadius,
        vignetteBeginRadius);
  blend(vignetteExpandRadiusAction, context.vignette.expandRadius, from.vignette.expandRadius,
        vignetteExpandRadius);
  blend(vignetteColorAction, context.vignette.color, from.vignette.color, vignetteColor);
}

// Priority and outside factor have no field, since they are given in code; a set that starts by
// itself has priority 0.
void PostProcessorParams::Describe(FieldTable& table) {
  using P = PostProcessorParams;
  table.Field("blurTechniqueAction", &P::blurTechniqueAction);
  table.Field("bloomIntensityAction", &P::bloomIntensityAction).Field("colorizeAction", &P::colorizeAction);
  table.Field("vignetteBeginRadiusAction", &P::vignetteBeginRadiusAction);
  table.Field("vignetteExpandRadiusAction", &P::vignetteExpandRadiusAction);
  table.Field("vignetteColorAction", &P::vignetteColorAction).Field("blurTechnique", &P::blurTechnique);
  table.Field("bloomIntensity", &P::bloomIntensity).Field("colorize", &P::colorize);
  table.Field("vignetteBeginRadius", &P::vignetteBeginRadius);
  table.Field("vignetteExpandRadius", &P::vignetteExpandRadius).Field("vignetteColor", &P::vignetteColor);
  table.Field("wobblingIntensity", &P::wobblingIntensity).Field("time", &P::time);
  table.Field("activateOnStart", &P::activateOnStart).Field("activateOnEnable", &P::activateOnEnable);
  table.Field("cameraId", &P::cameraId);
}

}  // namespace zr
