/*
 * Makes the nodes that group a map's objects by sorting layer, and moves objects below them and
 * out again. Objects come in through SetParent once they have a node, and leave through
 * DeleteObject before the nodes end.
 */
#include "scene/flat/SceneLayer2D.h"

#include "components/GameObjectOption2D.h"
#include "objects/ObjectSingleton.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/registry/registry.h"

namespace client {

SortingLayer2D SortingLayer2D::GetSortingLayer(int32_t layer) {
  constexpr std::string_view kNames[] = {"Far Entity", "Terrain", "Scene Entity", "Default", "Top Most"};
  return {kNames[SortingLayerConvert::IntToType(layer)]};
}

void SortingLayer2D::SetSortingGroup(SortingGroup& group) const { group.sortingLayer = SortingLayer::idOf(m_name); }

SceneLayer2D::SceneLayer2D() : m_root(SceneObject::make("SceneObjects")) {
  constexpr const char* kNames[] = {"FarEntities", "Terrain", "SceneEntities", "Default", "TopMost", "Others"};
  m_root->keepAcrossScenes();
  for (size_t i = 0; i < m_set.size(); ++i) {
    SceneObject& node = *(m_set[i] = SceneObject::make(kNames[i]));
    node.transform().setParent(&m_root->transform(), Transform::Keep::Local);
    // The last node, for the others, gets no sorting group, as its children sort themselves.
    if (i + 1 == m_set.size()) break;
    auto& option = node.add<GameObjectOption2D>();
    option.CatchComponent(node.transform(), true);
    option.CheckSortingGroup();
    SortingLayer2D::GetSortingLayer(int32_t(i)).SetSortingGroup(*option._sg);
    option.Optimize();
  }
}

// Called by MapStrategy2D::Destroy and again by the destructor, so it has to bear a second call.
void SceneLayer2D::Destroy() { destroyNow(m_root); }

void SceneLayer2D::SetParent(const ObjectWrapper& object) const {
  if (object.GetObject()) SetParent(*object.GetObject(), object.GetObjectBaseInfo()->m_sortingLayer);
}

void SceneLayer2D::DeleteObject(ObjectWrapper& object) {
  object.RemoveNotify();  // the deletion may be put off until the layers are gone
  // The object may live on in a cache, so its node must not stay below a layer that is destroyed
  // with all its children.
  if (object.GetObject()) object.GetObject()->transform().setParent(nullptr, Transform::Keep::Local);
  ObjectSingleton::Inst()->_DeleteObject(object.GetObjectHandle(), object.IsStaticObject(), true);
}

// A place above 5 throws std::out_of_range; if the layer's node is gone, the given node stays
// where it is.
void SceneLayer2D::put(SceneObject& node, size_t place) const {
  if (const Ref<SceneObject>& layer = m_set.at(place))
    node.transform().setParent(&layer->transform(), Transform::Keep::Local);
}

}  // namespace client
