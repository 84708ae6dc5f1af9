#pragma once

#include <string>

#include "foundation/scenes/scene_name.h"
#include "platform/scene/object.h"

namespace zr {

class AudioSource;
class ClipPlayer;
class VideoPlayer;

// Goes on with the start-up at once, or straight into the first race of a new player. Can also show the intro film
// before that, which a touch skips.
class IntroSceneManager : public Component {
 public:
  SceneName nextScene = SceneName::Auth;
  Ref<VideoPlayer> videoPlayer;  // the film; none without one
  Ref<AudioSource> audioPlayer;  // the film's sound, when it comes apart from it
  Ref<ClipPlayer> timeline;      // moves with the film's clock; may be none
  float showBeforeSkip = 1;      // seconds before a touch counts

  void PlayVideo();
  void LoadNextScene();

  void OnCreated() override { LoadNextScene(); }
  void OnFrame() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  void OnVideoEnd();
  void OnVideoError(const std::string& message);
  void OnFocusChanged(bool hasFocus);
  Routine SkipOnTouch();

  bool _wasSkipped = false;
};

}  // namespace zr
