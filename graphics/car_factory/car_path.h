#pragma once

#include "graphics/car_factory/car_design.h"

namespace zr {

// The name of something that is made from a design: FOLDER/MODEL, then perhaps /BASE_ID, then perhaps /PIECE.
struct CarPath {
  std::shared_ptr<const CarDesign> design;
  const CarDesign::Skin* skin = nullptr;  // the first one where the path names none
  std::string model, piece;

  static std::optional<CarPath> Parse(std::string_view path, std::string_view folder = "cars");

  std::string CarName() const { return model + "/" + ToText(skin->baseId); }  // as CarVisualSettings knows it
  std::string OfModel(std::string_view name) const { return "cars/" + model + "/" + std::string(name); }
  std::string OfSkin(std::string_view name) const { return "cars/" + CarName() + "/" + std::string(name); }
};

}  // namespace zr
