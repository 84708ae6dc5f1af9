#pragma once

#include <string>
#include <vector>

#include "platform/drawing/textures/texture.h"

namespace zr {

// A texture with the signs of a city's shops and hoardings, each a framed word. Meshes show them by their regions.
class SignSheet : public Texture {
 public:
  struct Sign {
    std::string text;  // runs downwards on a sign that is higher than wide
    Rect region;       // shares of the sheet
    Color color, background{0, 0, 0};
    static void Describe(FieldTable& table);
  };

  void OnRestored() override;
  static void Describe(FieldTable& table);

 private:
  void Paint(const Sign& sign);
  void Fill(const Rect& box, const Color& color);

  std::vector<Sign> _signs;
};

}  // namespace zr
