/*
 * Packs each scene folder into a zip archive of its own and opens the result once to test it. A
 * SceneBundle starts from the link to the folder's own asset: take() brings in the files behind a
 * link, resolve() rewrites the links inside them, and the two call each other until nothing new
 * turns up. On the way a node that names a model becomes that model's tree, and a clip that names
 * an animation gets its curves. `files_` gathers the results in the order they are met, and
 * `taken_` keeps an asset from coming in twice.
 */
#include "demo/pack/LoginScenes.h"

#include <algorithm>
#include <set>

#include "demo/pack/GltfFile.h"
#include "demo/pack/types/Clips.h"
#include "demo/pack/types/Types.h"
#include "platform/assets/bundle.h"
#include "platform/assets/mesh_file.h"
#include "platform/assets/scenes.h"
#include "platform/base/image.h"
#include "platform/base/number.h"
#include "platform/base/pack.h"
#include "platform/base/text.h"
#include "platform/gfx/anim/clip.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/gfx/texture/texture.h"
#include "platform/io/file.h"
#include "platform/object/transform.h"
#include "platform/registry/json_map.h"

namespace client {

namespace {

// Works on a copy and writes it back only when it holds something, so that a node without
// components or children doesn't gain an empty list.
void append(Json& to, const char* list, const Json& more) {
  Json all = to[list];
  for (const Json& item : more.items()) all.add(item);
  if (all.size()) to.set(list, std::move(all));
}

// False when there is no node of this name.
bool hang(Json& tree, const std::string& name, const Json& child) {
  if (tree["name"].text() == name) return append(tree, "children", Json::Array{child}), true;
  Json* const children = tree.find("children");
  for (size_t i = 0; children && i < children->size(); ++i)
    if (hang(*children->find(i), name, child)) return true;
  return false;
}

class SceneBundle {
 public:
  SceneBundle(const Sources& content, PackYield& yield, const std::string& name)
      : content_(content), yield_(yield), name_(name), own_(joinPath(kSceneFolder, name)) {}

  Bytes pack() {
    Blaming(content_.find(own_), [&] { take("@" + name_, own_); });
    ZipWriter zip;
    for (const auto& [name, file] : files_) zip.add(name, file);
    Bytes archive = zip.finish();
    check(archive);
    return archive;
  }

 private:
  // Where a JSON text comes from: its folder, and what is added to its ids so that they stay its own.
  struct Origin {
    std::string folder;
    int64_t firstId = 0;
  };

  // --- Files

  std::string inBundle(const std::string& folder, const std::string& name) const {
    // For the scene "terrace" its own "sky.png" stays "sky.png", while "paving.png" of the folder
    // "grounds" becomes "grounds/paving.png", so equal names from two folders don't collide.
    return folder == own_ ? name : joinPath(folder, name);
  }
  std::string use(const std::string& source) {
    yield_.used[source] = SumOf(source);
    return source;
  }
  Json read(const std::string& source) {
    return Blaming(source, [&] { return parseJson(readText(use(source))); });
  }
  // Those that an asset of this name may be made of.
  std::vector<std::string> filesCalled(const std::string& folder, const std::string& name) const {
    std::vector<std::string> found;
    for (const std::string& file : content_.list(folder))
      if (std::string_view stem; findImporter(file, &stem) && stem == joinPath(folder, name)) found.push_back(file);
    return found;
  }
  // "@grounds:paving" gives {"grounds", "paving"}; "@sky", met in a file of "grounds", gives
  // {"grounds", "sky"}. The first character is dropped unseen.
  static std::pair<std::string, std::string> folderAndName(const std::string& link, const std::string& folder) {
    const size_t colon = link.find(':');
    if (colon == link.npos) return {folder, link.substr(1)};
    return {link.substr(1, colon - 1), link.substr(colon + 1)};
  }

  // Brings what the link names into the bundle, and gives the link that finds it there.
  std::string take(const std::string& link, const std::string& from) {
    const auto [folder, name] = folderAndName(link, from);
    const std::string asset = inBundle(folder, name);
    const std::vector<std::string> files = filesCalled(folder, name);
    // A file of the content goes first: the link means a shader of the client only when no file
    // has the name.
    if (files.empty() && Shader::find(link.substr(1))) return link;  // the client has it
    // The name goes in before the file is read, so two files that refer to each other end here:
    // the second visit just returns the link.
    if (!taken_.insert(asset).second) return "@" + asset;
    if (files.empty())
      add(asset + ".asset.json", Json().set("type", "AnimationClip").set("fields", animation(folder, name)));
    for (const std::string& file : files) {
      const std::string source = content_.find(file);
      // An index, since resolve() below may come back to take() and make `files_` grow, which
      // would leave a reference dangling. The raw bytes hold the place until the rewritten JSON
      // replaces them.
      const size_t place = files_.size();  // before what it refers to
      files_.emplace_back(inBundle(folder, fileName(file)), readFile(use(source)));
      if (!file.ends_with(".json")) continue;
      const std::string text = Blaming(source, [&] { return writeJson(resolve(read(source), {folder})); });
      files_[place].second = ByteView(text).copy();
    }
    return "@" + asset;
  }
  void add(const std::string& name, const Json& file) { files_.emplace_back(name, ByteView(writeJson(file)).copy()); }

