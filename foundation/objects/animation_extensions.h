#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/animation/animator.h"
#include "platform/physics/physics.h"

namespace zr {

// --- single clips; nothing happens without the player or the clip ---

void PlayAnimation(Ref<ClipPlayer> player, int index, bool reverse = false);
// The clip plays, and the default clip returns after its own length.
void PlayPingPongAnimation(Ref<ClipPlayer> player, int index);
void ResetCurrentAnimations(Ref<ClipPlayer> player);  // jumps to the end of the default clip
void EndCurrentAnimations(Ref<ClipPlayer> player);    // jumps to the end of the clip that is playing
// Plays a clip on real time, whatever the time scale, and calls back a frame after it has ended or was stopped.
Routine PlayUnscaled(Ref<ClipPlayer> player, std::string clip, std::function<void()> onComplete = {});

// --- animators ---

inline float GetDurationClip(Ref<Animator> animator, std::string_view clip) {
  return animator ? animator->ClipLength(clip) : 0;  // seconds
}
// Null without the animator or such a clip.
std::shared_ptr<AnimationClip> GetClipByName(Ref<Animator> animator, std::string_view clip);
// Ends when the clip of the same name has played.
Routine PlayAsync(Ref<Animator> animator, std::string state);

// Sets a trigger on its animators when something enters its volume.
class AnimationTrigger : public Component {
 public:
  std::vector<Ref<Animator>> animators;
  std::string animationTrigger;

  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
