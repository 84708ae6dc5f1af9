/*
 * Lets a timeline drive a wireframe effect, a caption revealed by letters and a video. The caption
 * and video assets resolve their object when they create the behaviour, and a behaviour without
 * its object does nothing. Wireframe clips merely hold values and a flag, which the mixer of their
 * track sums up and passes to the effect and the post-processor. Caption and video clips act on
 * their object themselves, and hide or pause it when the clip pauses or the graph stops.
 */
#include "graphics/cameras/cinematics/screen_clips.h"

#include "graphics/cameras/cinematics/car_camera_fly_around_team_static.h"
#include "platform/canvas/text/label.h"
#include "platform/drawing/video_player.h"
#include "platform/timeline/playable_director.h"
#include "rendering/post/post_processor.h"
#include "rendering/wireframe/wireframe_post_effect.h"

namespace zr {

template struct Registered<WireframePlayableAsset>;
template struct Registered<WireframeTrack>;
template struct Registered<TextAnimationPlayableAsset>;
template struct Registered<VideoPlayerPlayableAsset>;

namespace {

struct WireframePlayableBehaviour : PlayableBehaviour {
  float wireframeTransition = 0, flareVisibility = 0;
  bool enabled = false;

  void OnPlay(const Moment&) override { enabled = true; }
  void OnPause() override { enabled = false; }
};

class WireframeTrackBehaviour : public TrackMixer {
 public:
  void OnGraphStart() override {
    const Ref<CarCameraFlyAroundTeamStatic> intro = CarCameraFlyAroundTeamStatic::Instance();
    // Without an intro the effect keeps the queue it has.
    if (const auto wireframe = WireframePlayableAsset::GetWireframe(); wireframe && intro)
      wireframe->queue = intro->wireframeQueue;
  }

  void ProcessFrame(std::span<const Input> inputs) override {
    const Ref<WireframePostEffect> wireframe = WireframePlayableAsset::GetWireframe();
    if (!wireframe) return;
    bool isOn = false;
    float transition = 0, flares = 0;
    // The sums aren't divided by the total weight. Transitions of 0.2 and 0.8 with weights of 0.25
    // and 0.75 give 0.05 + 0.6 = 0.65, while a single clip at weight 0.5 counts by half.
    for (const Input& input : inputs) {
      const auto* clip = dynamic_cast<WireframePlayableBehaviour*>(input.behaviour);
      if (!clip || !clip->enabled) continue;
      isOn = true;
      transition += clip->wireframeTransition * input.weight;
      flares += clip->flareVisibility * input.weight;
    }
    wireframe->SetEnabled(isOn);
    // The last transition is left in place when the effect goes off.
    if (isOn) wireframe->transition = transition;
    // The early return above has shown that there is a post-processor. With no clip on, the flares
    // go back to a factor of 1.
    PostProcessor::Instance()->SetFlareVisibilityFactor(isOn ? flares : 1);
  }

  // An empty list leaves no clip on, so this switches the effect off and restores the flares.
  void OnGraphStop() override { ProcessFrame({}); }
};

// The hidden letters keep their room: tags only make them transparent.
class TextAnimationPlayableBehaviour : public PlayableBehaviour {
 public:
  TextAnimationPlayableBehaviour(const TextAnimationPlayableAsset& asset, Ref<Label> label)
      : _asset(asset), _label(label) {}

  // Hides the caption until its clip begins. Before the first play no authored text has been
  // saved, so OnPause leaves the label's text alone.
  void OnGraphStart() override { OnPause(); }
  void OnGraphStop() override { OnPause(); }

  void OnPlay(const Moment&) override {
    if (!_label) return;
    // Saved before ProcessFrame fills the label with tags. OnPause puts it back, so that the next
    // play reads the authored text again.
    _authoredText = _label->text;
    _plainText = _label->PlainText();
    // Byte offsets at which the UTF-8 letters begin, so that a cut can't split one. A text of
    // three letters whose second takes two bytes gives 0, 1, 3 and the end, 4.
    _letterStarts.clear();
    for (size_t i = 0; i < _plainText.size(); ++i)
      if ((_plainText[i] & 0xC0) != 0x80) _letterStarts.push_back(i);  // not a further byte of a letter
    // The end lets a share of 1 reach past the last letter, and gives an empty text one valid
    // entry.
    _letterStarts.push_back(_plainText.size());
    _label->SetEnabled(true);
  }

  void OnPause() override {
    if (!_label) return;
    _label->SetEnabled(false);
    if (!_authoredText.empty()) _label->text = _authoredText;
  }

