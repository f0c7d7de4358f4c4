/*
 * Opens bundles of assets from an archive file, from bytes or from a folder, and makes engine
 * objects of them when they are first asked for. A Content lists the files and reads them without
 * touching engine objects, so a request can prepare it on a pool thread; the Bundle around it is
 * made on the main thread. Loading goes from a name to an asset, through its importer's decode and
 * make, and back into load() when the asset refers to others. What was made stays with the asset
 * for later calls. Faults go through report(), which logs them, or collects them during check().
 */
#include "platform/assets/bundle.h"

#include <algorithm>
#include <atomic>
#include <optional>
#include <unordered_map>
#include <utility>

#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/base/pack.h"
#include "platform/base/text.h"
#include "platform/gfx/material/shader_pack.h"
#include "platform/gfx/texture/sprite.h"
#include "platform/io/file.h"
#include "platform/io/main_queue.h"
#include "platform/io/safe_path.h"
#include "platform/io/thread.h"
#include "platform/registry/json_map.h"

namespace platform {

namespace {

// 512 MiB for one file and 2 GiB for the whole archive, compared with the sizes that its directory
// states.
constexpr uint64_t largestFile = uint64_t(512) << 20, largestBundle = uint64_t(2) << 30;
constexpr uint64_t decodedAhead = uint64_t(64) << 20;  // of files; a larger bundle decodes when it is asked
constexpr int deepestImport = 64;                      // assets that are loaded for each other
constexpr const char* shaderManifest = "shaders.tsv";

std::vector<Ref<Bundle>>& openBundles() {
  // Never freed, so that no destructor lets go of bundles while the program ends.
  static auto* all = new std::vector<Ref<Bundle>>;
  return *all;
}

std::string stemOf(std::string_view file) {
  std::string_view stem = file;
  findImporter(file, &stem);
  return std::string(stem);
}

}  // namespace

struct Bundle::Asset {
  std::string name, stem, file;        // the stem is the name without extension
  const Importer* importer = nullptr;  // none: a shader
  std::optional<std::any> decoded;     // ahead, by a request
  Ref<Object> object;
  Ref<Sprite> sprite;  // made of a picture
  bool loading = false;
  bool leftOut = false;  // a shader that its pack did not bring: that is not read again for it
};

// Where the files come from and what stands for what; it holds no engine objects until a bundle has it.
struct Bundle::Content {
  std::string id, place;  // the archive's path, the folder, or only a name for messages
  enum { Archive, Memory, Folder } kind = Archive;
  // Null for a folder, and for an archive that rests until read() opens it again.
  std::unique_ptr<ZipReader> zip;
  std::vector<Asset> assets;

  static Content ofArchive(const std::string& path) {
    // The id from the path is only a first guess: list() replaces it when bundle.json has one.
    Content c{.id = idOf(path), .place = path, .kind = Archive, .zip = std::make_unique<ZipReader>(path)};
    c.list(c.archiveFiles());
    return c;
  }
  static Content ofMemory(Bytes archive, const std::string& id) {
    Content c{.id = id, .place = id, .kind = Memory, .zip = std::make_unique<ZipReader>(std::move(archive))};
    c.list(c.archiveFiles());
    return c;
  }
  static Content ofFolder(const std::string& folder, const std::string& id) {
    Content c{.id = id, .place = folder, .kind = Folder};
    // A folder that isn't there gives a bundle without assets, not an error.
    std::vector<std::string> files = folderExists(folder) ? listFiles(folder, "*", true) : std::vector<std::string>();
    // Names count from the bundle's folder, as they do in an archive.
    for (std::string& file : files) file = file.substr(joinPath(folder, "").size());
    c.list(files);
    return c;
  }

  std::vector<std::string> archiveFiles() const {
    if (zip->size() == 0) throw BadData("it is empty");
    std::vector<std::string> files;
    uint64_t total = 0;
    for (const ZipEntry& entry : zip->entries()) {
      // Checked while listing, before the content of a file is read, so a bundle that is too large
      // fails at opening.
      total += entry.size;
      if (entry.size > largestFile || total > largestBundle) throw BadData(entry.name + " makes it too large");
      files.push_back(entry.name);
    }
    return files;
  }

