// Bundle: an ordinary ZIP archive of assets, made with any archiver; the extension says what a file is (importer.h).
//
// The assets stand in the order of the archive, called like their files. A file bundle.json may say otherwise:
//   {"id": "common", "assets": [{"name": "panel", "file": "pictures/panel.png"}, ...]}
// A bundle's id is what other bundles call it by: "@common:panel". Without bundle.json it is the file's name without
// extension and version: "common" for common_v3.assetbundle.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/assets/importer.h"
#include "platform/base/bytes.h"
#include "platform/registry/registry.h"
#include "platform/registry/tree.h"

namespace platform {

class Bundle final : public Object {
 public:
  // nullptr when there is no such file or it is damaged; the log says why. The second also takes what was downloaded.
  static Bundle* open(const std::string& path);
  static Bundle* open(Bytes archive, const std::string& id);
  // The same files unpacked in a folder.
  static Bundle* openFolder(const std::string& folder, const std::string& id);
  // The id of a bundle file: "common" for "/data/common_v3.assetbundle".
  static std::string idOf(const std::string& path);
  // The open one with this id, the latest of several.
  static Bundle* withId(std::string_view id);
  static std::vector<Bundle*> allOpen();

  const std::string& id() const { return id_; }
  std::vector<std::string> names() const;

  // The asset of this name, which may leave out the extension; the same object every time. nullptr when there is none
  // of this class; a damaged one is logged. Scene objects sleep: clone() them. A picture can be had as a Sprite too.
  Object* load(std::string_view name, const ClassInfo& wanted = classOf<Object>());
  template <class T>
  T* load(std::string_view name) {
    return static_cast<T*>(load(name, classOf<T>()));
  }
  // All of them in order, without damaged ones.
  std::vector<Object*> loadAll();

  // Closes the bundle; references to it are empty afterwards. The objects loaded from it live on or end with it.
  // Shaders always live on.
  void unload(bool objectsToo);

  // Loads everything and tells what is wrong with it, a line each: file, place, fault.
  std::vector<std::string> check();

  // For importers: "panel" in this bundle, "common:panel" in another open one.
  Object* find(const std::string& reference, const ClassInfo& wanted);
  TreeLinks links();
  // Fields that may refer to assets so: "@panel". Throws BadData for members that don't fit.
  void readFields(const ClassInfo& type, void* object, const Json& members);

  static void describe(ClassOf<Bundle>& c);

  struct Content;
  explicit Bundle(Content content);
  ~Bundle() override;

 private:
  struct Asset;
  Object* load(Asset& asset, const ClassInfo& wanted);
  Object* import(Asset& asset);
  void report(const std::string& fault);

  std::string id_;
  std::unique_ptr<Content> content_;
  std::vector<std::string>* faults_ = nullptr;  // of a check that is running
  std::string checked_;                         // the file that it is at
};

// Opens a bundle beside the game: reads and decodes on a worker. The result is there from a later frame on.
//   auto request = std::make_shared<BundleRequest>(path);
//   co_await until(bind<&BundleRequest::done>(request));
class BundleRequest {
 public:
  explicit BundleRequest(const std::string& path);
  BundleRequest(const std::string& id, Bytes archive);
  // The archive is what `read` returns, on the worker.
  BundleRequest(const std::string& id, std::function<Bytes()> read);
  ~BundleRequest();

  bool done() const;
  float progress() const;  // 0 to 1
  Bundle* bundle() const;  // nullptr until it is done, and when it failed

 private:
  struct State;
  std::shared_ptr<State> state_;
};

}  // namespace platform
