/*
 * Turns the JSON texts of a 2D figure and its atlas into a Rig, and works out how the figure
 * stands at a given time of a clip. Reading goes from bones to skins, slots and animations,
 * because the later parts look up names in the earlier ones and keep indices instead. Sampling
 * leaves the rig as it is and writes into the caller's pose, first the rest and then the clip's
 * keys on top.
 */
#include "platform/gfx/skeleton2d/rig.h"

#include <algorithm>
#include <cmath>

#include "platform/base/error.h"
#include "platform/base/json.h"

namespace platform {

// A point is scaled first, then turned, then moved: with at (5, 0), turn 90 and scale (2, 1), the
// point (1, 0) goes to (5, 2).
Mat3 Placement::matrix() const {
  const float c = std::cos(glm::radians(turn)), s = std::sin(glm::radians(turn));
  return {Vec3(c, s, 0) * scale.x, Vec3(-s, c, 0) * scale.y, Vec3(at, 1)};
}

// The turn is read off the x axis alone, so a plain flip of x comes back as turn 180 with scale
// (1, -1), which is the same matrix. Shear, as from a turned child of an unevenly scaled parent,
// is lost.
Placement Placement::of(const Mat3& matrix) {
  const Vec2 x(matrix[0]), y(matrix[1]);
  const float side = x.x * y.y < x.y * y.x ? -1 : 1;
  return {Vec2(matrix[2]), glm::degrees(std::atan2(x.y, x.x)), {glm::length(x), side * glm::length(y)}};
}

// --- Reading

namespace {

constexpr int kMostCells = 32, kMostVertices = 65536;

float numberOf(const Json& json, float otherwise) {
  if (json.isNull()) return otherwise;
  if (!json.isNumber()) throw BadData(writeJson(json) + " is no number");
  return float(json.number());
}

// No list at all gives the default twice, but one that is too short throws. Longer ones pass, so a
// key [time, x, y] can be read from its second number on.
Vec2 pairOf(const Json& list, size_t first, float otherwise) {
  if (!list.isNull() && list.size() < first + 2) throw BadData(writeJson(list) + " has too few numbers");
  return {numberOf(list[first], otherwise), numberOf(list[first + 1], otherwise)};
}

Placement placementOf(const Json& json) {
  return {pairOf(json["at"], 0, 0), numberOf(json["turn"], 0), pairOf(json["scale"], 0, 1)};
}

template <class T>
int placeIn(const std::vector<T>& list, const std::string& name, const char* kind) {
  const auto found = std::ranges::find(list, name, &T::name);
  if (found == list.end()) throw BadData(std::string("there is no ") + kind + " \"" + name + "\"");
  return int(found - list.begin());
}

struct Reader {
  const Json skeleton, atlas;
  Rig rig;

  int pictureCalled(const std::string& name) const {
    if (name.empty()) return -1;
    const auto found = std::ranges::find(rig.pictureNames, name);
    if (found == rig.pictureNames.end()) throw BadData("no skin has the picture \"" + name + "\"");
    return int(found - rig.pictureNames.begin());
  }

  // The region's pixels become shares of the atlas: [0, 0, 48, 16] in 256 by 128 gives a width of
  // 0.1875 and a height of 0.125. Cells are at least 1 here, as 0 marks a picture that the skin
  // lacks.
  Rig::Picture picture(const std::string& name, const Json& json) const {
    const std::string called = json["region"].text(name);
    const Json& region = atlas["regions"][called];
    if (region.isNull()) throw BadData("the atlas has no region \"" + called + "\"");
    const Vec2 whole = pairOf(atlas["size"], 0, 0), corner = pairOf(region, 0, 0), size = pairOf(region, 2, 0);
    if (whole.x <= 0 || whole.y <= 0) throw BadData("the atlas has no size");
    const Rect uv{corner.x / whole.x, corner.y / whole.y, size.x / whole.x, size.y / whole.y};
    return {placementOf(json), size, uv, int(std::clamp<int64_t>(json["cells"].whole(1), 1, kMostCells))};
  }

  // Gives the most vertices that a picture has.
  int readSkins() {
    const Json& skins = skeleton["skins"];
    // Names are gathered from all skins before any picture is made, so that an index means the
    // same picture in each skin.
    for (const auto& [skin, pictures] : skins.members())
      for (const auto& [name, json] : pictures.members())
        if (std::ranges::find(rig.pictureNames, name) == rig.pictureNames.end()) rig.pictureNames.push_back(name);
    int cells = 1;
    for (const auto& [skin, pictures] : skins.members())
      for (const std::string& name : rig.pictureNames) {
        const Json& json = pictures.has(name) ? pictures[name] : skins["default"][name];
        const Rig::Picture& made = rig.skins[skin].emplace_back(json.isNull() ? Rig::Picture() : picture(name, json));
        cells = std::max(cells, made.cells);
      }
    return (cells + 1) * (cells + 1);
  }

