#include <array>
#include <filesystem>

#include "platform/core/json.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "testing/world_test.h"

// Two surfaces of different looks in one plane flicker on a graphics card, because the depth buffer can't tell which is
// in front. A few centimetres between them are enough for a house, some millimetres for a thing that is seen from near.
namespace zr {
namespace {

struct Face {
  std::array<Vec3, 3> corners;
  Vec3 normal;
  std::pair<std::string, uint32_t> look;  // material and colour
  std::array<Vec2, 3> uvs;                // all zero without a texture

  // Above zero on the inner side of the edge that begins at that corner.
  float Inside(size_t edge, const Vec3& point) const {
    return Dot(point - corners[edge], Cross(normal, corners[(edge + 1) % 3] - corners[edge]));
  }

  Vec2 UvAt(const Vec3& point) const {
    const float a = Inside(1, point), b = Inside(2, point), c = Inside(0, point);
    return (uvs[0] * a + uvs[1] * b + uvs[2] * c) / (a + b + c);
  }
};

std::vector<Face> FacesOf(const Mesh& mesh) {
  std::vector<Face> faces;
  for (size_t number = 0; number < mesh.sections.size(); ++number) {
    const MeshSection& section = mesh.sections[number];
    const bool isTextured = mesh.MaterialOf(number)->MainTexture() != nullptr;
    for (uint32_t i = section.firstIndex; i < section.firstIndex + section.indexCount; i += 3) {
      const auto vertex = [&](uint32_t corner) { return mesh.vertices[mesh.indices[i + corner]]; };
      const Vec3 a = vertex(0).position, b = vertex(1).position, c = vertex(2).position;
      faces.push_back(
          {{a, b, c}, Normalized(Cross(b - a, c - a) * 1e4f), {section.material, vertex(0).color}});
      for (uint32_t corner = 0; isTextured && corner < 3; ++corner)
        faces.back().uvs[corner] = vertex(corner).uv;
    }
  }
  return faces;
}

// The corners of what one face covers of another in its plane.
std::vector<Vec3> Overlap(const Face& a, const Face& b) {
  std::vector<Vec3> rest(a.corners.begin(), a.corners.end());
  for (size_t edge = 0; edge < 3; ++edge) {
    std::vector<Vec3> cut;
    for (size_t i = 0; i < rest.size(); ++i) {
      const Vec3 &from = rest[i], &to = rest[(i + 1) % rest.size()];
      const float start = b.Inside(edge, from), end = b.Inside(edge, to);
      if (start >= 0) cut.push_back(from);
      if ((start >= 0) != (end >= 0)) cut.push_back(from + (to - from) * (start / (start - end)));
    }
    rest = std::move(cut);
  }
  return rest;
}

// Whether a point on a face lies within another solid: a ray from it leaves more of them than it enters.
bool IsWithinSolid(const std::vector<Face>& faces, const Vec3& point, const Vec3& normal) {
  const Vec3 way = normal + Vec3{0.013f, 0.017f, 0.011f};  // along no edge
  int left = 0;
  for (const Face& face : faces) {
    const float across = Dot(face.normal, way), distance = Dot(face.corners[0] - point, face.normal) / across;
    const Vec3 hit = point + way * distance;
    if (distance > 0.002f && face.Inside(0, hit) > 0 && face.Inside(1, hit) > 0 && face.Inside(2, hit) > 0)
      left += across > 0 ? 1 : -1;
  }
  return left > 0;
}

// In square metres, and where the largest piece lies.
std::pair<float, Vec3> FindFlickering(const std::vector<Face>& faces) {
  constexpr float samePlane = 0.002f, smallest = 0.0005f;  // metres, square metres
  float sum = 0, largest = 0;
  Vec3 place;
  for (size_t i = 0; i < faces.size(); ++i)
    for (size_t k = 0; k < i; ++k) {
      const Face &a = faces[i], &b = faces[k];
      if (Dot(a.normal, b.normal) < 0.9999f ||
          std::fabs(Dot(a.corners[0] - b.corners[0], a.normal)) > samePlane)
        continue;
      const std::vector<Vec3> overlap = Overlap(a, b);
      float area = 0;
      Vec3 middle;
      for (size_t corner = 0; corner < overlap.size(); ++corner) {
        const Vec3 &here = overlap[corner], &next = overlap[(corner + 1) % overlap.size()];
        area += Dot(Cross(here - overlap[0], next - overlap[0]), a.normal) / 2;
        middle += here / static_cast<float>(overlap.size());
      }
      const bool isUnderGround = middle.y < 0 && a.normal.y < -0.9f;
      const bool looksAlike = a.look == b.look && Distance(a.UvAt(middle), b.UvAt(middle)) < 0.01f;
      if (area < smallest || looksAlike || isUnderGround || IsWithinSolid(faces, middle, a.normal)) continue;
      sum += area;
      if (area > largest) largest = area, place = middle;
    }
  return {sum, place};
}

TEST_F(WorldTest, NoModelHasTwoLooksInOnePlane) {
  for (const auto& file : std::filesystem::recursive_directory_iterator("content")) {
    const std::string path = file.path().lexically_relative("content").replace_extension();
    if (file.path().extension() != ".json" || !Json::Parse(*Resources::ReadFile(path + ".json")).Has("Mesh"))
      continue;
    const auto [area, place] = FindFlickering(FacesOf(*Resources::Load<Mesh>(path)));
    EXPECT_EQ(area, 0) << path << " at " << place.x << ", " << place.y << ", " << place.z;
  }
}

}  // namespace
}  // namespace zr
