// CutScenePreview: shows a cut at any time without playing it; for editors, like CutSceneViewer. There is one at a
// time.
//
//   CutScenePreview preview(record);
//   preview.InitCSPreview();
//   preview.InitEntityForPreview();
//   preview.setPreviewTime(2);
//   for (const auto& item : preview.ItemPreviews()) item->UpDate(preview.PreviewTime());
//
// It takes the cameras over and doesn't give them back; see GameStateBackup.
#pragma once

#include "cutscenes/CutSceneStage.h"
#include "cutscenes/data/CutSceneData.h"

namespace client {

class BaseItemPreview;

class CutScenePreview {
 public:
  explicit CutScenePreview(std::shared_ptr<CutSceneData> data);
  ~CutScenePreview();

  const std::shared_ptr<CutSceneData> mData;
  // While the cut itself plays or is paused, the items stand still.
  bool mbActive = false, mbPause = false;

  // Makes the previews of the items and finds their order; then lets them appear in it.
  void InitCSPreview();
  void InitEntityForPreview();
  void Destroy();
  // In the order of the record.
  const std::vector<std::unique_ptr<BaseItemPreview>>& ItemPreviews() const { return mItemPreviews; }

  // Held between the bounds, unless one of them is 0.
  float PreviewTime() const { return mPreviewTime; }
  void setPreviewTime(float time);
  float mSceneStartTime = 0, mSceneEndTime = 0;

  // Takes the cameras again, after a cut has given them back; and the interface, once its root has loaded.
  void CorrectSceneCam();
  void InitUI() const;

  // --- The order of the items: a role comes before those who look at it and before its effects

  // Set by items whose records have changed, for the editor to act on.
  bool mNeedReSort = false, mNeedReStructure = false;
  // For a role that is looked at, another one that stands in for it in the order. SortStrategy forgets them.
  std::map<int32_t, int32_t> mReplacement;
  int32_t GetCandidateRole(int32_t roleID) const;  // 0 for none
  // The places of items that the editor has added only for the sake of the order. SortStrategy destroys them.
  std::vector<size_t> mVirtualPreviewIdx;
  void AddVirtualObjItem(std::unique_ptr<BaseItemPreview> item);
  void SortStrategy();
  // False for roles that look at each other: the order is the record's then.
  bool ReSortByRelation();
  bool IsSortUsed() const { return mIsSortUsed; }
  const std::vector<size_t>& UpdateSort() const { return mUpdateSort; }
  // 0 when there is none.
  size_t GetObjItemIdxByType(int32_t roleID) const;
  size_t GetItemIdxByEditID(int32_t editID) const;

  // For an editor that breaks a circle: the edges of the latest sort, from an item to one that must follow it; those
  // that it has taken out since; and its groups of items, as the place of each one's parent.
  void CreateEdges();
  std::vector<size_t> mGraphEdgeStart, mGraphEdgeEnd, mErasedEdge, mParentUnion;
  // The root of that item's group. Throws OutOfRange for a place that isn't there, and for a group without a root.
  size_t FindParent(size_t idx) const;

  // By role: the edit ids of the effects that it is the source of, or else the destination.
  void StructureElementMap();
  std::map<int32_t, std::vector<int32_t>> mElementMap;

  // --- For its items

  CutSceneRoleManager mRoleManager;  // not that of the record, which may be played meanwhile
  CutSceneUILayer mCutSceneUILayer;

 private:
  std::vector<std::vector<size_t>> dependants() const;

  std::vector<std::unique_ptr<BaseItemPreview>> mItemPreviews;
  std::vector<std::vector<size_t>> mGraph;
  std::vector<size_t> mUpdateSort;
  bool mIsSortUsed = false;
  float mPreviewTime = 0;
};

}  // namespace client