  void ProcessFrame(const Moment& moment) override {
    if (!_label) return;
    const float share = moment.time / moment.duration;
    // Turns the share from a curve into a byte offset; the clamp keeps the index within the list.
    // Ten letters make eleven entries, so 0.2 picks entry 2 and 0.6 picks entry 6.
    const auto byteAt = [&](const Curve& curve) {
      return _letterStarts[ToInteger<size_t>(Clamp01(curve.Evaluate(share)) *
                                             static_cast<float>(_letterStarts.size() - 1))];
    };
    // If the end curve falls below the start curve, the visible run is empty. Without max, to -
    // from would wrap around, as both are unsigned.
    const size_t first = byteAt(_asset.textStart), last = std::max(first, byteAt(_asset.textEnd));
    // Writes alpha, from 0 to 255, as two hex digits: 200 is 12 * 16 + 8 and gives C8. The text is
    // escaped so that characters in it that look like a tag are shown, not obeyed.
    const auto run = [&](size_t from, size_t to, int alpha) {
      constexpr std::string_view digits = "0123456789ABCDEF";
      return std::string("<alpha=#") + digits[static_cast<size_t>(alpha / 16)] +
             digits[static_cast<size_t>(alpha % 16)] + '>' +
             EscapeRichText(_plainText.substr(from, to - from));
    };
    _label->text = run(0, first, 0) + run(first, last, ToInt(Clamp01(_asset.alpha.Evaluate(share)) * 255)) +
                   run(last, _plainText.size(), 0);
  }

 private:
  const TextAnimationPlayableAsset& _asset;  // the director's graph keeps it alive
  Ref<Label> _label;
  std::string _authoredText, _plainText;
  std::vector<size_t> _letterStarts;  // and the end of the text
};

struct VideoPlayerPlayableBehaviour : PlayableBehaviour {
  Ref<VideoPlayer> player;

  void OnPlay(const Moment&) override {
    if (player) player->Play();
  }

  void OnPause() override {
    if (player) player->SetPaused(true);
  }

  void OnGraphStop() override { OnPause(); }

  void ProcessFrame(const Moment& moment) override {
    if (!player) return;
    const bool runs = player->IsPlaying() && !player->IsPaused();
    // Acts only when the player and the timeline disagree: a running video is stopped outside
    // playback, and an idle or paused one is started during it. The time is set in either case.
    if (runs != moment.isPlayback) runs ? player->Stop() : player->Play();
    player->SetTime(moment.time);
  }
};

}  // namespace

Ref<WireframePostEffect> WireframePlayableAsset::GetWireframe() {
  return PostProcessor::Instance() ? PostProcessor::Instance()->wireframePostEffect : nullptr;
}

std::unique_ptr<PlayableBehaviour> WireframePlayableAsset::CreatePlayable(PlayableDirector&) const {
  auto behaviour = std::make_unique<WireframePlayableBehaviour>();
  behaviour->wireframeTransition = wireframeTransition;
  behaviour->flareVisibility = flareVisibility;
  return behaviour;
}

std::unique_ptr<TrackMixer> WireframeTrack::CreateTrackMixer() const {
  return std::make_unique<WireframeTrackBehaviour>();
}

std::unique_ptr<PlayableBehaviour> TextAnimationPlayableAsset::CreatePlayable(
    PlayableDirector& director) const {
  return std::make_unique<TextAnimationPlayableBehaviour>(*this, director.Resolve<Label>(label));
}

std::unique_ptr<PlayableBehaviour> VideoPlayerPlayableAsset::CreatePlayable(
    PlayableDirector& director) const {
  auto behaviour = std::make_unique<VideoPlayerPlayableBehaviour>();
  // With onlyInEditor the reference stays null, which turns each method of the behaviour into a
  // no-op.
  if (!onlyInEditor) behaviour->player = director.Resolve<VideoPlayer>(player);
  return behaviour;
}

void WireframePlayableAsset::Describe(FieldTable& table) {
  using T = WireframePlayableAsset;
  table.Field("wireframeTransition", &T::wireframeTransition);
  table.Field("flareVisibility", &T::flareVisibility);
}

void TextAnimationPlayableAsset::Describe(FieldTable& table) {
  using T = TextAnimationPlayableAsset;
  table.Field("label", &T::label);
  table.Field("textStart", &T::textStart);
  table.Field("textEnd", &T::textEnd);
  table.Field("alpha", &T::alpha);
}

void VideoPlayerPlayableAsset::Describe(FieldTable& table) {
  using T = VideoPlayerPlayableAsset;
  table.Field("player", &T::player);
  table.Field("onlyInEditor", &T::onlyInEditor);
}

}  // namespace zr