  Bytes read(const std::string& file) {
    if (kind == Folder) return readFile(under(place, file));
    // Only an archive from a path comes here without its reader, after rest(); `place` is then
    // that path.
    if (!zip) zip = std::make_unique<ZipReader>(place);
    const int index = zip->find(file);
    // The file on disk may have been replaced while it was closed.
    if (index < 0) throw BadData("the archive has changed");
    return zip->read(index, largestFile);
  }
  // An open file less, as long as nothing more is to be read.
  void rest() {
    // Bytes in memory must stay, since there is no path to get them from again. An archive that
    // rests is no loss: if an object has to be made anew, read() reopens it.
    if (kind == Archive &&
        std::all_of(assets.begin(), assets.end(), [](const Asset& a) { return a.object.everSet() || a.decoded; }))
      zip.reset();
  }

  void list(const std::vector<std::string>& files) {
    const auto has = [&](std::string_view file) { return std::find(files.begin(), files.end(), file) != files.end(); };
    // With a list in bundle.json only the listed files become assets, under their given names or
    // else their paths. A listed file that is missing keeps the whole bundle from opening.
    if (has("bundle.json")) {
      const Json own = parseJson(decodeText(read("bundle.json")));
      id = own["id"].text(id);
      for (const Json& asset : own["assets"].items()) {
        const std::string file = asset["file"].text();
        if (!has(file)) throw BadData("bundle.json names the file \"" + file + "\", which is missing");
        add(asset["name"].text(file), file);
      }
      // Even an empty list counts as one. A bundle.json that only gives an id leads on to the
      // files themselves.
      if (own["assets"].isArray()) return;
    }
    for (const std::string& file : files) add(file, file);
  }

  void add(const std::string& name, const std::string& file) {
    // A file with neither an importer nor the manifest's name is passed over without a message,
    // also when bundle.json lists it.
    const Importer* importer = findImporter(file);
    if (importer || fileName(file) == shaderManifest)
      assets.push_back({.name = name, .stem = stemOf(name), .file = file, .importer = importer});
  }

  // A shader manifest stands for all of its shaders. Main thread: reading one numbers the names of properties.
  void nameShaders() {
    // A manifest with rows A and B is replaced, at its own position, by two assets that share its
    // file. Having no importer still marks them as shaders, and import() finds those that belong
    // together by that file.
    std::vector<Asset> all;
    for (Asset& asset : std::exchange(assets, {}))
      if (asset.importer)
        all.push_back(std::move(asset));
      else
        for (const ShaderRow& row : readShaderManifest(decodeText(read(asset.file))).rows)
          all.push_back({.name = row.name, .stem = row.name, .file = asset.file});
    assets = std::move(all);
  }