  // --- What they hold

  Json resolve(const Json& json, const Origin& origin) {
    if (const std::string text = json.text(); text.starts_with('@')) {
      return take(text, origin.folder);
    } else if (text.starts_with('#')) {
      // In a model whose ids are raised by 200000, "#12" becomes "#200012", in step with the "id"
      // members below. Text that isn't a whole number after the sign stays as it is.
      const std::optional<int32_t> id = parseInt32(text.substr(1));
      return id ? "#" + toText(*id + origin.firstId) : text;
    }
    Json out = json;
    for (size_t i = 0; json.isArray() && i < json.size(); ++i) *out.find(i) = resolve(json[i], origin);
    // "use" is left alone: its curves are merged into this clip, whereas take() would pack that
    // animation as an asset of its own.
    for (const auto& [member, value] : json.members())
      if (member != "use")
        out.set(member, member == "id" && value.isNumber() ? value.whole() + origin.firstId : resolve(value, origin));
    // Both come last, when the node's members are already resolved against the folder they stand
    // in. withModel() resolves the model's tree against the model's own folder, so no id is raised
    // twice.
    if (json["use"].isText()) return withAnimation(std::move(out), origin);
    return json["model"].isText() ? withModel(out) : out;
  }

  std::string gltfOf(const std::string& folder) {
    const std::string source = content_.find(folder), file = source.empty() ? "" : GltfOf(source, fileName(folder));
    return file.empty() ? file : use(file);
  }

  // The fields of a clip.
  Json animation(const std::string& folder, const std::string& name) {
    const std::string source = gltfOf(folder);
    if (source.empty()) throw BadData("there is no \"" + name + "\" in " + folder);
    GltfFile file(source);
    // The clip ends with `file`, so its curves leave here as JSON. Nothing else of the clip is
    // kept.
    return Json().set("curves", toJson(*file.makeClip(name))["curves"]);
  }

  Json withAnimation(Json asset, const Origin& origin) {
    const auto [folder, name] = folderAndName(asset["use"].text(), origin.folder);
    Json fields = animation(folder, name);
    for (const auto& [member, value] : asset["fields"].members())
      member == "curves" ? append(fields, "curves", value) : void(fields.set(member, value));
    // The end is the latest key of the animation's curves and the asset's own together: with last
    // keys at 1.2 and 2.0, OnAniEnd comes at 2.0. Without keys it stays 0.
    double end = 0;
    for (const Json& bound : fields["curves"].items())
      for (const Json& key : bound["curve"]["keys"].items()) end = std::max(end, key[0].number());
    append(fields, "events",
           Json::Array{Json().set("method", "OnAniStart"), Json().set("time", end).set("method", "OnAniEnd")});
    return Json().set("type", "AnimationClip").set("fields", std::move(fields));
  }

  Json withModel(const Json& node) {
    // The first model of a bundle has its ids raised by 100000, the second by 200000. They stay
    // apart as long as the scene's ids and those within each model are below 100000.
    constexpr int64_t idsOfAModel = 100000;
    const std::string name = node["model"].text(), folder = "models/" + name, gltf = gltfOf(folder);
    const std::string own = content_.find(joinPath(folder, name + ".tree.json"));
    if (gltf.empty() && own.empty()) throw BadData("there is no model \"" + name + "\"");
    const bool isMoved = std::ranges::any_of(node["components"].items(), [](const Json& component) {
      return component["type"].text() == "Animation" || component["type"].text() == "Animator";
    });
    Json tree = resolve(gltf.empty() ? read(own) : treeOf(gltf, folder, isMoved), {folder, ++models_ * idsOfAModel});
    // What the node says replaces what the model says, its name too. This has to precede the
    // hanging of children, as a child without "on" looks for the name that the root has now.
    for (const auto& [member, value] : node.members())
      if (member != "model" && member != "components" && member != "children") tree.set(member, value);
    append(tree, "components", node["components"]);
    for (Json child : node["children"].items()) {
      const std::string on = child["on"].text(tree["name"].text());
      child.remove("on");
      if (!hang(tree, on, child)) throw BadData("the model " + name + " has no \"" + on + "\"");
    }
    return tree;
  }

