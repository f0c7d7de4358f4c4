/*
 * Records where the object has been as a list of sections, oldest first, and writes them into a
 * mesh of fixed length. onEnabled takes one of a limited number of places for its class, and rest
 * gives it back. In each due update advance ages the trail, Itterate adds a section, forgetOld
 * drops old ones and UpdateTrail rewrites the mesh; a false from any of the first three ends the
 * update. Derived classes supply the limit, the ageing, the shaking and the stretch.
 */
#include "components/behaviours/TrailBehaviour.h"

#include <algorithm>
#include <cmath>

#include "components/GameObjectOption.h"
#include "core/LDebug.h"
#include "core/config/EngineQualitySet.h"
#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "platform/base/random.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

// A cross product is zero when its two directions are parallel; the other direction then stands
// in.
Vec3 orElse(Vec3 direction, Vec3 other) { return direction == Vec3(0) ? other : direction; }

}  // namespace

void TrailBase::describe(ClassOf<TrailBase>& c) {
  using T = TrailBase;
  c.name("TrailBase").base<EffectMaterilBehaviour>();
  c.open("billBoard", &T::billBoard).open("minVertexDistance", &T::minVertexDistance).open("Time", &T::Time);
  c.save("segementNum", &T::segementNum).open("width", &T::width).open("colors", &T::colors);
  c.open("AutoDestruct", &T::AutoDestruct).open("UVForceExpand", &T::UVForceExpand);
  c.open("AutoResetDistance", &T::AutoResetDistance);
  c.open("segementNum", +[](const T& trail) { return trail.segementNum; });  // only to be read: its mesh is as long
}

void TrailBase::onEnabled() {
  const Limit all = limit();
  // A refused trail takes no place and stays idle in onUpdate until it is enabled again.
  m_drawEnable = all.drawn < all.most;
  if (!m_drawEnable) return LDebug::Log(all.refused, all.most);
  ++all.drawn;
  InitBehaviour();
}

void TrailBase::onStarted() {
  const float jump = AutoResetDistance > 0 ? AutoResetDistance : 2;
  // Itterate compares squared lengths, which saves it the root.
  m_autoResetDistancePow2 = jump * jump;
  m_minVertexDistancePow2 = minVertexDistance * minVertexDistance;
}

void TrailBase::rest() {
  Reset();
  // The exchange lets the place be given back only once, however often rest is called, and not at
  // all by a refused trail.
  if (std::exchange(m_drawEnable, false)) --limit().drawn;
}

// Keeps the place under the limit: m_drawEnable is untouched, so the next onUpdate builds the mesh
// anew and the trail starts afresh.
void TrailBase::Reset() {
  destroyNow(m_mesh);
  sections.clear();
  m_preAddNodeTime = m_startRunTime = 0;
  m_inited = false;
}

// Until there is a material it is tried each frame.
void TrailBase::InitBehaviour() {
  if (!material) return;
  if (Time < 0) Time = 0.1f;
  if (minVertexDistance < 0) minVertexDistance = 0.1f;
  // At least 1, as the number is divided by below and in InitStream.
  segementNum = std::clamp(segementNum, 1, mostSegments());
  m_minLifeTime = Time / float(segementNum);
  // A Time of 0.5 with 20 segments gives 0.025 seconds and stays; a Time of 1 gives 0.05, which is
  // replaced by 1/60.
  if (m_minLifeTime >= 0.035f) m_minLifeTime = 1.0f / 60;

  m_mesh = create<Mesh>();
  InitStream();
  Show(ownMaterial());
  m_startRunTime = gameTime();
  m_inited = true;
  if (!billBoard || m_cameraTf) Itterate(0);
}

