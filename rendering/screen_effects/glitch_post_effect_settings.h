#pragma once

#include "platform/drawing/meshes/mesh.h"
#include "platform/maths/curve.h"

namespace zr {

class Random;

// Describes the mesh of the glitch effect. Its first section is the undisturbed screen, and each further one a screen
// cut into horizontal slices. Positions run from 0 to 1; the texture coordinates are the place in the picture, the
// colour shift, and 0 for a quad that only fills the gap beside a shifted slice or else 1. Curves run over the height.
class GlitchPostEffectSettings : public Asset {
 public:
  int seed = 0;
  int screens = 2;
  int bins = 32;  // the thinnest slices that a screen has
  Curve shiftProbability = Curve::Constant(0.5f);
  float shiftProbabilityMultiplyer = 1;
  float shiftProbabilityFrequency = 100;  // of the noise that picks the shifted bins
  Curve shiftRandomMin = Curve::Constant(0.4f), shiftRandomMax = Curve::Constant(0.6f);  // share of the width
  float shiftMultiplyer = 1;
  Curve colorShiftRandomMin = Curve::Constant(0.4f), colorShiftRandomMax = Curve::Constant(0.6f);
  float colorShiftMultiplyer = 1;
  float shiftDirectionRandomnessFrequency = 100;
  float shiftedMergeProbability = 0.3f;  // that a shifted bin joins the shifted one before it
  float sliceSizeRandomness = 0.5f;

  const Mesh& GetMesh();  // filled on first use
  void FillMesh(Mesh& mesh) const;

  static void Describe(FieldTable& table);

 private:
  struct Slice {
    float size;  // share of the height
    bool shifted;
  };

  std::vector<Slice> MakeSlices(Random& random) const;
  void RandomizeSizes(std::vector<Slice>& slices, Random& random) const;
  void AddSlices(Mesh& mesh, const std::vector<Slice>& slices, Random& random) const;

  Mesh _mesh;
};

}  // namespace zr
