/*
 * Turns the type numbers of items and keys into objects through plain switches, without state of
 * its own. Stored data comes first: an item's record, then its keys, whose class can depend on
 * that record. For a play, CreateItem builds the running item from the record, and
 * CreateKeyCallBack builds what applies its keys. Both sides pick camera classes by the same test,
 * so a key's data and its callback fit each other. The previews are a third, smaller set made from
 * the same records.
 */
#include "cutscenes/CutSceneFactory.h"

#include "core/LDebug.h"
#include "cutscenes/items/CameraSceneItem.h"
#include "cutscenes/items/ObjectSceneItem.h"
#include "cutscenes/items/SmallItems.h"
#include "cutscenes/keys/CameraKeys.h"
#include "cutscenes/keys/FigureKeys.h"
#include "cutscenes/preview/ItemPreviews.h"

namespace client {

using enum eCutSceneItemsType;
using enum eCutSceneKeyType;
using std::make_unique;

namespace {

// Returning nullptr_t lets a caller pass the result straight on as an empty unique_ptr of whatever
// type it answers with.
std::nullptr_t unknownItem(eCutSceneItemsType type) {
  LDebug::Error("未识别的类型资源 ", type == eCSI_NONE ? LogPart("eCSI_NONE") : LogPart(int32_t(type)));
  return nullptr;
}

// The complaint says which of the two key switches had no case, as both end here.
std::nullptr_t unknownKey(const char* complaint, eCutSceneKeyType type) {
  LDebug::Error(complaint, type == eMax ? LogPart("eMax") : LogPart(int32_t(type)));
  return nullptr;
}

// The camera has classes of its own for places and turns.
template <class Plain, class ForCamera>
std::unique_ptr<Plain> either(const CutSceneItemBaseData& item, auto&... arguments) {
  // The result is typed by the plain class, so ForCamera has to derive from it. For ePosition, a
  // camera's record gives CutSceneCamPosKey and an object's record gives CutScenePositionKey.
  if (item.ItemType() == eCSI_Camera) return make_unique<ForCamera>(arguments...);
  return make_unique<Plain>(arguments...);
}

}  // namespace

// clang-format off
std::unique_ptr<CutSceneItemBaseData> CutSceneFactory::CreateItemData(eCutSceneItemsType type) {
  // A new item type needs a case here and in CreateItem. With only this one its data can be made,
  // but a play of it ends in the error of unknownItem.
  switch (type) {
    case eCSI_Camera:  return make_unique<CameraCutSceneData>();
    case eCSI_Object:  return make_unique<ObjectCutSceneData>();
    case eCSI_Element: return make_unique<ElementCutSceneData>();
    case eCSI_UI:      return make_unique<UICutSceneData>();
    case eCSI_Env:     return make_unique<EnvCutSceneData>();
    case eCSI_Sound:   return make_unique<SoundCutSceneData>();
    case eCSI_Shake:   return make_unique<ShakeCutSceneData>();
    default:           return unknownItem(type);
  }
}

std::unique_ptr<CutSceneKeyBase> CutSceneFactory::CreateKeyData(eCutSceneKeyType type,
                                                                const CutSceneItemBaseData& itemData) {
  // The item's record is needed only for places and turns; the other types have one class whatever
  // item they belong to. Both text types share a class, and its constructor isn't told which of
  // the two it is for.
  switch (type) {
    case ePosition: return either<CutScenePositionKey, CutSceneCamPosKey>(itemData);
    case eScale:    return make_unique<CutSceneScaleKey>();
    case eRotation: return either<CutSceneRotateKey, CutSceneCamRotKey>(itemData);
    case eColor:    return make_unique<CutSceneColorKey>();
    case eAnim:     return make_unique<CutSceneAnimKey>();
    case eEquip:    return make_unique<CutSceneEquipKey>();
    case eCamClip:  return make_unique<CutSceneCamAnimClipKey>();
    case eUIText1:
    case eUIText2:  return make_unique<CutSceneUITextKey>();
    default:        return unknownKey("CutSceneFactory.CreateKeyData Invalid Type : ", type);
  }
}

std::unique_ptr<CutSceneItem> CutSceneFactory::CreateItem(CutScenes& cut, const CutSceneItemBaseData& itemData) {
  std::unique_ptr<CutSceneItem> item;
  switch (itemData.ItemType()) {
    case eCSI_Camera:  item = make_unique<CameraSceneItem>(cut, itemData); break;
    case eCSI_Object:  item = make_unique<ObjectSceneItem>(cut, itemData); break;
    case eCSI_Element: item = make_unique<ElementItem>(cut, itemData); break;
    case eCSI_UI:      item = make_unique<UIItem>(cut, itemData); break;
    case eCSI_Env:     item = make_unique<EnvCutSceneItem>(cut, itemData); break;
    case eCSI_Sound:   item = make_unique<SoundItem>(cut, itemData); break;
    case eCSI_Shake:   item = make_unique<ShakeCutSceneItem>(cut, itemData); break;
    default:           return unknownItem(itemData.ItemType());
  }
  // This runs after the constructor has returned, when the item has its full type, and before
  // anybody else gets the item. An unknown type has left the switch earlier, so the pointer is set
  // here.
  item->InitKeyCallBackInfo();
  return item;
}

std::unique_ptr<IKeyCallBack> CutSceneFactory::CreateKeyCallBack(eCutSceneKeyType type, CutSceneItem& item) {
  // The cases must match those of CreateKeyData: a camera's turn is stored as CutSceneCamRotKey
  // and played by CamRotKeyCallBack. Unlike there, each class made here is given its item.
  switch (type) {
    case ePosition: return either<PosKeyCallBack, CamPosKeyCallBack>(item.ItemData(), item);
    case eScale:    return make_unique<ScaleKeyCallBack>(item);
    case eRotation: return either<RotKeyCallBack, CamRotKeyCallBack>(item.ItemData(), item);
    case eColor:    return make_unique<ColorKeyCallBack>(item);
    case eAnim:     return make_unique<AnimKeyCallBack>(item);
    case eEquip:    return make_unique<EquipKeyCallBack>(item);
    case eCamClip:  return make_unique<CamAnimClipKeyCallBack>(item);
    case eUIText1:
    case eUIText2:  return make_unique<UITextKeyCallBack>(item);
    default:        return unknownKey("CutSceneFactory.CreateKeyCallBack Invalid Type : ", type);
  }
}

std::unique_ptr<BaseItemPreview> CutSceneFactory::CreateItemPreview(CutSceneItemBaseData& itemData,
                                                                    CutScenePreview& csPreview) {
  // The record is passed on as non-const, unlike in CreateItem. Environment, sound and shake have
  // no case here and get null, so the caller has to check the result.
  switch (itemData.ItemType()) {
    case eCSI_Camera:  return make_unique<CameraPreview>(itemData, csPreview);
    case eCSI_Object:  return make_unique<ObjectPreview>(itemData, csPreview);
    case eCSI_Element: return make_unique<ElementPreview>(itemData, csPreview);
    case eCSI_UI:      return make_unique<UIPreview>(itemData, csPreview);
    default:           return nullptr;
  }
}

std::unique_ptr<KeyPreview> CutSceneFactory::CreateKeyPreview(eCutSceneKeyType type, BaseItemPreview& item) {
  using enum eCutScenePreviewKeyType;
  // Place, turn and size share one class and differ only in the kind they are given; animation and
  // equipment have their own. Colours, camera clips and texts fall to the default and yield null,
  // which is no error.
  switch (type) {
    case ePosition: return make_unique<KeyPreview>(item, ePosKeyPreview);
    case eRotation: return make_unique<KeyPreview>(item, eRotKeyPreview);
    case eScale:    return make_unique<KeyPreview>(item, eScaKeyPreview);
    case eAnim:     return make_unique<AnimKeyPreview>(item);
    case eEquip:    return make_unique<EquipKeyPreview>(item);
    default:        return nullptr;
  }
}
// clang-format on

}  // namespace client
