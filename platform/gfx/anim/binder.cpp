/*
 * Turns the clips that play into writes on the objects below a root. pose first puts assets into
 * their fields, then collects one Write per property, through sample when a single clip plays and
 * through blend otherwise, and carries the writes out last. Both ways go through bound, which
 * resolves a clip's tracks once per revision to indices into targets_, the list that all clips
 * share. Since clips_ keeps those indices, the two lists are emptied together, and not while a
 * pose is still writing.
 */
#include "platform/gfx/anim/binder.h"

#include <algorithm>
#include <glm/gtc/quaternion.hpp>

#include "platform/base/log.h"
#include "platform/base/spare.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/channel.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

// One target's values while clips are mixed. The arrays are by part.
struct Mixed {
  // The sum is of values times their weights, so the result is sum / weight. A part whose weight
  // is still 0 at the end counts as undriven.
  float sum[4], weight[4];
  float above[4];  // the share that higher layers took
  int layer;
};

void evaluate(const AnimationClip::DrivenTrack& track, float time, float (&values)[4]) {
  store(values, track.values.at(time));
}

// Opposite quaternions are the same rotation, but would cancel each other out.
void faceAlike(float (&values)[4], const float (&other)[4]) {
  float dot = 0;
  for (size_t p = 0; p < 4; ++p) dot += values[p] * other[p];
  if (dot < 0)
    for (float& v : values) v = -v;
}

// Expects the plays from the highest layer down: at a change of layer the weight so far, at most
// 1, is frozen as what is taken. A clip of weight 0.25 on layer 1 leaves 1 - 0.25 = 0.75 to a clip
// of weight 1 on layer 0, while clips of one layer don't reduce each other.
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

// The arrays hold x, y, z, w, but the constructor takes w first.
Quat quatOf(const float (&v)[4]) { return {v[3], v[0], v[1], v[2]}; }

// Needs the finished sums of mix, as it changes them before they are divided by their weight.
void add(Mixed& m, const AnimationClip::DrivenTrack& track, const Binder::Play& play) {
  float now[4] = {}, start[4] = {};
  evaluate(track, play.time, now);
  evaluate(track, 0, start);
  if (track.track->isRotation) {
    // Without a rotation below it there is nothing to turn. The product keeps the length of the
    // sum, so the later division by weight still fits.
    if (!(m.weight[3] > 0)) return;
    const Quat change = slerp(Quat(1, 0, 0, 0), glm::inverse(quatOf(start)) * quatOf(now), play.weight);
    const Quat q = quatOf(m.sum) * change;
    m.sum[0] = q.x, m.sum[1] = q.y, m.sum[2] = q.z, m.sum[3] = q.w;
    return;
  }
  // Scaled by the weight because blend divides by it: a sum of 6 at weight 2 stands for 3, and a
  // change of 1 at play weight 0.5 makes it 7, which gives 3.5. At weight 0 nothing is added.
  for (size_t p = 0; p < 4; ++p) m.sum[p] += (now[p] - start[p]) * play.weight * m.weight[p];
}

// What a curve of this class moves on a scene object.
Object* partOf(SceneObject& object, const ClassInfo& on) {
  // The scene object itself is not among its components, so it is matched by class first.
  return on.isA(classOf<SceneObject>()) ? static_cast<Object*>(&object) : object.get(on);
}

}  // namespace

// Gives the index of the pair of object and track, appending it when it is new. Entries keep their
// places until the whole list is cleared, as bound clips refer to them by index.
int32_t Binder::targetFor(Object* object, const Track* track, size_t likely) {
  // Clips of one figure name its bones in the same order.
  const auto same = [&](const Target& t) { return t.track == track && t.object == object; };
  if (likely < targets_.size() && same(targets_[likely])) return int32_t(likely);
  const auto found = std::find_if(targets_.begin(), targets_.end(), same);
  if (found != targets_.end()) return int32_t(found - targets_.begin());
  targets_.push_back({object, track});
  return int32_t(targets_.size() - 1);
}

