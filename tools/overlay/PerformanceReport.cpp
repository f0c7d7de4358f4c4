/*
 * Collects figures from the engine's singletons as lines of text for the debug overlay, and counts
 * of what is alive by name. PerformanceReport passes one list through five functions, each of
 * which adds the lines of its subject; nothing is kept between calls. Most singletons are used
 * without a check, so the engine has to be up: GameDebugInfo::onGui asks for that before it wants
 * a report, and ObjectCounts asks by itself.
 */
#include "tools/overlay/PerformanceReport.h"

#include "core/config/EngineQualitySet.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "effects/combines/ElementCombineSingleton.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "graphics/TextureManager.h"
#include "objects/FloatStringEffectManager.h"
#include "objects/ObjectSingleton.h"
#include "objects/UIObjectSingleton.h"
#include "objects/animation/ModelObject.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/EffectObject.h"
#include "objects/manager/MovingCounts.h"
#include "platform/app/screen.h"
#include "platform/app/system_info.h"
#include "platform/app/time.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/gfx/device/context.h"
#include "platform/lua/collections.h"
#include "platform/object/find.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"
#include "scene/SceneSingleton.h"
#include "scene/streaming/SceneObject3D.h"
#include "ui/panels/UIDrawCall.h"
#include "ui/panels/UIPanel.h"

namespace client {
namespace {

// It is a vector itself, so a finished report can be returned as it is.
class Lines : public std::vector<std::string> {
 public:
  // Turns each piece into text and joins them, so that "GCCount " and 12 give the line "GCCount
  // 12".
  void add(const auto&... pieces) { push_back((std::string() + ... + text(pieces))); }

