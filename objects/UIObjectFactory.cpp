#include "objects/UIObjectFactory.h"

#include "objects/quads/BottomShadowObjectList.h"
#include "objects/quads/eCombineType.h"

namespace client {

// An id tells its batch in this digit.
static constexpr int32_t kIdsPerType = 100'000'000, kShadow = int32_t(eCombineType::eCT_Shadow);

UIObjectFactory::UIObjectFactory()
    : SingletonOf(true, eSingletonInitDeclare::eUIObjectFactory, eSingletonDeclare::eUIObjectFactory) {}
UIObjectFactory::~UIObjectFactory() = default;

bool UIObjectFactory::isShadow(int32_t id) const { return m_shadows && id / kIdsPerType == kShadow; }

int32_t UIObjectFactory::CreateShadow(Vec4 vertex) {
  if (!m_shadows) m_shadows = std::make_unique<BottomShadowObjectList>();
  return kShadow * kIdsPerType + m_shadows->CreateNewObject(vertex);
}

bool UIObjectFactory::SetVertex(int32_t id, Vec4 vertex) {
  return isShadow(id) && m_shadows->pool().SetVertex(id % kIdsPerType, vertex);
}

void UIObjectFactory::RemoveObject(int32_t id) {
  if (isShadow(id)) m_shadows->pool().RemoveObject(id % kIdsPerType);
}

void UIObjectFactory::ReleaseUnusedShadows() {
  if (m_shadows && m_shadows->pool().GetRenderCount() == 0) m_shadows = nullptr;
}

void UIObjectFactory::UnInitSingleton() { m_shadows = nullptr; }

void UIObjectFactory::PrepareRender() {
  if (m_shadows) m_shadows->Update();
}

}  // namespace client
