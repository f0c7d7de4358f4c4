// Pictures that are no resources: from the web, from a saved copy, or from the publisher's skin. Scripts name one by
// what they asked for; it is kept until they have stopped as many requests as they made.
#include <algorithm>
#include <map>
#include <mutex>

#include "app/config/SkinSingleton.h"
#include "app/util/HttpUtils.h"
#include "core/config/BuildConfig.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "luabridge/Widgets.h"
#include "luabridge/widgets/Bridges.h"
#include "platform/base/crypto.h"
#include "platform/base/image.h"
#include "platform/base/text.h"
#include "platform/gfx/texture/texture.h"
#include "platform/io/file.h"
#include "ui/sprites/UITexture.h"

namespace client {

namespace {

// Every other number downloads and saves, unless the picture is held.
enum LoadType : int32_t { kDownload = 0, kSavedCopyFirst = 1, kDownloadAgain = 2, kSkin = 3 };

// Players choose their portraits, and a small file can hold a picture that fills the memory.
constexpr int64_t kMostPixels = 2048 * 2048;

// Saved copies lie among the program's own files, and a server chooses their names: only a name that can be none of
// those will do. That is one of a picture, one with a query, or one without letters.
bool isSafeName(const std::string& name) {
  if (name.empty() || name.size() > 200 || name.starts_with('.') || name.find("..") != std::string::npos) return false;
  if (std::ranges::any_of(name, [](char c) { return c == '\\' || c == ':' || uint8_t(c) < ' '; })) return false;
  const std::string lower = toLower(name);
  for (const char* ending : {".png", ".jpg", ".jpeg", ".gif", ".webp", ".bmp"})
    if (lower.ends_with(ending)) return true;
  return lower.find('?') != std::string::npos ||
         std::ranges::none_of(lower, [](char c) { return c >= 'a' && c <= 'z'; });
}

std::string writeFolder() { return BuildConfig::GetWritePath() + "/"; }
std::string notesFolder() { return writeFolder() + "webpictures/"; }

// Scripts find a copy under the last part of its address. Many servers end all of theirs alike, so a note tells whose
// it is. Copies whose names won't do lie among the notes.
struct SavedCopy {
  explicit SavedCopy(const std::string& url) : address(md5(ByteView(url))), path(notesFolder() + address) {
    const std::string name = fileName(url);
    if (isSafeName(name)) path = writeFolder() + name, note = notesFolder() + name;
  }

  bool isThere() const { return fileExists(path) && (!fileExists(note) || readText(note) == address); }

  // Any thread.
  void save(const Bytes& file, const Picture& picture) const try {
    constexpr int kQuality = 90;
    bool opaque = true;
    for (size_t i = 3; i < picture.pixels.size() && opaque; i += 4) opaque = picture.pixels[i] == 255;
    const Bytes saved = opaque ? encodeJpeg(picture, kQuality) : file;
    static std::mutex mutex;
    const std::lock_guard lock(mutex);
    deleteFile(path);  // it never lies there with another's note
    if (!note.empty()) replaceFile(note, ByteView(address));
    replaceFile(path, saved);
  } catch (const IoError& e) {
    logError(e.what());
  }

  std::string address, path, note;
};

// Addresses may change with each visit, so copies that nobody asks for any more pile up.
constexpr int64_t kMostSaved = 100 << 20;
void deleteIfLarge() try {
  if (!folderExists(notesFolder())) return;
  std::vector<std::string> files = listFiles(notesFolder());
  for (size_t i = 0, notes = files.size(); i < notes; ++i)
    if (const std::string copy = writeFolder() + fileName(files[i]); fileExists(copy)) files.push_back(copy);
  int64_t size = 0;
  for (const std::string& file : files) size += fileSize(file);
  if (size > kMostSaved) std::ranges::for_each(files, deleteFile);
} catch (const IoError&) {
  // Another client of this player is at work there; the next start will do.
}

class UrlTextures {
 public:
  void load(const std::string& url, int32_t type, int32_t findId, int32_t componentId) {
    if (findId > 0) {
      if (const UITexture* widget = widgetOf({findId, componentId})) noLongerWaits(*widget);
      entries_[url].targets.push_back({findId, componentId});
    }
    if (type == kSkin && SkinSingleton::Instance().GetResSkinPathLocalOrUrl(url).empty()) return;
    Entry& entry = entries_[url];
    ++entry.requests;
    if (entry.texture && type != kDownloadAgain) return announce(url);

    if (type == kSkin) {
      SkinSingleton::Instance().LoadTexture(url, [=, this](const std::string&, Texture2D* got) { complete(url, got); });
      return;
    }
    if (type == kDownload) return download(url);
    if (!std::exchange(tidied_, true)) deleteIfLarge();
    const SavedCopy copy(url);
    const auto save = [copy, asked = std::weak_ptr(entry.asked)](const Bytes& file, const Picture& picture) {
      if (!asked.expired()) copy.save(file, picture);
    };
    if (type != kSavedCopyFirst || !copy.isThere()) return download(url, save);
    const auto loaded = [=, this](Texture2D* got) {
      if (!isWanted(url) || (got && copy.isThere())) return complete(url, got);
      destroy(got);
      download(url, save);  // it is damaged, or was just replaced by another's
    };
    HttpUtils::Inst().GetPicture(BuildConfig::ToUrlPath(copy.path), loaded, {}, kMostPixels);
  }

