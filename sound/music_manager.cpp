#include "sound/music_manager.h"

namespace zr {

// There is no event engine yet, and so no music.
void MusicManager::Switch(MusicType) {}
void MusicManager::StopMusic() {}
void MusicManager::RestartMusic() {}

}  // namespace zr
