// What ResourceSingleton does beside loading: look-ups in the table, locks, files that aren't in the table, and the
// resources that stand in for missing ones.
#include <algorithm>

#include "core/LDebug.h"
#include "core/config/BuildConfig.h"
#include "core/config/DataConfig.h"
#include "core/config/EngineQualitySet.h"
#include "core/config/Enumerations.h"
#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"
#include "graphics/TextureManager.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "resources/ResourceSingleton.h"
#include "resources/ResourceSource.h"
#include "resources/types/DynamicResource.h"
#include "resources/types/ErrorTex.h"
#include "resources/types/ResinfoResource.h"
#include "resources/ui/UIDataResource.h"

namespace client {

// The table

ResInfoPtr ResourceSingleton::GetResInfo(int32_t resId) {
  // Also null before the table's manager is registered and after UnLoadAll(true), so callers must
  // check. The getters below turn null into a neutral value.
  return m_resinfoMgr ? m_resinfoMgr->CheckResInfo(resId) : nullptr;
}

bool ResourceSingleton::HasResource(int32_t uID) {
  // With no extra pack, or once it is downloaded, the answer is true for whatever id is asked,
  // even one that the table doesn't know.
  if (!GlobalConfig::s_bHasExtraPack || BuildConfig::isMicroend || GlobalConfig::s_bExtraPackDownloaded) return true;
  const auto table = m_resinfoMgr ? m_resinfoMgr->GetCsv() : nullptr;
  const ResInfoPtr row = table ? table->GetResInfo(uID) : nullptr;
  // While the pack is still to come, only rows of the first resources count, and an unknown id
  // gives false.
  return row && ResourceSource::Inst().IsFirstRes(*row);
}

int32_t ResourceSingleton::GetResourceExr(int32_t nResID) {
  const ResInfoPtr row = GetResInfo(nResID);
  // An unknown id can't be told from a row whose value is 0.
  return row ? row->m_ResExr : 0;
}
std::string ResourceSingleton::GetResourceExrString(int32_t nResID) {
  const ResInfoPtr row = GetResInfo(nResID);
  return row ? row->m_ExtString : "";
}
int32_t ResourceSingleton::GetResourceSize(int32_t nResID) {
  const ResInfoPtr row = GetResInfo(nResID);
  return row ? row->m_Size : 0;
}
eResType ResourceSingleton::GetResourceType(int32_t nResID) {
  const ResInfoPtr row = GetResInfo(nResID);
  return row ? row->m_Type : eResType::eUnDefine;
}
int32_t ResourceSingleton::GetResourceID(const std::string& str) {
  const auto table = m_resinfoMgr ? m_resinfoMgr->GetCsv() : nullptr;
  return table ? table->GetIdByName(str) : 0;
}
std::string ResourceSingleton::GetResourceName(int32_t uID) {
  const auto table = m_resinfoMgr ? m_resinfoMgr->GetCsv() : nullptr;
  // A caller that tests for a missing table has to compare with this word, not with an empty
  // string.
  return table ? table->GetNameById(uID) : "nullres";
}
void ResourceSingleton::UpdateToMem(const std::shared_ptr<AllResinfo_Csv>& csv) {
  if (m_resinfoMgr) m_resinfoMgr->DynamicAddResInfo(csv);
}

// Locks

void ResourceSingleton::UnLockResource(int32_t iresID) {
  ResourceManager* manager = GetManager(GetResourceType(iresID));
  if (!manager) return;
  UnLoadResource(GetResource(iresID));  // its time begins anew
  // An id can have several resources at its manager. Each loses its lock and gives back one
  // preload. After two locked loads of one resource the count is 2, and a single unlock clears the
  // lock but leaves the count at 1.
  for (const ResourcePtr& res : manager->AllOf(iresID)) {
    res->SetLockResource(false);
    UnLoadPreload(res);
  }
}

void ResourceSingleton::UnLoadPreload(const ResourcePtr& res) {
  // LoadResourceByID raises the count for each locked load. Stopping at zero keeps a surplus
  // unlock from giving back a reference that belongs to someone else.
  if (res->m_nPreloadRefs <= 0) return;
  --res->m_nPreloadRefs;
  if (res->GetRef() > 1) UnLoadResource(res);  // else whoever asked for it has given it back himself
}

// Files that aren't in the table

int32_t ResourceSingleton::freeDynamicId(const DynamicRequest& request, const OnDynamicResourceLoaded& notify,
                                         const char* noNotify) {
  // Both callers take 0 as a refusal and return false before they change any setting.
  if (GlobalConfig::s_PlatformFlash) {
    LDebug::Error("Flash Platform not support!");
    return 0;
  }
  // Each DynamicRequest carries one request at a time: notify is filled by startDynamic and
  // emptied by deliver. As m_dy and m_http are separate, one of each kind can be under way
  // together. This refusal writes no message.
  if (request.notify) return 0;
  if (!notify) {
    LDebug::Warning(noNotify);
    return 0;
  }
  auto* manager = dynamic_cast<DynamicResourceManager*>(GetManager(eResType::eDynamic));
  if (manager) return manager->GetFreeResId();
  LDebug::Error("dyMgr is null");
  return 0;
}

bool ResourceSingleton::DownDynamicResource(const std::string& strLocalCache, const std::string& strLocalResUrl, bool,
                                            const OnDynamicResourceLoaded& notify, int32_t uLoadWeigth,
                                            bool bPopStream) {
  const int32_t id = freeDynamicId(m_dy, notify, "请求动态资px源的时候，不准不处理px完成回调！");
  if (id == 0) return false;
  // Written once an id is certain, so that a refused call leaves the path of a running request
  // alone, and before startDynamic, because the load may begin within it.
  DataConfig::s_strLocalDynamicResPath = strLocalResUrl;
  return startDynamic(m_dy, id, notify, DynamicResource::FLAG_DYNAMIC_LOCAL, strLocalCache, uLoadWeigth, bPopStream);
}

bool ResourceSingleton::DownHttpDyResource(const std::string& strLocalCache, const std::vector<std::string>& strHttpUrl,
                                           bool bCanStop, const OnDynamicResourceLoaded& notify, int32_t uLoadWeigth,
                                           bool bPopStream, int64_t nMostBytes) {
  const int32_t id = freeDynamicId(m_http, notify, "请求下载px资源的时候，不准不处理完px成回调！");
  if (id == 0) return false;
  auto& urls = DataConfig::s_vDynamicResPath;
  // Emptied first, so that no address of an earlier, longer list stays behind the new ones.
  // Addresses beyond the size of this list are left out.
  urls = {};
  std::copy_n(strHttpUrl.begin(), std::min(strHttpUrl.size(), urls.size()), urls.begin());
  // The last list may have been longer.
  if (size_t(DataConfig::s_nCurUseHttpUrl) >= strHttpUrl.size()) DataConfig::s_nCurUseHttpUrl = 0;
  // These settings are shared and not kept per request, which is one more reason why freeDynamicId
  // lets no second http request in while the first is open.
  DynamicResource::s_nMostBytes = nMostBytes;
  DataConfig::s_HttpsTempfilePath = strLocalCache;
  DataConfig::s_vDynamicResCanStopDownLoad = bCanStop;
  return startDynamic(m_http, id, notify, DynamicResource::FLAG_DYNAMIC_HTTP, strLocalCache, uLoadWeigth, bPopStream);
}

bool ResourceSingleton::startDynamic(DynamicRequest& request, int32_t id, const OnDynamicResourceLoaded& notify,
                                     int32_t exr, const std::string& label, int32_t uLoadWeigth, bool bPopStream) {
  // The kind is told by address, so callers must pass m_dy or m_http itself; a copy would count as
  // not http.
  const bool http = &request == &m_http;
  const std::string kind = http ? "http " : "";
  const OnResourceLoaded loaded = http ? OnResourceLoaded(bind<&ResourceSingleton::OnHttpDyResLoaded>(this))
                                       : OnResourceLoaded(bind<&ResourceSingleton::OnDynamicResLoaded>(this));
  // The last argument makes exr replace the row's value even if it is 0. The null result covers an
  // id without a row, a missing manager and a file that is known to be absent.
  const ResourcePtr res = LoadResourceByID(id, loaded, uLoadWeigth, exr, {}, false, true);
  if (!res) return false;
  // The cast relies on the id coming from DynamicResourceManager. The flag must be set before
  // deliver, which chooses between PopStream and GetStream by it.
  static_cast<DynamicResource&>(*res).IsPopStream = bPopStream;
  // Both fields are set before the states are looked at, since deliver compares res with the
  // request and takes notify from it.
  request.res = res;
  request.notify = notify;
  // LoadResourceByID adds no event to a resource that is already loaded, so the result is
  // delivered here. notify can therefore run before the caller gets its return value.
  if (res->IsLoaded()) {
    LDebug::Log(kind + "dynamic resource cache hit ", id, label, 0);
    deliver(request, res);
  } else if (res->GetResState() == eResourceState::eNoFile) {
    LDebug::Warning(kind + "dynamic res not found ", label);
    deliver(request, res);
  } else {
    LDebug::Log(kind + "dyResId can use ", id, {}, 0);
  }
  // True tells that the request was accepted, not that the file came: a missing file is delivered
  // as well.
  return true;
}

void ResourceSingleton::deliver(DynamicRequest& request, const ResourcePtr& res) {
  // Events of a resource that this request no longer waits for end here. OnDynamicFailed relies on
  // it when it tries both requests without knowing the kind.
  if (request.res != res) return;
  auto& dynamic = static_cast<DynamicResource&>(*res);
  const StreamPtr stream = dynamic.IsPopStream ? dynamic.PopStream() : dynamic.GetStream();
  // The resource is kept in toUnload while notify uses its stream. It is given back by the next
  // delivery or by UpdateForDestroy, whichever comes first.
  UnLoadResource(std::exchange(request.toUnload, res));
  // A second event for the same resource now fails the comparison above, so notify is called once.
  request.res = nullptr;
  // Another request may follow from within.
  std::exchange(request.notify, {})(stream);
}

void ResourceSingleton::OnDynamicFailed(const ResourcePtr& res) {
  deliver(m_dy, res);
  deliver(m_http, res);
}

// What stands in for what is missing

namespace {

auto inPlaceOf(std::string_view key) {
  // The key is captured as a view, so its text must live until the load ends, which may be long
  // after this returns.
  return [=](const Ref<Texture>& tex) { ErrorTex::SetErrorTex(key, tex); };
}

// Development mode reads no resource table, and does without the default pictures then.
ResourcePtr loadDefault(ResourceSingleton& resources, int32_t id, const OnResourceLoaded& loaded) {
  // Asking for the row first avoids the error that LoadResourceByID logs for an unknown id.
  if (GlobalConfig::UseDevelop() && !resources.GetResInfo(id)) return nullptr;
  return resources.LoadResourceByID(id, loaded, 2);
}

}  // namespace

void ResourceSingleton::OnEngineInitedAndProLoadResLoaded() {
  if (PlatformDefine::UsesRawFiles() && !GlobalConfig::UseDevelop())
    m_rUIDataResource = std::dynamic_pointer_cast<UIDataResource>(LoadResourceByID(DataConfig::s_UIDataID, {}, 0));

  SceneObject* root = SceneObject::make("ResourceRoot");
  const auto child = [&](const char* name) {
    SceneObject* object = SceneObject::make(name);
    object->transform().setParent(&root->transform(), Transform::Keep::Local);
    return &object->transform();
  };
  // UnLoadAll destroys this root at the very end, so objects that should go with it are hung below
  // it.
  s_gResourceRootGameObject = root;
  s_gUIAtlasRootTransform = child("UIAtlasRoot");
  s_gUIFontRootTransform = child("UIFontsRoot");

  // This one is requested at once, even when the others are put off.
  m_rPinkResource = holdTexture(DataConfig::s_ErrorTexID, inPlaceOf(GlobalConfig::s_PINKERROR));
  m_fCurDelayTime = 0;
  // If set, SingletonUpdate adds up m_fCurDelayTime and requests the rest once it exceeds 4.5.
  m_bDelayPreLoadDefaultRes = GlobalConfig::s_bDelayLoadErrorTex;
  if (!m_bDelayPreLoadDefaultRes) _ProLoadResAfterEngineInited();
}

// Loads a texture and hands it on.
ResourcePtr ResourceSingleton::holdTexture(int32_t id, const std::function<void(const Ref<Texture>&)>& use) {
  // The lambda holds its own copy of use, because the load can end after holdTexture has returned.
  // A load that failed is passed over.
  const auto loaded = [use](const ResourcePtr& res) {
    if (res->IsLoaded()) use(InstanceAs<Texture>(res->InstantiateGameObjectAndCombine(eCullLayerDefine::eCL_Default)));
  };
  const ResourcePtr res = loadDefault(*this, id, loaded);
  // A resource that is already loaded got no event, so without this call a cached picture would
  // never reach use.
  if (res && res->IsLoaded()) loaded(res);
  // The caller has to keep the result, as releaseHeld gives back the reference through it.
  return res;
}

void ResourceSingleton::_ProLoadResAfterEngineInited() {
  // Cleared first, so that SingletonUpdate doesn't run this again in the next frame.
  m_bDelayPreLoadDefaultRes = false;
  m_rTransparentResource = holdTexture(DataConfig::s_TransparentTexID, inPlaceOf(GlobalConfig::s_TRANSPARENTERROR));
  m_blockTex = holdTexture(DataConfig::s_SceneBlackID, inPlaceOf(GlobalConfig::s_BLOCKTEX));
  if (GlobalConfig::s_UseErrorResource) {
    m_ShadowTex = loadDefault(*this, DataConfig::s_FootShadowID, {});
    m_DefaultTex = holdTexture(DataConfig::s_DefaultTexID, inPlaceOf(GlobalConfig::s_DEFAULTWHITE));
  }
  // An id of 0 means that there is no default model. The request bypasses loadDefault, so a
  // missing row is logged in development mode too.
  if (DataConfig::s_DefaultModelID != 0) m_defaultModel = LoadResourceByID(DataConfig::s_DefaultModelID, {}, 2);
  // Once the distortion texture is held, a further run must not request it again: the field would
  // be overwritten and its reference lost.
  if (!EngineQualitySet::s_OpenRunTimerDistortion || m_ObjectDistortionTexRes) return;
  // A pointer to the member lets one function serve both textures. The manager is looked up when
  // the texture arrives, since it may be gone by then.
  const auto distorts = [](Ref<Texture> TextureManager::* which) {
    return [=](const Ref<Texture>& tex) {
      if (TextureManager::Inst()) TextureManager::Inst()->*which = tex;
    };
  };
  m_ObjectDistortionTexRes =
      holdTexture(DataConfig::s_DistortionID, distorts(&TextureManager::NormalDistortionTexture));
  m_ObjectDistortionAlphaTexRes =
      holdTexture(DataConfig::s_DistortionAID, distorts(&TextureManager::AlphaDistortionTexture));
}

void ResourceSingleton::releaseHeld() {
  // The textures are taken from TextureManager before the resources that made them are given back.
  if (TextureManager* textures = TextureManager::Inst())
    textures->NormalDistortionTexture = textures->AlphaDistortionTexture = nullptr;
  // Each field is emptied as it is given back, so a second run passes nulls, which UnLoadResource
  // ignores. A newly added held resource belongs in this list.
  for (ResourcePtr* held : {&m_rPinkResource, &m_rTransparentResource, &m_rUIDataResource, &m_ObjectDistortionTexRes,
                            &m_blockTex, &m_ShadowTex, &m_DefaultTex, &m_ObjectDistortionAlphaTexRes, &m_defaultModel})
    UnLoadResource(std::exchange(*held, nullptr));
  ErrorTex::Clear();
}

bool ResourceSingleton::IsUIDataLoaded() const {
  // Development mode counts as loaded without looking at the resource.
  return GlobalConfig::UseDevelop() || (m_rUIDataResource && m_rUIDataResource->IsLoaded());
}
float ResourceSingleton::GetUIDataLoadProgress() const {
  if (GlobalConfig::UseDevelop()) return 1;
  const auto* data = dynamic_cast<UIDataResource*>(m_rUIDataResource.get());
  return data ? data->UIDataLoadProgress() : 0;
}
bool ResourceSingleton::TryGetUIInstBundle(int32_t uiIndex, UIInstBundle& bundle) const {
  auto* data = dynamic_cast<UIDataResource*>(m_rUIDataResource.get());
  // When no UI data is held, the result is false and bundle stays as it was.
  return data && data->TryGetUIInstBundle(uiIndex, bundle);
}

}  // namespace client
