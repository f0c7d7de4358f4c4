/*
 * Reads a glTF file and makes engine objects of its nodes, meshes, skins, materials and
 * animations. The Reader's constructor loads the model and rearranges its nodes once; makeTree
 * then makes an object for each node of the scene and the renderers after that, while makeClip
 * needs only the rearranged names. To change hands, x is mirrored, and positions, rotations, bind
 * poses, keys and the order of corners must all agree on it. What is made belongs to the Reader
 * and is destroyed with it, so trees and clips must not be used after their GltfFile. Input that
 * doesn't fit ends in BadData.
 */
#include "demo/pack/GltfFile.h"

#include <tiny_gltf.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>
#include <map>
#include <numeric>
#include <set>

#include "objects/engine/ObjectEnums.h"
#include "objects/equipment/CombineEquipFeature.h"
#include "platform/base/error.h"
#include "platform/base/geometry.h"
#include "platform/base/image.h"
#include "platform/base/text.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/anim/clip.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/material/shader_program.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/gfx/texture/texture.h"
#include "platform/io/file.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

namespace gltf = tinygltf;

constexpr const char* kSkeletonRoot = "bip001";
constexpr const char* kShapes = "weights";  // how much of each shape key an animation shows
// Its own inverse, so a matrix between two of it is the same movement seen in the mirror.
const Mat4 kMirror = glm::scale(Mat4(1), Vec3(-1, 1, 1));

// Modelling programs add numbers to names, "mod_chest.001", and the client finds it all the same.
bool isPieceOfSuit(std::string_view node) {
  for (int32_t part = BoneName::GetEquipmentStart(); part < BoneName::GetEquipmentEnd(); ++part)
    if (node.find(BoneName::GetBoneName(part)) != node.npos) return true;
  return false;
}

// Numbers from the file index lists through here. A glTF index of -1 means none and throws as
// well, so whatever is optional has to be tested before.
template <class T>
const T& item(const std::vector<T>& list, int index, const char* what) {
  if (index < 0 || size_t(index) >= list.size())
    throw BadData(std::string("there is no ") + what + " " + std::to_string(index));
  return list[size_t(index)];
}

// --- The numbers in the file's buffers

class Numbers {
 public:
  // Keeps a reference alone: the model has to outlive it, but may be filled later.
  explicit Numbers(const gltf::Model& model) : model_(model) {}

  // All of an accessor whose elements have so many parts.
  std::vector<float> read(int index, size_t parts) const {
    const gltf::Accessor& a = item(model_.accessors, index, "accessor");
    if (gltf::GetNumComponentsInType(uint32_t(a.type)) != int(parts) || a.count > kMost)
      throw BadData("the accessor " + std::to_string(index) + " is of the wrong kind or too long");
    // An accessor without a buffer view is all zeros by the standard, and its sparse part may then
    // fill in some.
    std::vector<float> all = a.bufferView < 0
                                 ? std::vector<float>(a.count * parts)
                                 : read(a.bufferView, a.byteOffset, a.componentType, a.normalized, a.count, parts);
    if (a.sparse.isSparse) {
      const auto& [places, values] = std::tie(a.sparse.indices, a.sparse.values);
      const auto count = size_t(a.sparse.count);
      const auto at = read(places.bufferView, size_t(places.byteOffset), places.componentType, false, count, 1);
      const auto other =
          read(values.bufferView, size_t(values.byteOffset), a.componentType, a.normalized, count, parts);
      for (size_t i = 0; i < count; ++i) {
        // Put as a negation so that a place that is no number fails too.
        if (!(at[i] >= 0 && at[i] < float(a.count))) throw BadData("a sparse accessor names what isn't there");
        std::copy_n(&other[i * parts], parts, &all[size_t(at[i]) * parts]);
      }
    }
    // Checked once here, so that callers can count on finite numbers.
    if (!std::ranges::all_of(all, [](float v) { return std::isfinite(v); })) throw BadData("a number is none");
    return all;
  }

  // V has to consist of floats and nothing else, since its size gives the number of parts and the
  // floats are copied into it: Vec3 has 12 / 4 = 3.
  template <class V>
  std::vector<V> read(int index) const {
    const std::vector<float> flat = read(index, sizeof(V) / sizeof(float));
    std::vector<V> all(flat.size() * sizeof(float) / sizeof(V));
    std::ranges::copy(flat, reinterpret_cast<float*>(all.data()));
    return all;
  }

 private:
  static constexpr size_t kMost = 1 << 24;  // floats hold whole numbers up to here

  std::vector<float> read(int viewIndex, size_t offset, int type, bool normalized, size_t count, size_t parts) const {
    const gltf::BufferView& view = item(model_.bufferViews, viewIndex, "buffer view");
    const std::vector<unsigned char>& buffer = item(model_.buffers, view.buffer, "buffer").data;
    // An unknown type has no size; 1 keeps the arithmetic going until number() rejects the type.
    const auto size = size_t(std::max(gltf::GetComponentSizeInBytes(uint32_t(type)), 1));
    // No stride means that the elements follow one another without gaps.
    const size_t stride = view.byteStride ? view.byteStride : size * parts;
    // Has to come before the check below, where count - 1 would wrap around at 0.
    if (count == 0) return {};
    // Each subtraction comes after the comparison that keeps it from going below 0. The last
    // element needs no full stride: three of 12 bytes with a stride of 16 take 2 * 16 + 12 = 44
    // bytes.
    if (view.byteOffset > buffer.size() || view.byteLength > buffer.size() - view.byteOffset || count > kMost ||
        offset > view.byteLength || (count - 1) * stride + size * parts > view.byteLength - offset)
      throw BadData("an accessor reaches beyond its buffer");
    std::vector<float> all(count * parts);
    for (size_t i = 0; i < all.size(); ++i)
      all[i] = number(&buffer[view.byteOffset + offset + i / parts * stride + i % parts * size], type, normalized);
    return all;
  }