void TrailBase::InitStream() {
  std::vector<Vec3> positions;
  std::vector<Vec2> uvs;
  std::vector<int32_t> triangles;
  for (int32_t k = 0; k <= segementNum; ++k) {
    for (const int32_t side : {0, 1}) {
      // Only the step, the side and a stretch; the real places go into the normals in UpdateTrail.
      positions.push_back({k, side * 2 - 1, is<SmokeTrailBehaviour>() ? 0 : 1});
      uvs.push_back({float(k) / float(segementNum), side});
    }
    if (k < segementNum)
      for (const int32_t corner : {0, 1, 2, 2, 1, 3}) triangles.push_back(k * 2 + corner);
  }
  const size_t count = positions.size();
  m_mesh->markDynamic();
  m_mesh->setPositions(std::move(positions));
  m_mesh->setUVs(0, std::move(uvs));
  // These arrays get an entry a vertex now, so that UpdateTrail and paint can overwrite them in
  // place.
  m_mesh->setUVs(1, std::vector<Vec4>(count));
  m_mesh->setNormals(std::vector<Vec3>(count));
  m_mesh->setTangents(std::vector<Vec4>(count));
  m_mesh->setColors32(std::vector<Color32>(count));
  m_mesh->setTriangles(triangles);
}

void TrailBase::onUpdate() {
  if (!m_drawEnable) return;
  if (!m_inited) InitBehaviour();
  const double now = gameTime();
  // m_preAddNodeTime moves on only when a section is added, so an object at rest is looked at each
  // frame once the pause is over.
  if (!m_inited || !(now - m_preAddNodeTime > m_minLifeTime)) return;
  // Cleared before advance, which may set it itself.
  m_sectionIsChange = false;
  // The order matters: advance and Itterate may destroy the mesh, and their false then keeps
  // UpdateTrail from touching it.
  if (advance(now) && Itterate(now) && forgetOld(now)) UpdateTrail(now);
}

// Takes the object's place when it is far enough from the last one. False when the trail begins anew.
bool TrailBase::Itterate(double now) {
  if (billBoard && !GetCamera()) return false;
  Vec3 point = transform().position();
  if (!sections.empty()) {
    // Points back from the new place to the last one. m_preTruePos is the place before shaking, so
    // shaking never counts as movement.
    m_trueDir = m_preTruePos - point;
    const float moved = lengthSquared(m_trueDir);
    // True all the same, so that forgetOld can shorten the trail of an object that rests.
    if (moved < m_minVertexDistancePow2) return true;
    // After such a jump a section would draw a long streak between the two places.
    if (moved >= m_autoResetDistancePow2) return Reset(), false;
  }
  m_preAddNodeTime = now;
  m_preTruePos = point;
  Section section{.time = now};
  shake(point, section);
  section.point = point;
  if (!sections.empty())
    section.drawWidthDir = normalized(
        billBoard ? orElse(glm::cross(m_cameraTf->forward(), m_trueDir), m_cameraTf->right()) : widthDirection());
  sections.push_back(section);
  m_sectionIsChange = true;
  return true;
}

// False when there is nothing new to show.
bool TrailBase::forgetOld(double now) {
  // Sections stand in order of time, so all before the first young one are too old.
  const auto young = std::find_if(sections.begin(), sections.end(), [&](auto& s) { return s.time + Time > now; });
  // The second number is what the mesh can't hold: with 25 sections and 20 segments, 21 fit and at
  // least 4 go.
  const ptrdiff_t old = std::max(young - sections.begin(), ptrdiff_t(sections.size()) - (segementNum + 1));
  sections.erase(sections.begin(), sections.begin() + old);
  return m_sectionIsChange || old > 0;
}

