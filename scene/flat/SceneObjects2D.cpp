/*
 * Makes the engine objects that stand for a 2D map's entities. PictureObject2D turns a texture
 * resource into a node and takes it down again, while its subclasses decide in makeNode what shows
 * the texture: a sprite for a tile, a quad with a material for the background. Animated models
 * come from AnimationObject2D. The factories at the end make them by object type, and tiles share
 * the cut sizes in SceneSprite2D, which a map sets when it is built.
 */
#include "scene/flat/SceneObjects2D.h"

#include "components/GameObjectOption2D.h"
#include "core/LDebug.h"
#include "graphics/ShaderManager.h"
#include "objects/ObjectSingleton.h"
#include "objects/engine/StaticObject.h"
#include "objects/flat/AnimationObject2D.h"
#include "platform/gfx/render/primitives.h"
#include "platform/gfx/sprite/sprite_renderer.h"
#include "platform/registry/registry.h"
#include "resources/Resource.h"
#include "scene/flat/EntityBlocks2D.h"

namespace client {

void SceneSprite2D::Initialization(const SceneCutData2D& cut) {
  s_imageSize = cut.m_imageSize;
  s_unitPixel = cut.m_unitPixel;
}

// With s_imageSize 256, a texture of 200 by 300 gives a sprite of 200 by 256. The sprite belongs
// to the caller, who has to destroy it.
Sprite* SceneSprite2D::GetSpriteWithPivot(Texture& texture, Vec2 pivot) {
  const Vec2 size = glm::min(Vec2(s_imageSize), Vec2(texture.width(), texture.height()));
  return Sprite::make(&texture, {0, 0, size.x, size.y}, pivot, s_unitPixel);
}

namespace {

// One whose resource is a texture. Rays never hit it.
class PictureObject2D : public StaticObject {
 public:
  PictureObject2D(uint32_t handle, ObjectBaseInfo* info, eObjectType type, OnCreated notify)
      : StaticObject(handle, std::move(notify), type, info) {}

 protected:
  // Returns the node, and leaves in m_look whatever else it created, so that _DestroyInnerObject
  // can destroy that too.
  virtual SceneObject* makeNode(const std::string& name, Texture2D& texture) = 0;
  Ref<Object> m_look;  // what that made to show it with

 private:
  bool _GetGameObjectByRes(const ResourcePtr& res) override {
    // The instance is kept even if it turns out to be no texture, so that _DestroyInnerObject can
    // give it back to the resource.
    m_texture = res->InstantiateGameObjectAndCombine(m_ObjectInfo->m_eCulllayer);
    auto* texture = InstanceAs<Texture2D>(m_texture);
    if (!texture) {
      LDebug::Error("no picture can be made of the resource ", res->GetOrgName());
      return false;
    }
    m_strOrigName = res->GetOrgName();
    m_Object = makeNode(m_strOrigName, *texture);
    m_goo = &m_Object->add<GameObjectOption2D>();
    m_goo->CatchComponent(m_Object->transform(), false);
    m_goo->Optimize();
    m_goo->_bImportRenderObject = m_ImportObjectWrapper;
    m_goo->_fUpdateScale = m_fUpdateScale;
    m_fObjectInitProcess = 0.7f;
    SetCullLayer(m_ObjectInfo->m_eCulllayer);
    return true;
  }

  void _DestroyInnerObject() override {
    // Users go before what they use: first the node, then the sprite or material, then the texture
    // that these show. The base comes last and finds m_Object and m_texture already empty.
    destroyNow(std::exchange(m_Object, {}));
    destroyNow(m_look);
    if (m_res && !m_texture.isNone()) m_res->DestroyGameObject(std::exchange(m_texture, {}));
    StaticObject::_DestroyInnerObject();
  }

  void _SetActive() override {
    if (m_Object) m_Object->setActive(IsActive());
  }
  void _SetSleep() override {
    // Hides the node whatever IsActive() says; _SetActive brings it back in line with that.
    if (m_Object) m_Object->setActive(false);
  }