  static float number(const unsigned char* at, int type, bool normalized) {
    const auto as = [&]<class T>(T v) {
      // Copied bytewise, as the file may put numbers at addresses that don't suit their type.
      std::memcpy(&v, at, sizeof v);
      const bool share = normalized && std::is_integral_v<T>;
      // Normalized integers are shares of their maximum: 255 of an unsigned byte is 1. A signed
      // -128 would give a little less than -1 and is clamped.
      return share ? std::max(float(v) / float(std::numeric_limits<T>::max()), -1.0f) : float(v);
    };
    switch (type) {
      case TINYGLTF_COMPONENT_TYPE_BYTE:
        return as(int8_t());
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
        return as(uint8_t());
      case TINYGLTF_COMPONENT_TYPE_SHORT:
        return as(int16_t());
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
        return as(uint16_t());
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:
        return as(uint32_t());
      case TINYGLTF_COMPONENT_TYPE_FLOAT:
        return as(0.0f);
      default:
        throw BadData("an accessor's numbers are of an unknown kind");
    }
  }

  const gltf::Model& model_;
};

// --- Keys

// What a channel drives, and the signs that turn its parts to our hand.
struct Driven {
  const char *path, *property;
  size_t parts;
  Vec4 signs;
};
// Mirroring x negates the x of a position and the y and z of a rotation, and leaves scales alone.
// makeNode does the same to the pose at rest, and the two must match.
const Driven kDriven[] = {{"translation", "m_LocalPosition.", 3, {-1, 1, 1, 0}},
                          {"rotation", "m_LocalRotation.", 4, {1, -1, -1, 1}},
                          {"scale", "m_LocalScale.", 3, {1, 1, 1, 0}}};

// A key of up to four parts with its tangents. With linear keys the first in and the last out stay
// 0.
struct Key4 {
  float time;
  Vec4 value{0}, in{0}, out{0};
};

std::vector<Key4> keysOf(const Numbers& numbers, const gltf::AnimationSampler& sampler, const Driven& driven) {
  const std::vector<float> times = numbers.read(sampler.input, 1), values = numbers.read(sampler.output, driven.parts);
  const bool cubic = sampler.interpolation == "CUBICSPLINE";
  // A cubic track has three values for each key, so 10 keys of a position need 90 numbers. Equal
  // times are allowed.
  if (values.size() != times.size() * driven.parts * (cubic ? 3 : 1) || !std::ranges::is_sorted(times))
    throw BadData("the keys of an animation don't fit their times");
  const auto value = [&](size_t i) {
    Vec4 v(0);
    std::copy_n(&values[i * driven.parts], driven.parts, &v.x);
    return v * driven.signs;
  };
  std::vector<Key4> keys;
  for (size_t i = 0; i < times.size(); ++i) {
    // The standard stores the in tangent, the value and the out tangent in that order.
    Key4 key = cubic ? Key4{times[i], value(3 * i + 1), value(3 * i), value(3 * i + 2)} : Key4{times[i], value(i)};
    if (i > 0 && !cubic) {
      Key4& last = keys.back();
      // Neighbouring rotations on opposite sides would go the long way round.
      if (driven.parts == 4 && glm::dot(last.value, key.value) < 0) key.value = -key.value;
      // Two keys at one time are a jump, which also avoids dividing by 0.
      const bool steps = sampler.interpolation == "STEP" || key.time == last.time;
      // An infinite tangent holds the value until the next key. Otherwise both ends get the slope
      // between them, which makes a straight line: from 2 to 5 in half a second is 6.
      last.out = key.in = steps ? Vec4(INFINITY) : (key.value - last.value) / (key.time - last.time);
    }
    keys.push_back(key);
  }
  return keys;
}

// Exporters write a key for each frame of what never moves.
Curve curveOf(const std::vector<Key4>& keys, int part) {
  std::vector<CurveKey> all;
  for (const Key4& key : keys) all.push_back({key.time, key.value[part], key.in[part], key.out[part]});
  const auto still = [&](const CurveKey& key) { return key.value == all[0].value && key.outTangent == 0; };
  // The first and last keys stay, so that the curve lasts as long as before. Stepped keys have
  // infinite tangents and are therefore never thinned out.
  if (all.size() > 2 && std::ranges::all_of(all, still)) all.erase(all.begin() + 1, all.end() - 1);
  return Curve(std::move(all));
}

}  // namespace

// Owns the loaded model and what is made of it. A node's number is its place in model.nodes,
// parents_ and objects_ alike, so nodes may be appended but not removed or reordered.
class GltfFile::Reader {
 public:
  explicit Reader(const std::string& path) {
    gltf::TinyGLTF loader;
    // Pictures stay as they are stored until a material wants them.
    loader.SetImageLoader(
        [](gltf::Image* image, int, std::string*, std::string*, int, int, const unsigned char* bytes, int size, void*) {
          // Puts the file's packed bytes where decoded pixels usually go; texture() decodes them.
          image->image.assign(bytes, bytes + size);
          return true;
        },
        nullptr);
    // Looks at the beginning to give a clear message, for instance when a download saved a web
    // page instead of the file.
    const std::string begin(trimmed(ByteView(readFile(path)).text().substr(0, 100)));
    if (!begin.starts_with("glTF") && !begin.starts_with('{'))
      throw BadData(begin.starts_with('<') ? "this is a web page, no glTF file" : "this is no glTF file");
    std::string error, warning;
    const bool read = toLower(path).ends_with(".glb") ? loader.LoadBinaryFromFile(&model, &error, &warning, path)
                                                      : loader.LoadASCIIFromFile(&model, &error, &warning, path);
    // Before the reader's own error, which only follows from one that it doesn't know.
    for (const std::string& extension : model.extensionsRequired)
      if (extension != "KHR_mesh_quantization" && extension != "KHR_materials_unlit")
        throw BadData("the client can't use the extension " + extension + "; export it without");
    if (!read) throw BadData(std::string(trimmed(error)));
    arrange();
  }
  ~Reader() {
    for (const Ref<Object>& object : made_) destroyNow(object);
  }