  // Its materials are files of their names; the scene's own come first, so that it can light its models its way. Those
  // without a file look as they do elsewhere.
  Json treeOf(const std::string& gltf, const std::string& folder, bool isMoved) {
    GltfFile file(gltf);
    file.keepSuit();
    const auto fileOf = [&](const std::string& material) {
      for (const std::string& place : {own_, folder, std::string("materials")}) {
        if (!content_.find(joinPath(place, material + ".material.json")).empty()) return place + ":" + material;
        use(joinPath(content_.find(place), material + ".material.json"));  // it may be written later
      }
      return std::string();
    };
    std::vector<Ref<Material>> standIns;
    SceneObject& root = *file.makeTree(fileName(folder), [&](const std::string& name) -> Material* {
      if (fileOf(name).empty()) return nullptr;
      standIns.emplace_back(create<Material>(Shader::find("varnel/surface/diffuse")))->setName(name);
      return standIns.back().get();
    });
    if (Transform* wholeSuit = root.transform().find("combine_render")) destroyNow(wholeSuit->owner());
    // Has to come before writeTree(), so that the clips are part of the tree. Their links, such as
    // "models/flag:wave", lead take() to animation() when the tree is resolved.
    if (!file.isFigure() && !isMoved) file.animate(root);
    // Only the file's own look shows the colours that its meshes are painted with.
    for (Renderer* renderer : root.getAllInChildren<Renderer>(true)) {
      auto* skin = as<SkinnedMeshRenderer>(renderer);
      Mesh* mesh = skin ? skin->sharedMesh() : renderer->object().get<MeshFilter>()->sharedMesh();
      if (std::ranges::count(standIns, renderer->sharedMaterial(), &Ref<Material>::get)) mesh->setColors32({});
    }

    std::map<int32_t, std::string> made;  // meshes and materials, by their instance ids
    TreeLinks links;
    links.nameOf = [&](const Object& asset) {
      if (asset.is<AnimationClip>()) return folder + ":" + asset.name();
      const auto* material = asset.is<Material>() ? static_cast<const Material*>(&asset) : nullptr;
      if (const std::string known = material ? fileOf(asset.name()) : ""; !known.empty()) return known;
      // Meshes and materials share one count: part0, part1 and so on. An asset that several nodes
      // use keeps the name it got first.
      const std::string& name = made.emplace(asset.instanceId(), "part" + toText(made.size())).first->second;
      const std::string path = joinPath(folder, name);
      // The mark does two things: a second node with this model doesn't write the part again, and
      // take(), when it meets the link, returns it instead of looking for an animation of this
      // name.
      if (!taken_.insert(path).second) return name;
      if (material)
        addLook(path, *material);
      else
        files_.emplace_back(path + ".mesh", MeshFile::write(static_cast<const Mesh&>(asset)));
      return name;
    };
    Json tree = writeTree(root, links);
    // makeTree() hands out its objects switched off; the model in the scene is to be seen.
    tree.remove("active");
    for (const Ref<Material>& material : standIns) destroyNow(material);
    return tree;
  }

  void addLook(const std::string& path, const Material& material) {
    Json look = Json().set("shader", material.shader().name());
    if (const auto* picture = as<Texture2D>(material.mainTexture())) {
      const std::vector<Color32> pixels = picture->getPixels32();
      const char* kind = picture->wrapMode() == TextureWrap::Clamp ? ".clamped.png" : ".tiled.png";
      files_.emplace_back(path + "_picture" + kind, encodePng({picture->width(), picture->height(),
                                                               ByteView(pixels.data(), pixels.size() * 4).copy()}));
      // add() writes this look without resolve(), so the link must already have the form it has in
      // the bundle: the full path, without a colon.
      look.set("textures", Json().set("_MainTex", "@" + path + "_picture"));
    }
    add(path + ".material.json", look);
  }

  // --- Checking

  void check(const Bytes& archive) const {
    const std::string source = content_.find(own_);
    const Ref<Bundle> bundle = Bundle::open(archive, name_);
    if (!bundle) throw SourceError(source, 0, "the bundle can't be opened");
    // Unloads on every way out, also when a check throws. As it is declared after `bundle`, it
    // runs before that reference is given up.
    const struct Closer {
      Bundle& bundle;
      ~Closer() { bundle.unload(true); }
    } closer{*bundle};
    CheckBundle(*bundle, source);
    const auto* scene = bundle->load<SceneAsset>(name_);
    if (!scene) return;
    Blaming(joinPath(source, name_ + ".scene.json"), [&] {
      // Settings and trees are built as a trial and dropped again; what throws on the way is
      // reported against the scene's file.
      if (RenderSettings settings; scene->content.has("settings"))
        bundle->readFields(classOf<RenderSettings>(), &settings, scene->content["settings"]);
      for (SceneObject* root : readTrees(scene->content["roots"], bundle->links())) destroyNow(root);
    });
  }

  const Sources& content_;
  PackYield& yield_;
  const std::string name_, own_;
  std::vector<std::pair<std::string, Bytes>> files_;
  std::set<std::string> taken_;
  int64_t models_ = 0;
};

}  // namespace

std::map<std::string, Bytes> PackLoginScenes(const Sources& content, PackYield& yield) {
  std::map<std::string, Bytes> bundles;
  for (const std::string& file : content.list(kSceneFolder)) {
    // Just one depth fits, as in "installation/scenes/terrace/sky.png": a file beside the scene
    // folders is refused, and so is one in a folder within a scene.
    if (parentFolder(parentFolder(file)) != kSceneFolder)
      throw SourceError(content.find(file), 0, "a scene is a folder of files");
    const std::string name = fileName(parentFolder(file));
    // A folder comes up once for each of its files; the first of them packs it whole.
    if (bundles.contains(name + ".assetbundle")) continue;
    NeedPackManagers();
    bundles[name + ".assetbundle"] = SceneBundle(content, yield, name).pack();
  }
  return bundles;
}

}  // namespace client