  Value m_texture;
};

class TerrainObject2D final : public PictureObject2D {
 public:
  using PictureObject2D::PictureObject2D;

 private:
  SceneObject* makeNode(const std::string& name, Texture2D& texture) override {
    SceneObject* node = SceneObject::make(name);
    // cut() writes to the renderer, so this has to be set first.
    m_render = &node->add<SpriteRenderer>();
    cut(texture);
    return node;
  }
  // Its own picture may come late, into the texture that it has, which was smaller.
  bool Update(float fTime, float fDTime) override {
    if (m_render && m_render->sprite && m_render->sprite->texture) {
      Texture& texture = *m_render->sprite->texture;
      // The sprite is cut anew when its width no longer fits the texture. If it was cut from 32
      // pixels and the texture has grown to 256, with s_imageSize 256, then 32 differs from 256;
      // after the cut both are 256 and later frames do nothing.
      if (int32_t(m_render->sprite->rect.width) != std::min(SceneSprite2D::s_imageSize, texture.width())) cut(texture);
    }
    return PictureObject2D::Update(fTime, fDTime);
  }
  // It may wake on a map that cuts otherwise.
  void RealRevive() override { cut(*m_render->sprite->texture); }

  void cut(Texture& texture) {
    m_render->sprite = SceneSprite2D::GetSprite(texture);
    // The renderer has its new sprite by now, so the old one can go without being shown any more.
    // On the first cut there is no old one.
    destroyNow(std::exchange(m_look, m_render->sprite.get()));
  }

  Ref<SpriteRenderer> m_render;
};

// Its shader fills the screen; its place only keeps it in the camera's view.
class SceneBackground2D final : public PictureObject2D {
 public:
  using PictureObject2D::PictureObject2D;

 private:
  SceneObject* makeNode(const std::string& name, Texture2D& texture) override {
    constexpr int32_t kBackgroundShader = 30402;
    auto* material = create<Material>(ShaderManager::Inst()->GetShader(kBackgroundShader));
    // The material is made for this object alone, so it is noted here to be destroyed with it.
    m_look = material;
    material->setMainTexture(&texture);
    material->setVector("_PosOffset", {0, 0, 2, 2});
    SceneObject* node = makePrimitive(Shape::Quad, name);
    node->get<MeshRenderer>()->setSharedMaterial(material);
    return node;
  }
  // Doesn't call the base's version: of the record, just the position is applied here.
  void _UpdateObjectInfo(const ResourcePtr&) override { __InnerSetPos(); }
};

// Unlike figures it is turned about all three axes, as its record says.
class SceneObject2D final : public AnimationObject2D {
 public:
  using AnimationObject2D::AnimationObject2D;

 private:
  void __InnerSetEuler() override {
    // Without a ready transform nothing is turned.
    if (Transform* place = readyTransform()) place->setLocalEuler(GetVecRotate());
  }
};

// T needs a constructor that takes handle, info, type and notify in this order; the classes above
// inherit theirs.
template <class T>
class SceneFactory2D final : public ObjectFactory {
 public:
  using ObjectFactory::ObjectFactory;

 private:
  ObjectPtr CreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) override {
    // The type is the one that the factory was registered with, not one read from the record.
    return std::make_shared<T>(handle, info, GetFactoryType(), notify);
  }
};

}  // namespace

// Has to run before a map makes its first object, as these types are made by the factories added
// here.
void addSceneFactories2D(ObjectSingleton& objects) {
  using Type = eObjectType;
  objects.AddObjectFactory(
      std::make_unique<SceneFactory2D<TerrainObject2D>>(Type::eTerrainObject2D, "TerrainObject2D"));
  objects.AddObjectFactory(std::make_unique<SceneFactory2D<SceneObject2D>>(Type::eSceneObject2D, "SceneObject2D"));
  objects.AddObjectFactory(
      std::make_unique<SceneFactory2D<SceneBackground2D>>(Type::eSceneBackground2D, "BackgrundObject2D"));
}

}  // namespace client
