/*
 * Turns the files of a bundle into engine objects in two steps. findImporter() picks an entry of
 * one shared table by the file's extension; its decode step turns the bytes into a value inside a
 * std::any, and its make step builds the object from that value. Both steps of an entry must agree
 * on the type in the std::any, or the cast throws. Materials, skeletons, trees and assets reach
 * other assets through the bundle that is handed to the make step.
 */
#include "platform/assets/importer.h"

#include <map>

#include "platform/assets/bundle.h"
#include "platform/assets/mesh_file.h"
#include "platform/assets/obj_file.h"
#include "platform/assets/scenes.h"
#include "platform/base/image.h"
#include "platform/base/json.h"
#include "platform/base/text.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/gfx/skeleton2d/skeleton.h"
#include "platform/gfx/text/font.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"
#include "platform/registry/tree.h"

namespace platform {

namespace {

// Fonts and texts have nothing to decode ahead, so their bytes go on unchanged to the make step.
std::any keep(Bytes file) { return file; }
std::any json(Bytes file) { return parseJson(decodeText(file)); }

// Casts to a reference, so that the pixels can be moved out of the std::any and not copied.
Object* makeTexture(std::any decoded, const std::string& name, Bundle&) {
  return Texture2D::fromPicture(std::move(std::any_cast<Picture&>(decoded)), name);
}

// What is seen from afar and at a slant: it has mipmaps.
template <TextureWrap wrap>
Object* makeSurface(std::any decoded, const std::string& name, Bundle&) {
  // The last argument asks for mipmaps. Trilinear filtering blends between their levels, so no
  // edge shows where one gives way to the next.
  Texture2D* texture = Texture2D::fromPicture(std::move(std::any_cast<Picture&>(decoded)), name, true);
  texture->setWrapMode(wrap);
  texture->setFilterMode(FilterMode::Trilinear);
  return texture;
}

Object* makeFont(std::any decoded, const std::string& name, Bundle&) {
  Font* font = Font::fromBytes(std::move(std::any_cast<Bytes&>(decoded)), name);
  if (!font) throw BadData("no usable font");
  return font;
}

// File is ObjFile or MeshFile. Their toMesh() can be called only on a value that is given up,
// hence the move.
template <class File>
Object* makeMesh(std::any decoded, const std::string& name, Bundle&) {
  return std::move(std::any_cast<File&>(decoded)).toMesh(name);
}

Object* makeText(std::any decoded, const std::string& name, Bundle&) {
  auto* text = create<TextAsset>();
  text->setName(name);
  text->bytes = std::move(std::any_cast<Bytes&>(decoded));
  return text;
}

// A name written in the tree wins; only an unnamed root is called like the file. A null root is
// passed on as it is.
Object* makeTree(std::any decoded, const std::string& name, Bundle& from) {
  SceneObject* root = readTree(std::any_cast<Json&>(decoded), from.links());
  if (root && root->name().empty()) root->setName(name);
  return root;
}

// Unlike a tree, a scene isn't built here: the asset keeps the parsed JSON together with the
// bundle it came from.
Object* makeScene(std::any decoded, const std::string& name, Bundle& from) {
  auto* scene = create<SceneAsset>();
  scene->setName(name);
  scene->content = std::move(std::any_cast<Json&>(decoded));
  scene->from = &from;
  return scene;
}

// {"shader": "Unlit/Transparent Colored", "queue": 3000, "keywords": ["SOFT"], "textures": {"_MainTex": "@atlas"},
//  "colors": {"_Color": [1, 1, 1, 1]}, "vectors": {"_MainTex_ST": [1, 1, 0, 0]}, "floats": {"_Cutoff": 0.5}}
Object* makeMaterial(std::any decoded, const std::string& name, Bundle& from) {
  const Json& j = std::any_cast<Json&>(decoded);
  // Looked up before the material is made, so a missing shader leaves nothing to clean up.
  Shader* shader = Shader::find(j["shader"].text());
  if (!shader) throw BadData("there is no shader \"" + j["shader"].text() + "\"");
  const auto four = [](const std::string& property, const Json& parts) {
    if (!parts.isArray() || parts.size() != 4) throw BadData(property + ": expected 4 numbers");
    return Vec4(parts[0].number(), parts[1].number(), parts[2].number(), parts[3].number());
  };
  auto* material = create<Material>(shader);
  // A wrong value or a missing texture throws from within; the material is then destroyed before
  // the error goes on, so no half-set one stays behind.
  try {
    material->setName(name);
    if (j.has("queue")) material->setRenderQueue(int(j["queue"].whole()));
    for (const Json& keyword : j["keywords"].items()) material->enableKeyword(keyword.text());
    for (const auto& [property, value] : j["floats"].members()) material->setFloat(property, float(value.number()));
    for (const auto& [property, value] : j["vectors"].members()) material->setVector(property, four(property, value));
    for (const auto& [property, value] : j["colors"].members()) {
      const Vec4 v = four(property, value);
      material->setColor(property, {v.x, v.y, v.z, v.w});
    }
    for (const auto& [property, value] : j["textures"].members()) {
      const std::string link = value.text();
      // "@atlas" is looked up as "atlas" in this bundle, "@common:atlas" as "common:atlas" in
      // another. A link without the sign counts as missing.
      auto* texture = as<Texture>(link.starts_with('@') ? from.find(link.substr(1), classOf<Texture>()) : nullptr);
      if (!texture) throw BadData(property + ": there is no texture \"" + link + "\"");
      material->setTexture(property, texture);
    }
  } catch (...) {
    destroyNow(material);
    throw;
  }
  return material;
}

Object* makeSkeleton(std::any decoded, const std::string& name, Bundle& from) {
  Json& j = std::any_cast<Json&>(decoded);
  const std::string link = j["material"].text();
  auto* material = as<Material>(link.starts_with('@') ? from.find(link.substr(1), classOf<Material>()) : nullptr);
  if (!material) throw BadData("there is no material \"" + link + "\"");
  // Rig::read() takes skeleton and atlas as two texts. The atlas must be written out before it is
  // removed, and removed before the rest is written. The other members, such as "material" and
  // "scale", stay in the skeleton's text.
  const std::string atlas = writeJson(j["atlas"]);
  j.remove("atlas");
  const std::string text = writeJson(j);
  // The result is dropped: the call is here to throw for a damaged rig before any SkeletonData
  // exists.
  Rig::read(text, atlas);  // its faults are this file's
  auto* data = create<SkeletonData>();
  data->setName(name);
  data->text = text;
  data->atlas = atlas;
  data->material = material;
  data->scale = float(j["scale"].number(data->scale));
  data->defaultMix = float(j["mix"].number());
  return data;
}

// {"type": "Timeline", "fields": {"clips": [{"asset": "@bar", "start": 0.5, "duration": 2}]}}: any registered asset
// class.
Object* makeAsset(std::any decoded, const std::string& name, Bundle& from) {
  const Json& j = std::any_cast<Json&>(decoded);
  const ClassInfo* type = findClass(j["type"].text());
  // Components and scene objects are refused even when registered, with the same error as an
  // unknown name.
  if (!type || type->isA(classOf<Component>()) || type->isA(classOf<SceneObject>()))
    throw BadData("there is no asset class \"" + j["type"].text() + "\"");
  Object* asset = type->make();
  if (!asset) throw BadData(type->name() + " cannot be made");
  // Fields that don't fit throw, and the new asset must not outlive that.
  try {
    asset->setName(name);
    if (j.has("fields")) from.readFields(*type, asset, j["fields"]);
  } catch (...) {
    destroyNow(asset);
    throw;
  }
  return asset;
}

// The table is built on the first call, so it is there however early an importer is added. It is
// never deleted, so it also outlasts the destruction of statics at exit.
std::map<std::string, Importer, std::less<>>& importers() {
  static auto* all = [] {
    auto* m = new std::map<std::string, Importer, std::less<>>;
    // One entry serves three extensions. The tiled and clamped pictures reuse its decode step and
    // differ only in how the texture is made.
    const Importer picture{&classOf<Texture2D>(), [](Bytes file) { return std::any(decodePicture(file)); },
                           makeTexture};
    for (const char* extension : {".png", ".jpg", ".jpeg"}) (*m)[extension] = picture;
    (*m)[".tiled.png"] = {picture.makes, picture.decode, makeSurface<TextureWrap::Repeat>};
    (*m)[".clamped.png"] = {picture.makes, picture.decode, makeSurface<TextureWrap::Clamp>};
    for (const char* extension : {".ttf", ".otf", ".ttc"}) (*m)[extension] = {&classOf<Font>(), keep, makeFont};
    for (const char* extension : {".txt", ".bytes", ".lua"}) (*m)[extension] = {&classOf<TextAsset>(), keep, makeText};
    (*m)[".obj"] = {&classOf<Mesh>(), [](Bytes file) { return std::any(ObjFile::read(decodeText(file))); },
                    makeMesh<ObjFile>};
    (*m)[".mesh"] = {&classOf<Mesh>(), [](Bytes file) { return std::any(MeshFile::read(file)); }, makeMesh<MeshFile>};
    (*m)[".tree.json"] = {&classOf<SceneObject>(), json, makeTree};
    (*m)[".scene.json"] = {&classOf<SceneAsset>(), json, makeScene};
    (*m)[".asset.json"] = {&classOf<Object>(), json, makeAsset};
    (*m)[".skeleton.json"] = {&classOf<SkeletonData>(), json, makeSkeleton};
    (*m)[".material.json"] = {&classOf<Material>(), json, makeMaterial};
    return m;
  }();
  return *all;
}

}  // namespace

// The extension must be in small letters, since findImporter() lowers the file's before comparing.
// One that is already known is replaced.
void addImporter(const std::string& extension, Importer importer) { importers()[extension] = std::move(importer); }

// The longer extension is tried first: "wall.tiled.png" matches ".tiled.png" and leaves the stem
// "wall". "panel.v2.png" finds nothing for ".v2.png", then matches ".png" with the stem
// "panel.v2". Without a match `stem` stays untouched.
const Importer* findImporter(std::string_view fileName, std::string_view* stem) {
  const auto& all = importers();
  // Two points at most: ".tree.json".
  const size_t last = fileName.rfind('.');
  if (last == fileName.npos) return nullptr;
  // For a name like ".png" the point is at 0, and last - 1 would wrap round to a search of the
  // whole name.
  const size_t before = last ? fileName.rfind('.', last - 1) : fileName.npos;
  for (const size_t point : {before, last}) {
    if (point == fileName.npos) continue;
    const auto found = all.find(toLower(fileName.substr(point)));
    if (found == all.end()) continue;
    if (stem) *stem = fileName.substr(0, point);
    // Entries of a std::map stay in place when others are added, so the pointer remains valid.
    return &found->second;
  }
  return nullptr;
}

// Decodes anew on each call; `bytes` stays just as it was in the file.
std::string TextAsset::text() const { return decodeText(bytes); }

void TextAsset::describe(ClassOf<TextAsset>& c) {
  c.name("TextAsset").base<Object>();
  c.open("text", &TextAsset::text);
}

}  // namespace platform
