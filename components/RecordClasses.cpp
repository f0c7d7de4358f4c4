// What scripts see of the records and objects of this folder that they are given.
#include "components/animation/AnimationClipData.h"
#include "components/fx/CurveRanges.h"
#include "components/fx/SpriteFrames.h"
#include "components/fx/SpriteMeshRender.h"
#include "components/picking/BoundsEx.h"
#include "components/picking/Collider2DQuick.h"
#include "components/picking/ColliderEx.h"
#include "components/picking/ColliderShapeParams.h"
#include "components/picking/ECCollider.h"
#include "components/picking/Physics2DEx.h"
#include "components/picking/PickResult.h"
#include "core/Records.h"
#include "platform/object/collider.h"
#include "platform/object/scene_object.h"
#include "platform/registry/invoke.h"

namespace client {

// These lists name the members that scripts see, constants such as s_AnimationClipVersion
// included. The _OF form takes the base record as its second argument, ahead of the members.
RECORD_FOR_SCRIPTS(AnimationClipData, s_AnimationClipVersion, _curves, _frameRate, _isLooping, _legacy, _name,
                   _wrapMode)

RECORD_FOR_SCRIPTS(AnimationCurveData, _hasInsetKey, _insertKeys, _keyFrame, _mainName, _mainType, _path, _postWrapMode,
                   _preWrapMode, _propertyName)

RECORD_FOR_SCRIPTS(AnimationStateData, _blendMode, _clip, _enabled, _layer, _name, _normalizedSpeed, _normalizedTime,
                   _speed, _time, _weight, _wrapMode)

RECORD_FOR_SCRIPTS(AnimationData, s_CUR_VERSION, _animatePhysics, _cullingType, _name, _playAutomatically,
                   _selectClipName, _states, _wrapMode)

RECORD_FOR_SCRIPTS(Collider2DHit, collider, distance, point)

RECORD_FOR_SCRIPTS(ColliderShapeParamsBase, hasRigidBody, isTrigger, mType)

RECORD_FOR_SCRIPTS_OF(ColliderShapeCircleParams, ColliderShapeParamsBase, Position, Radius)

RECORD_FOR_SCRIPTS_OF(ColliderShapeQuadParams, ColliderShapeParamsBase, offset, size)

RECORD_FOR_SCRIPTS_OF(ColliderShapeTriangleParams, ColliderShapeParamsBase, Point0, Point1, Point2, height)

RECORD_FOR_SCRIPTS(PickResult, _EngineHandle, _Ext1, _PickWeight, _oCustom)

RECORD_FOR_SCRIPTS(PickResultCollection, m_currentWeight, m_rayDirection, m_rayOrigin, m_result, m_resultList,
                   m_worldType)

// Scripts may set all of it, but only its points change.
DESCRIBE_RECORD(PolygonCollider2DEx, void) {
  using P = PolygonCollider2DEx;
  c.name("PolygonCollider2DEx").open("points", &P::points);
  c.fn("New", +[] { return std::make_shared<P>(); });
  // The getter ignores its object and reads the class's own member; the empty setter accepts an
  // assignment and drops it, so the next read gives the same value as before.
  c.open("pathCount", +[](P&) { return P::pathCount; }, +[](P&, int32_t) {});
  c.open("autoTiling", +[](P&) { return P::autoTiling; }, +[](P&, bool) {});
}

RECORD_FOR_SCRIPTS(RayCastInfo, distance, gameobject, point)

RECORD_FOR_SCRIPTS(RaycastHitEx, Clear, barycentricCoordinate, collider, distance, m_UV, normal, point, transform,
                   triangleIndex)

// Scripts hold points and plain boxes as tables.
static Bounds boxOf(const Value& v) {
  // A shared BoundsEx is copied out as a plain box, and anything else goes through asHeld to
  // become one. Callers work on their own value, so the script's box isn't changed through it.
  const auto box = v.shared<BoundsEx>();
  return box ? *box : argumentFrom<Bounds>(asHeld(typeOf<Bounds>(), v));
}

// Written out by hand, since a box argument may arrive as a shared BoundsEx or as a table and the
// lambdas have to sort out which.
DESCRIBE_RECORD(BoundsEx, void) {
  c.name("BoundsEx");
  // Writes to size, min and max go through set functions, whereas SetPosition and SetExtents below
  // assign the fields center and extents directly.
  c.open("size", &BoundsEx::size, &BoundsEx::setSize);
  c.open("min", &BoundsEx::min, &BoundsEx::setMin).open("max", &BoundsEx::max, &BoundsEx::setMax);
  FOR_SCRIPTS(ClosestPoint, Contains, EncapsulateVector3D, Expand, ExpandVector, SetBaseData, SetMinMax, SqrDistance,
              center, extents)
  c.fn("Equals", +[](const Value& lhs, const Value& rhs) { return boxOf(lhs) == boxOf(rhs); });
  // Entries made with msg get the object they are called on as their first parameter; those made
  // with fn, such as Empty and Clone, have no such object.
  c.msg("Intersects", +[](BoundsEx& self, const Value& box) { return self.Intersects(boxOf(box)); });
  c.msg("EncapsulateBounds", +[](BoundsEx& self, const Value& box) { self.EncapsulateBounds(boxOf(box)); });
  // Each call makes a new object, so a script that changes one empty box doesn't affect another.
  c.fn("Empty", +[] { return std::make_shared<BoundsEx>(); });
  c.fn("GetBounds", +[](Vec3 center, Vec3 size) { return std::make_shared<BoundsEx>(center, size); });
  // A point or a box; anything else changes nothing.
  c.msg(
      "Encapsulate", +[](BoundsEx& self, const Value& what) {
        // The box test comes first and returns at once, so only values that aren't a shared
        // BoundsEx are tried as a point.
        if (const auto box = what.shared<BoundsEx>()) return self.EncapsulateBounds(*box);
        const Value point = asHeld(typeOf<Vec3>(), what);
        // The pointer is null when the value couldn't be taken as a point, so it has to be tested
        // before it is dereferenced.
        if (point.as<Vec3>()) self.EncapsulateVector3D(*point.as<Vec3>());
      });
  c.msg(
      "LoadFromMinMax", +[](BoundsEx& self, float minx, float miny, float minz, float maxx, float maxy, float maxz) {
        // The first three numbers are the minimum corner and the last three the maximum: 0, 0, 0,
        // 2, 4, 6 sets the corners (0, 0, 0) and (2, 4, 6).
        self.SetMinMax({minx, miny, minz}, {maxx, maxy, maxz});
      });
  // Both sides pass through boxOf first, so a table can be compared with a BoundsEx by value.
  c.fn("NotEqualsTo", +[](const Value& lhs, const Value& rhs) { return boxOf(lhs) != boxOf(rhs); });
  c.fn(
      "Clone", +[](const Value& box) {
        // Unlike the comparisons, this doesn't go through boxOf: a plain box in a table isn't
        // converted, and the result for it is null.
        const auto original = box.shared<BoundsEx>();
        return original ? std::make_shared<BoundsEx>(*original) : nullptr;
      });
  // Moves the box without touching its extents; SetExtents in turn leaves the center where it is.
  c.msg("SetPosition", +[](BoundsEx& self, float x, float y, float z) { self.center = {x, y, z}; });
  c.msg("SetExtents", +[](BoundsEx& self, float x, float y, float z) { self.extents = {x, y, z}; });
}

RECORD_FOR_SCRIPTS(ECCollider, IsRayCast, ResetMinMax, unitCenter)

RECORD_FOR_SCRIPTS_OF(ECBoxCollider, ECCollider, Reset, unitExtends)

RECORD_FOR_SCRIPTS_OF(ECSphereCollider, ECCollider, Reset, unitRadius)

void registerComponentRecords() {
  // A new record needs an entry here besides its description. Bases stand ahead of the records
  // that name them, as ColliderShapeParamsBase does before the circle, quad and triangle.
  registerRecords<AnimationClipData, AnimationCurveData, AnimationStateData, AnimationData, Collider2DHit,
                  ColliderShapeParamsBase, ColliderShapeCircleParams, ColliderShapeQuadParams,
                  ColliderShapeTriangleParams, PickResult, PickResultCollection, PolygonCollider2DEx, RayCastInfo,
                  RaycastHitEx, BoundsEx, ECCollider, ECBoxCollider, ECSphereCollider, CurveAni, SpriteRect_o,
                  SpriteMeshData_o>();
}

}  // namespace client
