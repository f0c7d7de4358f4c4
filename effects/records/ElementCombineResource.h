// ElementCombineResource: the definitions of all effect combines, by their numbers. It is one resource, which the start
// loads. Tools make one without a row, add combines and save it.
#pragma once

#include "effects/records/ELEMENTCOMBINE_DATA.h"
#include "resources/Resource.h"

namespace client {

class ElementCombineResource final : public Resource {
 public:
  using Combine = std::shared_ptr<ELEMENTCOMBINE_DATA>;

  explicit ElementCombineResource(ResInfoPtr resinfo = nullptr) : Resource(std::move(resinfo)) {}

  // None for an unknown number.
  Combine GetElementCombineData(int32_t id) const { return m_mapAllCombine.get(id); }
  // The resources that its elements name, each once, whether they are enabled or not.
  std::vector<int32_t> GetElementRefResID(int32_t id) const;
  // As the file's head says, and as they were added and removed since; of a number that is there twice only one is
  // kept.
  int32_t count() const { return m_nElementCombineDataNums; }

  // --- The file. What can't be read is logged, answers false and leaves it unloaded.

  bool ReadFromStream(KerrowStream& stream);
  bool ReadFromeTxt(ElementKerrowText& text);
  bool SaveToStream(KerrowStream& stream);
  bool SaveToTxt(ElementKerrowText& text);

  // --- Editing

  // False when the number is taken.
  bool AddCombine(int32_t id, Combine record);
  bool TryCreateEC(int32_t id, const std::string& desc, const std::string& strClass);
  // Gives it another number, in the place of whichever had that one, and other texts. False for an unknown one.
  bool RestBindEC(int32_t id, int32_t newId, const std::string& newDesc, const std::string& newClass);
  void RemoveCombine(int32_t id);
  void RemoveAllCombine();

  std::string GetOrgName() const override { return "element"; }
  bool IsLoadBytes() const override { return true; }
  bool IsLoaded() const override { return m_bLoaded; }
  bool LoadCustom() override;

 protected:
  void SetGameObject(Object*) override {}
  void _DestoryRes() override;

 private:
  // All that follows the version.
  void fields(ElementFields& f);

  OrderedMap<int32_t, Combine> m_mapAllCombine;
  int32_t m_nElementCombineDataNums = 0;
  bool m_bLoaded = false;
};

}  // namespace client
