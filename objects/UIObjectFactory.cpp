/*
 * Hands calls about a quad to whoever keeps it, judging by the id alone. An id packs the type and
 * the number within that type, so combined quads go to their type's list in m_dTypePool and plain
 * ones (eCT_Object) to m_uiManager. A list must be added before quads of its type can be created;
 * only CreateShadow adds its own. PrepareRender updates the lists first and the plain quads after
 * them.
 */
#include "objects/UIObjectFactory.h"

#include "core/Classes.h"
#include "core/LDebug.h"
#include "objects/quads/BottomShadowObjectList.h"
#include "objects/quads/UIObjectManager.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"

namespace client {

using enum eCombineType;
using Pool = CombinePlaneInfoBasePool;

UIObjectFactory::UIObjectFactory()
    : SingletonOf(true, eSingletonInitDeclare::eUIObjectFactory, eSingletonDeclare::eUIObjectFactory),
      m_uiManager(std::make_unique<UIObjectManager>()) {}
// Defined here because the header only declares the list and manager types, and unique_ptr needs
// them complete to delete them.
UIObjectFactory::~UIObjectFactory() = default;

// Scripts give each number by itself.
template <auto set>
static bool setFour(UIObjectFactory& all, int32_t id, float a, float b, float c, float d) {
  return (all.*set)(id, {a, b, c, d});
}
template <auto set>
static bool setTwo(UIObjectFactory& all, int32_t id, float x, float y) {
  return (all.*set)(id, {x, y});
}

void UIObjectFactory::describe(ClassOf<UIObjectFactory>& c) {
  using F = UIObjectFactory;
  c.name("UIObjectFactory").open("Inst", &Inst);
  // DestroyByID is a second script name for RemoveObject, which is also listed under its own name
  // below.
  c.msg("SetVisibleByType", &F::SetVisibleByType).msg("DestroyByID", &F::RemoveObject);
  c.msg("SetVertex", &setFour<&F::SetVertex>).msg("SetUV", &setFour<&F::SetUV>).msg("SetRGBA", &setFour<&F::SetRGBA>);
  c.msg("SetOffsetXY", &setTwo<&F::SetOffsetXY>).msg("SetScaleXY", &setTwo<&F::SetScaleXY>);
  c.msg(
      "CreateCombineObject", +[](F& all, eCombineType type, float x, float y, float sizeX, float sizeY) {
        return all.CreateCombineObject(type, {x, y, sizeX, sizeY});
      });
  FOR_SCRIPTS(DestroyByType, CreateObject, RemoveObject, SetVisibleById, SetDepth, ReParseId, ParseIdToType,
              ParseIdToId);
}

// --- Ids

int32_t UIObjectFactory::ReParseId(eCombineType type, int32_t id) {
  // With a limit of L, number 5 of type 2 becomes 2 * L + 5; dividing by L gives back the 2 and
  // the remainder the 5. This holds only while numbers stay below L, else the id reads as one of
  // the next type. A type outside the range leaves the number as it is.
  return type >= eCT_Shadow && type < eCT_Error ? id + int32_t(type) * Pool::S_MAX_ID_LIMIT : id;
}

eCombineType UIObjectFactory::ParseIdToType(int32_t id) {
  const auto type = eCombineType(id / Pool::S_MAX_ID_LIMIT);
  return type >= eCT_Shadow && type < eCT_Error ? type : eCT_Error;
}

int32_t UIObjectFactory::ParseIdToId(int32_t id) { return id % Pool::S_MAX_ID_LIMIT; }

// --- Lists

CombinePlaneObjectListBase* UIObjectFactory::listOf(eCombineType type) const {
  const auto found = m_dTypePool.find(type);
  return found == m_dTypePool.end() ? nullptr : found->second.get();
}

bool UIObjectFactory::AddCombineObject(std::unique_ptr<CombinePlaneObjectListBase> list) {
  if (!list) return false;
  const eCombineType type = list->eType();
  // A type may have been hidden before it had a list, so the new list takes that over here.
  if (m_hidden.contains(type)) list->SetVisible(false);
  // When the type has a list already, the first one stays and the new one is destroyed with the
  // parameter.
  if (type != eCT_Object) return m_dTypePool.try_emplace(type, std::move(list)).second;
  LDebug::Error("非组合对px象没必要增加对象");
  return false;
}

CombinePlaneObjectListBase* UIObjectFactory::GetCombineObject(eCombineType type) const {
  if (type == eCT_Object) LDebug::Error("非组合对px象无法获得px实例");
  return listOf(type);
}

void UIObjectFactory::DestroyByType(eCombineType type) {
  if (type == eCT_Object) LDebug::Error("非组合对象不可以用这px个接口销毁");
  // The type stays in m_hidden, so a list that is added later starts hidden too.
  m_dTypePool.erase(type);
}

void UIObjectFactory::SetVisibleByType(eCombineType type, bool isShow) {
  // Plain quads have no list, so the manager handles them and m_hidden never holds eCT_Object.
  if (type == eCT_Object) return m_uiManager->SetAllVisible(isShow);
  if (isShow)
    m_hidden.erase(type);
  else
    m_hidden.insert(type);
  if (auto* list = listOf(type)) list->SetVisible(isShow);
}

void UIObjectFactory::AddShadows() {
  if (!listOf(eCT_Shadow)) AddCombineObject(std::make_unique<BottomShadowObjectList>());
}

void UIObjectFactory::ReleaseUnusedShadows() {
  if (auto* shadows = listOf(eCT_Shadow); shadows && shadows->pool().GetRenderCount() == 0) DestroyByType(eCT_Shadow);
}

// --- Quads

int32_t UIObjectFactory::CreateCombineObject(eCombineType type, Vec4 vertex) {
  auto* list = listOf(type);
  return list ? ReParseId(type, list->CreateNewObject(vertex)) : -1;
}

int32_t UIObjectFactory::CreateShadow(Vec4 vertex) {
  // Must come first: without a list CreateCombineObject returns -1.
  AddShadows();
  return CreateCombineObject(eCT_Shadow, vertex);
}

bool UIObjectFactory::HasRoomForShadows(size_t more) const {
  auto* shadows = listOf(eCT_Shadow);
  return !shadows || shadows->pool().HasRoomFor(more);
}

int32_t UIObjectFactory::CreateObject(Texture* texture, bool isUI) {
  return ReParseId(eCT_Object, m_uiManager->CreateNewObject(texture, isUI));
}

void UIObjectFactory::RemoveObject(int32_t id) {
  const eCombineType type = ParseIdToType(id);
  if (type == eCT_Object) m_uiManager->DestroyByID(ParseIdToId(id));
  // AddCombineObject refuses lists of eCT_Object, so a plain quad that was handled above finds
  // none here.
  if (auto* list = listOf(type)) list->pool().RemoveObject(ParseIdToId(id));
}

// Takes the same setter twice: the pool's, which finds a combined quad by its number, and the
// record's, which is applied directly to the data of a plain quad. The result tells whether the
// quad was found.
template <class OfPool, class OfRecord, class T>
bool UIObjectFactory::set(int32_t id, OfPool ofPool, OfRecord ofRecord, T value) {
  const eCombineType type = ParseIdToType(id);
  if (auto* list = listOf(type)) return (list->pool().*ofPool)(ParseIdToId(id), value);
  UIQuadObject* quad = type == eCT_Object ? m_uiManager->Find(ParseIdToId(id)) : nullptr;
  if (quad) (quad->m_data.*ofRecord)(value);
  return quad;
}

bool UIObjectFactory::SetVertex(int32_t id, Vec4 vertex) {
  return set(id, &Pool::SetVertex, &CombinePlaneInfo::SetVertex, vertex);
}
bool UIObjectFactory::SetOffsetXY(int32_t id, Vec2 place) {
  return set(id, &Pool::SetOffsetXY, &CombinePlaneInfo::SetOffsetXY, place);
}
bool UIObjectFactory::SetScaleXY(int32_t id, Vec2 size) {
  return set(id, &Pool::SetScaleXY, &CombinePlaneInfo::SetScaleXY, size);
}
bool UIObjectFactory::SetUV(int32_t id, Vec4 uv) { return set(id, &Pool::SetUV, &CombinePlaneInfo::SetUV, uv); }
bool UIObjectFactory::SetRGBA(int32_t id, Vec4 color) {
  return set(id, &Pool::SetRGBA, &CombinePlaneInfo::SetRGBA, color);
}

void UIObjectFactory::SetVisibleById(int32_t id, bool isShow) {
  const eCombineType type = ParseIdToType(id);
  // Relies on the combined types being numbered before eCT_Object. They get a message, while an id
  // of no valid type is ignored silently.
  if (type < eCT_Object) return LDebug::Error("组合对象不可以用id来px设置是否可见性，请使用SetVisibleByType");
  if (UIQuadObject* quad = type == eCT_Object ? m_uiManager->Find(ParseIdToId(id)) : nullptr) quad->SetVisible(isShow);
}

void UIObjectFactory::SetDepth(int32_t id, int32_t depth) {
  if (ParseIdToType(id) != eCT_Object) return;
  if (UIQuadObject* quad = m_uiManager->Find(ParseIdToId(id))) quad->SetDepth(depth);
}

// --- The manager

void UIObjectFactory::UnInitSingleton() {
  // The manager is emptied by assignment and not released, so m_uiManager still points to one
  // afterwards.
  m_dTypePool.clear();
  m_hidden.clear();
  *m_uiManager = {};
}

void UIObjectFactory::PrepareRender() {
  for (const auto& [type, list] : m_dTypePool) list->Update();
  m_uiManager->Update();
}

}  // namespace client
