/*
 * Builds meshes from rings, ties their corners to bones and writes them with their animations as
 * one binary glTF file. limb, ball and box all end in tube, which sends its corners through
 * addVertex under the current manner, so manner and bones have to be set before the shapes they
 * should affect. Shapes and clips wait in the model until save samples the poses and hands
 * everything to GlbWriter. The writer gathers binary data and its JSON description side by side,
 * and finish joins them last.
 */
#include "tools/worldart/Model.h"

#include <cstring>
#include <glm/gtc/quaternion.hpp>
#include <set>

#include "platform/base/error.h"
#include "platform/base/json.h"
#include "platform/io/file.h"

namespace art {

// --- Shaping

Shape& Shape::tube(Paint paint, const std::vector<Ring>& rings, int sides) {
  const bool square = sides == 4;
  std::vector<Vec3> points;
  for (const Ring& ring : rings)
    for (int i = 0; i < sides; ++i) {
      // Four sides are turned by half a step and pushed out by the root of two, so that width and
      // depth are half the edges of the rectangle: corner 0 has share 0.125, and 1.414 * 0.707
      // gives 1.
      const float share = (float(i) + (square ? 0.5f : 0)) / float(sides), out = square ? std::sqrt(2.0f) : 1;
      points.push_back(ring.center + out * Vec3(wave(share) * ring.width, 0, wave(share + 0.25f) * ring.depth));
    }
  const int bottom = int(points.size()), top = bottom + 1;
  points.insert(points.end(), {rings.front().center, rings.back().center});
  for (Vec3& p : points) {
    p = manner.place * Vec4(p, 1);
    // The stray depends on the placed position, rounded to a centimetre or two, and not on the
    // index. Points that coincide, as in a ring of width 0, thus stray together and the surface
    // does not tear open.
    const int a = int(std::round(p.x * 97) + std::round(p.y * 53) * 131), b = int(std::round(p.z * 89));
    p += manner.rough * (Vec3(random(a, b), random(a + 7, b), random(a, b + 7)) * 2.0f - 1.0f);
  }

  std::vector<glm::ivec3> faces;
  for (int i = 0; i < sides; ++i) {
    const int next = (i + 1) % sides, last = bottom - sides;
    faces.insert(faces.end(), {{bottom, next, i}, {top, last + i, last + next}});
    for (int row = 0; row < last; row += sides)
      faces.insert(faces.end(),
                   {{row + i, row + next, row + sides + i}, {row + sides + i, row + next, row + sides + next}});
  }
  const auto facing = [&](glm::ivec3 f) {
    return glm::cross(points[size_t(f.y)] - points[size_t(f.x)], points[size_t(f.z)] - points[size_t(f.x)]);
  };
  // Rings of width 0 leave triangles without area, whose normals could not be normalized, so they
  // go before either way of shading meets them.
  std::erase_if(faces, [&](glm::ivec3 f) { return glm::length(facing(f)) < 1e-7f; });

  if (manner.faceted || square) {
    for (const glm::ivec3& face : faces)
      for (int k = 0; k < 3; ++k) triangles.push_back(addVertex(paint, points[size_t(face[k])], facing(face)));
    return *this;
  }
  // Adding the unnormalized cross products weighs each face by its area. The tiny upward start
  // gives a direction to points that lost their faces above, such as the end centre in a cone's
  // tip.
  std::vector<Vec3> normals(points.size(), Vec3(0, 1e-9f, 0));
  for (const glm::ivec3& face : faces)
    for (int k = 0; k < 3; ++k) normals[size_t(face[k])] += facing(face);
  const size_t first = vertices.size();
  for (size_t i = 0; i < points.size(); ++i) addVertex(paint, points[i], normals[i]);
  for (const glm::ivec3& face : faces)
    for (int k = 0; k < 3; ++k) triangles.push_back(uint16_t(first + size_t(face[k])));
  return *this;
}

uint16_t Shape::addVertex(Paint paint, Vec3 position, Vec3 normal) {
  normal = glm::normalize(normal);
  // Painted light runs from 0.18 to 1.02, and paletteSpot clamps it. Otherwise, well above the
  // ground, a face looking up gets 0.88 and one looking down 0.56; below a height of 0.6 it
  // darkens further.
  const float light = manner.paintedLight ? 0.6f + 0.42f * glm::dot(normal, glm::normalize(Vec3(0.35f, 0.75f, 0.55f)))
                                          : 0.72f + 0.16f * normal.y - 0.25f * smooth(0.6f, 0, position.y);
  Vertex& vertex = vertices.emplace_back(Vertex{position, normal, paletteSpot(paint, light)});
  std::vector<std::pair<float, size_t>> pulls;
  // Distances are taken in model space, so the bones must be in the model before anything is
  // shaped on them. The fourth power keeps joints narrow: distances of 0.08 and 0.18 pull with
  // 10000 and 625, which become weights of 0.94 and 0.06. The added 0.02 avoids dividing by zero.
  for (const std::string& name : manner.bones) {
    const size_t bone = model->boneNumber(name);
    pulls.emplace_back(1 / std::pow(model->distance(bone, position) + 0.02f, 4.0f), bone);
  }
  std::ranges::sort(pulls, std::greater());
  // A lone bone gets a partner without weight, since two entries are read below. With no bones the
  // vertex keeps its default, bone 0 at full weight.
  if (pulls.size() == 1) pulls.emplace_back(0, 0);
  if (!pulls.empty()) {
    vertex.bones = {pulls[0].second, pulls[1].second};
    vertex.weights = Vec2(pulls[0].first, pulls[1].first) / (pulls[0].first + pulls[1].first);
  }
  return uint16_t(vertices.size() - 1);
}

// Placements nest: a shape is turned, then moved, then goes through the placement that was in
// force before. The callback has to shape this same object, because the manner is its own.
Shape& Shape::placed(Vec3 at, Vec3 degrees, const std::function<void()>& shape) {
  const Mat4 before = manner.place;
  manner.place *= translation(at) * glm::mat4_cast(quatFromEuler(degrees));
  shape();
  manner.place = before;
  return *this;
}

// Stands the rings along y and lets placed turn that axis towards the target. Three radii over a
// length of 2 sit at 0, 1 and 2; a single radius would divide by zero.
Shape& Shape::limb(Paint paint, Vec3 from, Vec3 to, const std::vector<float>& radii, int sides, float flatness) {
  std::vector<Ring> rings;
  for (const float radius : radii)
    rings.push_back(
        {{0, glm::distance(from, to) * float(rings.size()) / float(radii.size() - 1), 0}, radius, radius * flatness});
  return placed(from, eulerFromQuat(rotationBetween({0, 1, 0}, to - from)), [&] { tube(paint, rings, sides); });
}

Shape& Shape::ball(Paint paint, Vec3 center, Vec3 radii, int sides) {
  std::vector<Ring> rings;
  // Rings climb from pole to pole at even angles: ten sides give 6 rows and so five rings, at 30
  // to 150 degrees. The poles follow below as rings of width 0.
  for (int i = 1, rows = sides / 2 + 1; i < rows; ++i) {
    const float share = float(i) / float(rows) / 2;
    rings.push_back({center - Vec3(0, radii.y * wave(share + 0.25f), 0), radii.x * wave(share), radii.z * wave(share)});
  }
  rings.insert(rings.begin(), {center - Vec3(0, radii.y, 0), 0});
  rings.push_back({center + Vec3(0, radii.y, 0), 0});
  return tube(paint, rings, sides);
}

Shape& Shape::box(Paint paint, Vec3 center, Vec3 size) {
  const Vec3 up(0, size.y / 2, 0);
  return tube(paint, {{center - up, size.x / 2, size.z / 2}, {center + up, size.x / 2, size.z / 2}}, 4);
}

void Shape::add(const Shape& other) {
  for (const uint16_t corner : other.triangles) triangles.push_back(uint16_t(corner + vertices.size()));
  vertices.insert(vertices.end(), other.vertices.begin(), other.vertices.end());
}

Shape& Model::mesh(const std::string& name, const std::string& material) {
  // A deque keeps references valid when it grows at the end, so callers may hold several meshes at
  // once. Each shape points back to this model, which must stay in place while shaping goes on.
  Shape& shape = shapes_.emplace_back();
  shape.model = this, shape.name = name, shape.material = material;
  return shape;
}

size_t Model::boneNumber(const std::string& name) const {
  const auto found = std::ranges::find(bones, name, &Bone::name);
  if (found == bones.end()) throw Error("there is no bone " + name);
  return size_t(found - bones.begin());
}

float Model::distance(size_t bone, Vec3 point) const {
  // The bone is a segment to the first bone that names it as parent. Without a child it is a
  // point, and the small addend below turns 0 / 0 into a share of 0.
  const auto child = std::ranges::find(bones, bones[bone].name, &Bone::parent);
  const Vec3 from = bones[bone].at, along = child == bones.end() ? Vec3(0) : child->at - from;
  const float share = std::clamp(glm::dot(point - from, along) / (lengthSquared(along) + 1e-9f), 0.0f, 1.0f);
  return glm::distance(point, from + along * share);
}

// --- Moving

void Model::clip(const std::string& name, float seconds, std::function<Pose(float)> pose) {
  clips_.push_back({name, seconds, std::move(pose)});
}

Pose posed(float time, const std::vector<std::pair<float, Pose>>& keys) {
  Pose blend;
  for (size_t i = 0; i < keys.size(); ++i) {
    std::vector<std::pair<float, float>> shares;
    // Key i gets a curve that is 1 at its own time and 0 at the others, so the shares add up to 1.
    // A bone that a key leaves out counts as zero there.
    for (size_t k = 0; k < keys.size(); ++k) shares.emplace_back(keys[k].first, k == i);
    const float share = keyed(time, shares);
    for (const auto& [bone, degrees] : keys[i].second.turn) blend.turn[bone] += degrees * share;
    for (const auto& [bone, way] : keys[i].second.shift) blend.shift[bone] += way * share;
  }
  return blend;
}

// --- The file. It has the other hand, and v counts from the top.

namespace {

Vec3 mirrored(Vec3 v) { return {-v.x, v.y, v.z}; }
// Mirroring in x keeps turns around x and reverses those around y and z.
Vec4 mirrored(Quat q) { return {q.x, -q.y, -q.z, q.w}; }
Json listOf(Vec3 v) { return Json().add(v.x).add(v.y).add(v.z); }

class GlbWriter {
 public:
  Json nodes, meshes, materials, animations, skins;

