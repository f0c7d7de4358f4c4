/*
 * Registers a 2D physics class for scripts whose settings and queries all do nothing but log an
 * error and return a fixed answer. At registration, describe passes lists of names to settings and
 * queries, which make a separate function for each name; when a script calls one, it ends in
 * refuse, and the type given with the list decides the answer. A new member therefore only needs
 * its name in the list of the right type.
 */
#include "components/picking/Physics2DEx.h"

#include <algorithm>

#include "core/Classes.h"
#include "core/LDebug.h"

namespace client {
namespace {

// The registry takes plain functions, so each has its member's name in its type.
template <size_t size>
struct Name {
  // Taking the literal as an array lets the compiler deduce the size, and the copy includes the
  // closing zero, so text can be used as a C string.
  constexpr Name(const char (&given)[size]) { std::copy_n(given, size, text); }
  char text[size];
};

template <class Answer>
Answer refuse(const char* use, std::string_view member) {
  const bool setsIterations = std::is_void_v<Answer> && member == "velocityIterations";  // its line has a space more
  LDebug::Error("Physics2D - ", std::string(setsIterations ? " " : "") + use + "[" + std::string(member) + "]");
  // Signed covers float as well as int32_t, so both answer -1. bool is not signed and falls
  // through to false, and for void the last branch returns nothing.
  if constexpr (std::is_signed_v<Answer>)
    return -1;
  else if constexpr (std::is_same_v<Answer, Color>)
    return {0, 0, 0, 0};
  else
    return Answer();
}

template <class T, Name... names>
void settings(ClassOf<Physics2DEx>& c) {
  (c.open(
       names.text, +[] { return refuse<T>("使用了未实现的getter", names.text); },
       +[](T) { refuse<void>("使用了未实现的setter", names.text); }),
   ...);
}

// Whatever arguments they are given.
template <class Answer, Name... names>
void queries(ClassOf<Physics2DEx>& c) {
  (c.fn(names.text, +[] { return refuse<Answer>("使用了px未实现的功能", names.text); }), ...);
}

}  // namespace

void Physics2DEx::describe(ClassOf<Physics2DEx>& c) {
  c.name("Varnel.CommonSystem.Proxy.UPhysics.Physics2DEx");
  FOR_SCRIPTS(IgnoreRaycastLayer, DefaultRaycastLayers, AllLayers);

  settings<float, "maxLinearCorrection", "velocityThreshold", "maxAngularCorrection", "maxTranslationSpeed",
           "defaultContactOffset", "baumgarteScale", "baumgarteTOIScale", "timeToSleep", "linearSleepTolerance",
           "angularSleepTolerance", "contactArrowScale", "maxRotationSpeed">(c);
  settings<int32_t, "positionIterations", "velocityIterations">(c);
  settings<bool, "changeStopsCallbacks", "queriesStartInColliders", "queriesHitTriggers", "raycastsHitTriggers",
           "alwaysShowColliders", "showColliderSleep", "showColliderContacts", "showColliderAABB">(c);
  settings<Vec2, "gravity">(c);
  settings<Color, "colliderAwakeColor", "colliderAsleepColor", "colliderContactColor", "colliderAABBColor">(c);

  queries<Value, "BoxCast", "BoxCastAll", "CapsuleCast", "CapsuleCastAll", "CircleCast", "CircleCastAll", "Distance",
          "GetRayIntersection", "GetRayIntersectionAll", "Linecast", "LinecastAll", "OverlapArea", "OverlapAreaAll",
          "OverlapBox", "OverlapBoxAll", "OverlapCapsule", "OverlapCapsuleAll", "OverlapCircle", "OverlapCircleAll",
          "OverlapPointAll", "Raycast", "RaycastAll">(c);
  // These answer -1 rather than 0, so a script can tell a refused query from one that found
  // nothing.
  queries<int32_t, "BoxCastNonAlloc", "CapsuleCastNonAlloc", "CircleCastNonAlloc", "GetContacts",
          "GetLayerCollisionMask", "GetRayIntersectionNonAlloc", "LinecastNonAlloc", "OverlapAreaNonAlloc",
          "OverlapBoxNonAlloc", "OverlapCapsuleNonAlloc", "OverlapCircleNonAlloc", "OverlapCollider",
          "RaycastNonAlloc">(c);
  queries<bool, "GetIgnoreCollision", "GetIgnoreLayerCollision", "IsTouching", "IsTouchingLayers">(c);
  // With no answer to give, the logged error is the only sign that these calls had no effect.
  queries<void, "IgnoreCollision", "IgnoreLayerCollision", "SetLayerCollisionMask">(c);
}

}  // namespace client