  // The sources beside the manifest.
  ShaderPack::Files shaderFiles(const std::string& manifest) {
    const std::string folder = parentFolder(manifest);
    ShaderPack::Files files;
    const auto take = [&](const std::string& file) {
      // Files in deeper folders don't count, so the bare file name is enough as the key. The
      // manifest ends in .tsv and comes along.
      if (parentFolder(file) == folder && (file.ends_with(".glsl") || file.ends_with(".tsv")))
        files[fileName(file)] = std::string(ByteView(read(file)).text());
    };
    if (kind == Folder) {
      for (const std::string& file : listFiles(place, "*", true)) take(file.substr(joinPath(place, "").size()));
    } else {
      read(manifest);  // opens it when it rested
      for (const ZipEntry& entry : zip->entries()) take(entry.name);
    }
    return files;
  }
};

// --- Opening and closing

Bundle::Bundle(Content content) : id_(content.id), content_(std::make_unique<Content>(std::move(content))) {
  // Runs here because bundles are made on the main thread, while a Content may come from the pool.
  // A manifest that can't be read throws out of the constructor, and openOrLog() reports it.
  content_->nameShaders();
}
Bundle::~Bundle() = default;

static Bundle* opened(Bundle::Content content) {
  auto* bundle = create<Bundle>(std::move(content));
  bundle->setName(bundle->id());
  keepLoaded(*bundle);
  // Appended, so the list is in order of opening, which withId() relies on.
  openBundles().push_back(bundle);
  return bundle;
}

template <class Make>
static Bundle* openOrLog(const std::string& place, const Make& make) {
  try {
    // `make` is called inside the try, so that faults in reading the content and in making the
    // bundle end alike: one message and nullptr.
    return opened(make());
  } catch (const std::exception& e) {
    logError("The bundle " + place + " does not open: " + e.what());
    return nullptr;
  }
}

std::string Bundle::idOf(const std::string& path) {
  // "data/level_v12.zip" becomes "level_v12" and then "level". A "_v" without digits behind it, or
  // with other characters among them, stays, and so does a name that would become empty.
  std::string name = fileName(path);
  if (const size_t point = name.rfind('.'); point != name.npos && point > 0) name.resize(point);
  const size_t version = name.rfind("_v");
  if (version != name.npos && version > 0 && version + 2 < name.size() &&
      name.find_first_not_of("0123456789", version + 2) == name.npos)
    name.resize(version);
  return name;
}

Bundle* Bundle::open(const std::string& path) {
  return openOrLog(path, [&] { return Content::ofArchive(path); });
}
Bundle* Bundle::open(Bytes archive, const std::string& id) {
  return openOrLog(id, [&] { return Content::ofMemory(std::move(archive), id); });
}
Bundle* Bundle::openFolder(const std::string& folder, const std::string& id) {
  return openOrLog(folder, [&] { return Content::ofFolder(folder, id); });
}

std::vector<Bundle*> Bundle::allOpen() {
  // References to bundles that were unloaded have become null and are dropped here.
  std::erase_if(openBundles(), [](const Ref<Bundle>& b) { return !b; });
  std::vector<Bundle*> all;
  for (const Ref<Bundle>& b : openBundles()) all.push_back(b.get());
  return all;
}

Bundle* Bundle::withId(std::string_view id) {
  const auto all = allOpen();
  // From the back: of several with the same id the one opened last is found.
  const auto found = std::find_if(all.rbegin(), all.rend(), [&](const Bundle* b) { return b->id_ == id; });
  return found == all.rend() ? nullptr : *found;
}

void Bundle::unload(bool objectsToo) {
  // Without this the loaded objects outlive the bundle. Shaders are not destroyed in either case,
  // as they have no importer.
  if (objectsToo)
    for (Asset& asset : content_->assets) {
      destroyNow(asset.sprite);
      if (asset.importer) destroyNow(asset.object);
    }
  // The bundle itself ends here, so its pointer must not be used after this call.
  destroyNow(this);
}

// --- Loading

std::vector<std::string> Bundle::names() const {
  std::vector<std::string> names;
  for (const Asset& asset : content_->assets) names.push_back(asset.name);
  return names;
}

Object* Bundle::load(std::string_view name, const ClassInfo& wanted) {
  // A name may fit several assets. With a picture and a sound that share the stem "door", asking
  // for the sound passes over the picture, because load() gives nullptr for a class that doesn't
  // fit.
  for (Asset& asset : content_->assets)
    if (asset.name == name || asset.stem == name)
      if (Object* object = load(asset, wanted)) return object;
  return nullptr;
}

std::vector<Object*> Bundle::loadAll() {
  std::vector<Object*> all;
  // What fails to load is reported and left out of the result.
  for (Asset& asset : content_->assets)
    if (Object* object = load(asset, classOf<Object>())) all.push_back(object);
  return all;
}

Object* Bundle::load(Asset& asset, const ClassInfo& wanted) {
  const ClassInfo& makes = asset.importer ? *asset.importer->makes : classOf<Shader>();
  const bool asSprite = &wanted == &classOf<Sprite>() && makes.isA(classOf<Texture>());
  // A component is found on its object.
  const bool onObject = wanted.isA(classOf<Component>()) && makes.isA(classOf<SceneObject>());
  // Decided before anything is read. Both directions pass, since an importer may name only a base
  // class of what it makes; whether the object really is of the wanted class is tested below.
  if (!makes.isA(wanted) && !wanted.isA(makes) && !asSprite && !onObject) return nullptr;
  if (!asset.object) {
    // When A refers to B and B back to A, the inner request for A gets nullptr and the loading
    // comes to an end.
    if (asset.loading) return nullptr;  // it refers to itself
    if (asset.leftOut) return nullptr;
    // Shared by all bundles, because a chain of references can pass from one into another. The
    // count goes up before the test and down after the catch, so a failure leaves it balanced.
    static int depth = 0;
    asset.loading = true;
    try {
      if (++depth > deepestImport) throw BadData("too many assets refer to each other in a chain");
      asset.object = import(asset);
    } catch (const std::exception& e) {
      // The asset stays without an object. One with an importer is tried again at the next
      // request; a shader is held back by leftOut.
      report(asset.file + ": " + e.what());
    }
    --depth;
    asset.loading = false;
    // Used up or useless by now; another import reads the file again.
    asset.decoded.reset();
    content_->rest();
  }
  if (!asset.object) return nullptr;
  if (onObject) return static_cast<SceneObject&>(*asset.object).get(wanted);
  // The object stays loaded even if it isn't of the wanted class, for a later request that it
  // fits.
  if (!asSprite) return asset.object->classInfo().isA(wanted) ? asset.object.get() : nullptr;
  if (!asset.sprite) {
    auto& texture = static_cast<Texture&>(*asset.object);
    texture.setWrapMode(TextureWrap::Clamp);  // else its edges show the opposite ones
    // Covers the whole picture and is kept, so that later requests get the same sprite.
    asset.sprite = Sprite::make(&texture, {0, 0, float(texture.width()), float(texture.height())});
    asset.sprite->setName(texture.name());
  }
  return asset.sprite.get();
}

Object* Bundle::import(Asset& asset) {
  if (!asset.importer) {
    // The pack brings all of its shaders at once; their programs are compiled at first use.
    std::unordered_map<std::string, Shader*> brought;
    std::vector<std::string> faults;
    try {
      for (Shader* shader : ShaderPack::load(content_->shaderFiles(asset.file), &faults))
        brought[shader->name()] = shader;
    } catch (const std::exception& e) {
      faults.push_back(e.what());
    }
    // One reading serves each asset of this manifest. The lookup gives null for a name that the
    // pack didn't bring, and leftOut then keeps load() from reading the pack for it again.
    for (Asset& other : content_->assets)
      if (!other.importer && other.file == asset.file) {
        other.object = brought[other.name];
        other.leftOut = !other.object;
      }
    for (const std::string& fault : faults) report(asset.file + ": " + fault);
    return asset.object.get();
  }
  // Tells links() which file is being made, for the messages of a check.
  if (faults_) checked_ = asset.file;
  // What a request decoded ahead is taken from the asset; otherwise reading and decoding happen
  // now, on this thread.
  std::any decoded = asset.decoded ? std::move(*asset.decoded) : asset.importer->decode(content_->read(asset.file));
  return asset.importer->make(std::move(decoded), fileName(asset.stem), *this);
}

Object* Bundle::find(const std::string& reference, const ClassInfo& wanted) {
  // "shop:door" asks the bundle with the id "shop" for "door"; without a colon this bundle is
  // asked. If no bundle has that id, the result is nullptr.
  const size_t colon = reference.find(':');
  if (colon == reference.npos) {
    Object* own = load(reference, wanted);
    return own || &wanted != &classOf<Shader>() ? own : Shader::find(reference);  // or one of the client's
  }
  Bundle* other = withId(std::string_view(reference).substr(0, colon));
  return other ? other->load(std::string_view(reference).substr(colon + 1), wanted) : nullptr;
}

TreeLinks Bundle::links() {
  TreeLinks links;
  links.asset = [this](const std::string& name, const ClassInfo& wanted) { return find(name, wanted); };
  if (faults_)
    links.fault = [this, file = checked_](const std::string& place, const std::string& what) {
      faults_->push_back(file + ": " + place + ": " + what);
    };
  return links;
}

namespace {
class FieldReader : public JsonMapper {
 public:
  FieldReader(Bundle& from, const std::string& place) : from_(from) {
    strict_ = true;
    place_ = place;
  }

