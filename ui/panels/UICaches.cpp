/*
 * Holds used materials, vertex lists and children lists until somebody needs one again. Taking
 * moves an entry out of its shelf, and giving back moves it in if a limit allows, so nothing on a
 * shelf is in use elsewhere as long as the giver lets go of it. Materials lie under a name and
 * vertex lists under their capacity, while children lists form a plain stack. Plain, clipped and
 * masked materials are made when the shelf has none; merged ones are not. The shelves are globals
 * without locks.
 */
#include "ui/panels/UICaches.h"

#include <algorithm>
#include <map>

#include "core/LDebug.h"
#include "platform/base/number.h"
#include "platform/gfx/material/material.h"
#include "platform/registry/registry.h"
#include "ui/base/PlumeHelper.h"
#include "ui/panels/UIGeometry.h"

namespace client {

namespace {

// Materials by the name of their shader. Each goes into the first free slot, and comes from the first or the last one
// that is in use.
class MaterialShelf {
 public:
  // The end of a row from which take() searches: of an empty slot, A and B, First gives A and Last
  // gives B.
  enum Taken { First, Last };
  MaterialShelf(size_t mostOfOneName, size_t mostInAll, Taken taken = First)
      : mostOfOneName_(mostOfOneName), mostInAll_(mostInAll), taken_(taken) {}

  Material* take(const std::string& name) {
    std::vector<Ref<Material>>& row = rows_[name];
    // The slot is emptied but stays in the row, so the row keeps its length and put() can fill the
    // gap.
    for (size_t i = 0; i < row.size(); ++i)
      if (Material* held = std::exchange(row[taken_ == First ? i : row.size() - 1 - i], nullptr).get()) return held;
    return nullptr;
  }

  // What is kept forgets its values: neither do they reach the next user, nor do they keep textures loaded.
  bool put(const std::string& name, Material& material) {
    std::vector<Ref<Material>>& row = rows_[name];
    const auto slot = std::find(row.begin(), row.end(), nullptr);
    // Both limits apply: plainMaterials takes up to 128 of one name and 256 in all. A refused
    // material comes back with its values and keywords untouched, as the clearing starts only
    // below.
    if (held() >= mostInAll_ || (slot == row.end() && row.size() >= mostOfOneName_)) return false;
    // The loop below copies each keyword's name first, because disabling it changes the list that
    // the name is read from.
    material.values.clear();
    while (!material.keywords().empty()) material.disableKeyword(std::string(material.keywords().back()));
    if (slot != row.end())
      *slot = &material;
    else
      row.push_back(&material);
    return true;
  }

  void clear() {
    // The rows are taken out before anything is destroyed, so the shelf is already empty while
    // that happens.
    for (const auto& [name, row] : std::exchange(rows_, {}))
      for (const Ref<Material>& material : row) destroyNow(material);
  }

 private:
  size_t held() const {
    size_t count = 0;
    // Empty slots don't count: a row of five with two gaps holds three.
    for (const auto& [name, row] : rows_) count += row.size() - size_t(std::count(row.begin(), row.end(), nullptr));
    return count;
  }

  std::map<std::string, std::vector<Ref<Material>>> rows_;
  const size_t mostOfOneName_, mostInAll_;
  const Taken taken_;
};

// The first number limits one name, the second the whole shelf.
MaterialShelf plainMaterials(128, 256), clipMaterials(32, 128), maskMaterials(32, 64),
    mergedMaterials(32, 128, MaterialShelf::Last);

constexpr int32_t kMostClipLevels = 3;

// The result is both the shader's name and the key on the shelf: "Panel" with two levels gives
// "Hidden/Panel 2". Taking and giving back must build it the same way, or a material is never
// found again.
std::string clipVariant(const std::string& name, int32_t levels) { return "Hidden/" + name + " " + toText(levels); }
std::string maskVariant(const std::string& name) { return "Hidden/" + name + " (TextureClip)"; }

Material& takeOrMake(MaterialShelf& shelf, const std::string& variant, const char* whenUnknown,
                     const std::string& shaderName) {
  // The shelf comes first, so a held material costs no search for its shader. For an unknown
  // variant the default shader steps in; once such a material is given back under the variant's
  // name, it is handed out without another message.
  if (Material* held = shelf.take(variant)) return *held;
  Shader* shader = PlumeHelper::GetShaderByName(variant);
  if (!shader) LDebug::Error(whenUnknown, shaderName);
  return *create<Material>(shader ? shader : PlumeHelper::DefaultShader());
}

// Empty lists by their capacity. Those of a sliced sprite come first, then what one to nine quads need.
template <class T>
class ListShelf {
 public:
  // Takes the first list that is large enough, not the smallest.
  void pull(size_t wanted, std::vector<T>& list) {
    list.clear();
    // Rows are tried in the order in which they stand. If all of them hold lists, a wish for 8
    // gets one of 36, because that row comes before those of 16 and 8.
    const auto fits = [wanted](const Row& row) { return row.capacity >= wanted && !row.lists.empty(); };
    if (const auto row = std::ranges::find_if(rows_, fits); row != rows_.end()) {
      list = std::move(row->lists.back());
      row->lists.pop_back();
    }
    // Allocates only when no row had a list; one from the shelf is large enough already.
    list.reserve(wanted);
  }

