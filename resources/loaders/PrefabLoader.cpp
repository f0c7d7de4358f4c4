/*
 * Reads an object template into a PrefabDataBundle, one tagged block after another. The order of
 * blocks matters: nodes must come before components, which name them by number, and inner meshes
 * before the renderers and scripts that ask for them by place. While components are read,
 * m_nRecentObjectId holds the node they belong to, and AddComponent stamps it on each one it
 * takes. Nested loaders read on from the same stream and pass their pauses up through co_await.
 * Where the two forms of the file differ, virtual methods take over.
 */
#include "resources/loaders/PrefabLoader.h"

#include "components/animation/EffectCombineDataBeta.h"
#include "core/GF.h"
#include "graphics/PrimitiveFactory.h"
#include "resources/loaders/JointLoader.h"
#include "resources/loaders/ScriptValues.h"
#include "resources/templates/ScriptConstructors.h"

namespace client {

namespace {

// Nodes and scripts between two looks at the clock.
constexpr int32_t c_nLoadTransformBreak = 5, c_nLoadCustomScriptBreak = 5;
constexpr std::string_view s_cRootBoneName = "bip001";
// Two numbers, a flag, three vectors and the parent make 4 + 4 + 1 + 36 + 4 = 49 bytes, which
// leaves 2 for the name. The layer of version 4 isn't counted, as older files lack it.
constexpr uint32_t kSmallestNode = 51;
constexpr int32_t kDeepest = 200;  // nodes above one another; more, or a circle, are a fault of the file

}  // namespace

Steps PrefabLoader::_Parse(int32_t token) {
  switch (token) {
    case FLAG_PREFAB_JOINT_TOKEN:
      co_await LoadJoint();
      break;
    case FLAG_PREFAB_TRANSFORM_TOKEN:
      co_await LoadTransform();
      break;
    case FLAG_PREFAB_INNER_RESOURCE_CACHE_TOKEN:
      // The block has its own end token, so inner tokens are read here and don't pass through
      // Parse.
      while ((token = ReadToken()) != FLAG_PREFAB_INNER_RESOURCE_END_TOKEN) {
        co_await LoadInnerResource(token);
        co_await Pause();
      }
      break;
    case FLAG_PREFAB_COMPONENT_TOKEN:
      co_await LoadComponent();
      break;
    case FLAG_PREFAB_REFERENCE_TOKEN:
      LoadReferencePrefabs();
      break;
    case FLAG_PREFAB_REFERENCE_IN_JOINT_TOKEN:
      LoadReferencePrefabsInJoint();
      break;
    case FLAG_GAMEOBJECT_OBJECTOPTION_TOKEN:
      m_prefabDatas->bIsCorvaCombined = m_stream->ReadBool();
      break;
    default:
      UnknownToken(token);
  }
}

// Runs a nested loader to its end. Its own failure is told again with the name of the template,
// and ends the template too. The loader is held by reference, so the caller must keep it alive
// across the pauses.
Steps PrefabLoader::LoadWithin(ResourceLoaderBase& loader, const char* failure) {
  try {
    co_await loader.Parse();
  } catch (const Failed&) {
    FailWith(failure);
  }
}

// Gives none both for -1 and for a number that wasn't added before parsing; just the message
// differs. Neither ends the parse, so callers must deal with none.
ResourcePtr PrefabLoader::GetResourceFromList(int32_t resId) const {
  const ResourcePtr resource = m_dResourcesNeeded.Get(resId);
  if (!resource && resId == -1)
    LDebug::Error("resource has unsolved error resource ->(" + m_sResourceName + ")");
  else if (!resource)
    LDebug::Error("perfab has " + toText(resId) +
                  " resource but missing in resourcerelationship csv chest resource ->(" + m_sResourceName + ")");
  return resource;
}

// The tree

Steps PrefabLoader::LoadJoint() {
  if (!m_stream->ReadBool()) co_return;
  // Lives in the coroutine, so it lasts over the pauses. The bones outlast it, as the bundle
  // shares them.
  JointLoader joints(m_sResourceName, m_stream, m_bParseAtOnce);
  co_await joints.Parse();
  m_prefabDatas->jointData = joints.GetResult();
}

Steps PrefabLoader::LoadTransform() {
  std::vector<GameObjectConstructor>& nodes = m_prefabDatas->vTansformsData;
  nodes.resize(size_t(m_stream->ReadCount(kSmallestNode)));
  int32_t read = 0;
  for (GameObjectConstructor& node : nodes) {
    node.nObjectId = m_stream->ReadInt();
    node.nGameObjId = m_stream->ReadInt();
    if (m_version >= 4) m_stream->ReadInt();  // a layer; who makes an instance chooses it
    node.sName = m_stream->ReadString();
    node.bIsActive = m_stream->ReadBool();
    node.vPosition = m_stream->ReadVector3();
    node.vScale = m_stream->ReadVector3();
    node.vRotation = m_stream->ReadVector3();
    node.nParentId = m_stream->ReadInt();
    if (node.sName == s_cRootBoneName) m_prefabDatas->nBoneRootId = node.nObjectId;
    // With several roots the last one read stays here, and CheckTree finds the others.
    if (node.nParentId == -1) m_prefabDatas->nPrefabRootId = node.nObjectId;
    // The place is stored, not a pointer. It still is that of this node, because read is raised
    // only in the next line.
    if (!m_dNodes.add(node.nObjectId, read).second) FailWith("Two nodes " + toText(node.nObjectId));
    co_await Pause(++read % c_nLoadTransformBreak == 0);
  }
  // CheckTree has nothing to walk in an empty list and would let it pass, without a root.
  if (nodes.empty()) FailWith("No nodes");
  CheckTree();
  // A skeleton without its root node is reported, but loading goes on. The root can be looked up
  // for the message because CheckTree has passed.
  if (m_prefabDatas->jointData && m_prefabDatas->nBoneRootId == -1)
    LDebug::Error("加载prefab" + nodes[size_t(m_dNodes.get(m_prefabDatas->nPrefabRootId))].sName + "出现数据错误");
}

// All nodes must hang on one root.
void PrefabLoader::CheckTree() const {
  const std::vector<GameObjectConstructor>& nodes = m_prefabDatas->vTansformsData;
  for (const GameObjectConstructor& start : nodes) {
    const GameObjectConstructor* node = &start;
    // Climbs from each node to its root. This needs all nodes to be read, as a parent may stand
    // behind its child in the file. Two nodes that name each other as parent never reach -1; the
    // walk gives up when above is 201.
    for (int32_t above = 0; node->nParentId != -1; ++above) {
      const int32_t* parent = m_dNodes.find(node->nParentId);
      if (!parent || above > kDeepest) FailWith("No place for the node " + start.sName);
      node = &nodes[size_t(*parent)];
    }
    // With roots 1 and 9 in this order, nPrefabRootId is 9, so the walk that starts at node 1 ends
    // here at once.
    if (node->nObjectId != m_prefabDatas->nPrefabRootId) FailWith("Two roots");
  }
}

// Inner resources

Steps PrefabLoader::LoadInnerResource(int32_t token) {
  if (token == FLAG_PREFAB_INNER_RESOURCE_MERGE_DATA_TOKEN) {
    // The data has its length in front and gets a stream of its own, so Read can't run on into the
    // next block.
    KerrowStream data = ReadInner();
    m_dMergeEffectData = std::make_shared<EffectCombineDataBeta>();
    m_dMergeEffectData->Read(data);
    co_return;
  }
  if (token != FLAG_PREFAB_INNER_RESOURCE_MESH_TOKEN) UnknownToken(token);
  for (int32_t left = m_stream->ReadCount(4); left > 0; --left) {
    // The place in this list is the number by which components name the mesh, so the order must
    // stay; a further mesh block goes on counting. The loaders are kept because they own the
    // meshes.
    m_vMeshLoaders.push_back(std::make_unique<MeshLoader>(m_sResourceName, m_stream, m_bParseAtOnce));
    co_await LoadWithin(*m_vMeshLoaders.back(), "Load Mesh fail");
  }
}

Mesh* PrefabLoader::GetMesh(int32_t meshId) const {
  // The mesh is made at the first request, and later requests for the same number get the same
  // one.
  if (meshId >= 0 && size_t(meshId) < m_vMeshLoaders.size()) return m_vMeshLoaders[size_t(meshId)]->GetResult();
  LDebug::Error("prefab" + m_sResourceName + "传入的meshid超出mesh总数" + toText(meshId));
  return nullptr;
}

// Components

Steps PrefabLoader::LoadComponent() {
  m_prefabDatas->bHasComponents = true;
  // There must be one block for each node, in any order, even if it holds no component. Three
  // nodes need three blocks; an unknown number or a repeated one fails, so none can be left out
  // unnoticed.
  std::vector<bool> done(m_prefabDatas->vTansformsData.size());
  for (size_t i = 0; i < done.size(); ++i) {
    m_nRecentObjectId = m_stream->ReadInt();
    const int32_t* node = m_dNodes.find(m_nRecentObjectId);
    if (!node || done[size_t(*node)]) FailWith("No node " + toText(m_nRecentObjectId) + " for components");
    done[size_t(*node)] = true;
    for (int32_t token; (token = ReadToken()) != FLAG_GAMEOBJECT_END_TOKEN;) {
      co_await LoadComponent(token);
      co_await Pause();
    }
  }
}

// Reads the component's number from the stream, so it must be called before the component's other
// fields are read. The returned reference stays good while the list grows, because the list holds
// pointers.
template <class T>
T& PrefabLoader::AddComponent(std::unique_ptr<T> component) {
  T& added = *component;
  added.nParentId = m_nRecentObjectId;
  added.nObjectId = m_stream->ReadInt();
  m_prefabDatas->vComponentsData.push_back(std::move(component));
  return added;
}

Steps PrefabLoader::LoadComponent(int32_t token) {
  switch (token) {
    case FLAG_GAMEOBJECT_RENDERER_TOKEN:
      co_await LoadRenderer();
      break;
    case FLAG_GAMEOBJECT_ANIMATION_TOKEN: {
      auto& animation = AddComponent(std::make_unique<AnimationConstructor>());
      animation.bPlayAutomatically = m_stream->ReadBool();
      animation.tCullingType = AnimationCulling(m_stream->ReadInt());
      co_await LoadAnimation(animation);
      break;
    }
    case FLAG_GAMEOBJECT_MERGE_EFFECT_TOKEN:
      // The merge data must have come with the inner resources. All merge components of the
      // template share it.
      if (!m_dMergeEffectData) Fail("合并数据px丢失");
      AddComponent(std::make_unique<MergeEffectConstructor>()).dMergeEffectData = m_dMergeEffectData;
      break;
    case FLAG_GAMEOBJECT_CUSTOM_SCRIPTS_TOKEN:
      co_await LoadCustomScripts();
      break;
    case FLAG_GAMEOBJECT_UI_POLYGON_COLLIDER_2D_TOKEN: {
      auto& collider = AddComponent(std::make_unique<ReflectionConstructor>());
      collider.tScriptType = GF::GetType("Varnel.CommonSystem.Proxy.UPhysics.PolygonCollider2DQuick", true);
      collider.Set("m_offset", m_stream->ReadVector2());
      ValueList points;
      // The file gives no count here: five points are read.
      for (int i = 0; i < 5; ++i) points.push_back(m_stream->ReadVector2());
      collider.Set("m_points", points);
      break;
    }
    case FLAG_GAMEOBJECT_UI_BOX_COLLIDER_2D_TOKEN: {
      auto& collider = AddComponent(std::make_unique<ReflectionConstructor>());
      collider.tScriptType = GF::GetType("Varnel.CommonSystem.Proxy.UPhysics.BoxCollider2DQuick", true);
      collider.Set("offset", m_stream->ReadVector2());
      collider.Set("size", m_stream->ReadVector2());
      break;
    }
    case FLAG_GAMEOBJECT_SPECIAL_CUSTOM_TOKEN:
      LoadSpecialScript();
      break;
    default: {
      // Tokens not handled above may belong to a script with a constructor of its own. If there is
      // none, the length of what follows is unknown and parsing ends.
      auto script = OutterScriptHelper::GetConstructor(token);
      if (!script) UnknownToken(token);
      LoadBlock(AddComponent(std::move(script)));
    }
  }
}

// Doesn't use AddComponent, because the number stands between two others and the kind, which comes
// after them, decides what to make.
Steps PrefabLoader::LoadRenderer() {
  m_stream->ReadInt();  // this one and the next but one mean nothing
  const int32_t id = m_stream->ReadInt();
  m_stream->ReadInt();
  // Version 1 had a flag, where true became 1, a skinned renderer. Later files have a number, with
  // 2 for sprites.
  const int32_t kind = m_version == 1 ? int32_t(m_stream->ReadBool()) : m_stream->ReadInt();
  std::unique_ptr<IRendererConstructor> made;
  SkinMeshRendererConstructor* skin = nullptr;
  if (kind == 1)
    made.reset(skin = new SkinMeshRendererConstructor);
  else if (kind == 2)
    made = std::make_unique<SpriteRendererConstructor>();
  else
    made = std::make_unique<MeshRendererConstructor>();
  // An unknown kind is reported and read on as a plain mesh renderer.
  if (kind < 0 || kind > 2) LDebug::Error("错误的Renderer类型" + toText(kind));
  IRendererConstructor& renderer = *made;
  renderer.nObjectId = id;
  renderer.nParentId = m_nRecentObjectId;
  // The list owns the renderer from here on; renderer and skin still point to it, as the object
  // itself doesn't move.
  m_prefabDatas->vComponentsData.push_back(std::move(made));

  bool meshTypeKnown = false;
  for (int32_t token; (token = ReadToken()) != FLAG_GAMEOBJECT_RENDERER_END_TOKEN;) switch (token) {
      case FLAG_MESHTYPE_TOKEN:
        // The exchange gives false the first time and true from then on, so just the first mesh
        // token is followed by a type.
        if (!LoadMesh(renderer, !std::exchange(meshTypeKnown, true))) FailWith("Load Mesh fail");
        break;
      case FLAG_GAMEOBJECT_MATERIAL_TOKEN:
        co_await LoadMaterial(renderer);
        break;
      case FLAG_GAMEOBJECT_BONE_TOKEN:
        if (!skin) {
          LDebug::Error("不是Skin Renderer 却有骨px骼数据");
          FailWith("Load Renderer Bones Data fail");
        }
        skin->iRootBoneIndex = m_stream->ReadInt();
        skin->vBoneIndex.resize(size_t(m_stream->ReadCount(4)));
        for (int32_t& bone : skin->vBoneIndex) bone = m_stream->ReadInt();
        break;
      case FLAG_GAMEOBJECT_SPRITE_TOKEN:
        LoadSprite();
        break;
      case FLAG_GAMEOBJECT_RENDERER_BOUND_TOKEN:  // another box that means nothing
      case FLAG_GAMEOBJECT_LOCAL_BOUND_TOKEN: {
        const Vec3 center = m_stream->ReadVector3();
        const Bounds bounds{center, m_stream->ReadVector3()};
        // Both boxes must be read to get past them, whatever the renderer, but just a skinned one
        // keeps its local box.
        if (skin && token == FLAG_GAMEOBJECT_LOCAL_BOUND_TOKEN) skin->LocalBound = bounds;
        break;
      }
      default:
        Fail("未知的RendererToken " + toText(token));
    }
}

// The first time it says which kind of mesh it is: one of the file, or a simple shape.
bool PrefabLoader::LoadMesh(IRendererConstructor& renderer, bool withType) {
  const int32_t type = withType ? m_stream->ReadInt() : int32_t(FLAG_NORMALMESH_TOKEN);
  switch (type) {
    case FLAG_NORMALMESH_TOKEN: {
      // A negative number becomes a huge one here, so the single comparison below also turns away
      // -1.
      const auto index = size_t(m_stream->ReadInt());
      if (index >= m_vMeshLoaders.size()) return false;
      renderer.mesh = m_vMeshLoaders[index]->GetResult();
      return true;
    }
    case FLAG_PRIMITIVE_CUBE_TOKEN:
    case FLAG_PRIMITIVE_SPHERE_TOKEN:
    case FLAG_PRIMITIVE_CYLINDER_TOKEN:
    case FLAG_PRIMITIVE_PLANE_TOKEN:
    case FLAG_PRIMITIVE_QUAD_TOKEN:
      // The shape is the distance of its token from FLAG_NORMALMESH_TOKEN, so these constants must
      // keep their spacing.
      renderer.mesh = PrimitiveFactory::GetPrimitive(type - FLAG_NORMALMESH_TOKEN);
      return true;
    default:
      LDebug::Error("unknow mesh type token " + toText(type) + " in resource (" + m_sResourceName + ")");
      return false;
  }
}

// Scripts

Steps PrefabLoader::LoadCustomScripts() {
  const int32_t count = m_stream->ReadCount(4);
  // Counts from 1, so that the pauses come after the 5th and the 10th script, not before the
  // first.
  for (int32_t i = 1; i <= count; ++i) {
    auto& script = AddComponent(std::make_unique<ReflectionConstructor>());
    LoadCustomScript(script);
    co_await Pause(i % c_nLoadCustomScriptBreak == 0);
  }
}

// In older files the fields end with a token, in newer ones their count is known.
void PrefabLoader::LoadCustomScript(ReflectionConstructor& script) {
  script.tScriptType = GF::GetType(m_stream->ReadString(), true);
  const auto load = [&](const std::string& name, int32_t token) {
    // Rectangles of the interface aren't read for scripts. They count as no value, which ends the
    // parse like any field that can't be read.
    const bool ofInterface = token == FLAG_GAMEOBJECT_CUSTOM_RECT_TOKEN;
    const Value value = ofInterface ? Value() : ReadScriptValue(*m_stream, token);
    if (value.isNone()) Fail("读取反射脚本px错误");
    script.Set(name, value);
  };
  if (m_version < 5) {
    // Here the token stands before the name, in newer files behind it.
    for (int32_t token; (token = ReadToken()) != FLAG_GAMEOBJECT_CUSTOM_END_TOKEN;) load(m_stream->ReadString(), token);
    return;
  }
  script.sScriptName = m_stream->ReadString();
  script.bEnable = m_stream->ReadBool();
  for (int32_t left = m_stream->ReadCount(6, KerrowStream::kIsNone); left > 0; --left) {
    // Read in a statement of its own, as C++ doesn't fix the order in which arguments are
    // evaluated.
    const std::string name = m_stream->ReadString();
    load(name, m_stream->ReadInt());
  }
}

void PrefabLoader::LoadSpecialScript() {
  auto made = OutterScriptHelper::GetSpecialConstructor(m_stream->ReadInt());
  if (!made) throw Failed("an unknown script");  // that was told
  // The order follows the file: the component's number, the older extra number, the reflected
  // fields, then the script's own block.
  auto& script = AddComponent(std::move(made));
  if (m_version <= 5) m_stream->ReadInt();  // another number for it
  LoadCustomScript(script.reflectData);
  LoadBlock(script);
}

void PrefabLoader::LoadBlock(IOutterConstructor& script) {
  // Init comes first, so that LoadData can already ask for meshes. The function holds this loader
  // and mustn't be called after its end.
  script.Init([this](int32_t meshId) { return GetMesh(meshId); });
  // Decides the wording of the messages, nothing else.
  const bool special = dynamic_cast<ISpecialScriptConstructor*>(&script);
  // The inner stream looks into the bytes of the file. The script gets a copy, which it may keep.
  if (!script.LoadData(KerrowStream(ReadInner().GetBuffer().copy())))
    Fail(special ? "读取自定px数据失败" : "读取自定义数据失败");
  // Comes after LoadData. A form that doesn't look for needs while reading skips the call.
  if (SetRelatResourceInTime() && !script.LoadRelativeResource(m_dResourcesNeeded))
    Fail(special ? "读取自定义数px据失败" : "读取自定义数据失败");
}

}  // namespace client