void TrailBase::UpdateTrail(double now) {
  const std::span<Vec3> points = m_mesh->rewriteNormals();
  const std::span<Vec4> edges = m_mesh->rewriteTangents();
  const std::span<Color32> tints = m_mesh->rewriteColors();
  const float alpha = GameObjectOption::AlphaOfWhole(object());
  const int32_t count = int32_t(sections.size());
  // Pairs beyond the last section repeat it, so the rest of the strip shrinks to nothing at its
  // end.
  const auto sectionAt = [&](int32_t k) { return count ? sections[size_t(std::min(k, count - 1))] : Section(); };
  for (int32_t k = 0; k <= segementNum; ++k) {
    const Section section = sectionAt(k);
    // Runs from 1 at the oldest section towards 0 at the newest: four sections give 1, 0.75, 0.5
    // and 0.25.
    const float along = k < count ? 1 - float(k) / float(count) : 0;
    const size_t at = size_t(k) * 2;
    float halfWidth = width.evaluate(along) * 0.5f;
    // Unused pairs keep the colour the mesh already has. It isn't multiplied by alpha again, or it
    // would fade with each rewriting.
    Color color = k < count ? colors.evaluate(along) : toFloats(tints[at]);
    if (k < count) color.a *= alpha;
    // Before the edge and the tint are written, as it may change both the colour and the width;
    // null marks an unused pair.
    paint(k, k < count ? &section : nullptr, now, color, halfWidth);
    // The first place of a run has no direction of its own.
    const Vec4 edge(sectionAt(std::max(k, 1)).drawWidthDir, halfWidth);
    points[at] = points[at + 1] = section.point;
    edges[at] = edges[at + 1] = edge;
    tints[at] = tints[at + 1] = toBytes(color);
  }
  // With 20 segments and 6 sections the stretch is 4: the last section has u = 5/20, which times 4
  // makes 1. A single section would divide by 0.
  if (count > 1) setStretch(UVForceExpand ? float(segementNum) / float(count - 1) : 1);
}

// TrailBehaviour

void TrailBehaviour::describe(ClassOf<TrailBehaviour>& c) {
  c.name("Varnel.RenderSystem.SpeEffect.TrailBehaviour").base<TrailBase>();
}

TrailBase::Limit TrailBehaviour::limit() const {
  // One counter for all trails of this class; the smoke trails count theirs apart.
  static int32_t drawn = 0;
  return {drawn, EngineQualitySet::s_MaxTrailBehaviour, "条带拖px尾超过使用上限！！"};
}

bool TrailBehaviour::advance(double now) {
  if (!AutoDestruct || now < m_startRunTime + Time) return true;
  // Destroys the mesh, so the result must be false on this path.
  rest();
  if (!object().getInParent<GameObjectOption>(true)) destroy(this);  // that of a template may be played again
  return false;
}

void TrailBehaviour::setStretch(float stretch) {
  for (Vec3& position : m_mesh->rewritePositions()) position.z = stretch;
}

// SmokeTrailBehaviour

void SmokeTrailBehaviour::describe(ClassOf<SmokeTrailBehaviour>& c) {
  using T = SmokeTrailBehaviour;
  c.name("Varnel.RenderSystem.SpeEffect.SmokeTrailBehaviour").base<TrailBase>();
  c.open("WidthDecline", &T::WidthDecline).open("WidthShakeStrong", &T::WidthShakeStrong);
  c.open("WidthSinShake", &T::WidthSinShake).open("WidthShakeIngoreY", &T::WidthShakeIngoreY);
  c.open("StartRandomAngle", &T::StartRandomAngle).open("WidthSinCycle", &T::WidthSinCycle);
  c.open("WidthShakeSpeed", &T::WidthShakeSpeed).open("GlobalAlphaDecline", &T::GlobalAlphaDecline);
  c.open("SegmentAlphaDecline", &T::SegmentAlphaDecline);
}

TrailBase::Limit SmokeTrailBehaviour::limit() const {
  static int32_t drawn = 0;
  return {drawn, 5, "Smoke条带拖尾超过px使用上限！！"};
}

// Each has its own: they differ in their stretch.
Material* SmokeTrailBehaviour::ownMaterial() {
  if (!m_meshMateril) m_meshMateril = create<Material>(*material);
  return m_meshMateril.get();
}

void SmokeTrailBehaviour::onDestroyed() { destroyNow(m_meshMateril); }

