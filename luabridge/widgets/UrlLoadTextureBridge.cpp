// Pictures that are no resources: from the web, from a saved copy, or from the publisher's skin. Scripts name one by
// what they asked for; it is kept until they have stopped as many requests as they made.
#include <algorithm>
#include <map>

#include "app/config/SkinSingleton.h"
#include "app/util/HttpUtils.h"
#include "core/config/BuildConfig.h"
#include "core/streams/FileUtils.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "luabridge/Widgets.h"
#include "luabridge/widgets/Bridges.h"
#include "platform/base/image.h"
#include "platform/base/text.h"
#include "platform/gfx/texture/texture.h"
#include "platform/io/file.h"
#include "ui/sprites/UITexture.h"

namespace client {

namespace {

// Every other number downloads and saves, unless the picture is held.
enum LoadType : int32_t { kDownload = 0, kSavedCopyFirst = 1, kDownloadAgain = 2, kSkin = 3 };

constexpr int kSavedQuality = 90;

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

// "" for a picture that is not to be saved.
std::string savedCopyOf(const std::string& url) {
  const std::string name = fileName(url);
  if (isSafeName(name)) return BuildConfig::GetWritePath() + "/" + name;
  logWarning("A downloaded picture is not saved under the name \"" + name + "\"");
  return "";
}

void save(const Texture2D& texture, const std::string& path) {
  const std::vector<Color32> pixels = texture.getPixels32();
  const auto* bytes = reinterpret_cast<const uint8_t*>(pixels.data());
  const Picture picture{texture.width(), texture.height(), {bytes, bytes + pixels.size() * 4}};
  FileUtils::CreateFile(path, "", encodeJpeg(picture, kSavedQuality));
}

class UrlTextures {
 public:
  void load(const std::string& url, int32_t type, int32_t findId, int32_t componentId) {
    if (findId > 0) entries_[url].targets.push_back({findId, componentId});
    if (type == kSkin && SkinSingleton::Instance().GetResSkinPathLocalOrUrl(url).empty()) return;
    Entry& entry = entries_[url];
    ++entry.requests;
    if (entry.texture && type != kDownloadAgain) return announce(url);

    if (type == kSkin) {
      SkinSingleton::Instance().LoadTexture(url, [=, this](const std::string&, Texture2D* got) { complete(url, got); });
      return;
    }
    const std::string copy = type == kDownload ? "" : savedCopyOf(url);
    if (type != kSavedCopyFirst || copy.empty() || !fileExists(copy)) return download(url, copy);
    HttpUtils::Inst().GetTexture(BuildConfig::ToUrlPath(copy), [=, this](Texture2D* got) {
      if (got) return complete(url, got);
      deleteFile(copy);  // it is damaged
      if (isWanted(url)) download(url, copy);
    });
  }

  void stop(const std::string& url, bool destroyPicture) {
    const auto entry = entries_.find(url);
    if (entry == entries_.end()) return;
    entry->second.targets.clear();
    if (--entry->second.requests > 0) return;
    if (destroyPicture) destroy(entry->second.texture);
    entries_.erase(entry);
  }

  Texture2D* texture(const std::string& url) const {
    const auto entry = entries_.find(url);
    return entry != entries_.end() ? entry->second.texture.get() : nullptr;
  }

  // Nothing for a widget that is gone or of another class.
  static void show(Texture2D* picture, int32_t findId, int32_t componentId) {
    if (!uiDirectory().exists(findId)) return;
    if (UITexture* widget = as<UITexture>(uiDirectory().component(findId, componentId)))
      widget->SetMainTexture(picture);
  }

 private:
  struct Entry {
    int32_t requests = 0;  // that were not stopped
    Ref<Texture2D> texture;
    std::vector<std::pair<int32_t, int32_t>> targets;  // the widgets that wait for it
  };

  bool isWanted(const std::string& url) const {
    const auto entry = entries_.find(url);
    return entry != entries_.end() && entry->second.requests > 0;
  }

  void download(const std::string& url, const std::string& saveAs) {
    HttpUtils::Inst().GetTexture(url, [=, this](Texture2D* got) {
      if (got && !saveAs.empty() && isWanted(url)) save(*got, saveAs);
      complete(url, got);
    });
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
    for (const auto& [findId, componentId] : std::exchange(entries_[url].targets, {}))
      show(texture(url), findId, componentId);
    CsCallLuaMgr::DoLoadTextureCompleteFunc(url);
  }

  std::map<std::string, Entry> entries_;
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
  c.fn("SetTextureByUITexturenId", [](Url url, int32_t findId, int32_t componentId) {
    if (Texture2D* picture = pictures.texture(url)) UrlTextures::show(picture, findId, componentId);
  });
  c.fn("StopLoadCompleteByUrl", [](Url url) { pictures.stop(url, false); });
  c.fn("StopLoadAndDestoryByUrl", [](Url url) { pictures.stop(url, true); });
}

}  // namespace

void bindUrlLoadTextureBridge(LuaState& lua) { bindLua<UrlLoadTextureBridge>(lua); }

}  // namespace client