  gltf::Model model;
  int skeleton = -1;  // its root's node
  // Skinned and stiff meshes raise it in addSkin. It starts at 0 and isn't reset between trees.
  float top = 0;      // of the figure that makeTree made, at rest
  // Lets a piece of a suit have several materials; it has to be set before makeTree, which throws
  // otherwise.
  bool keepsSuit = false;

  SceneObject* makeTree(const std::string& name, const std::function<Material*(const std::string&)>& ownMaterial) {
    // Stays set after the call, but is used only while renderers are being made, and each call
    // replaces it first.
    ownMaterial_ = ownMaterial;
    SceneObject& root = own(SceneObject::make(name));
    root.setActive(false);
    // Nodes outside the scene keep a null here, which addSkin checks for. Plain materials are made
    // anew for each tree, while decoded textures are kept.
    objects_.assign(model.nodes.size(), nullptr);
    materials_.clear();
    for (const int node : roots_) makeNode(node, root);
    // Only now all bones are there.
    for (size_t i = 0; i < objects_.size(); ++i)
      if (objects_[i] && model.nodes[i].mesh >= 0) addRenderers(int(i));
    return &root;
  }

  AnimationClip* makeClip(const gltf::Animation& animation) {
    AnimationClip& clip = own(create<AnimationClip>());
    clip.setName(animation.name);
    clip.legacy = true;
    for (const gltf::AnimationChannel& channel : animation.channels) {
      // Shape keys are skipped, as makeMesh fixes the shape; any other unknown target is an error,
      // since the movement would look wrong without it.
      if (channel.target_node < 0 || channel.target_path == kShapes) continue;
      const Driven* driven = std::ranges::find(kDriven, channel.target_path, &Driven::path);
      if (driven == std::end(kDriven))
        throw BadData("the animation " + animation.name + " changes " + channel.target_path +
                      "; the client can only move, turn and scale");
      const std::vector<Key4> keys = keysOf(numbers_, item(animation.samplers, channel.sampler, "sampler"), *driven);
      // The engine has a curve for each part, such as m_LocalPosition.x. The path is made of the
      // names given by arrange, the same that the objects of makeTree have.
      for (int part = 0; part < int(driven->parts); ++part)
        clip.bind(pathOf(channel.target_node), "Transform", std::string(driven->property) + "xyzw"[part],
                  curveOf(keys, part));
    }
    return &clip;
  }

 private:
  enum class Alpha { Solid, Cut, Blended };

  template <class T>
  T& own(T* object) {
    made_.emplace_back(object);
    return *object;
  }

  // --- The tree as the client wants it

  int parentOf(int node) const { return item(parents_, node, "node"); }
  // A node counts as below itself. Going up comes to an end only because arrange has ruled out
  // loops before it is first used.
  bool isBelow(int node, int above) const { return node >= 0 && (node == above || isBelow(parentOf(node), above)); }
  // A parent of -1 stands for the scene itself, whose children are the roots.
  std::vector<int>& childrenOf(int node) { return node < 0 ? roots_ : model.nodes[size_t(node)].children; }
  void hang(int node, int parent) {
    // Changes the list of children on both sides together with parents_, which must agree. Whoever
    // walks such a list while hanging has to walk a copy.
    std::erase(childrenOf(parentOf(node)), node);
    childrenOf(parents_[size_t(node)] = parent).push_back(node);
  }
  // Names from the root down, such as bip001/hips, without the name of the tree itself.
  std::string pathOf(int node) const {
    return (parentOf(node) < 0 ? "" : pathOf(parentOf(node)) + "/") + model.nodes[size_t(node)].name;
  }

