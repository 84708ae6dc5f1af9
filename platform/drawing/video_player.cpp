#include "platform/drawing/video_player.h"

namespace zr {

template struct Registered<VideoPlayer>;

}  // namespace zr
