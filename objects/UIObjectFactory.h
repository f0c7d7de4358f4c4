// UIObjectFactory: quads by id: blob shadows and images that are drawn together, a list for each type, and plain quads
// that are drawn alone. An id tells its type; those of a type without a list are ignored.
//
//   const int32_t blob = UIObjectFactory::Inst()->CreateShadow({x, z, size, size});
//   UIObjectFactory::Inst()->SetVertex(blob, {x, z, size, size});   // when it moves
//   UIObjectFactory::Inst()->RemoveObject(blob);
#pragma once

#include <map>
#include <memory>
#include <set>

#include "core/Platform.h"
#include "core/frame/Singleton.h"
#include "objects/engine/ObjectEnums.h"
#include "platform/base/math.h"
#include "platform/object/object.h"

namespace platform {
class Texture;
}

namespace client {

class CombinePlaneObjectListBase;
class UIObjectManager;

class UIObjectFactory : public SingletonOf<UIObjectFactory> {
 public:
  UIObjectFactory();
  ~UIObjectFactory() override;

  // --- Lists

  // False when its type has one already.
  bool AddCombineObject(std::unique_ptr<CombinePlaneObjectListBase> list);
  CombinePlaneObjectListBase* GetCombineObject(eCombineType type) const;
  void DestroyByType(eCombineType type);
  // Of plain quads: those that aren't part of the interface.
  void SetVisibleByType(eCombineType type, bool isShow);
  // The shadows' list; it is let go of unless one of them is still in use.
  void AddShadows();
  void ReleaseUnusedShadows();

  // --- Quads. A vertex is a place and a size; ids are never 0.

  // -1 when the type has no list.
  int32_t CreateCombineObject(eCombineType type, Vec4 vertex);
  // Adds the shadows' list when it is missing.
  int32_t CreateShadow(Vec4 vertex);
  // No shadow waits for its turn, nor would with so many more.
  bool HasRoomForShadows(size_t more) const;
  int32_t CreateObject(Texture* texture, bool isUI = true);
  void RemoveObject(int32_t id);

  // False when there is no such quad.
  bool SetVertex(int32_t id, Vec4 vertex);
  bool SetOffsetXY(int32_t id, Vec2 place);
  bool SetScaleXY(int32_t id, Vec2 size);
  bool SetUV(int32_t id, Vec4 uv);
  bool SetRGBA(int32_t id, Vec4 color);
  // These two are for plain quads.
  void SetVisibleById(int32_t id, bool isShow);
  void SetDepth(int32_t id, int32_t depth);

  static int32_t ReParseId(eCombineType type, int32_t id);
  static eCombineType ParseIdToType(int32_t id);
  static int32_t ParseIdToId(int32_t id);

  void InitSingleton() override {}
  void UnInitSingleton() override;
  void PrepareRender() override;

  static void describe(ClassOf<UIObjectFactory>& c);

 private:
  CombinePlaneObjectListBase* listOf(eCombineType type) const;
  template <class OfPool, class OfRecord, class T>
  bool set(int32_t id, OfPool ofPool, OfRecord ofRecord, T value);

  std::map<eCombineType, std::unique_ptr<CombinePlaneObjectListBase>> m_dTypePool;
  std::set<eCombineType> m_hidden;  // also while they have no list
  std::unique_ptr<UIObjectManager> m_uiManager;
};

}  // namespace client