  void arrange() {
    constexpr int deepest = 100;
    parents_.assign(model.nodes.size(), -1);
    for (size_t i = 0; i < model.nodes.size(); ++i)
      for (const int child : model.nodes[i].children) {
        // parentOf also throws for a child that doesn't exist, so the next line can write without
        // a check.
        if (parentOf(child) >= 0) throw BadData("a node has two parents");
        parents_[size_t(child)] = int(i);
      }
    // Bones are found by their names alone.
    std::set<std::string> names;
    for (int i = 0; i < int(model.nodes.size()); ++i) {
      // A loop would never end and so passes the limit too. Later recursion over the nodes relies
      // on this.
      int depth = 0;
      for (int up = i; up >= 0; up = parentOf(up))
        if (++depth > deepest) throw BadData("nodes hang on themselves, or too deep");
      std::string& name = model.nodes[size_t(i)].name;
      // A slash separates the names in a clip's paths, so a name can't contain one.
      std::ranges::replace(name, '/', '_');
      // The first node with that name in any spelling becomes the skeleton's root and gets the
      // exact spelling. Names that are empty or taken get the node's number added.
      if (equalsIgnoringCase(name, kSkeletonRoot) && skeleton < 0) name = kSkeletonRoot, skeleton = i;
      while (name.empty() || !names.insert(name).second) name += "_" + std::to_string(i);
    }
    // Without a default scene the index is -1, and the first scene is used.
    roots_ = item(model.scenes, std::max(model.defaultScene, 0), "scene").nodes;
    for (const int root : roots_)
      if (parentOf(root) >= 0) throw BadData("a root of the scene has a parent");

    // A skin's place is that of its bones, and the client looks for the parts of a suit right below the root.
    for (int i = 0; i < int(model.nodes.size()); ++i) {
      gltf::Node& node = model.nodes[size_t(i)];
      // A node with children keeps its place, because they would move along.
      if (node.skin < 0 || node.mesh < 0 || !node.children.empty()) continue;
      node.matrix = node.translation = node.rotation = node.scale = {};
      hang(i, -1);
    }
    // The root has to be known before meshes are taken off the bones below it.
    if (skeleton < 0 && !model.skins.empty()) addSkeletonRoot();
    // The count is taken beforehand, as takeOffBone appends nodes that need no second look.
    for (int i = 0, count = int(model.nodes.size()); i < count; ++i)
      if (model.nodes[size_t(i)].mesh >= 0 && skeleton >= 0 && isBelow(i, skeleton)) takeOffBone(i);
  }

  // The mesh gets a node of its own, which takes the name along unless that is a bone's.
  void takeOffBone(int bone) {
    const int part = int(model.nodes.size());
    // Appending may move the nodes in memory, so the reference to the bone is taken only
    // afterwards.
    gltf::Node& made = model.nodes.emplace_back();
    gltf::Node& node = model.nodes[size_t(bone)];
    std::swap(made.mesh, node.mesh);
    std::swap(made.skin, node.skin);
    made.name = node.name;
    // A bone must keep its name, or clips and suits wouldn't find it. A mere holder gives it away:
    // leaf 7, mod_chest, becomes mod_chest_of7, and the new node with the mesh is called
    // mod_chest.
    const bool joint = !node.children.empty() || std::ranges::any_of(model.skins, [&](const gltf::Skin& skin) {
      return std::ranges::count(skin.joints, bone) > 0;
    });
    (joint ? made : node).name += "_of" + std::to_string(bone);
    parents_.push_back(-1);
    roots_.push_back(part);
    if (made.skin >= 0) return;
    // Whoever puts on a suit has its bones, but not the nodes of its stiff parts.
    const bool isMoved = std::ranges::any_of(model.animations, [&](const gltf::Animation& animation) {
      return std::ranges::count(animation.channels, bone, &gltf::AnimationChannel::target_node) > 0;
    });
    // The place of the mesh and the bone that moves it. A node that is a joint, is animated or is
    // the skeleton's root moves the mesh itself; otherwise its parent does, and addRenderers puts
    // the node's place into the bind pose.
    stiff_[part] = {bone, joint || isMoved || bone == skeleton ? bone : parentOf(bone)};
  }

  // Below the lowest node that is no bone and has all bones below it.
  void addSkeletonRoot() {
    std::vector<int> bones;
    for (const gltf::Skin& skin : model.skins) bones.insert(bones.end(), skin.joints.begin(), skin.joints.end());
    if (bones.empty()) throw BadData("a skin has no bones");
    int above = parentOf(bones[0]);
    // Tests the parents of the bones, so that a bone is never chosen: with hips and spine, hips
    // fails since its own parent isn't below it. Ends at -1, the scene, at the latest.
    while (above >= 0 && !std::ranges::all_of(bones, [&](int bone) { return isBelow(parentOf(bone), above); }))
      above = parentOf(above);
    skeleton = int(model.nodes.size());
    model.nodes.emplace_back().name = kSkeletonRoot;
    parents_.push_back(-1);
    // Walks a copy, as hang changes the list. Children without bones stay where they are.
    for (const int child : std::vector(childrenOf(above)))
      if (std::ranges::any_of(bones, [&](int bone) { return isBelow(bone, child); })) hang(child, skeleton);
    // Hung up last: among the children before the loop, it would end up hanging on itself as soon
    // as it held a bone.
    hang(skeleton, above);
  }

  // Makes the object for a node and then those of its children, with the local place turned to our
  // hand. A matrix is taken apart into position, rotation and scale, and parts that are given
  // singly replace those from it.
  void makeNode(int index, SceneObject& parent) {
    const gltf::Node& node = model.nodes[size_t(index)];
    SceneObject& object = *(objects_[size_t(index)] = &addChild(parent, node.name));
    Vec3 position(0), scale(1);
    Quat rotation(1, 0, 0, 0);
    if (const std::vector<double>& m = node.matrix; m.size() == 16) {
      glm::mat3 axes;
      for (int i = 0; i < 3; ++i) axes[i] = Vec3(m[4 * i], m[4 * i + 1], m[4 * i + 2]);
      // A rotation can't mirror, so when the matrix does, all three scales become negative and the
      // remaining axes form a proper rotation.
      const float sign = glm::determinant(axes) < 0 ? -1 : 1;
      // Divides each axis by its length, which becomes the scale. The tiny minimum avoids dividing
      // by 0 for an axis without length.
      for (int i = 0; i < 3; ++i) axes[i] /= scale[i] = sign * std::max(glm::length(axes[i]), 1e-20f);
      position = {m[12], m[13], m[14]};
      rotation = glm::quat_cast(axes);
    }
    if (const auto& v = node.translation; v.size() == 3) position = {v[0], v[1], v[2]};
    // The file has w last, Quat takes it first.
    if (const auto& v = node.rotation; v.size() == 4) rotation = Quat(v[3], v[0], v[1], v[2]);
    if (const auto& v = node.scale; v.size() == 3) scale = {v[0], v[1], v[2]};
    object.transform().setLocalPosition(position * Vec3(-1, 1, 1));
    object.transform().setLocalRotation(Quat(rotation.w, rotation.x, -rotation.y, -rotation.z));
    object.transform().setLocalScale(scale);
    for (const int child : node.children) makeNode(child, object);
  }