void SmokeTrailBehaviour::setStretch(float stretch) { m_meshMateril->setColor("_Params", {stretch, 1, 0, 0}); }

// Also brings back full width and no fading, without which advance would refuse to run after a
// trail has died away.
void SmokeTrailBehaviour::Reset() {
  TrailBase::Reset();
  m_shakeSinPosIndex = 0;
  m_globalDeclineAlpha = 0;
  m_widthDeclineValue = 1;
}

bool SmokeTrailBehaviour::advance(double now) {
  if (!(m_widthDeclineValue > 0)) return false;
  const float run = float(now - m_startRunTime);
  // run is the whole time since the start, not since the last call, so the decline speeds up: with
  // WidthDecline 0.1, calls at 1 and 2 seconds leave 0.9 and then 0.7.
  m_widthDeclineValue = std::max(0.0f, m_widthDeclineValue - run * WidthDecline);
  m_globalDeclineAlpha += run * GlobalAlphaDecline;
  if (m_widthDeclineValue == 0) m_sectionIsChange = true;  // the last look, with nothing to see
  return true;
}

Vec3 SmokeTrailBehaviour::widthDirection() const {
  // Level and square to the way; an object moving straight up or down uses its own right instead.
  return orElse(glm::cross(Vec3(0, 1, 0), m_trueDir), transform().right());
}

void SmokeTrailBehaviour::shake(Vec3& point, Section& section) {
  if (m_shakeSinPosIndex < 1) {  // the first place of a run
    // A random step to start from lets trails swing out of time with one another.
    m_shakeSinPosIndex = StartRandomAngle ? int32_t(randomFloat(0, 5) * 5) : 1;
    return;
  }
  // Relies on m_trueDir, which Itterate sets before it calls this for any but the first place.
  const Vec3 side = normalized(billBoard ? orElse(glm::cross(m_cameraTf->forward(), m_trueDir), m_cameraTf->right())
                                         : orElse(glm::cross(Vec3(0, 1, 0), m_trueDir), Vec3(1, 0, 0)));
  float offset;
  if (WidthSinShake) {
    const int32_t cycle = WidthSinCycle < 1 ? 4 : WidthSinCycle;
    // Half a wave takes cycle places: with 4 the first steps give about 0.71, 1, 0.71 and 0, and
    // the next four swing to the other side.
    const float bend = std::sin(3.1415927f / float(cycle) * float(m_shakeSinPosIndex++));
    section.moveWidthDir = side * bend;
    // Normalizing drops the size of the bend and leaves only its side.
    if (WidthShakeIngoreY) section.moveWidthDir = normalized(section.moveWidthDir * Vec3(1, 0, 1));
    offset = bend * WidthShakeStrong;
  } else {
    offset = randomFloat(-WidthShakeStrong, WidthShakeStrong);
    section.moveWidthDir = side * randomFloat(-1, 1);
    if (WidthShakeIngoreY) section.moveWidthDir.y = 0;
  }
  // Only the drawn place moves; Itterate has already kept the true one.
  point += side * offset;
}

void SmokeTrailBehaviour::paint(int32_t k, const Section* section, double now, Color& color, float& halfWidth) {
  halfWidth *= m_widthDeclineValue;
  Vec4 drift(0.0f);
  if (section) {
    const float age = float(now - section->time);
    // With a global decline of 0.2, an age of 0.5 and a SegmentAlphaDecline of 1, 0.3 of the alpha
    // is left.
    color.a *= std::max(0.0f, 1 - m_globalDeclineAlpha - age * SegmentAlphaDecline);
    // The direction of the drift and, in w, a factor that grows with age; unused pairs get zeros.
    drift = Vec4(section->moveWidthDir, age * WidthShakeSpeed);
  }
  const std::span<Vec4> drifts = m_mesh->rewriteUVs(1);
  drifts[size_t(k) * 2] = drifts[size_t(k) * 2 + 1] = drift;
}

}  // namespace client
