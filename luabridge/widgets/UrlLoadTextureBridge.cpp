// Pictures that are no resources: from the web, from a saved copy, or from the publisher's skin. Scripts name one by
// what they asked for; it is kept until they have stopped as many requests as they made.
#include <map>

#include "app/config/SkinSingleton.h"
#include "app/util/HttpUtils.h"
#include "core/config/BuildConfig.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "luabridge/Widgets.h"
#include "luabridge/widgets/Bridges.h"
#include "platform/base/crypto.h"
#include "platform/gfx/texture/texture.h"
#include "platform/io/file.h"
#include "ui/sprites/UITexture.h"

namespace client {

namespace {

// Every other number downloads and saves, unless the picture is held.
enum LoadType : int32_t { kDownload = 0, kSavedCopyFirst = 1, kDownloadAgain = 2, kSkin = 3 };

// Players choose their portraits, and a small file can hold a picture that fills the memory.
constexpr int64_t kMostPixels = 2048 * 2048;

// Addresses may change with each visit, so copies that nobody asks for any more pile up.
constexpr int64_t kMostSaved = 100 << 20;
void emptyIfLarge(const std::string& folder) try {
  int64_t size = 0;
  if (folderExists(folder))
    for (const std::string& copy : listFiles(folder)) size += fileSize(copy);
  if (size > kMostSaved) emptyFolder(folder);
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
    const std::string copy = type == kDownload ? "" : savedCopyOf(url);
    if (type != kSavedCopyFirst || !fileExists(copy)) return download(url, copy);
    const auto loaded = [=, this](const std::string&, Texture2D* got) {
      if (got || !isWanted(url)) return complete(url, got);
      download(url, copy);  // a damaged one is replaced
    };
    HttpUtils::Inst().GetTextureStr(BuildConfig::ToUrlPath(copy), loaded, "", kMostPixels);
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
    int32_t requests = 0;  // that were not stopped
    Ref<Texture2D> texture;
    std::vector<Target> targets;  // the widgets that wait for it
  };

  // Nothing for a widget that is gone or of another class.
  static UITexture* widgetOf(const Target& target) {
    const auto [findId, componentId] = target;
    return uiDirectory().exists(findId) ? as<UITexture>(uiDirectory().component(findId, componentId)) : nullptr;
  }

  // By the whole address: many servers end all of theirs alike.
  std::string savedCopyOf(const std::string& url) {
    const std::string folder = BuildConfig::GetWritePath() + "/webpictures";
    if (!std::exchange(tidied_, true)) emptyIfLarge(folder);
    return folder + "/" + md5(ByteView(url));
  }

  bool isWanted(const std::string& url) const {
    const auto entry = entries_.find(url);
    return entry != entries_.end() && entry->second.requests > 0;
  }

  void download(const std::string& url, const std::string& saveAs) {
    const auto loaded = [=, this](const std::string&, Texture2D* got) { complete(url, got); };
    HttpUtils::Inst().GetTextureStr(url, loaded, saveAs, kMostPixels);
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
