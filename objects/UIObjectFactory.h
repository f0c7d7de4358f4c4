// UIObjectFactory: blob shadows by id, which it has drawn together.
//
//   const int32_t blob = UIObjectFactory::Inst()->CreateShadow({x, z, size, size});
//   UIObjectFactory::Inst()->SetVertex(blob, {x, z, size, size});   // when it moves
//   UIObjectFactory::Inst()->RemoveObject(blob);
#pragma once

#include <memory>

#include "core/Platform.h"
#include "core/frame/Singleton.h"
#include "platform/base/math.h"

namespace client {

class BottomShadowObjectList;

class UIObjectFactory : public SingletonOf<UIObjectFactory> {
 public:
  UIObjectFactory();
  ~UIObjectFactory() override;

  // Ids are never 0. Those that aren't a shadow's are ignored.
  int32_t CreateShadow(Vec4 vertex);
  bool SetVertex(int32_t id, Vec4 vertex);
  void RemoveObject(int32_t id);
  // Lets go of their mesh and texture, unless one is still in use.
  void ReleaseUnusedShadows();

  void InitSingleton() override {}
  void UnInitSingleton() override;
  void PrepareRender() override;

 private:
  bool isShadow(int32_t id) const;
  std::unique_ptr<BottomShadowObjectList> m_shadows;
};

}  // namespace client
