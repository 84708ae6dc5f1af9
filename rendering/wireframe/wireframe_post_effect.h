#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Material;
class Mesh;
class RenderTexture;
class Shader;
class ShaderValues;

// Shows the scene as glowing lines on a grid, which dissolves outwards from the camera as `transition` rises. The camera
// on its object renders normals and depths; a pass finds the lines in them; two quads that the scene camera draws lay
// them over the road and over everything else, but not over cars. Materials tell which they are by their stencil
// reference.
class WireframePostEffect : public Component {
 public:
  static constexpr std::string_view wireframeOnlyLayerName = "WireframeOnly";
  static constexpr uint8_t carStencil = 1, roadStencil = 2;

  enum class StencilMaskBit { Ignore, True, False };

  // The colours of one of the two quads.
  class ColorPass {
   public:
    Color lineColor, backgroundColor;
    Color yNormalColor;  // added to surfaces that face up
    Color glowColor;     // what the lines add to the bloom

    // None until it is initialised.
    const std::shared_ptr<Material>& GetMaterial() const { return _material; }
    void Initialize(std::shared_ptr<Shader> shader, StencilMaskBit cars, StencilMaskBit road);
    void Draw(const ShaderValues& block, std::shared_ptr<Mesh> quad, int layer, int queue,
              Camera& sceneCamera) const;
    void Release() { _material = nullptr; }
    static void Describe(FieldTable& table);

   private:
    std::shared_ptr<Material> _material;
  };

  uint32_t layerMask = 0xFFFFFFFF;
  uint32_t layerMaskForBaked = 0xFFFFFFFF;  // on Android, where the scene's geometry is baked
  std::shared_ptr<Shader> normalShader, postProcessShader, composeShader, composeWithBlurShader;
  float lightDepth = 1, lightGrid = 1;                            // strength of the outlines and of the grid
  float gridScale = 1, uvGridScale = 1, backgroundGridScale = 1;  // sizes of the cells
  float gridFadeOut = 100;                                        // metres
  float transition = 0;          // everything nearer than exp(transition / 8) metres has dissolved
  float transitionSoftness = 1;  // width of the dissolving edge, in the same unit
  float lineLife = 0;            // how much longer than the surfaces the lines stay, in such widths
  float turnOffThreshold = 65;   // above this transition nothing is rendered
  float backgoundTransitionScale = 1, backgoundTransitionStart = 0;
  bool lineBlur = false;
  float lineThicknessForm = 0.32f;  // texels
  ColorPass defaultColorPass, roadColorPass;
  float thresholdForAdditive = 1.2f;
  int queue = 3000;  // of the two quads

  bool IsRendererEnabled() const;
  void Render(Camera& sceneCamera, int layer);  // before that camera renders
  void AddHighlight(const Vec4& vtxTransform);  // into the active target, from which the bloom is made
  // Metres at which the effect has this alpha.
  float GetDepthByParameters(float alpha, float lineIntencity) const;
  float GetMinDepth() const;

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  bool IsShown() const { return IsRendererEnabled() && transition <= turnOffThreshold; }
  void FitTextures();
  void RenderNormals(const Camera& sceneCamera);
  void SetGlobals() const;
  void DrawLines();
  void QueueQuads(Camera& sceneCamera, int layer);

  Ref<Camera> _camera;
  std::shared_ptr<Material> _postProcessMat;
  std::shared_ptr<RenderTexture> _resultRt, _resultRt2;  // normals and depths; the lines
  std::shared_ptr<Mesh> _quad;
};

}  // namespace zr
