#pragma once

#include "foundation/upward.h"
#include "platform/content/resources.h"

namespace zr {

// The flourish of small quads in front of the race camera.
class CameraRandomQuads {
 public:
  class Absent;
  virtual ~CameraRandomQuads() = default;

  virtual void Play(const std::shared_ptr<Asset>& settings) = 0;
};

class CameraRandomQuads::Absent : public CameraRandomQuads {
  void Play(const std::shared_ptr<Asset>&) override {}
};

}  // namespace zr