 private:
  static std::string text(std::string_view piece) { return std::string(piece); }
  // Takes integers of every width. Floating numbers have no overload here, so callers cut or
  // format them first.
  static std::string text(std::integral auto number) { return toText(int64_t(number)); }
};

// Divides by 1048576: 1572864 bytes with one decimal are 1.5.
std::string megabytes(int64_t bytes, int decimals) { return fixed(double(bytes) / (1 << 20), decimals); }

// Looks at every object of the map on each call. Classes derived from T count too; an empty handle
// adds nothing.
template <class T>
int32_t countOf(bool bStatic) {
  int32_t count = 0;
  for (const auto& [handle, object] : ObjectSingleton::Inst()->_GetObjectMap(bStatic))
    count += dynamic_cast<const T*>(object.get()) != nullptr;
  return count;
}

void addMain(Lines& lines) {
  lines.add(truncate(GlobalConfig::GetFps()), "/", truncate(GlobalConfig::GetAvgFps()), "  ",
            RunTimeText(int64_t(secondsSinceStart())));
  lines.add("分辨率：", screenWidth(), " : ", screenHeight());
  ObjectSingleton& objects = *ObjectSingleton::Inst();
  // There may be no player's object yet; then the line with the position is left out.
  if (const DisplayObjectVx* player = objects.GetDisplayObject(objects.picking().GetMVPObject())) {
    const Vec3 at = player->motion().GetPos();
    lines.add("(", fixed(at.x, 2), " ", fixed(at.z, 2), ")");
  }
  lines.add("相机: depth ", fixed(RenderConfig::CameraHeight, 2), ", rot ", fixed(RenderConfig::CameraRotateAngle, 2),
            " , look ", fixed(RenderConfig::CameraLookAngle, 2));
}

void addMemory(Lines& lines) {
  const int64_t used = heapUsedBytes(), reserved = heapReservedBytes();
  // The total is never taken as less than the heap's reserve, so that the used part below can't
  // fall under the heap's own use. With 100 used, 150 reserved and 400 in all, the line shows 350
  // / 50 / 400; were the total reported as 0, it would show 100 / 50 / 150.
  const int64_t all = std::max(usedMemoryBytes(), reserved), unused = reserved - used;
  lines.add("Heap used/all: ", megabytes(used, 3), " / ", megabytes(reserved, 3));
  lines.add("Total used/unuse/all: ", megabytes(all - unused, 1), " / ", megabytes(unused, 1), " / ",
            megabytes(all, 3));
  // The scripts' memory comes in units of 1024 bytes. It is widened first, so that the product
  // doesn't overflow 32 bits.
  lines.add("LuaMem : ", megabytes(int64_t(CsCallLuaMgr::LuaMemory()) * 1024, 3));
  lines.add("Graphics: ", megabytes(graphicsMemory(), 3));
  lines.add("GCCount ", luaCollections());  // only the scripts' memory is ever collected
}

void addPlace(Lines& lines) {
  const SceneSingleton& scene = *SceneSingleton::Inst();
  const Vec3 focus = scene.GetFocus();
  if (scene.GetTerrainTypeFast(focus.x, focus.z) == eTerrainType::eTT_Carpet) lines.add("房间区域");
  // A scene without areas gets no line, so the report's length varies; the overlay sizes its panel
  // by the lines it gets.
  if (const int32_t areas = scene.GetTerrainAreaCount(); areas >= 1)
    lines.add("Area:", scene.GetTerrainAreaIndex(focus.x, focus.z), ", Total:", areas);
}

void addObjects(Lines& lines) {
  using Quality = EngineQualitySet;
  ObjectSingleton& objects = *ObjectSingleton::Inst();
  const ElementCombineSingleton& combines = *ElementCombineSingleton::Inst();
  // A type without a factory has nothing cached and shows 0.
  const auto cached = [&](eObjectType type) {
    const ObjectFactory* factory = objects.GetObjectFactory(type);
    return factory ? factory->GetCacheObjectNums() : 0;
  };
  const int32_t empty = objects.EmptyDisplayNums();
  lines.add("形象：", objects.DisplayObjectVxNums(), empty > 0 ? " , 空形象：" + toText(empty) : "");
  // Here and in the next line, a number after a slash is the limit from the quality settings for
  // the one before it.
  lines.add("复杂对象：", objects.shield().ShieldStrategyCount(), " / ", Quality::s_MaxShowComplexObjectNums,
            " , 屏蔽：", objects.ShieldCount());
  lines.add("元素： 可见 ", combines.AllowElementCombineNums(), " / ", Quality::s_MaxTheSameTimeElementCombineNums,
            " , 创建 ", combines.ElCombineNums(), " / ", Quality::s_MaxSameTimeCreatedEleNum, " , 重要 ",
            combines.ImportantELCombineNum());
  lines.add("listEmptyCount : ", combines.GetListEmptyCount(), " , CurHandleMax : ", combines.GetCurHandleMax());
  lines.add("RenderObj: ", GlobalConfig::s_RenderObjectNums);
  lines.add("模型缓存：", cached(eObjectType::eModelObject));
  lines.add("特效缓存：", cached(eObjectType::eEffectObject));
  lines.add("UI实例：", UIObjectSingleton::Inst()->GetUIObjectNums());
  lines.add("UIPanel : ", UIPanel::list().size());
  lines.add("UIDrawCall active：", UIDrawCall::activeList().size(), " , inactive: ", UIDrawCall::inactiveList().size());
  lines.add("飘字：", FloatStringEffectManager::Inst()->GetFloatStringCount());
  lines.add("静态对象：", objects.GetStaticObjectsNums());
  // Indented lines split up the total above them. Only the named classes are counted, so the parts
  // may come to less than the total. Merged objects are looked for among the static ones alone.
  lines.add("   模型:", countOf<ModelObject>(true), " ， 合并物件：", countOf<SceneMergedObject>(true),
            " ， 特效:", countOf<EffectObject>(true));
  lines.add("动态对象：", objects.GetDynamicObjectsNums());
  lines.add("   模型:", countOf<ModelObject>(false), " ， 特效:", countOf<EffectObject>(false));
}

void addResources(Lines& lines) {
  // As with the factories, a type without a manager shows 0 instead of failing.
  const auto held = [](eResType type) {
    const ResourceManager* manager = ResourceSingleton::Inst()->GetManager(type);
    return manager ? manager->GetResourcesNums() : 0;
  };
  lines.add("资源: ", Resource::s_uTotalNums, " : ", megabytes(Resource::s_uTotalSize, 3));
  lines.add("  UI：", held(eResType::ePlumeResource), "  Model：", held(eResType::eModel), "  Effect：",
            held(eResType::eEffect), "  Tex：", held(eResType::eTex));
  const TextureManager& textures = *TextureManager::Inst();
  lines.add("NormalTex : ", textures.NormalTexCount(), " , RT : ", textures.RenderTexCount());
}

}  // namespace

std::vector<std::string> PerformanceReport() {
  Lines lines;
  // The order here is the order of the lines on the screen.
  for (const auto add : {addMain, addMemory, addPlace, addObjects, addResources}) add(lines);
  return lines;
}

std::vector<std::string> DevelopmentReport() {
  const MovingCounts all = MovingCounts::now();
  Lines lines;
  // An empty line sets these figures apart, since UpdateGameDevelopeInfo adds them to the text
  // that is already there.
  lines.add("");
  lines.add("AnimObjNum: ", all.AnimObjectNums);
  lines.add("BoneNum: ", all.BoneNums, "/", all.BoneObjectNums);
  lines.add("ParticleNum: ", all.ParticleNums, "/", all.ParticleObjectNums);
  return lines;
}

std::map<std::string, int> ObjectCounts() {
  // Before the engine is up the singletons may not be used, so the answer is an empty map and not
  // one of zeros.
  if (!GlobalConfig::s_EngineInited) return {};
  ObjectSingleton& objects = *ObjectSingleton::Inst();
  // These entries are there even at 0, whereas a resource or a root has one only while it exists.
  std::map<std::string, int> counts{{"resources", Resource::s_uTotalNums},
                                    {"engine objects", objects.GetObjectsNum()},
                                    {"displays", objects.DisplayObjectVxNums()},
                                    {"combines", ElementCombineSingleton::Inst()->ElCombineNums()},
                                    {"instances of views", UIObjectSingleton::Inst()->GetUIObjectNums()},
                                    {"floating numbers", FloatStringEffectManager::Inst()->GetFloatStringCount()}};
  // These tell what it is that has stayed.
  for (int32_t type = 0; type < eResType::eMaxResTypeNum; ++type)
    if (const ResourceManager* manager = ResourceSingleton::Inst()->GetManager(type))
      for (const auto& [id, resource] : manager->GetMapResource()) ++counts["resource " + resource->GetOrgName()];
  // Roots may share a name; their counts are added up under one entry.
  for (SceneObject* root : rootObjects())
    counts["in " + root->name()] += int(root->getAllInChildren<Transform>(true).size());
  return counts;
}

// A unit appears once the whole time reaches it, and all smaller ones follow even at zero: 59
// gives 59秒, 3605 gives 1小时0分5秒, and 90061 gives 1天1小时1分1秒.
std::string RunTimeText(int64_t seconds) {
  std::string text;
  if (seconds >= 86400) text += toText(seconds / 86400) + "天";
  // The remainder takes off what the larger unit has shown. Days have none, so they go on
  // counting.
  if (seconds >= 3600) text += toText(seconds / 3600 % 24) + "小时";
  if (seconds >= 60) text += toText(seconds / 60 % 60) + "分";
  return text + toText(seconds % 60) + "秒";
}

}  // namespace client