  static SceneObject& addChild(SceneObject& parent, const std::string& name) {
    SceneObject& child = *SceneObject::make(name);
    child.transform().setParent(&parent.transform(), Transform::Keep::Local);
    return child;
  }

  // --- Meshes

  void addRenderers(int index) {
    // Makes a mesh of each primitive, joins those that may be joined, and gives each remaining one
    // a renderer: the first on the node's own object, the others on children named like part1_7.
    const gltf::Node& node = model.nodes[size_t(index)];
    const auto stiff = stiff_.find(index);
    // A piece of a suit has one renderer, so what looks alike becomes one mesh. All else stays apart, or one glass
    // would hide another.
    const bool isPiece = skeleton >= 0 && isPieceOfSuit(node.name);
    // The combined node of a suit is joined in the same way, but may keep several materials.
    const bool isSuit = isPiece || (skeleton >= 0 && node.name == CombineEquipFeature::COMBINE_NODE_NAME);
    std::vector<std::pair<Material*, Mesh*>> meshes;
    for (const gltf::Primitive& primitive : item(model.meshes, node.mesh, "mesh").primitives) {
      // The node's own weights come before the defaults of the mesh.
      const std::vector<double>& shapes = node.weights.empty() ? model.meshes[size_t(node.mesh)].weights : node.weights;
      Material& looks = material(primitive.material);
      Mesh& mesh = makeMesh(primitive, node.name, shapes);
      if (node.skin >= 0)
        mesh.setBoneWeights(weightsOf(primitive, node.name));
      else if (stiff != stiff_.end())
        mesh.setBoneWeights(std::vector<BoneWeight>(size_t(mesh.vertexCount()), {.weight = {1}}));
      // The last condition below also does the work: join appends the turned triangles to the mesh
      // itself. It refuses beyond 65536 vertices, so a mesh of 40000 gets a second one for its
      // back.
      std::vector<Mesh*> sides{&mesh};
      // The client's shaders for figures leave out what is seen from behind, so that gets triangles of its own.
      if (materialOf(primitive.material).doubleSided &&
          std::ranges::none_of(looks.shader().programs().states,
                               [](const PassState& s) { return s.cull == Cull::None; }) &&
          !join(mesh, mesh, true)) {
        sides.push_back(&own(create<Mesh>()));  // there is no room for both in one
        sides[1]->setName(mesh.name());
        join(*sides[1], mesh, true);
      }
      for (Mesh* side : sides) {
        // Joins by the material object, not its name. When the mesh found has no room left,
        // another with the same material is begun.
        const auto like = std::ranges::find(meshes, &looks, &std::pair<Material*, Mesh*>::first);
        if (!isSuit || like == meshes.end() || !join(*like->second, *side, false))
          meshes.emplace_back(&looks, side);
      }
    }
    if (isPiece && !keepsSuit && meshes.size() > 1)
      throw BadData(node.name + " is a piece of a suit, which has only one picture or material; paint all into one");

    for (size_t i = 0; i < meshes.size(); ++i) {
      const auto [looks, mesh] = meshes[i];
      SceneObject& first = *objects_[size_t(index)];
      SceneObject& object = i == 0 ? first : addChild(first, "part" + std::to_string(i) + "_" + std::to_string(index));
      Renderer* renderer = nullptr;
      if (node.skin >= 0) {
        renderer = &addSkin(object, *mesh, item(model.skins, node.skin, "skin"));
      } else if (stiff != stiff_.end()) {
        const auto [place, bone] = stiff->second;
        // Not by their places in the world: a bone may have no size until an animation shows what hangs there.
        const Transform& at = objects_[size_t(place)]->transform();
        // The node's place within the bone. It is taken from the finished object and is therefore
        // mirrored already.
        const Mat4 below = glm::translate(Mat4(1), at.localPosition()) * glm::mat4_cast(at.localRotation()) *
                           glm::scale(Mat4(1), at.localScale());
        renderer = &addSkin(object, *mesh, {&objects_[size_t(bone)]->transform()}, {place == bone ? Mat4(1) : below});
      } else {
        object.add<MeshFilter>().setSharedMesh(mesh);
        renderer = &object.add<MeshRenderer>();
      }
      renderer->setSharedMaterial(looks);
    }
  }

