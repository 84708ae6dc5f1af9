#pragma once

#include <optional>

#include "platform/drawing/shader.h"
#include "rendering/shaders/buffer_interaction_constants.h"
#include "rendering/shaders/snid.h"

namespace zr {

// While it lives, materials write their coverage into the alpha, in place of the depth and glow that a post-processor
// asks for. For pictures that the interface shows.
class PlainAlphaScope {
 public:
  PlainAlphaScope() = default;
  PlainAlphaScope(const PlainAlphaScope&) = delete;

 private:
  class Override {
   public:
    Override(ShaderId id, const Vec4& value) : _id(id) {
      if (Shader::Globals().Find(id)) _before = Shader::Globals().Get(id);
      Shader::Globals().Set(id, value);
    }
    ~Override() { _before ? Shader::Globals().Set(_id, *_before) : Shader::Globals().Remove(_id); }

   private:
    ShaderId _id;
    std::optional<Vec4> _before;
  };

  static constexpr Vec4 noMotionBlur{0, 1000, 0, 0};

  Override _depth{Snid::Inst().motionBlurDepthValues, noMotionBlur};
  Override _glow{BufferInteractionConstants::lowConstantsId,
                 BufferInteractionConstants::lowConstantsForPlanarReflection};
};

}  // namespace zr