Binder::AssetTarget Binder::assetTarget(const AnimationClip& clip, const AssetTrack& track, SceneObject& root) {
  const ClassInfo* on = findClassAnyCase(track.className);
  const Field* field = on ? on->field(track.property) : nullptr;
  if (!field || field->type->kind != Kind::Ref) {
    logWarning("clip " + clip.name() + ": " + track.className + "." + track.property + " takes no assets");
    return {};
  }
  const Transform* place = track.path.empty() ? &root.transform() : root.transform().find(track.path);
  Object* part = place ? partOf(place->object(), *on) : nullptr;
  // A missing child or component may still come, so it asks for another look; a wrong class or
  // field, left above, does not.
  missing_ |= !part;
  return {part, field};
}

// The reference points into clips_ and holds until another clip is added or the list is cleared.
const Binder::BoundClip& Binder::bound(const AnimationClip& clip, SceneObject& root) {
  auto b = std::find_if(clips_.begin(), clips_.end(), [&](const BoundClip& c) { return c.clip == clip.instanceId(); });
  if (b != clips_.end() && b->revision == clip.revision()) return *b;
  if (b == clips_.end()) {
    // A new clip is the occasion to drop the entries of clips that no longer exist, which keeps
    // the list from growing.
    std::erase_if(clips_, [](const BoundClip& c) { return !findObject(c.clip); });
    b = clips_.insert(clips_.end(), {clip.instanceId(), 0, {}});
  }
  b->revision = clip.revision();
  b->targets.clear();
  std::string_view path;
  const Transform* place = &root.transform();
  size_t likely = 0;
  for (const AnimationClip::DrivenTrack& t : clip.tracks()) {
    // The child is looked up again just when the path differs from the previous track's, which
    // saves searches where several tracks of one child follow each other.
    if (t.path != path) {
      path = t.path;
      place = path.empty() ? &root.transform() : root.transform().find(path);
    }
    Object* part = place ? partOf(place->object(), *t.on) : nullptr;
    missing_ |= !part;
    // A track without a target still gets its -1, because sample and blend use the same index for
    // tracks and targets.
    b->targets.push_back(part ? targetFor(part, t.track, likely) : -1);
    if (part) likely = size_t(b->targets.back()) + 1;
  }
  b->assets.clear();
  for (const AssetTrack& track : clip.assetTracks()) b->assets.push_back(assetTarget(clip, track, root));
  return *b;
}

void Binder::forgetWhenIncomplete() {
  look_ = false;
  // Keeps the bindings when nothing was missing and each object is still there. A target that pose
  // dropped after an exception counts as gone, so it gets another try here.
  if (!missing_ && std::all_of(targets_.begin(), targets_.end(), [](const Target& t) { return bool(t.object); }))
    return;
  missing_ = false;
  targets_.clear();
  clips_.clear();
}

// Nearly always one clip plays alone.
void Binder::sample(SceneObject& root, const Play& play, std::vector<Write>& writes) {
  const std::vector<int32_t>& targets = bound(*play.clip, root).targets;
  const auto& tracks = play.clip->tracks();
  for (size_t i = 0; i < tracks.size(); ++i) {
    if (targets[i] < 0) continue;
    uint32_t undriven = 0;
    // Sets a bit for each part without a curve: of three parts with a curve for the second alone,
    // bits 0 and 2 are set, which is 5.
    for (int p = 0; !tracks[i].whole && p < tracks[i].track->parts; ++p) undriven |= !tracks[i].parts[size_t(p)] << p;
    writes.push_back({tracks[i].values.at(play.time), targets[i], undriven});
  }
}