  // Adds the triangles of `more`, as they are or turned over. False when a file can't hold so many vertices.
  static bool join(Mesh& mesh, const Mesh& more, bool turned) {
    const int32_t count = mesh.vertexCount(), all = count + more.vertexCount();
    if (all > 0x10000) return false;
    // Joins two lists by vertex and fills up the one that is missing: 4 vertices without paint and
    // 3 with it give 4 white colours and then the 3. When both are missing, the result stays
    // empty.
    const auto both = [&]<class T>(std::vector<T> list, const std::vector<T>& rest, T none = {}) {
      if (list.empty() && rest.empty()) return list;
      list.resize(size_t(count), none);
      list.insert(list.end(), rest.begin(), rest.end());
      list.resize(size_t(all), none);
      return list;
    };
    std::vector<int32_t> corners = mesh.triangles();
    const size_t first = corners.size();
    for (const int32_t corner : more.triangles()) corners.push_back(count + corner);
    std::vector<Vec3> normals = both(mesh.normals(), more.normals());
    if (turned) {
      for (size_t i = size_t(count); i < normals.size(); ++i) normals[i] = -normals[i];
      // Exchanging two corners turns the face round; the normals have to turn with it.
      for (size_t i = first; i + 2 < corners.size(); i += 3) std::swap(corners[i], corners[i + 1]);
    }
    const std::vector<Vec2> uvs[] = {both(mesh.uvs(0), more.uvs(0)), both(mesh.uvs(1), more.uvs(1))};
    const std::vector<Color32> colors = both(mesh.colors32(), more.colors32(), {255, 255, 255, 255});
    const std::vector<BoneWeight> weights = both(mesh.boneWeights(), more.boneWeights());
    // The mesh may be joined with itself, so the lists above are complete before this first change
    // to it.
    mesh.setPositions(both(mesh.positions(), more.positions()));
    mesh.setNormals(std::move(normals));
    for (const int channel : {0, 1}) mesh.setUVs(channel, uvs[channel]);
    mesh.setColors32(colors);
    mesh.setBoneWeights(weights);
    mesh.setTriangles(corners);
    return true;
  }

  // A missing attribute gives an empty list and no error; callers decide whether they can do
  // without.
  template <class V>
  std::vector<V> attribute(const gltf::Primitive& primitive, const std::string& name) const {
    const auto found = primitive.attributes.find(name);
    return found == primitive.attributes.end() ? std::vector<V>() : numbers_.read<V>(found->second);
  }

  // The client has no shape keys, so the mesh keeps the shape that it has at rest.
  Mesh& makeMesh(const gltf::Primitive& primitive, const std::string& name, const std::vector<double>& shapes) {
    if (primitive.mode != TINYGLTF_MODE_TRIANGLES) throw BadData("the mesh of " + name + " is not made of triangles");
    // Adds the shape keys by their weights and mirrors the sum: a move of 2 with weight 0.5 adds
    // 1. Normals take part in the same way.
    const auto mirrored = [&](const char* which) {
      std::vector<Vec3> all = attribute<Vec3>(primitive, which);
      for (size_t key = 0; key < std::min(shapes.size(), primitive.targets.size()); ++key) {
        const auto moved = primitive.targets[key].find(which);
        if (shapes[key] == 0 || moved == primitive.targets[key].end()) continue;
        const std::vector<Vec3> moves = numbers_.read<Vec3>(moved->second);
        if (moves.size() != all.size()) throw BadData("a shape key of " + name + " doesn't fit its mesh");
        for (size_t i = 0; i < all.size(); ++i) all[i] += moves[i] * float(shapes[key]);
      }
      for (Vec3& v : all) v.x = -v.x;
      return all;
    };
    Mesh& mesh = own(create<Mesh>());
    mesh.setName(name);
    mesh.setPositions(mirrored("POSITION"));
    mesh.setNormals(mirrored("NORMAL"));
    for (const int channel : {0, 1}) {  // the second is for lightmaps
      std::vector<Vec2> uvs = channel == 0 ? pictureUvs(primitive) : attribute<Vec2>(primitive, "TEXCOORD_1");
      // The file counts v from the top of a picture, the engine from the bottom.
      for (Vec2& uv : uvs) uv.y = 1 - uv.y;
      // The first list always gets one entry for each vertex; the second may stay empty.
      if (channel == 0) uvs.resize(mesh.positions().size());
      mesh.setUVs(channel, std::move(uvs));
    }

    mesh.setColors32(paintOf(primitive, mesh.positions().size()));

    // Without indices, each three vertices in turn form a triangle.
    std::vector<int32_t> corners(mesh.positions().size());
    std::iota(corners.begin(), corners.end(), 0);
    if (primitive.indices >= 0) {
      corners.clear();
      for (const float corner : numbers_.read(primitive.indices, 1)) corners.push_back(wholeOf(corner));
    }
    // Mirroring turned the faces inside out; exchanging two corners turns them back.
    for (size_t i = 0; i + 2 < corners.size(); i += 3) std::swap(corners[i + 1], corners[i + 2]);
    mesh.setTriangles(corners);
    // Needs the triangles, so it comes after them.
    if (mesh.normals().empty()) mesh.recalculateNormals();
    return mesh;
  }

  // Where the material's picture lies on the mesh: by one of its lists, which the material may stretch, turn and move.
  std::vector<Vec2> pictureUvs(const gltf::Primitive& primitive) const {
    const gltf::TextureInfo& picture = materialOf(primitive.material).pbrMetallicRoughness.baseColorTexture;
    const auto found = picture.extensions.find("KHR_texture_transform");
    const bool changes = found != picture.extensions.end() && found->second.IsObject();
    const gltf::Value change = changes ? found->second : gltf::Value(gltf::Value::Object());
    // The extension may name another list than the texture itself does.
    const int list = change.Has("texCoord") ? change.Get("texCoord").GetNumberAsInt() : picture.texCoord;
    std::vector<Vec2> uvs = attribute<Vec2>(primitive, "TEXCOORD_" + std::to_string(list));
    const auto pair = [&](const char* name, Vec2 without) {
      // What the extension leaves out is read as an empty value: no pair here, and 0 for the
      // rotation below.
      const gltf::Value& value = change.Get(name);
      return value.ArrayLen() == 2 ? Vec2(value.Get(0).GetNumberAsDouble(), value.Get(1).GetNumberAsDouble()) : without;
    };
    const Vec2 offset = pair("offset", Vec2(0)), scale = pair("scale", Vec2(1));
    const auto turn = float(change.Get("rotation").GetNumberAsDouble());
    for (Vec2& uv : uvs) {
      uv *= scale;
      // The order matters: first scaled, then turned, then moved. A quarter turn takes (1, 0) to
      // (0, -1). This works on the file's v, so makeMesh flips it afterwards.
      uv = offset + Vec2(std::cos(turn) * uv.x + std::sin(turn) * uv.y, std::cos(turn) * uv.y - std::sin(turn) * uv.x);
    }
    return uvs;
  }

