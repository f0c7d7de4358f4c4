// CutSceneFactory: the class for each type of item and of key: to store it, to play it, to preview it. A type that is
// unknown is logged and answered with none; so, without a word, is one that has no preview. Which keys an item plays,
// its data's PlayedKeyTypes says.
#pragma once

#include <memory>

#include "cutscenes/data/CutSceneEnums.h"

namespace client {

class BaseItemPreview;
class CutSceneItem;
class CutSceneItemBaseData;
struct CutSceneKeyBase;
class CutScenePreview;
class CutScenes;
class IKeyCallBack;
class KeyPreview;

struct CutSceneFactory {
  static std::unique_ptr<CutSceneItemBaseData> CreateItemData(eCutSceneItemsType type);
  static std::unique_ptr<CutSceneKeyBase> CreateKeyData(eCutSceneKeyType type, const CutSceneItemBaseData& itemData);

  static std::unique_ptr<CutSceneItem> CreateItem(CutScenes& cut, const CutSceneItemBaseData& itemData);
  static std::unique_ptr<IKeyCallBack> CreateKeyCallBack(eCutSceneKeyType type, CutSceneItem& item);

  static std::unique_ptr<BaseItemPreview> CreateItemPreview(CutSceneItemBaseData& itemData, CutScenePreview& csPreview);
  static std::unique_ptr<KeyPreview> CreateKeyPreview(eCutSceneKeyType type, BaseItemPreview& item);
};

}  // namespace client