  template <class T>
  static void readKeys(const Json& list, std::vector<Rig::Key<T>>& keys, Rig::Clip& clip, auto valueOf) {
    for (const Json& key : list.items()) {
      // A missing time becomes -1 and fails the check below. Equal times pass, which lets a value
      // jump.
      const float time = numberOf(key[0], -1);
      if (time < (keys.empty() ? 0 : keys.back().time)) throw BadData("the key " + writeJson(key) + " is out of order");
      keys.push_back({time, valueOf(key)});
      clip.length = std::max(clip.length, time);
    }
  }

  Rig::Clip clip(const Json& json) const {
    Rig::Clip clip;
    for (const auto& [name, keys] : json["bones"].members()) {
      Rig::BoneKeys& bone = clip.bones.emplace_back(Rig::BoneKeys{placeIn(rig.bones, name, "bone")});
      readKeys(keys["move"], bone.move, clip, [](const Json& key) { return pairOf(key, 1, 0); });
      readKeys(keys["scale"], bone.scale, clip, [](const Json& key) { return pairOf(key, 1, 1); });
      readKeys(keys["turn"], bone.turn, clip, [](const Json& key) { return numberOf(key[1], 0); });
    }
    for (const auto& [name, keys] : json["slots"].members()) {
      Rig::SlotKeys& slot = clip.slots.emplace_back(Rig::SlotKeys{placeIn(rig.slots, name, "slot")});
      readKeys(keys, slot.pictures, clip, [&](const Json& key) { return pictureCalled(key[1].text()); });
    }
    return clip;
  }

  Rig read() {
    for (const Json& bone : skeleton["bones"].items()) {
      // The bone itself isn't in the list yet, so a parent's index is below its child's. Posing
      // relies on that.
      const int parent = bone.has("parent") ? placeIn(rig.bones, bone["parent"].text(), "earlier bone") : -1;
      rig.bones.push_back({bone["name"].text(), parent, placementOf(bone)});
    }
    // readSkins() has to run before slots and clips look for picture names. Any slot may come to
    // show the largest picture, so that one sets the limit: 4 vertices allow 16384 slots, 33 * 33
    // allow 60.
    if (skeleton["slots"].size() > size_t(kMostVertices / readSkins())) throw BadData("it has too many slots");
    for (const Json& slot : skeleton["slots"].items()) {
      const Vec2 rg = pairOf(slot["color"], 0, 1), ba = pairOf(slot["color"], 2, 1);
      rig.slots.push_back({slot["name"].text(), placeIn(rig.bones, slot["bone"].text(), "bone"),
                           pictureCalled(slot["picture"].text()), Color{rg.x, rg.y, ba.x, ba.y}});
    }
    for (const auto& [name, json] : skeleton["animations"].members()) rig.clips.set(name, clip(json));
    return std::move(rig);
  }
};

template <class T>
auto firstAfter(const std::vector<Rig::Key<T>>& keys, float time) {
  return std::ranges::upper_bound(keys, time, {}, &Rig::Key<T>::time);
}

// Outside the keys the nearest one's value holds. Between two it is a straight line: 0 at 0 s and
// 40 at 0.5 s give 20 at 0.25 s. The division is never by zero, as firstAfter() gives a key later
// than `time` and the one before it is not.
template <class T>
T valueAt(const std::vector<Rig::Key<T>>& keys, float time, T otherwise) {
  if (keys.empty()) return otherwise;
  const auto next = firstAfter(keys, time);
  if (next == keys.begin()) return next->value;
  const Rig::Key<T>& last = next[-1];
  if (next == keys.end()) return last.value;
  return last.value + (next->value - last.value) * ((time - last.time) / (next->time - last.time));
}

}  // namespace

Rig Rig::read(std::string_view skeleton, std::string_view atlas) {
  return Reader{parseJson(skeleton), atlas.empty() ? Json() : parseJson(atlas)}.read();
}

int Rig::findBone(std::string_view name) const {
  const auto found = std::ranges::find(bones, name, &Bone::name);
  return found == bones.end() ? -1 : int(found - bones.begin());
}

// --- Posing

void Rig::sample(const Clip* clip, float time, Pose& pose) const {
  pose.bones.resize(bones.size());
  pose.pictures.resize(slots.size());
  std::ranges::transform(bones, pose.bones.begin(), &Bone::rest);
  std::ranges::transform(slots, pose.pictures.begin(), &Slot::picture);
  if (!clip) return;
  for (const BoneKeys& keys : clip->bones) {
    Placement& bone = pose.bones[size_t(keys.bone)];
    // Moves and turns add to the rest, scales multiply: a rest turn of 30 and a key of 40 make 70.
    bone.at += valueAt(keys.move, time, Vec2());
    bone.turn += valueAt(keys.turn, time, 0.f);
    bone.scale *= valueAt(keys.scale, time, Vec2(1, 1));
  }
  // Until its first key a slot keeps its own picture. With keys at 0.5 and 0.9, the first one's
  // holds from 0.5 up to 0.9.
  for (const SlotKeys& keys : clip->slots)
    if (const auto next = firstAfter(keys.pictures, time); next != keys.pictures.begin())
      pose.pictures[size_t(keys.slot)] = next[-1].value;
}

}  // namespace platform
