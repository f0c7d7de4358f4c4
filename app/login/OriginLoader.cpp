#include "app/login/OriginLoader.h"

#include <algorithm>
#include <iterator>

#include "app/login/OriginSceneManager.h"
#include "app/login/SceneData.h"
#include "app/util/HttpUtils.h"
#include "core/config/BuildConfig.h"
#include "core/log/CLog.h"
#include "core/streams/FileUtils.h"
#include "platform/app/paths.h"
#include "platform/assets/bundle.h"
#include "platform/assets/scenes.h"
#include "platform/base/log.h"
#include "platform/io/file.h"
#include "platform/io/safe_path.h"
#include "platform/object/clone.h"
#include "resources/download/ABFileStream.h"
#include "resources/tables/EncryptResInfo.h"

namespace client {

namespace {

std::string cachedPath(const std::string& name) {
  return under(BuildConfig::GetWritePath(), "scenes", name + "_v0.assetbundle");
}

std::string packagedPath(const std::string& name) {
  return under(assetsFolder(), EncryptResInfo::GetEncodeStr("scenes"),
               EncryptResInfo::GetEncodeStr(name + ".assetbundle"));
}

// The game was installed anew since the copy was made.
bool isOutdated(const std::string& name) {
  const std::string from = packagedPath(name);
  // Installers may keep the times at which the files were built.
  return fileExists(from) && std::max(lastWriteTime(from), birthTime(from)) > lastWriteTime(cachedPath(name));
}

std::shared_ptr<BundleRequest> requestBundle(const std::string& path) {
  if (!BuildConfig::IsIos()) return std::make_shared<BundleRequest>(path);
  return std::make_shared<BundleRequest>(Bundle::idOf(path), [path] { return ABFileStream(path).ReadRest(); });
}

}  // namespace

// --- Loading

void OriginLoader::LoadScene(const std::string& name, LoadSceneCallback callBack) {
  cachedPath(name);  // refuses a bad name while there is a caller to tell
  if (!_busy && name == _currSceneName) {
    CLog::Info("KeyLog LoadScene _currSceneName == name :" + name);
    return callBack();
  }
  if (_busy && !_wanted.empty() && name != _wanted) {
    logError("已经有场景：" + _wanted + "在加载了， 无法加载场景：" + name);
    return callBack();
  }
  _wanted = name;
  _loads.push_back({name, std::move(callBack)});
  if (!_busy) start(follow(*this));
}

// Brings in and takes out until the wanted scene is there. The steps are routines of their own, so that it goes on
// whatever they throw.
Routine OriginLoader::follow(OriginLoader& me) {
  me._busy = true;
  while (me._wanted != me._currSceneName) {
    if (me._currSceneName.empty()) {
      const std::string name = me._wanted;
      co_await ended(me.start(bringIn(me, name)));
      if (me._currSceneName.empty() && me._wanted == name) me._wanted.clear();  // it can't be had
    } else {
      co_await ended(me.start(takeOut(me)));
      me._currSceneName.clear();
    }
    if (me._currSceneName.empty()) me.closeBundles();
    if (me._wanted != me._currSceneName) me.tellOfEnds();
  }
  me._busy = false;
  me.tellOfEnds();  // whoever hears it may ask for the next one
}

// A load is over when its scene is there, or neither there nor wanted.
void OriginLoader::tellOfEnds() {
  const auto goesOn = [this](const Load& load) { return (load.name == _wanted) != (load.name == _currSceneName); };
  const auto over = std::ranges::stable_partition(_loads, goesOn);
  const std::vector<Load> told(std::make_move_iterator(over.begin()), std::make_move_iterator(over.end()));
  _loads.erase(over.begin(), over.end());
  for (const Load& load : told) load.callBack();
}

Routine OriginLoader::bringIn(OriginLoader& me, std::string name) {
  const std::string path = cachedPath(name);
  CLog::Info(name + " KeyLog LoadScene platform " + std::string(platformName(runtimePlatform())));
  CLog::Info("KeyLog LoadScene realPath" + path);
  CLog::Info("KeyLog loadScene requst" + path + "  loadingName:" + name);
  co_await ended(me.start(openBundle(me, name, &OriginLoader::_sceneBundle)));
  CLog::Info("KeyLog loadScene requst.assetBundle" + (me._sceneBundle ? me._sceneBundle->id() : ""));
  if (!me._sceneBundle) co_return logError("加载场景资源失败：" + path);

  // Before the scene, which then has its light from its first picture on.
  co_await ended(me.start(openBundle(me, name + "_data", &OriginLoader::_dataBundle)));
  me._airBefore = renderSettings();
  const auto request = loadScene(name);
  co_await until(bind<&SceneRequest::done>(request));
  if (request->failed()) co_return logError("加载场景资源失败：" + path);
  me._currSceneName = name;
  renderSettings().lightmapMode = 0;  // without directions
  me.applyLightData();
}

Routine OriginLoader::openBundle(OriginLoader& me, std::string name, Ref<Bundle> OriginLoader::* into) {
  const std::string path = cachedPath(name);
  for (bool fresh = !fileExists(path) || isOutdated(name);; fresh = true) {
    if (fresh) co_await ended(me.start(copyPackaged(me, name)));
    if (!fileExists(path)) co_return;
    const auto request = requestBundle(path);
    co_await until(bind<&BundleRequest::done>(request));
    Bundle* const bundle = request->bundle();
    // An archive opens although a file in it is damaged. Of a fresh copy, whatever is sound is shown.
    if (bundle && (fresh || bundle->check().empty())) {
      me.*into = bundle;
      co_return;
    }
    if (bundle) bundle->unload(true);
    deleteFile(path);
    if (fresh) co_return;
    CLog::Warn("The copy " + path + " was damaged and is made anew");
  }
}

Routine OriginLoader::copyPackaged(OriginLoader&, std::string name) {
  const std::string from = packagedPath(name), to = cachedPath(name);
  if (fileExists(from)) co_return void(FileUtils::CopyFile(from, to, true));
  // It may lie inside the app's package, which only requests can read.
  const auto done = std::make_shared<bool>(false);
  HttpUtils::Inst().DownloadFile(from, to, [done](WebRequest&) { *done = true; });
  co_await until([done] { return *done; });
}

void OriginLoader::applyLightData() {
  const std::vector<std::string> names = _dataBundle ? _dataBundle->names() : std::vector<std::string>();
  const SceneObject* const original = names.empty() ? nullptr : _dataBundle->load<SceneObject>(names.front());
  if (!original) return;
  _dataObj = clone(*original);
  if (auto* data = _dataObj->get<SceneData>()) data->ApplyData();
}

// Unless a map has brought its own meanwhile.
void OriginLoader::takeBackLightData() const {
  auto* data = _dataObj ? _dataObj->get<SceneData>() : nullptr;
  if (!data || !data->IsApplied()) return;
  const std::vector<Lightmap> lightmaps = renderSettings().lightmaps;
  renderSettings() = _airBefore;
  renderSettings().lightmaps = lightmaps;
}

void OriginLoader::UpdateScene(const std::string& folderUrl, const std::string& name, LoadSceneCallback cb) {
  HttpUtils::Inst().DownloadFile(folderUrl + name + ".assetbundle", cachedPath(name), [cb](WebRequest&) { cb(); });
}

// --- Unloading

void OriginLoader::UnloadScene() {
  if (_wanted.empty())
    return logError(_currSceneName.empty() ? "要卸载的场景名字为空！"
                                           : "卸载场景异常！ loading:False  _isDispossing:True _currSceneName:" +
                                                 _currSceneName + " _toLoadSceneName:" + _currSceneName);
  _wanted.clear();
  if (!_busy) start(follow(*this));
}

Routine OriginLoader::takeOut(OriginLoader& me) {
  CLog::Info("KeyLog UnloadScene:" + me._currSceneName);
  me.takeBackLightData();
  destroyNow(me._dataObj);
  OriginSceneManager::GetIns().DestoryActionController();
  const auto request = unloadScene(me._currSceneName);
  co_await until(bind<&SceneRequest::done>(request));
  CLog::Info("KeyLog UnloadScene " + me._currSceneName + " succ");
}

void OriginLoader::closeBundles() {
  if (_dataBundle) _dataBundle->unload(true);
  if (_sceneBundle) _sceneBundle->unload(true);
}

void OriginLoader::describe(ClassOf<OriginLoader>& c) { c.name("OriginLoader").base<Component>(); }

}  // namespace client
