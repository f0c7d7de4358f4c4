/*
 * Makes preview items from the records of a cut and works out an order in which to update them.
 * The order comes from a graph whose edges run from an item to those that must follow it; if the
 * graph has a circle, the order of the item list is used. InitCSPreview has to run before
 * InitEntityForPreview, which goes by that order. Edit ids, role ids and places in the item list
 * are three different numbers, so take care which one a method expects.
 */
#include "cutscenes/preview/CutScenePreview.h"

#include <numeric>

#include "cutscenes/CutSceneFactory.h"
#include "cutscenes/CutScenesSingleton.h"
#include "cutscenes/preview/ItemPreviews.h"

namespace client {

CutScenePreview::CutScenePreview(std::shared_ptr<CutSceneData> data) : mData(std::move(data)) {
  CutScenesSingleton::Inst()->mCutScenePreview = this;
}

CutScenePreview::~CutScenePreview() {
  Destroy();
  // A newer preview may have registered itself since, and its entry must stay.
  if (CutScenesSingleton* cuts = CutScenesSingleton::Inst(); cuts && cuts->mCutScenePreview == this)
    cuts->mCutScenePreview = nullptr;
}

void CutScenePreview::InitCSPreview() {
  Destroy();
  for (const auto& record : mData->Items())
    if (auto item = CutSceneFactory::CreateItemPreview(*record, *this)) {
      // This counts the items made, not the records: if the second of three records gives none,
      // the ids are 1 and 2.
      item->EditID = int32_t(mItemPreviews.size()) + 1;
      mItemPreviews.push_back(std::move(item));
    }
  StructureElementMap();
  SortStrategy();
}

void CutScenePreview::InitEntityForPreview() {
  if (mItemPreviews.empty()) return;
  for (const size_t i : mUpdateSort) mItemPreviews[i]->InitItem();
  if (mData->mbHaveUIItem) CutSceneStage::AskForUIRoot();
  InitUI();
  CorrectSceneCam();
}

void CutScenePreview::Destroy() {
  for (const auto& item : mItemPreviews) item->Destroy();
  mItemPreviews.clear();
  mVirtualPreviewIdx.clear();
  mUpdateSort.clear();
  mRoleManager.Clear();
  mPreviewTime = 0;
}

void CutScenePreview::setPreviewTime(float time) {
  // With bounds 2 and 5, a time of 7 becomes 5; with bounds 0 and 5 it stays 7.
  const bool bounded = mSceneStartTime != 0 && mSceneEndTime != 0;
  mPreviewTime = bounded ? std::max(mSceneStartTime, std::min(time, mSceneEndTime)) : time;
}

void CutScenePreview::InitUI() const { CutSceneStage::ShowGameUI(mData->mbNeedGameUI); }

void CutScenePreview::CorrectSceneCam() {
  for (const auto& item : mItemPreviews)
    if (auto* camera = dynamic_cast<CameraPreview*>(item.get())) camera->ProhibitSceneCams();
}

// The order of the items

void CutScenePreview::StructureElementMap() {
  mElementMap.clear();
  for (const auto& item : mItemPreviews)
    if (const auto* effect = dynamic_cast<const ElementCutSceneData*>(&item->itemData()))
      if (const int32_t role = effect->mSrcRoleID != 0 ? effect->mSrcRoleID : effect->mDestRoleID)
        mElementMap[role].push_back(item->EditID);
}

size_t CutScenePreview::GetObjItemIdxByType(int32_t roleID) const {
  for (size_t i = 0; i < mItemPreviews.size(); ++i)
    if (const auto* role = dynamic_cast<const ObjectPreview*>(mItemPreviews[i].get()))
      if (role->GetObjItemData().mRoleEditId == roleID) return i;
  return 0;
}

size_t CutScenePreview::GetItemIdxByEditID(int32_t editID) const {
  const auto found = std::ranges::find(mItemPreviews, editID, &BaseItemPreview::EditID);
  return found == mItemPreviews.end() ? 0 : size_t(found - mItemPreviews.begin());
}

// For each item those that must come after it.
std::vector<std::vector<size_t>> CutScenePreview::dependants() const {
  std::vector<std::vector<size_t>> graph(mItemPreviews.size());
  const auto follows = [&](size_t first, size_t then) {
    // An item can depend on the same role through several keys, and one edge is enough.
    if (!std::ranges::count(graph[first], then)) graph[first].push_back(then);
  };
  for (size_t i = 0; i < graph.size(); ++i) {
    const CutSceneItemBaseData& record = mItemPreviews[i]->itemData();
    if (const auto* effect = dynamic_cast<const ElementCutSceneData*>(&record))
      for (const int32_t role : {effect->mSrcRoleID, effect->mDestRoleID})
        if (role != 0) follows(GetObjItemIdxByType(role), i);
    if (record.ItemType() != eCutSceneItemsType::eCSI_Object) continue;
    for (auto* key = record.First<CutSceneRotateKey>(eCutSceneKeyType::eRotation); key; key = NextOf(*key)) {
      if (key->mDirType != eCutSceneDirectionType::eTargetObject) continue;
      size_t first = GetObjItemIdxByType(key->mLookRoleID);
      if (const int32_t candidate = GetCandidateRole(key->mLookRoleID)) {
        const size_t replaced = std::exchange(first, GetObjItemIdxByType(candidate));
        follows(first, replaced);
      }
      follows(first, i);
    }
  }
  return graph;
}

int32_t CutScenePreview::GetCandidateRole(int32_t roleID) const {
  const auto found = mReplacement.find(roleID);
  return found == mReplacement.end() ? 0 : found->second;
}

void CutScenePreview::AddVirtualObjItem(std::unique_ptr<BaseItemPreview> item) {
  if (item) {
    mVirtualPreviewIdx.push_back(mItemPreviews.size());
    mItemPreviews.push_back(std::move(item));
  }
  CreateEdges();
  ReSortByRelation();
}

void CutScenePreview::SortStrategy() {
  // The places are emptied first and the gaps closed afterwards, because erasing one at once would
  // shift the others that are still listed.
  for (const size_t i : std::exchange(mVirtualPreviewIdx, {}))
    if (i < mItemPreviews.size() && mItemPreviews[i]) std::exchange(mItemPreviews[i], nullptr)->Destroy();
  std::erase(mItemPreviews, nullptr);
  mErasedEdge.clear();
  mReplacement.clear();
  if (!ReSortByRelation()) CreateEdges();
}

void CutScenePreview::CreateEdges() {
  mGraphEdgeStart.clear();
  mGraphEdgeEnd.clear();
  for (size_t from = 0; from < mGraph.size(); ++from)
    for (const size_t to : mGraph[from]) {
      mGraphEdgeStart.push_back(from);
      mGraphEdgeEnd.push_back(to);
    }
}

size_t CutScenePreview::FindParent(size_t idx) const {
  // Climbs until an item is its own parent: with the parents 1, 2, 2, item 0 leads to 2. A path
  // without repeats can't be longer than the list, so the step limit makes a circle of parents end
  // in the throw.
  for (size_t steps = 0; steps < mParentUnion.size() && idx < mParentUnion.size(); ++steps, idx = mParentUnion[idx])
    if (mParentUnion[idx] == idx) return idx;
  throw OutOfRange("this item of the preview is in no group");
}

bool CutScenePreview::ReSortByRelation() {
  mGraph = dependants();
  mUpdateSort.resize(mGraph.size());
  std::iota(mUpdateSort.begin(), mUpdateSort.end(), 0);
  if (std::ranges::all_of(mGraph, [](const auto& after) { return after.empty(); })) return mIsSortUsed = true;

  enum Mark { kNew, kOnTheWay, kDone };
  std::vector<Mark> marks(mGraph.size(), kNew);
  std::vector<size_t> finished;
  const std::function<bool(size_t)> Dfs = [&](size_t item) {
    // Meeting an item that is still on the way means that it would have to follow itself: a
    // circle, and the sort fails.
    if (marks[item] != kNew) return marks[item] == kDone;
    marks[item] = kOnTheWay;
    if (!std::ranges::all_of(mGraph[item], Dfs)) return false;
    marks[item] = kDone;
    // An item is finished after those that must follow it, so this list is backwards. If item 0
    // looks at item 2, three items finish as 0, 1, 2 and are updated as 2, 1, 0.
    finished.push_back(item);
    return true;
  };
  mIsSortUsed = std::ranges::all_of(mUpdateSort, Dfs);
  // After a failure mUpdateSort keeps the plain order that was filled in above.
  if (mIsSortUsed) mUpdateSort.assign(finished.rbegin(), finished.rend());
  return mIsSortUsed;
}

}  // namespace client