  void stop(const std::string& url, bool destroyPicture) {
    const auto entry = entries_.find(url);
    if (entry == entries_.end()) return;
    if (--entry->second.requests > 0) return;  // the others' widgets still wait
    if (destroyPicture) destroy(entry->second.texture);
    entries_.erase(entry);
  }

  Texture2D* texture(const std::string& url) const {
    const auto entry = entries_.find(url);
    return entry != entries_.end() ? entry->second.texture.get() : nullptr;
  }

  // Nothing while the picture isn't there.
  void show(const std::string& url, int32_t findId, int32_t componentId) {
    UITexture* widget = texture(url) ? widgetOf({findId, componentId}) : nullptr;
    if (!widget) return;
    noLongerWaits(*widget);
    widget->SetMainTexture(texture(url));
  }

  // A widget shows what it was last given, however long an earlier picture takes.
  void noLongerWaits(const UITexture& widget) {
    for (auto& [url, entry] : entries_)
      std::erase_if(entry.targets, [&](const Target& target) { return widgetOf(target) == &widget; });
  }

 private:
  using Target = std::pair<int32_t, int32_t>;  // a widget's find id and component id

  struct Entry {
    int32_t requests = 0;                                        // that were not stopped
    std::shared_ptr<bool> asked = std::make_shared<bool>(true);  // by its end other threads see that all were
    Ref<Texture2D> texture;
    std::vector<Target> targets;  // the widgets that wait for it
  };

  // Nothing for a widget that is gone or of another class.
  static UITexture* widgetOf(const Target& target) {
    const auto [findId, componentId] = target;
    return uiDirectory().exists(findId) ? as<UITexture>(uiDirectory().component(findId, componentId)) : nullptr;
  }

  bool isWanted(const std::string& url) const {
    const auto entry = entries_.find(url);
    return entry != entries_.end() && entry->second.requests > 0;
  }

  void download(const std::string& url, HttpUtils::SavePicture save = {}) {
    HttpUtils::Inst().GetPicture(url, [=, this](Texture2D* got) { complete(url, got); }, std::move(save), kMostPixels);
  }

  // A failure is announced too, but not remembered: the next request tries again.
  void complete(const std::string& url, Texture2D* got) {
    if (!isWanted(url)) return destroy(got);
    if (got) got->setWrapMode(TextureWrap::Clamp);
    Ref<Texture2D>& held = entries_[url].texture;
    if (held)
      destroy(got);
    else
      held = got;
    announce(url);
  }

  void announce(const std::string& url) {
    Entry& entry = entries_[url];
    for (const Target& target : entry.targets)
      if (UITexture* widget = widgetOf(target)) widget->SetMainTexture(entry.texture.get());
    if (entry.texture) entry.targets.clear();  // else another request may still bring it
    CsCallLuaMgr::DoLoadTextureCompleteFunc(url);
  }

  std::map<std::string, Entry> entries_;
  bool tidied_ = false;  // the saved copies, since the program started
};

UrlTextures pictures;

struct UrlLoadTextureBridge {};
void describe(LuaClass<UrlLoadTextureBridge>& c) {
  using Url = const std::string&;
  c.name("luaBridge.UIBridge.UrlLoadTextureBridge");
  c.fn("LoadTextureByUrl", [](Url url, int32_t loadType, int32_t findId, int32_t componentId) {
    pictures.load(url, loadType, findId, componentId);
  });
  c.fn("GetTextureWidthByUrl", [](Url url) { return pictures.texture(url) ? pictures.texture(url)->width() : 0; });
  c.fn("GetTextureHeightByUrl", [](Url url) { return pictures.texture(url) ? pictures.texture(url)->height() : 0; });
  c.fn("SetTextureByUITexturenId",
       [](Url url, int32_t findId, int32_t componentId) { pictures.show(url, findId, componentId); });
  c.fn("StopLoadCompleteByUrl", [](Url url) { pictures.stop(url, false); });
  c.fn("StopLoadAndDestoryByUrl", [](Url url) { pictures.stop(url, true); });
}

}  // namespace

void forgetWebPicture(const UITexture& widget) { pictures.noLongerWaits(widget); }

void bindUrlLoadTextureBridge(LuaState& lua) { bindLua<UrlLoadTextureBridge>(lua); }

}  // namespace client