  // A primitive without a material gets the standard's defaults.
  const gltf::Material& materialOf(int index) const {
    static const gltf::Material plain;
    return index < 0 ? plain : item(model.materials, index, "material");
  }

  // The colours of its corners: their paint, and that of the file's material, as games tint and fade a figure by the
  // colour of its materials. A picture covers the paint, unless the author's own material asks for both, or is for an
  // effect, which paint lets fade at its ends. None where all are white.
  std::vector<Color32> paintOf(const gltf::Primitive& primitive, size_t count) const {
    const gltf::Material& source = materialOf(primitive.material);
    const Material* own = ownMaterial_(source.name);
    const bool solid = !own && source.alphaMode == "OPAQUE";
    const bool covered = source.pbrMetallicRoughness.baseColorTexture.index >= 0 || (own && own->mainTexture());
    const auto isFor = [&](const char* kind) { return own && own->shader().name().find(kind) != std::string::npos; };
    const bool wanted = !covered || isFor("vertex_color") || isFor("particle");
    const std::vector<double>& c = source.pbrMetallicRoughness.baseColorFactor;
    // The file's factor counts only without the author's own material, which brings its own
    // colour.
    std::vector<Vec4> linear(count, own || c.size() != 4 ? Vec4(1) : Vec4(c[0], c[1], c[2], c[3]));
    const auto found = primitive.attributes.find("COLOR_0");
    if (found != primitive.attributes.end() && wanted) {
      // Paint without alpha leaves the alpha of the factor as it is. Types with other numbers of
      // parts are rejected by read.
      const size_t parts = item(model.accessors, found->second, "accessor").type == TINYGLTF_TYPE_VEC3 ? 3 : 4;
      const std::vector<float> paint = numbers_.read(found->second, parts);
      if (paint.size() != parts * count) throw BadData("the colours of a mesh don't fit it");
      // Multiplied while still linear; stored() converts the product.
      for (size_t i = 0; i < paint.size(); ++i) linear[i / parts][int(i % parts)] *= paint[i];
    }
    std::vector<Color32> colors;
    for (const Vec4& l : linear)
      colors.push_back(toBytes(Color{stored(l.x), stored(l.y), stored(l.z), solid ? 1 : l.w}));
    if (std::ranges::all_of(colors, [](Color32 color) { return color == Color32{255, 255, 255, 255}; })) return {};
    return colors;
  }

  // The file's factors are linear light; the client draws colours as pictures store them.
  static float stored(double linear) { return float(std::pow(std::max(linear, 0.0), 1 / 2.2)); }

  // Clamped first, as converting a float beyond the range of the integer is undefined.
  static int32_t wholeOf(float number) { return int32_t(std::clamp(number, -1.0f, 1e9f)); }

  std::vector<BoneWeight> weightsOf(const gltf::Primitive& primitive, const std::string& name) const {
    const std::vector<Vec4> joints = attribute<Vec4>(primitive, "JOINTS_0"),
                            shares = attribute<Vec4>(primitive, "WEIGHTS_0");
    if (joints.empty() || joints.size() != shares.size()) throw BadData("the skin " + name + " has no weights");
    std::vector<BoneWeight> weights(joints.size());
    // A joint without a share is ignored, as exporters may leave arbitrary numbers there.
    for (size_t i = 0; i < weights.size(); ++i)
      for (int k = 0; k < 4; ++k)
        if (shares[i][k] > 0) weights[i].bone[k] = wholeOf(joints[i][k]), weights[i].weight[k] = shares[i][k];
    return weights;
  }

  Renderer& addSkin(SceneObject& object, Mesh& mesh, const gltf::Skin& skin) {
    std::vector<Ref<Transform>> bones;
    for (const int joint : skin.joints) {
      // Objects are missing for joints outside the scene, which therefore fail here too.
      if (!isBelow(joint, skeleton) || !objects_[size_t(joint)])
        throw BadData("the bone " + item(model.nodes, joint, "node").name + " is not below " + kSkeletonRoot);
      bones.emplace_back(&objects_[size_t(joint)]->transform());
    }
    std::vector<Mat4> poses(bones.size(), Mat4(1));
    // The standard takes identity matrices where a skin has none.
    if (skin.inverseBindMatrices >= 0) poses = numbers_.read<Mat4>(skin.inverseBindMatrices);
    for (Mat4& pose : poses) pose = kMirror * pose * kMirror;
    // Too few matrices, or weights that name a bone beyond the list, would be read out of bounds
    // later. Surplus matrices are cut off.
    if (poses.size() < bones.size() || size_t(mesh.boneCount()) > bones.size())
      throw BadData("the skin " + mesh.name() + " names bones that it doesn't have");
    poses.resize(bones.size());
    return addSkin(object, mesh, std::move(bones), std::move(poses));
  }