  // Gives the number of the new accessor.
  template <class T>
  int store(const std::vector<T>& all, const char* type, int partType = kFloat, Json more = {}) {
    const size_t at = buffer_.size(), size = all.size() * sizeof(T);
    // Padding to four bytes keeps the next accessor aligned: 3 indices of 2 bytes fill 6 and take
    // up 8.
    buffer_.resize(at + (size + 3) / 4 * 4);
    std::memcpy(&buffer_[at], all.data(), size);
    more.set("bufferView", int(views_.size()))
        .set("componentType", partType)
        .set("count", int(all.size()))
        .set("type", type);
    views_.add(Json().set("buffer", 0).set("byteOffset", int(at)).set("byteLength", int(size)));
    return int(accessors_.add(std::move(more)).size()) - 1;
  }

  Json primitive(const Shape& shape, bool skinned) {
    std::vector<Vec3> positions, normals;
    std::vector<Vec2> uvs;
    std::vector<std::array<uint8_t, 4>> joints, weights;
    Vec3 least(INFINITY), most(-INFINITY);
    for (const Shape::Vertex& v : shape.vertices) {
      // Positions are relative to the origin, which save gives to the node as its translation, so
      // that a turning node turns the mesh around that point.
      positions.push_back(mirrored(v.position - shape.origin));
      least = glm::min(least, positions.back()), most = glm::max(most, positions.back());
      normals.push_back(mirrored(v.normal));
      uvs.emplace_back(v.uv.x, 1 - v.uv.y);
      // The first weight is what the second leaves of 255, so rounding cannot break their sum: 0.3
      // becomes 76 beside 179.
      const auto second = uint8_t(v.weights.y * 255);
      joints.push_back({uint8_t(v.bones.x), uint8_t(second ? v.bones.y : 0)});
      weights.push_back({uint8_t(255 - second), second});
    }
    std::vector<uint16_t> corners = shape.triangles;
    // Mirroring turns the triangles inside out; swapping two corners turns them back.
    for (size_t i = 0; i < corners.size(); i += 3) std::swap(corners[i + 1], corners[i + 2]);
    Json attributes;
    attributes.set("POSITION",
                   store(positions, "VEC3", kFloat, Json().set("min", listOf(least)).set("max", listOf(most))));
    attributes.set("NORMAL", store(normals, "VEC3")).set("TEXCOORD_0", store(uvs, "VEC2"));
    if (skinned) {
      attributes.set("JOINTS_0", store(joints, "VEC4", kByte));
      attributes.set("WEIGHTS_0", store(weights, "VEC4", kByte, Json().set("normalized", true)));
    }
    materials.add(Json().set("name", shape.material));
    return Json()
        .set("attributes", attributes)
        .set("indices", store(corners, "SCALAR", kShort))
        .set("material", int(materials.size()) - 1);
  }

