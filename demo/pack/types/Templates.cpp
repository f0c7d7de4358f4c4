// Models and effects: object templates from a folder with NAME.tree.json and the pictures, materials and meshes (.obj)
// that it refers to. "@pictures:glow" is a picture of the content, which must be a resource for particles.
// In place of the tree there may be NAME.gltf or NAME.glb. Its materials are the .material.json files of their names,
// in its folder or in the content's "materials". The first clip of a prop plays by itself, for ever; those of a figure
// are resources of their own (Clips.cpp).
// A figure with a 2D skeleton is a tree, too; the material of its .skeleton.json must be a resource.
// Materials: a .material.json whose textures are called like resources.
#include <set>

#include "demo/pack/GltfFile.h"
#include "demo/pack/TemplateFile.h"
#include "demo/pack/types/Clips.h"
#include "demo/pack/types/Types.h"
#include "platform/assets/bundle.h"
#include "platform/assets/importer.h"
#include "platform/base/text.h"
#include "platform/gfx/anim/animation.h"
#include "platform/io/file.h"

namespace client {

namespace {

// The folder as a bundle, for as long as a file is written from it.
class SourceFolder {
 public:
  SourceFolder(PackJob& job, const std::string& folder) {
    NeedPackManagers();
    if (!folderExists(folder)) throw job.wrong("a model is a folder");
    job.use("assets/shaders/shaders.tsv");  // the file holds the numbers of shaders and their properties
    usePictures(job, folder);
    bundle_ = Bundle::openFolder(job.use(folder), job.row.m_OrgName);
  }
  ~SourceFolder() { bundle_->unload(true); }
  Bundle* operator->() const { return bundle_.get(); }
  Bundle& operator*() const { return *bundle_; }

 private:
  // Those of the content that the files name: "@pictures:glow".
  static void usePictures(PackJob& job, const std::string& folder) {
    const std::string mark = "@pictures:", pictures = job.content.find("pictures");
    std::set<std::string> names;
    for (const std::string& file : listFiles(folder, "*.json", true)) {
      const std::string text = readText(file);
      for (size_t at = text.find(mark); at != text.npos; at = text.find(mark, at + 1)) {
        const size_t name = at + mark.size();
        names.insert(toLower(text.substr(name, text.find('"', name) - name)));
      }
    }
    if (names.empty()) return;
    for (const std::string& file : listFiles(pictures, "*", true)) {
      const std::string name = toLower(file.substr(joinPath(pictures, "").size()));
      std::string_view stem = name;
      findImporter(name, &stem);
      if (names.contains(name) || names.contains(std::string(stem))) job.use(file);
    }
  }

  Ref<Bundle> bundle_;
};

// Finds the resources by which a file refers to other files.
NumberOf needsOf(PackJob& job) {
  return [&job](const Object& object) {
    if (!object.is<Texture>()) return job.need(eResType::eMaterial, object.name());
    return job.need(job.find(eResType::eUITex, object.name()) ? eResType::eUITex : eResType::eTex, object.name());
  };
}

// Of the models that lie there under other names.
std::string misnamed(const std::string& folder) {
  std::string fault;
  for (const std::string& file : listFiles(folder))
    if (const std::string name = toLower(file);
        name.ends_with(".glb") || name.ends_with(".gltf") || name.ends_with(".tree.json"))
      fault += "; " + fileName(file) + " isn't called like its row";
  return fault;
}

void withGltf(PackJob& job, const ResInfo& row, Bundle& own, const std::string& path,
              const std::function<void(SceneObject&)>& use) {
  const std::string shared = job.content.find("materials");
  std::optional<SourceFolder> materials;
  if (!shared.empty()) CheckBundle(*materials.emplace(job, shared), shared);
  Blaming(path, [&] {
    const std::shared_ptr<GltfFile> file = OpenGltf(path);
    SceneObject& root = *file->makeTree(row.m_OrgName, [&](const std::string& name) {
      Material* found = own.load<Material>(name);
      return found || !materials ? found : (*materials)->load<Material>(name);
    });
    // The whole suit in one mesh is shown only in place of its parts. With several pictures it isn't one.
    if (Transform* whole = root.transform().find("combine_render"))
      whole->childCount() > 0 ? destroyNow(&whole->object()) : whole->object().setActive(false);
    if (file->isFigure())
      root.add<Animation>();
    else
      file->animate(root);
    root.setActive(true);
    use(root);
  });
}

}  // namespace

Bytes PackMaterial(PackJob& job) {
  const SourceFolder folder(job, parentFolder(job.source));
  CheckBundle(*folder, parentFolder(job.source));
  const std::string file = fileName(job.source);
  std::string_view name = file;
  findImporter(file, &name);
  const auto* material = folder->load<Material>(std::string(name));
  if (!material) throw job.wrong("a material is a .material.json file");
  KerrowStream out;
  WriteMaterial(out, *material, needsOf(job));
  return out.PopBuffer();
}

void WithTemplateTree(PackJob& job, const ResInfo& row, const std::string& source,
                      const std::function<void(SceneObject& root)>& use) {
  const SourceFolder folder(job, source);
  CheckBundle(*folder, source);
  if (const std::string gltf = GltfOf(source, row.m_OrgName); !gltf.empty())
    return withGltf(job, row, *folder, gltf, use);
  auto* root = folder->load<SceneObject>(row.m_OrgName);
  if (!root)
    throw SourceError(source, 0, "there is no " + row.m_OrgName + ".tree.json, .gltf or .glb" + misnamed(source));
  use(*root);
}

Bytes PackTemplate(PackJob& job) {
  Bytes file;
  WithTemplateTree(job, job.row, job.source,
                   [&](SceneObject& root) { file = WriteTemplate(root, TemplateForm::Combined, needsOf(job)); });
  return file;
}

}  // namespace client
