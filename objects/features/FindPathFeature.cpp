/*
 * Finds a way and hands it to the main object to walk. Go calls search, which fills
 * m_vLastMovePath, then steps, which picks what is walked of it; the 2D class overrides both.
 * Callers get a reference to the whole path, so the next call overwrites what they hold.
 */
#include "objects/features/FindPathFeature.h"

#include "components/picking/PhysicsWorld.h"
#include "core/config/EngineQualitySet.h"
#include "core/config/GlobalConfig.h"
#include "core/math/MathEx.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"

namespace client {

const FindPathFeature::Path& FindPathFeature::Go(Vec3 target, float speed, float rotateTime) {
  m_vLastMovePath.Clear();
  if (const Vec3 from = m_object ? m_object->GetPos() : Vec3(); m_object && search(from, target, m_vLastMovePath))
    m_object->Go(steps(from, target), speed, rotateTime);
  else
    m_vLastMovePath.Clear();
  return m_vLastMovePath;
}

const FindPathFeature::Path& FindPathFeature::GotoPath(const Path& list, float speed, float rotateTime) {
  // A caller may pass back the very list that Go returned; clearing it first would wipe the path
  // before it is copied.
  if (&list != &m_vLastMovePath) {
    m_vLastMovePath.Clear();
    m_vLastMovePath.AddRange(list);
  }
  if (m_object) m_object->Go(m_vLastMovePath, speed, rotateTime);
  return m_vLastMovePath;
}

void FindPathFeature::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  Feature::CloneTo(other, bShallowCopy);
  if (auto* copy = dynamic_cast<FindPathFeature*>(other)) copy->m_vLastMovePath = m_vLastMovePath;
}

bool FindPathFeature::search(Vec3 from, Vec3 to, Path& path) const {
  return PhysicsWorld::FindPath(from.x, from.z, to.x, to.z, path);
}

bool FindPathFeature2D::search(Vec3 from, Vec3 to, Path& path) const {
  if (GlobalConfig::s_GameType == GlobalConfig::s_GamePelqPelq) {
    const DisplayMotion& ball = m_disyplayobject.motion();
    const Vec3 center = ball.GetColliderPos();
    return PhysicsWorld::FindPathExtended(center.x, center.y, to.x, to.y, path, ball.GetColliderRadius());
  }
  // Beyond s_MaxAStarDis the grid is skipped, while a near goal that the grid can't reach still
  // tries the roads. Points left in the path count as a way even if both searches answer false.
  const bool near = MathEx::FastDistance(from.x, from.y, to.x, to.y) <= EngineQualitySet::s_MaxAStarDis;
  return (near && PhysicsWorld::FindPath(from.x, from.y, to.x, to.y, path)) ||
         PhysicsWorld::FindRoadPath(from.x, from.y, to.x, to.y, path) || path.Count > 0;
}

FindPathFeature::Path FindPathFeature2D::steps(Vec3 from, Vec3 to) const {
  Path way = m_vLastMovePath;
  // Needs two points, so that a path of a single one isn't emptied.
  if (way.Count > 1 && PhysicsWorld::s_isOneCell(Vec2(way[0]), Vec2(from))) way.RemoveAt(0);
  const bool isThere = way.Count > 0 && PhysicsWorld::s_isOneCell(Vec2(way[way.Count - 1]), Vec2(to));
  if (isThere && PhysicsWorld::IsBlock3D(to.x, 0, to.y)) way[way.Count - 1] = {to.x, to.y, 0};  // one can stand there
  return way;
}

}  // namespace client