  Bytes finish(const Json& roots) {
    Json all;
    all.set("asset", Json().set("version", "2.0"))
        .set("scene", 0)
        .set("scenes", Json().add(Json().set("nodes", roots)));
    all.set("nodes", nodes).set("meshes", meshes).set("materials", materials);
    if (skins.size()) all.set("skins", skins);
    if (animations.size()) all.set("animations", animations);
    all.set("accessors", accessors_).set("bufferViews", views_);
    all.set("buffers", Json().add(Json().set("byteLength", int(buffer_.size()))));
    std::string text = writeJson(all);
    text.resize((text.size() + 3) / 4 * 4, ' ');

    Bytes file;
    const auto put = [&](const void* from, size_t size) {
      file.insert(file.end(), static_cast<const uint8_t*>(from), static_cast<const uint8_t*>(from) + size);
    };
    const auto number = [&](size_t n) { put(&n, 4); };
    // 28 is the file header of 12 bytes and two chunk headers of 8. Text and buffer are both
    // padded to four bytes by now, and BIN takes its closing zero as the fourth letter.
    put("glTF", 4), number(2), number(28 + text.size() + buffer_.size());
    number(text.size()), put("JSON", 4), put(text.data(), text.size());
    number(buffer_.size()), put("BIN", 4), put(buffer_.data(), buffer_.size());
    return file;
  }

