// Models from glTF files (.gltf, .glb), as modelling programs write them: nodes, meshes, one or more skins, materials
// and animations. Such files have the other hand: x points the other way.
//
//   const GltfFile file("models/hero/hero.glb");
//   SceneObject* hero = file.makeTree("hero", ownMaterial);
//   for (const std::string& name : file.clipNames()) AnimationClip* clip = file.makeClip(name);
//
// A file with a skin or with a node "bip001" is a figure. That node is the root of its skeleton, and is put above the
// bones where the file lacks it. A stiff part that hangs on a bone becomes a skin, as the client's bones hold nothing.
// Shape keys stay as they are at rest. Colours that a mesh is painted with are seen where its material has no picture.
// Everything throws BadData for a damaged file and for what the client can't use.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/Platform.h"

namespace platform {
class AnimationClip;
class Material;
class SceneObject;
}  // namespace platform

namespace client {

class GltfFile {
 public:
  // What is made of it ends with it.
  explicit GltfFile(const std::string& path);
  ~GltfFile();

  bool isFigure() const;
  // Nobody will change its suit, so that a piece may have several materials.
  void keepSuit();

  // The objects, switched off, anew with each call. A mesh with several materials is a node for each, in a suit only
  // for each picture. Where `ownMaterial` has none of a material's name, a plain one is made of the file's colour and
  // picture.
  SceneObject* makeTree(const std::string& name, const std::function<Material*(const std::string& name)>& ownMaterial);

  // Of a figure, in units: how high it reaches at rest.
  float height();

  std::vector<std::string> clipNames() const;
  // For the root of the tree.
  AnimationClip* makeClip(const std::string& name);
  // Gives the tree of a prop all of them. The first plays by itself, for ever.
  void animate(SceneObject& root);

 private:
  class Reader;
  std::unique_ptr<Reader> reader_;
};

}  // namespace client