  void push(std::vector<T>& list) {
    const size_t capacity = list.capacity();
    // A list without storage isn't worth keeping, and one above 4096 entries would hold on to too
    // much memory. Either stays with the caller as it is.
    if (capacity == 0 || capacity > kLongest) return;
    auto row = std::ranges::find(rows_, capacity, &Row::capacity);
    // A new capacity gets its row at the end, so the rows given at the start keep being searched
    // first.
    if (row == rows_.end()) row = rows_.insert(row, Row{capacity, {}});
    list.clear();
    if (row->lists.size() < kMostOfOneCapacity) row->lists.push_back(std::move(list));
  }

 private:
  struct Row {
    size_t capacity;
    std::vector<std::vector<T>> lists;
  };
  static constexpr size_t kLongest = 4096, kMostOfOneCapacity = 500;
  std::vector<Row> rows_{{4, {}}, {36, {}}, {16, {}}, {8, {}}, {20, {}}, {12, {}}, {24, {}}, {28, {}}, {32, {}}};
};

ListShelf<Vec3> CacheListNodeOfV3;
ListShelf<Vec2> CacheListNodeOfUv;
ListShelf<Color> CacheListNodeOfColor;

constexpr size_t kMostChildrenLists = 256;
std::vector<std::vector<Ref<UIRect>>> childrenLists;

}  // namespace

Material& UIDrawCallMaterialCache::GetDefaultMaterial(const std::string& shaderName) {
  return takeOrMake(plainMaterials, shaderName, "未知的ui shader类型!", shaderName);
}

Material& UIDrawCallMaterialCache::GeClipCountMaterial(const std::string& shaderName, int32_t clipCount) {
  // Zero and negative counts are treated like too many: 0 and 5 are both logged and become 3.
  if (clipCount < 1 || clipCount > kMostClipLevels) {
    LDebug::Error("超过UI裁剪重数，最大上限，请联系引擎程序！" + shaderName + "(", clipCount);
    clipCount = kMostClipLevels;
  }
  return takeOrMake(clipMaterials, clipVariant(shaderName, clipCount), "未知的ui shader类型!无法支持贴图遮罩！",
                    shaderName);
}

Material& UIDrawCallMaterialCache::GetTextureClipMaterial(const std::string& shaderName) {
  return takeOrMake(maskMaterials, maskVariant(shaderName),
                    "未知的ui shader类型!无法支持px贴图遮罩，请联系引擎程序！！", shaderName);
}

bool UIDrawCallMaterialCache::PushDeafultMaterial(Material& material, const std::string& shaderName) {
  return plainMaterials.put(shaderName, material);
}

bool UIDrawCallMaterialCache::PushClipCountMaterial(Material& material, const std::string& shaderName,
                                                    int32_t clipCount) {
  // A count above three is refused, while one below 1 goes under the name for three levels, which
  // is where GeClipCountMaterial looks for it.
  return clipCount <= kMostClipLevels &&
         clipMaterials.put(clipVariant(shaderName, clipCount < 1 ? kMostClipLevels : clipCount), material);
}

bool UIDrawCallMaterialCache::PushTextureClipMaterial(Material& material, const std::string& shaderName) {
  return maskMaterials.put(maskVariant(shaderName), material);
}

void UIDrawCallMaterialCache::ClearAll() {
  // The materials of merged draw calls stay; UIDrawCallCache clears those.
  for (MaterialShelf* shelf : {&plainMaterials, &clipMaterials, &maskMaterials}) shelf->clear();
}

Material* UIDrawCallCache::GetCacheMaterials(const std::string& shaderName) { return mergedMaterials.take(shaderName); }

bool UIDrawCallCache::PushMaterialsToCache(Material& material) {
  // The key comes from the material's own shader, so the caller must ask for exactly that name
  // later. A shader without a name is refused.
  const std::string& name = material.shader().name();
  return !name.empty() && mergedMaterials.put(name, material);
}

void UIDrawCallCache::ClearAll() { mergedMaterials.clear(); }

void UICacheGeometries::PullFromCacheGeometries(size_t vertexCount, UIGeometry& geometry) {
  CacheListNodeOfV3.pull(vertexCount, geometry.verts);
  CacheListNodeOfUv.pull(vertexCount, geometry.uvs);
  CacheListNodeOfColor.pull(vertexCount, geometry.cols);
  // Both lists of Vec3 share one shelf, so what served as verts may come back as mRtpVerts.
  CacheListNodeOfV3.pull(vertexCount, geometry.mRtpVerts);
}

void UICacheGeometries::PushToCatchedGeometries(UIGeometry& geometry) {
  CacheListNodeOfV3.push(geometry.verts);
  CacheListNodeOfUv.push(geometry.uvs);
  CacheListNodeOfColor.push(geometry.cols);
  CacheListNodeOfV3.push(geometry.mRtpVerts);
  geometry.Clear();
}

void UICacheGeometries::ClearAll() {
  // A fresh shelf frees all lists and has just its nine starting rows again.
  CacheListNodeOfV3 = {};
  CacheListNodeOfUv = {};
  CacheListNodeOfColor = {};
}

std::vector<Ref<UIRect>> UIRectBetterListPool::GetCacheList() {
  if (childrenLists.empty()) return {};
  std::vector<Ref<UIRect>> list = std::move(childrenLists.back());
  childrenLists.pop_back();
  return list;
}

void UIRectBetterListPool::PushCacheList(std::vector<Ref<UIRect>> list) {
  // The references go before the list is stored, so a waiting list refers to no rectangles. Beyond
  // 256 lists the storage is simply freed on return.
  list.clear();
  if (list.capacity() != 0 && childrenLists.size() < kMostChildrenLists) childrenLists.push_back(std::move(list));
}

}  // namespace client