  static constexpr int kByte = 5121, kShort = 5123, kFloat = 5126;

 private:
  Json accessors_, views_;
  Bytes buffer_;
};

}  // namespace

void Model::save(const std::string& path) const {
  constexpr float keysASecond = 20;
  GlbWriter out;
  Json roots, joints;
  std::map<std::string, std::pair<int, Vec3>> nodes;  // number and place
  const auto addNode = [&](const std::string& name, Vec3 at, Json node) {
    nodes[name] = {int(out.nodes.size()), at};
    out.nodes.add(node.set("name", name).set("translation", listOf(mirrored(at))));
    return nodes[name].first;
  };

  std::vector<Mat4> bindPoses;
  // Bones become nodes before the meshes do, so a bone's index is also its node's number; the
  // children lists rely on that.
  for (const Bone& bone : bones) {
    Json node, children;
    for (size_t i = 0; i < bones.size(); ++i)
      if (bones[i].parent == bone.name) children.add(int(i));
    if (children.size()) node.set("children", children);
    if (bone.turn != Vec3(0)) {
      const Vec4 turn = mirrored(quatFromEuler(bone.turn));
      node.set("rotation", Json().add(turn.x).add(turn.y).add(turn.z).add(turn.w));
    }
    // The offset ignores any turn of the parent, and the bind pose below holds no turn either. A
    // turned bone with children would therefore carry them out of place.
    const int number =
        addNode(bone.name, bone.at - (bone.parent.empty() ? Vec3(0) : bones[boneNumber(bone.parent)].at), node);
    if (bone.parent.empty()) roots.add(number);
    joints.add(number);
    bindPoses.push_back(translation(-mirrored(bone.at)));
  }
  if (!bones.empty())
    out.skins.add(Json().set("joints", joints).set("inverseBindMatrices", out.store(bindPoses, "MAT4")));

  for (const Shape& shape : shapes_) {
    Json node = Json().set("mesh", int(out.meshes.size()));
    if (!bones.empty()) node.set("skin", 0);
    roots.add(addNode(shape.name, shape.origin, node));
    out.meshes.add(Json().set("primitives", Json().add(out.primitive(shape, !bones.empty()))));
  }

  // What any clip moves, all clips place: none keeps a limb of the one before it.
  std::vector<std::vector<Pose>> poses;
  std::set<std::string> turned, shifted;
  for (const Clip& clip : clips_) {
    poses.emplace_back();
    // Both ends get a key: 9 seconds make 180 steps and 181 keys. A clip has to round to at least
    // one step, or the share would be 0 / 0.
    for (int key = 0, last = int(std::round(clip.seconds * keysASecond)); key <= last; ++key) {
      const Pose& pose = poses.back().emplace_back(clip.pose(float(key) / float(last)));
      for (const auto& one : pose.turn) turned.insert(one.first);
      for (const auto& one : pose.shift) shifted.insert(one.first);
    }
  }
  for (size_t i = 0; i < clips_.size(); ++i) {
    std::vector<float> times;
    for (size_t key = 0; key < poses[i].size(); ++key)
      times.push_back(clips_[i].seconds * float(key) / float(poses[i].size() - 1));
    const int input =
        out.store(times, "SCALAR", out.kFloat, Json().set("min", Json().add(0)).set("max", Json().add(times.back())));
    Json samplers, channels;
    const auto drive = [&](const std::string& node, const char* what, int output) {
      channels.add(Json()
                       .set("sampler", int(samplers.size()))
                       .set("target", Json().set("node", nodes.at(node).first).set("path", what)));
      samplers.add(Json().set("input", input).set("output", output));
    };
    for (const std::string& node : turned) {
      std::vector<Vec4> keys;
      // Looking up a node that the pose does not name adds a zero turn, which brings it back to
      // rest. It would also override a turn of the bone's own.
      for (Pose& pose : poses[i]) keys.push_back(mirrored(quatFromEuler(pose.turn[node])));
      drive(node, "rotation", out.store(keys, "VEC4"));
    }
    for (const std::string& node : shifted) {
      std::vector<Vec3> keys;
      // An animated translation replaces the node's own, so the resting place has to be part of
      // it.
      for (Pose& pose : poses[i]) keys.push_back(mirrored(nodes.at(node).second + pose.shift[node]));
      drive(node, "translation", out.store(keys, "VEC3"));
    }
    out.animations.add(Json().set("name", clips_[i].name).set("samplers", samplers).set("channels", channels));
  }
  replaceFile(path, out.finish(roots));
}

void saveModel(const Model& model, const std::string& content, const std::string& name) {
  model.save(joinPath(content, "models/" + name + "/" + name + ".glb"));
}

}  // namespace art
