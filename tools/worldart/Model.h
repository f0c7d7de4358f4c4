// A model as the artist's program shapes it: rings swept into tubes, coloured from one palette, moved by bones.
// It is shaped in the client's space (y up, looking along +z) and saved as a glTF file.
//
//   Model fir;
//   fir.mesh("fir", "prop").tube(Paint::Bark, {{{0, 0, 0}, 0.2f}, {{0, 2, 0}, 0.1f}}, 6);
//   fir.save("models/fir/fir.glb");
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "tools/worldart/Palette.h"

namespace art {

struct Ring {
  Vec3 center;
  float width, depth = width;  // from the centre
};

struct Bone {
  std::string name, parent;
  Vec3 at, turn{0};  // degrees, of one without children that no clip moves
};

// Degrees that bones are turned by, and how far they are moved.
struct Pose {
  std::map<std::string, Vec3> turn, shift;
};

class Model;

class Shape {
 public:
  // How what follows is shaped.
  struct Manner {
    bool faceted = false;
    float rough = 0;                 // how far corners stray
    bool paintedLight = true;        // else the shader brings the light, and only undersides are darker
    std::vector<std::string> bones;  // vertices follow the nearest two of these
    Mat4 place{1};
  } manner;

  // From the lowest ring up, closed at both ends. Four sides make a square.
  Shape& tube(Paint paint, const std::vector<Ring>& rings, int sides = 10);
  // The same from one point to another, with evenly spread radii.
  Shape& limb(Paint paint, Vec3 from, Vec3 to, const std::vector<float>& radii, int sides = 8, float flatness = 1);
  Shape& ball(Paint paint, Vec3 center, Vec3 radii, int sides = 10);
  Shape& box(Paint paint, Vec3 center, Vec3 size);
  Shape& on(std::vector<std::string> bones) { return manner.bones = std::move(bones), *this; }
  // What `shape` makes is turned by these degrees and moved.
  Shape& placed(Vec3 at, Vec3 degrees, const std::function<void()>& shape);
  void add(const Shape& other);

  struct Vertex {
    Vec3 position, normal;
    Vec2 uv;
    Vec2 bones{0}, weights{1, 0};
  };
  const Model* model;
  std::string name, material;
  Vec3 origin{0};  // of its node; what it turns around
  std::vector<Vertex> vertices;
  std::vector<uint16_t> triangles;

 private:
  uint16_t addVertex(Paint paint, Vec3 position, Vec3 normal);
};

class Model {
 public:
  std::vector<Bone> bones;  // parents first; with any, all meshes are skins

  Shape& mesh(const std::string& name, const std::string& material);
  // `pose` is asked for shares of the time from 0 to 1. It may name bones and meshes.
  void clip(const std::string& name, float seconds, std::function<Pose(float share)> pose);
  void save(const std::string& path) const;
  std::deque<Shape>& shapes() { return shapes_; }

  // How far a point is from the bone, which reaches to its first child.
  float distance(size_t bone, Vec3 point) const;
  size_t boneNumber(const std::string& name) const;

 private:
  struct Clip {
    std::string name;
    float seconds;
    std::function<Pose(float)> pose;
  };
  std::deque<Shape> shapes_;
  std::vector<Clip> clips_;
};

// Goes softly from key to key.
template <class T>
T keyed(float time, const std::vector<std::pair<float, T>>& keys) {
  for (size_t i = 1; i < keys.size(); ++i)
    if (time < keys[i].first)
      return glm::mix(keys[i - 1].second, keys[i].second, smooth(keys[i - 1].first, keys[i].first, time));
  return keys.back().second;
}
// The same for whole poses.
Pose posed(float time, const std::vector<std::pair<float, Pose>>& keys);
// One swing for each whole share.
inline float wave(float share) { return std::sin(share * 6.2831853f); }

// Each saves its models below the folder of the content.
void makeFigures(const std::string& content);
void makeProps(const std::string& content);
// The same for pictures.
void makeGrounds(const std::string& content);
void makeMaps(const std::string& content);
void makeIsle(const std::string& content);
void saveModel(const Model& model, const std::string& content, const std::string& name);

}  // namespace art