 private:
  Object* find(const std::string& link, const ClassInfo& wanted) override {
    // A link needs the leading @, which is cut off: "@shop:door" is looked up as "shop:door".
    return link.starts_with('@') ? from_.find(link.substr(1), wanted) : nullptr;
  }
  Bundle& from_;
};
}  // namespace

void Bundle::readFields(const ClassInfo& type, void* object, const Json& members) {
  FieldReader(*this, type.name()).read(type, object, members);
}

void Bundle::report(const std::string& fault) {
  // Set only while check() runs.
  if (faults_)
    faults_->push_back(fault);
  else
    logError(content_->place + ": " + fault);
}

std::vector<std::string> Bundle::check() {
  std::vector<std::string> faults;
  faults_ = &faults;
  // Lets the packs of missing shaders be read again, so that their faults are told. An asset that
  // already has its object isn't imported anew, so a full check needs a bundle from which nothing
  // was loaded.
  for (Asset& asset : content_->assets) asset.leftOut = false;
  loadAll();
  // It points to a local list and must be cleared before that goes.
  faults_ = nullptr;
  return faults;
}

void Bundle::describe(ClassOf<Bundle>& c) { c.name("Bundle").base<Object>(); }

// --- Requests

struct BundleRequest::State {
  // Atomic, since the pool thread writes it while the main thread may read. The content and the
  // fault need no lock: the main thread touches them only in the task that is queued after the
  // work.
  std::atomic<float> progress = 0;
  std::optional<Bundle::Content> content;
  std::string fault;
  // Main thread:
  bool done = false;
  Ref<Bundle> bundle;
};

// The empty function stands for reading the archive at this path.
BundleRequest::BundleRequest(const std::string& path) : BundleRequest(path, std::function<Bytes()>()) {}

BundleRequest::BundleRequest(const std::string& id, Bytes archive)
    : BundleRequest(id, [archive = std::move(archive)]() mutable { return std::move(archive); }) {}

BundleRequest::BundleRequest(const std::string& place, std::function<Bytes()> read)
    : state_(std::make_shared<State>()) {
  findImporter("");  // the table is made on this thread
  backgroundPool().run([place, read = std::move(read), state = state_]() mutable {
    try {
      // Shader manifests are still unread here; the Bundle's constructor resolves them later on
      // the main thread.
      auto content = read ? Bundle::Content::ofMemory(read(), place) : Bundle::Content::ofArchive(place);
      uint64_t size = 0;
      for (const ZipEntry& entry : content.zip->entries()) size += entry.size;
      // Over 64 MiB in total the loop isn't entered, and each asset is decoded when it is loaded.
      for (size_t i = 0; size <= decodedAhead && i < content.assets.size(); ++i) {
        auto& asset = content.assets[i];
        state->progress = float(i) / float(content.assets.size());
        if (asset.importer) try {
            asset.decoded = asset.importer->decode(content.read(asset.file));
          } catch (const std::exception&) {
            // This asset fails alone, with a message, when it is loaded.
          }
      }
      state->content = std::move(content);
    } catch (const std::exception& e) {
      // Kept as text and thrown again on the main thread, where openOrLog() logs it.
      state->fault = e.what();
    }
    // Moved on, so that the last one to let go of it is the main thread.
    runOnMain([place, state = std::move(state)] {
      // This task holds one reference itself; a second one means that the request still exists.
      // Otherwise the content is dropped without making a bundle.
      if (state.use_count() > 1)  // somebody still waits for it
        state->bundle = openOrLog(place, [&] {
          if (!state->content) throw BadData(state->fault);
          return std::move(*state->content);
        });
      state->content.reset();
      state->progress = 1;
      // Set after a failure as well: done() with a null bundle() means that it didn't open.
      state->done = true;
    });
  });
}

BundleRequest::~BundleRequest() = default;

bool BundleRequest::done() const { return state_->done; }
float BundleRequest::progress() const { return state_->progress; }
// Null until done, and again once the bundle is unloaded.
Bundle* BundleRequest::bundle() const { return state_->bundle.get(); }

}  // namespace platform
