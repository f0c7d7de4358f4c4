// What scripts reach by name of the helpers and managers of this folder that have no description of their own.
#include "core/Classes.h"
#include "cutscenes/data/CutSceneEnums.h"
#include "cutscenes/preview/ItemPreviews.h"

namespace client {

HELPER_FOR_SCRIPTS(CutSceneDirectionType, IntToType)

HELPER_FOR_SCRIPTS(CutSceneEquipType, ToType)

HELPER_FOR_SCRIPTS(CutSceneItemsType, IntToType)

HELPER_FOR_SCRIPTS(CutSceneKeyType, ToType, TypeToString)

HELPER_FOR_SCRIPTS(CutSceneTransitionMode, ToType, TypeToString)

HELPER_FOR_SCRIPTS(CutSceneVersion, ToType, TypeToString)

HELPER_FOR_SCRIPTS(UIPreview, frameRate)

void registerCutSceneHelpers() {
  registerStandIns<CutSceneDirectionType, CutSceneEquipType, CutSceneItemsType, CutSceneKeyType, CutSceneTransitionMode,
                   CutSceneVersion, UIPreview>();
}

}  // namespace client