  Renderer& addSkin(SceneObject& object, Mesh& mesh, std::vector<Ref<Transform>> bones, std::vector<Mat4> poses) {
    // Where it stands at rest, with room to move in and to fall over.
    const Mat4 rest = bones[0]->localToWorld() * poses[0];
    // The same reach in all directions, whichever way the figure turns: extents of (3, 4, 0) give
    // 5 * 1.25 = 6.25. The 0 as fourth part leaves out the position.
    const float reach = glm::length(Vec3(rest * Vec4(mesh.bounds().extents, 0))) * 1.25f;
    for (const Vec3& corner : mesh.positions()) top = std::max(top, Vec3(rest * Vec4(corner, 1)).y);
    mesh.setBindPoses(std::move(poses));
    auto& renderer = object.add<SkinnedMeshRenderer>();
    renderer.setSharedMesh(&mesh);
    renderer.setBones(std::move(bones));
    renderer.setLocalBounds({Vec3(rest * Vec4(mesh.bounds().center, 1)), Vec3(reach)});
    return renderer;
  }

  // --- Materials

  Material& material(int index) {
    const gltf::Material& source = materialOf(index);
    // The author's own material wins by its name, whatever the file says about its look.
    if (Material* own = ownMaterial_(source.name)) return *own;
    const Alpha alpha = source.alphaMode == "BLEND"  ? Alpha::Blended
                        : source.alphaMode == "MASK" ? Alpha::Cut
                                                     : Alpha::Solid;
    const int picture = source.pbrMetallicRoughness.baseColorTexture.index;
    // Materials of the same alpha mode and picture become one, which also lets their meshes be
    // joined. Their colours don't get lost, as paintOf puts them into the vertices. The first one
    // gives the name.
    Material*& known = materials_[{alpha, picture}];
    if (known) return *known;
    // In the order of Alpha, which is the index.
    constexpr const char* kShaders[] = {"varnel/3d/normal/opaque/texture", "varnel/3d/normal/cutout/texture",
                                        "varnel/3d/normal/transparent/texture"};
    known = &own(create<Material>(Shader::find(kShaders[int(alpha)])));
    known->setName(source.name);
    if (picture >= 0) known->setTexture("_MainTex", &texture(picture));
    return *known;
  }

  Texture2D& texture(int index) {
    // Decoded once for each texture of the file, when the first material wants it.
    Texture2D*& known = textures_[index];
    if (known) return *known;
    const gltf::Texture& source = item(model.textures, index, "texture");
    const gltf::Image& image = item(model.images, source.source, "picture");
    if (image.image.empty()) throw BadData("there is no picture " + image.uri);
    known = &own(Texture2D::fromPicture(decodePicture(image.image), image.name, true));
    // Only the horizontal setting is looked at, and it counts for both directions.
    if (source.sampler >= 0 &&
        item(model.samplers, source.sampler, "sampler").wrapS == TINYGLTF_TEXTURE_WRAP_CLAMP_TO_EDGE)
      known->setWrapMode(TextureWrap::Clamp);
    return *known;
  }

  // Refers to the model, which is declared before it and is filled only in the constructor's body.
  const Numbers numbers_{model};
  std::vector<int> roots_, parents_;          // -1: none
  std::map<int, std::pair<int, int>> stiff_;  // the nodes of stiff parts, with their places and bones
  std::vector<SceneObject*> objects_;
  std::function<Material*(const std::string&)> ownMaterial_;
  std::map<std::pair<Alpha, int>, Material*> materials_;  // plain ones, with that picture
  std::map<int, Texture2D*> textures_;
  std::vector<Ref<Object>> made_;
};

GltfFile::GltfFile(const std::string& path) : reader_(std::make_unique<Reader>(path)) {}
// Defined here because Reader is a complete type only in this file.
GltfFile::~GltfFile() = default;

// Also true for a file whose skeleton root was added by arrange, so a skin is enough.
bool GltfFile::isFigure() const { return reader_->skeleton >= 0; }
void GltfFile::keepSuit() { reader_->keepsSuit = true; }

SceneObject* GltfFile::makeTree(const std::string& name,
                                const std::function<Material*(const std::string& name)>& ownMaterial) {
  return reader_->makeTree(name, ownMaterial);
}

float GltfFile::height() {
  const Ref<Material> plain = create<Material>(Shader::find("varnel/3d/normal/opaque/texture"));  // opens no pictures
  // Made only for what addSkin notes in top; a file without skinned or stiff parts gives 0. The
  // tree stays with the reader until the end.
  makeTree("figure", [&](const std::string&) { return plain.get(); });
  destroyNow(plain);
  return reader_->top;
}

std::vector<std::string> GltfFile::clipNames() const {
  std::vector<std::string> names;
  for (const gltf::Animation& animation : reader_->model.animations) names.push_back(animation.name);
  return names;
}

AnimationClip* GltfFile::makeClip(const std::string& name) {
  const std::vector<gltf::Animation>& all = reader_->model.animations;
  // The first of that name is taken.
  const auto found = std::ranges::find(all, name, &gltf::Animation::name);
  if (found == all.end()) throw BadData("there is no animation " + name);
  return reader_->makeClip(*found);
}

void GltfFile::animate(SceneObject& root) {
  for (const std::string& name : clipNames()) {
    // Inside the loop, so that a file without animations adds no component.
    auto& animation = root.findOrAdd<Animation>();
    AnimationClip& clip = *makeClip(name);
    clip.wrapMode = WrapMode::Loop;
    animation.addClip(clip);
    // The first clip becomes the default, unless the component has one already.
    if (!animation.defaultClip()) animation.setDefaultClip(&clip);
  }
}

}  // namespace client
