#pragma once

#include "foundation/upward.h"
#include "platform/canvas/graphic.h"

namespace zr {

// The picture that the loading screen has chosen for the current load.
class LoadingPicture {
 public:
  class Absent;
  virtual ~LoadingPicture() = default;

  virtual void InitBackgroundImage(Ref<Image> image) = 0;
};

class LoadingPicture::Absent : public LoadingPicture {
  void InitBackgroundImage(Ref<Image>) override {}
};

}  // namespace zr
