/*
 * Joins the meshes of five parts into one, draws their textures into atlases and packs their
 * material vectors into arrays. A full merge reads all parts; a partial one copies the data of the
 * last merge and reads the changed parts over it. Both go through start, which joins the meshes on
 * a worker or at once, and then CombineControl makes or refreshes the object. m_parts is replaced
 * only once the meshes are joined, so a partial merge needs a full one that has finished. The bone
 * lists are replaced when a full merge starts and are used again when it ends.
 */
#include "objects/equipment/DisplayEquipmentMerge.h"

#include "components/PlayerEffectControl.h"
#include "core/LDebug.h"
#include "core/config/ShaderIds.h"
#include "core/workers/ThreadPoolSingleton.h"
#include "graphics/ShaderManager.h"
#include "platform/base/geometry.h"
#include "platform/base/number.h"
#include "platform/gfx/render/blit.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/registry/registry.h"

namespace client {
namespace {

constexpr int32_t kAtlasShader = 12025, kAtlasSide = 512;

// "_UVPos1" to "_UVPos3" of the atlas's shader, by UV mode.
const Vec4 kLayouts[2][3] = {
    {{0.390625f, 0.390625f, 0.390625f, 0.390625f}, {0.640625f, 0.296875f, 1, 0.43359375f}, {0.43359375f, 0, 0, 0}},
    {{0.511667f, 0.456667f, 0.511667f, 0.456667f}, {0.527778f, 0.263333f, 0.527778f, 0}, {1, 0.527778f, 0, 0}}};

Shader* shaderOf(int32_t id) { return ShaderManager::Inst()->GetShader(id); }
Shader* neededShader() { return shaderOf(ShaderManager::Inst()->GetShaderIdByName(CustomMatDataSet::s_strShaderName)); }

}  // namespace

// Reading the parts

CustomMatDataSet CustomMatDataSet::Of(const Material* material) {
  // Without a material the textures stay empty, and the atlas step puts its substitutes in their
  // place.
  CustomMatDataSet data;
  if (!material) return data;
  data.m_texMain = material->mainTexture();
  data.m_texTwo = material->getTexture("_Texture2");
  data.m_texThree = material->getTexture("_Texture3");
  // The shader that it fades with has no defaults for these.
  Material solid(*material);
  // The shader is swapped on a copy, so the part's own material keeps the one it has.
  if (Shader* needed = neededShader(); needed && CanMerge(*material)) solid.setShader(needed);
  for (size_t i = 0; i < data.vectors.size(); ++i) data.vectors[i] = solid.getVector(kVectors[i]);
  return data;
}

bool CustomMatDataSet::CanMerge(const Material& material) {
  const Shader* needed = neededShader();
  return material.shader().name() == s_strShaderName ||
         (needed && &material.shader() == ShaderManager::Inst()->GetTransparentShader(needed));
}

// Fills place n of the three arrays. The mesh is checked first, so on false that place keeps what
// it had.
bool DisplayEquipmentMerge::Parts::read(size_t n, const SceneObject* part) {
  const auto* renderer = part ? part->get<SkinnedMeshRenderer>() : nullptr;
  if (!renderer || !renderer->sharedMesh()) {
    LDebug::Warning("the mesh is null , gameObject.name = ", part ? part->name() : "");
    return false;
  }
  meshes[n] = {EquipMeshBufferManager::GetBuffer(*renderer->sharedMesh()), {}};
  // A missing bone still gets an entry, an empty name, so that the names keep the order of the
  // renderer's bones.
  for (const Ref<Transform>& bone : renderer->bones()) meshes[n].boneNames.push_back(bone ? bone->name() : "");
  materials[n] = CustomMatDataSet::Of(renderer->sharedMaterial());
  // Cleared first because a partial merge starts from old data: a new part without a glow would
  // otherwise keep that of the part it replaces.
  effects[n] = {};
  if (const auto* glow = part->get<PlayerEffectControl>())
    effects[n] = {{glow->Color1, glow->Color2, glow->Color3}, glow->nColorNumber, glow->fSpeed};
  return true;
}

// Looks at the material of the first part only. A list that is too short is refused without a
// message.
bool DisplayEquipmentMerge::CheckShader(const EquipParts& parts) {
  if (parts.size() < PART_COUNT) return false;
  const Renderer* renderer = parts[0] ? parts[0]->get<Renderer>() : nullptr;
  if (!renderer)
    LDebug::Error("合并物体的renderer为空");
  else if (!renderer->sharedMaterial())
    LDebug::Error("合并物体的Material为空");
  else if (!CustomMatDataSet::CanMerge(*renderer->sharedMaterial()))
    LDebug::Error("combine wrong shader + " + renderer->sharedMaterial()->shader().name() + " , require ",
                  CustomMatDataSet::s_strShaderName);
  else
    return true;
  return false;
}

void DisplayEquipmentMerge::MergeEquipments(const EquipParts& parts, std::vector<std::string> lisBoneName,
                                            std::vector<Ref<Transform>> lisBone, const OnCombineEquipDone& done,
                                            int32_t uvMode) {
  if (!CheckShader(parts)) return done(nullptr);
  Parts all;
  for (size_t n = 0; n < PART_COUNT; ++n)
    if (!all.read(n, parts[n].get())) return done(nullptr);
  // The members change only after all parts were read, so a refused merge leaves the earlier lists
  // in use.
  m_lisBoneName = std::move(lisBoneName);
  m_lisBone = std::move(lisBone);
  // Gives each name a bone entry, because MergerMesh uses places in the name list as indices here.
  // With 10 names and 8 bones, the last two entries are empty.
  m_lisBone.resize(m_lisBoneName.size());
  m_nUVMode = uvMode;
  start(std::move(all), done);
}

void DisplayEquipmentMerge::CombinePartialEquipments(const EquipChanges& changes, const OnCombineEquipDone& done) {
  if (!m_parts) return done(nullptr);
  // Works on a copy, so a change that can't be read leaves the last merge whole. A negative place
  // becomes a huge number in the cast below and is refused as well.
  Parts all = *m_parts;
  for (const auto& [n, part] : changes)
    if (size_t(n) >= PART_COUNT || !all.read(size_t(n), part.get())) return done(nullptr);
  start(std::move(all), done);
}

// Joining them. The worker has data of its own, so the merger may end meanwhile.

void DisplayEquipmentMerge::start(Parts parts, const OnCombineEquipDone& done) {
  // Shared by the work and its finish, so it lives until both are done with it. The bone names are
  // copied in, since the worker must not read the merger's members.
  struct Job {
    Parts parts;
    std::vector<std::string> skeleton;
    std::optional<MergedEquipMesh> mesh;
  };
  const auto job = std::make_shared<Job>(Job{std::move(parts), m_lisBoneName, {}});
  const auto work = [job] {
    // An exception must not leave the worker. It leaves the mesh empty, which finish reports as no
    // object.
    try {
      job->mesh = MergedEquipMesh::Of(job->parts.meshes, job->skeleton);
    } catch (const std::exception& e) {
      LDebug::Error(e.what());
    }
  };
  // Holds the merger only weakly: if it has ended by then, `done` isn't called at all.
  const auto finish = [job, done, merger = weak_from_this()](int32_t) {
    if (const auto self = merger.lock())
      done(job->mesh ? self->CombineControl(std::move(job->parts), std::move(*job->mesh)) : nullptr);
  };
  ThreadPoolSingleton* pool = s_bUseParallel ? ThreadPoolSingleton::Inst() : nullptr;
  // When there is no pool, or it doesn't take the item, both steps run here in the same order.
  if (pool && pool->QueueWorkItem(work, finish, eWorkerThreadType::eWorkerLogic, "equipment")) return;
  work();
  finish(0);
}

// Making the object. It stays through changes, and with it its colour, outline and flash.

SceneObject* DisplayEquipmentMerge::CombineControl(Parts parts, MergedEquipMesh mesh) {
  // Shaders and mesh are checked before anything is stored, so a failure keeps the previous object
  // and its parts.
  Shader* shader = shaderOf(ShaderIds::SHADER_MERGE_PLAYER);
  if (!shader || !shaderOf(kAtlasShader)) {
    LDebug::Warning("Merge Shader Missing");
    return nullptr;
  }
  if (mesh.vertices.empty()) {
    LDebug::Error("m_nVerticesStart is error ", 0);
    return nullptr;
  }
  // Must come before MergerMaterial, which reads textures and vectors from m_parts.
  m_parts = std::move(parts);
  if (!m_newObject) {
    m_newObject = SceneObject::make(kObjectName);
    Material& material = m_newObject->add<SkinnedMeshRenderer>().setMaterial(Material(shader));
    material.setName("combinedMat");
    material.values.setFloatArray(propertyId("_FlashCol"), std::array<float, PART_COUNT>{});
    // Added with the object because MergerMaterial ends in ResetMaterial, which fetches this
    // component before init is called below.
    m_newObject->add<PlayerColorScript>();
  }
  auto& renderer = *m_newObject->get<SkinnedMeshRenderer>();
  MergerMesh(renderer, std::move(mesh));
  MergerMaterial(*renderer.material());
  m_newObject->get<PlayerColorScript>()->init(m_parts->effects, renderer.material());
  return m_newObject.get();
}

// Each merge makes a new mesh and destroys the last one, which would otherwise pile up with every
// change of equipment.
void DisplayEquipmentMerge::MergerMesh(SkinnedMeshRenderer& renderer, MergedEquipMesh merged) {
  destroy(m_lastMergeMesh);
  Mesh& mesh = *create<Mesh>();
  m_lastMergeMesh = &mesh;
  mesh.setName("newMesh");
  mesh.setPositions(std::move(merged.vertices));
  mesh.setTriangles(merged.triangles);
  mesh.setNormals(std::move(merged.normals));
  mesh.setUVs(0, std::move(merged.uv));
  mesh.setUVs(1, std::move(merged.uv2));
  mesh.setUVs(2, std::move(merged.uv3));
  mesh.setBindPoses(std::move(merged.binePoses));
  mesh.setBoneWeights(std::move(merged.boneWeight));

  std::vector<Ref<Transform>> bones;
  // The merged mesh lists its bones as places in the skeleton's names, and m_lisBone has the same
  // order. The first one becomes the root.
  for (const size_t place : merged.bones) bones.push_back(m_lisBone[place]);
  renderer.rootBone = bones.empty() ? nullptr : bones.front();
  // As the root bone sees it, with room for any pose.
  const Bounds rest = transformed(bones.empty() ? Mat4(1) : mesh.bindPoses().front(), mesh.bounds());
  // The box becomes a cube whose half side is the length of its extents: (1, 2, 2) gives 3 on each
  // axis, which holds the box however it is turned about its centre.
  renderer.setLocalBounds({rest.center, Vec3(glm::length(rest.extents))});
  renderer.setBones(std::move(bones));
  renderer.setSharedMesh(&mesh);
}

void DisplayEquipmentMerge::MergerMaterial(Material& material) {
  Material& drawer = *create<Material>(shaderOf(kAtlasShader));
  // Any UV mode other than 0 takes the second layout.
  for (int i = 0; i < 3; ++i) drawer.setVector("_UVPos" + toText(i + 1), kLayouts[m_nUVMode != 0][i]);
  // The third texture marks where light flows: a part without one has none.
  Texture2D* black = Texture2D::fromPicture({1, 1, Bytes{0, 0, 0, 255}});
  drawAtlas(m_mainTex, drawer, &CustomMatDataSet::m_texMain, &Texture2D::white());
  drawAtlas(m_texThree, drawer, &CustomMatDataSet::m_texThree, black);
  m_texThree->setWrapMode(TextureWrap::Repeat);
  // Only after the drawing may these two go, as the atlas passes above still use them.
  destroy(black);
  destroy(&drawer);

  material.setMainTexture(m_mainTex.get());
  // Taken from the body alone and not drawn into an atlas, so the other parts' second textures
  // have no effect.
  material.setTexture("_Texture2", m_parts->materials.front().m_texTwo.get());
  material.setTexture("_Texture3", m_texThree.get());
  ResetMaterial();
}

// The atlases are its own: the texture manager takes its temporary ones back each frame.
void DisplayEquipmentMerge::drawAtlas(Ref<RenderTexture>& atlas, Material& drawer,
                                      Ref<Texture> CustomMatDataSet::* which, Texture* absent) {
  // Made once and drawn over by later merges, so the material can keep the same texture.
  if (!atlas) atlas = create<RenderTexture>(kAtlasSide, kAtlasSide);
  for (size_t n = 0; n < PART_COUNT; ++n) {
    const Ref<Texture>& texture = m_parts->materials[n].*which;
    // All five slots are set in each pass, since both atlases share the drawer: a slot left out
    // would still hold a main texture when the third ones are drawn.
    drawer.setTexture("_Texture" + toText(n + 1), texture ? texture.get() : absent);
  }
  blit(atlas.get(), atlas.get(), &drawer);
}

void DisplayEquipmentMerge::ResetMaterial() {
  if (!m_newObject) return LDebug::Warning("找不到合px并物体");
  Material* material = m_newObject->get<Renderer>()->material();
  if (!material) return;
  for (size_t i = 0; i < std::size(CustomMatDataSet::kVectors); ++i) {
    // One array for each vector name, with part n at index n. The first element of "_Tiling", say,
    // is the body's.
    std::array<Vec4, PART_COUNT> byPart;
    for (size_t n = 0; n < PART_COUNT; ++n) byPart[n] = m_parts->materials[n].vectors[i];
    material->values.setVectorArray(propertyId(CustomMatDataSet::kVectors[i]), byPart);
  }
  m_newObject->get<PlayerColorScript>()->ResetMaterial(material);
}

// The mesh and both atlases were made with create and are destroyed by hand here, so the merged
// object can't be drawn after this.
DisplayEquipmentMerge::~DisplayEquipmentMerge() {
  destroy(m_lastMergeMesh);
  destroy(m_mainTex);
  destroy(m_texThree);
}

}  // namespace client
