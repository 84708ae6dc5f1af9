#pragma once

#include <string>

namespace zr {

class Texture;

std::string EncodeJpeg(const Texture& picture);  // empty for a texture without pixels

}  // namespace zr
