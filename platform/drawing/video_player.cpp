/*
 * Runs a film's clock: real time adds up in each frame until the length is reached, which stops it
 * and raises onEnd.
 */
#include "platform/drawing/video_player.h"

#include "platform/core/time.h"

namespace zr {

template struct Registered<VideoPlayer>;

void VideoPlayer::Play() {
  _isPaused = false;
  _isPlaying = length > 0;
  if (!_isPlaying) onEnd.SafetyInvoke();
}

void VideoPlayer::Stop() {
  _isPlaying = _isPaused = false;
  _time = 0;
}

void VideoPlayer::OnFrame() {
  if (!_isPlaying || _isPaused) return;
  _time += zr::Time::RealDelta();
  if (_time < length) return;
  // Stopping first lets a listener call Play again without being undone.
  Stop();
  onEnd.SafetyInvoke();
}

void VideoPlayer::Describe(FieldTable& table) { table.Field("length", &VideoPlayer::length); }

}  // namespace zr
