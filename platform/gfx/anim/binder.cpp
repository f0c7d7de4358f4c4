#include "platform/gfx/anim/binder.h"

#include <algorithm>
#include <glm/gtc/quaternion.hpp>

#include "platform/base/log.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/channel.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

// One target's values while clips are mixed. The arrays are by part.
struct Mixed {
  float sum[4], weight[4];
  float above[4];  // the share that higher layers took
  int layer;
};

// For as long as one object is posed. Writing a property may run callbacks that pose another one.
class Scratch {
 public:
  explicit Scratch(size_t count) : mixed(std::move(spare())) { mixed.assign(count, {}); }
  ~Scratch() { spare() = std::move(mixed); }
  std::vector<Mixed> mixed;

 private:
  static std::vector<Mixed>& spare() {
    static std::vector<Mixed> s;
    return s;
  }
};

void evaluate(const AnimationClip::DrivenTrack& track, float time, float (&values)[4]) {
  for (size_t p = 0; p < 4; ++p)
    if (track.parts[p]) values[p] = track.parts[p]->evaluate(time);
}

// Opposite quaternions are the same rotation, but would cancel each other out.
void faceAlike(float (&values)[4], const float (&other)[4]) {
  float dot = 0;
  for (size_t p = 0; p < 4; ++p) dot += values[p] * other[p];
  if (dot < 0)
    for (float& v : values) v = -v;
}

void mix(Mixed& m, const AnimationClip::DrivenTrack& track, const Binder::Play& play) {
  if (m.layer != play.layer) {
    for (size_t p = 0; p < 4; ++p) m.above[p] = std::min(m.weight[p], 1.f);
    m.layer = play.layer;
  }
  float values[4] = {};
  evaluate(track, play.time, values);
  if (track.track->isRotation) faceAlike(values, m.sum);
  for (size_t p = 0; p < 4; ++p) {
    if (!track.parts[p]) continue;
    const float weight = play.weight * (1 - m.above[p]);
    m.sum[p] += values[p] * weight;
    m.weight[p] += weight;
  }
}

Quat quatOf(const float (&v)[4]) { return {v[3], v[0], v[1], v[2]}; }

void add(Mixed& m, const AnimationClip::DrivenTrack& track, const Binder::Play& play) {
  float now[4] = {}, start[4] = {};
  evaluate(track, play.time, now);
  evaluate(track, 0, start);
  if (track.track->isRotation) {
    if (!(m.weight[3] > 0)) return;
    const Quat change = slerp(Quat(1, 0, 0, 0), glm::inverse(quatOf(start)) * quatOf(now), play.weight);
    const Quat q = quatOf(m.sum) * change;
    m.sum[0] = q.x, m.sum[1] = q.y, m.sum[2] = q.z, m.sum[3] = q.w;
    return;
  }
  for (size_t p = 0; p < 4; ++p) m.sum[p] += (now[p] - start[p]) * play.weight * m.weight[p];
}

void write(Object& on, const Track& track, const Mixed& m) {
  float values[4];
  const auto driven = [&](int part) { return m.weight[part] > 0; };
  bool any = false, all = true;
  for (int p = 0; p < track.parts; ++p) (driven(p) ? any : all) = driven(p);
  if (!any) return;
  if (!all) track.read(on, values);
  for (int p = 0; p < track.parts; ++p)
    if (driven(p)) values[p] = m.sum[p] / m.weight[p];
  track.write(on, values);
}

// What a curve of this class moves on a scene object.
Object* partOf(SceneObject& object, const ClassInfo& on) {
  return on.isA(classOf<SceneObject>()) ? static_cast<Object*>(&object) : object.get(on);
}

}  // namespace

int32_t Binder::targetFor(Object* object, const Track* track, size_t likely) {
  // Clips of one figure name its bones in the same order.
  const auto same = [&](const Target& t) { return t.track == track && t.object == object; };
  if (likely < targets_.size() && same(targets_[likely])) return int32_t(likely);
  const auto found = std::find_if(targets_.begin(), targets_.end(), same);
  if (found != targets_.end()) return int32_t(found - targets_.begin());
  targets_.push_back({object, track});
  return int32_t(targets_.size() - 1);
}

const std::vector<int32_t>& Binder::targetsOf(const AnimationClip& clip, SceneObject& root) {
  auto b = std::find_if(clips_.begin(), clips_.end(), [&](const BoundClip& c) { return c.clip == clip.instanceId(); });
  if (b != clips_.end() && b->revision == clip.revision()) return b->targets;
  if (b == clips_.end()) {
    std::erase_if(clips_, [](const BoundClip& c) { return !findObject(c.clip); });
    b = clips_.insert(clips_.end(), {clip.instanceId(), 0, {}});
  }
  b->revision = clip.revision();
  b->targets.clear();
  std::string_view path;
  const Transform* place = &root.transform();
  size_t likely = 0;
  for (const AnimationClip::DrivenTrack& t : clip.tracks()) {
    if (t.path != path) {
      path = t.path;
      place = path.empty() ? &root.transform() : root.transform().find(path);
    }
    Object* part = place ? partOf(place->object(), *t.on) : nullptr;
    missing_ |= !part;
    b->targets.push_back(part ? targetFor(part, t.track, likely) : -1);
    if (part) likely = size_t(b->targets.back()) + 1;
  }
  return b->targets;
}

void Binder::forgetWhenIncomplete() {
  look_ = false;
  if (!missing_ && std::all_of(targets_.begin(), targets_.end(), [](const Target& t) { return bool(t.object); }))
    return;
  missing_ = false;
  targets_.clear();
  clips_.clear();
}

void Binder::pose(SceneObject& root, std::span<const Play> plays) {
  if (look_ && !posing_) forgetWhenIncomplete();
  std::vector<const Play*> order;
  for (const Play& p : plays) {
    order.push_back(&p);
    targetsOf(*p.clip, root);
  }
  std::stable_sort(order.begin(), order.end(), [](const Play* a, const Play* b) {
    return a->additive != b->additive ? b->additive : a->layer > b->layer;
  });

  Scratch scratch(targets_.size());
  std::vector<Mixed>& mixed = scratch.mixed;
  for (const Play* p : order) {
    const std::vector<int32_t>& targets = targetsOf(*p->clip, root);
    const auto& tracks = p->clip->tracks();
    for (size_t i = 0; i < tracks.size(); ++i)
      if (targets[i] >= 0) (p->additive ? add : mix)(mixed[size_t(targets[i])], tracks[i], *p);
  }

  // Writing may run anything, also what poses this object again.
  struct Inside {
    bool& flag;
    const bool before = std::exchange(flag, true);
    ~Inside() { flag = before; }
  } const inside{posing_};
  for (size_t i = 0; i < mixed.size(); ++i) {
    Object* on = targets_[i].object.get();
    if (!on) continue;
    try {
      write(*on, *targets_[i].track, mixed[i]);
    } catch (const std::exception& e) {
      logException("animating " + on->name(), e);
      targets_[i].object = nullptr;  // once is enough
    }
  }
}

}  // namespace platform