void Binder::blend(SceneObject& root, std::span<const Play> plays, std::vector<Write>& writes) {
  Spare<const Play*> order;
  for (const Play& p : plays) {
    order.push_back(&p);
    // Binds all clips before mixing, since this can append targets and the mixed values below are
    // sized by their number.
    bound(*p.clip, root);
  }
  // Additive clips come last, as they need the mixed base, and higher layers come before lower
  // ones, as mix expects. The pointer settles ties by the order in the span.
  std::ranges::sort(order, {}, [](const Play* p) { return std::tuple(p->additive, -int64_t(p->layer), p); });

  Spare<Mixed> mixed;
  mixed.resize(targets_.size());
  for (const Play* p : order) {
    const std::vector<int32_t>& targets = bound(*p->clip, root).targets;
    const auto& tracks = p->clip->tracks();
    for (size_t i = 0; i < tracks.size(); ++i)
      if (targets[i] >= 0) (p->additive ? add : mix)(mixed[size_t(targets[i])], tracks[i], *p);
  }
  for (size_t i = 0; i < mixed.size(); ++i) {
    Write write{{}, int32_t(i), 0};
    const int parts = targets_[i].track->parts;
    for (int p = 0; p < parts; ++p) {
      if (mixed[i].weight[p] > 0)
        write.values[p] = mixed[i].sum[p] / mixed[i].weight[p];
      else
        write.undriven |= 1u << p;
    }
    // Skips a property with no driven part at all; with three parts that is 7, all three bits.
    if (write.undriven != (1u << parts) - 1) writes.push_back(write);
  }
}

void Binder::putAssets(SceneObject& root, std::span<const Play> plays) {
  const auto hasAssets = [](const Play& p) { return !p.additive && p.weight > 0 && !p.clip->assetTracks().empty(); };
  if (std::ranges::none_of(plays, hasAssets)) return;
  Spare<const Play*> order;  // the last one wins
  for (const Play& p : plays)
    if (hasAssets(p)) order.push_back(&p);
  // Ascending, so the write that should win comes last: the higher layer, then the greater weight,
  // then the later play.
  std::ranges::sort(order, {}, [](const Play* p) { return std::tuple(p->layer, p->weight, p); });
  for (const Play* p : order) {
    const std::vector<AssetTarget>& targets = bound(*p->clip, root).assets;
    for (size_t i = 0; i < targets.size(); ++i)
      if (Object* on = targets[i].object.get())
        targets[i].field->type->setTarget(targets[i].field->in(on), p->clip->assetTracks()[i].at(p->time));
  }
}

void Binder::pose(SceneObject& root, std::span<const Play> plays) {
  // Clearing the targets during a nested pose would pull them from under the outer one's writes,
  // so the look waits until no pose is writing.
  if (look_ && !posing_) forgetWhenIncomplete();
  putAssets(root, plays);
  Spare<Write> writes;
  // A lone additive clip or one of weight 0 goes to blend, which then finds no weight and writes
  // nothing.
  if (plays.size() == 1 && !plays[0].additive && plays[0].weight > 0)
    sample(root, plays[0], writes);
  else
    blend(root, plays, writes);

  // Writing may run anything, also what poses this object again.
  struct Inside {
    // Restores the earlier value instead of false, so the end of a nested pose does not end the
    // outer one's protection.
    bool& flag;
    const bool before = std::exchange(flag, true);
    ~Inside() { flag = before; }
  } const inside{posing_};
  for (const Write& write : writes) {
    const auto at = size_t(write.target);
    Object* on = targets_[at].object.get();
    if (!on) continue;
    try {
      float values[4];
      store(values, write.values);
      if (write.undriven) {
        // The write takes all parts at once, so the undriven ones are first read from the object
        // and written back unchanged.
        targets_[at].track->read(*on, values);
        for (int p = 0; p < 4; ++p)
          if (!(write.undriven >> p & 1)) values[p] = write.values[p];
      }
      targets_[at].track->write(*on, values);
    } catch (const std::exception& e) {
      logException("animating " + on->name(), e);
      targets_[at].object = nullptr;  // once is enough
    }
  }
}

}  // namespace platform
