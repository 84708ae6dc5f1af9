/*
 * Starts, rewinds and awaits animation clips, on a player of single clips or on an animator. The
 * player functions set the time only after Play or Stop. The routines are coroutines that wait by
 * frame or by clip length, and the component at the end passes a physics trigger on to animators.
 */
#include "foundation/objects/animation_extensions.h"

#include "foundation/time/coroutine_starter.h"

namespace zr {

void PlayAnimation(Ref<ClipPlayer> player, int index, bool reverse) {
  if (!player || index < 0 || static_cast<size_t>(index) >= player->clips.size()) return;
  const AnimationClip& clip = *player->clips[static_cast<size_t>(index)];
  // Changes only the sign, so the set pace is kept: a speed of -2 becomes 2 when playing forwards.
  player->speed = std::copysign(player->speed, reverse ? -1.0f : 1.0f);
  player->Play(clip.name);
  // Backwards play has to begin at the end of the clip, as at 0 nothing would be left to play.
  player->SetTime(reverse ? clip.Length() : 0, clip.name);
}

void PlayPingPongAnimation(Ref<ClipPlayer> player, int index) {
  PlayAnimation(player, index);
  if (player)
    CoroutineStarter::InvokeAfterDelay(player.Get(), player->Length(),
                                       [player, index] { PlayAnimation(player, index, true); });
}

void ResetCurrentAnimations(Ref<ClipPlayer> player) {
  if (!player) return;
  player->Stop();
  if (const std::shared_ptr<AnimationClip> clip = player->Find()) player->SetTime(clip->Length(), clip->name);
}

void EndCurrentAnimations(Ref<ClipPlayer> player) {
  if (!player || !player->IsPlaying()) return;
  player->Stop();
  player->SetTime(player->Current()->Length());
}

// The arguments are taken by value because the coroutine outlives the call, and a reference could
// dangle at the first wait.
Routine PlayUnscaled(Ref<ClipPlayer> player, std::string clip, std::function<void()> onComplete) {
  player->realTime = true;
  player->Play(clip);
  while (player->IsPlaying()) co_await NextFrame();
  if (onComplete) onComplete();
}

std::shared_ptr<AnimationClip> GetClipByName(Ref<Animator> animator, std::string_view clip) {
  if (animator)
    for (const std::shared_ptr<AnimationClip>& candidate : animator->Clips())
      if (candidate->name == clip) return candidate;
  return nullptr;
}

Routine PlayAsync(Ref<Animator> animator, std::string state) {
  animator->Play(state);
  // The wait is the clip length looked up under the state's name, so the two names must match.
  co_await Seconds(GetDurationClip(animator, state));
}

void AnimationTrigger::OnTriggerEnter(Collider&) {
  for (Ref<Animator> animator : animators) animator->SetTrigger(animationTrigger);
}

void AnimationTrigger::Describe(FieldTable& table) {
  table.Field("animators", &AnimationTrigger::animators);
  table.Field("animationTrigger", &AnimationTrigger::animationTrigger);
}
template struct Registered<AnimationTrigger>;

}  // namespace zr
