/*
 * Reuses audio sources through an idle queue and an active list. GetSource moves a source from the
 * first to the second, creating one if none is idle, and Release brings it back. The effects pool
 * releases stopped sources itself in the late frame.
 */
#include "sound/sfx/audio_source_pools.h"

#include "platform/sound/audio_source.h"

namespace zr {

AudioSource& MusicAudioSourcePool::CreateNumbered(int number) {
  return SceneObject::Create(std::to_string(number), Object()).Add<AudioSource>();
}

AudioSource& MusicAudioSourcePool::Create() { return CreateNumbered(++_totalSourcesCount); }

AudioSource& MusicAudioSourcePool::GetSource() {
  // Sources destroyed elsewhere leave null references, which must go before the front is
  // dereferenced.
  std::erase(_idleSources, nullptr);
  AudioSource& source = _idleSources.empty() ? Create() : *_idleSources.front();
  if (!_idleSources.empty()) _idleSources.pop_front();
  source.Object().SetActive(true);
  activeSources.push_back(source);
  return source;
}

// Call it once for each source handed out, or the source would be queued twice and could go to two
// users.
void MusicAudioSourcePool::Release(AudioSource& source) {
  source.Object().SetParent(Object());
  source.clip = nullptr;
  source.Object().SetActive(false);
  std::erase(activeSources, Ref<AudioSource>(source));
  _idleSources.push_back(source);
}

void MusicAudioSourcePool::OnCreated() {
  // Create is virtual, so the effects pool's prewarmed sources get their follower component too.
  for (int i = 0; i < prewarmCount; i++) Release(Create());
}

void MusicAudioSourcePool::OnDestroyed() {
  for (const Ref<AudioSource>& source : _idleSources) activeSources.push_back(source);
  for (const Ref<AudioSource>& source : activeSources)
    if (source) Destroy(Ref<SceneObject>(source->Object()));
}

void MusicAudioSourcePool::Describe(FieldTable& table) {
  table.Field("prewarmCount", &MusicAudioSourcePool::prewarmCount);
}
template struct Registered<MusicAudioSourcePool>;

AudioSource& SFXAudioSourcePool::Create() {
  AudioSource& source = MusicAudioSourcePool::Create();
  source.Object().Add<SFXAttachToParent>();
  return source;
}

void SFXAudioSourcePool::OnLateFrame() {
  std::erase(activeSources, nullptr);
  // Release erases the entry, so the index stays put and meets the next source, which has moved
  // into its place.
  for (size_t i = 0; i < activeSources.size();)
    if (activeSources[i]->IsPlaying())
      i++;
    else
      Release(*activeSources[i]);
}
template struct Registered<SFXAudioSourcePool>;

void SFXAttachToParent::OnLateFrame() {
  if (parent) Object().SetPosition(parent->Position());
}

void SFXAttachToParent::Describe(FieldTable& table) { table.Field("parent", &SFXAttachToParent::parent); }
template struct Registered<SFXAttachToParent>;

}  // namespace zr
