// What scripts see of the records and objects of this folder that they are given.
#include "core/Records.h"
#include "platform/gfx/render/camera.h"
#include "ui/events/TouchManager.h"
#include "ui/events/UIPointers.h"
#include "ui/language/LanguageSingleton.h"
#include "ui/language/Localization.h"
#include "ui/language/UILabelStyleData.h"
#include "ui/lists/items/MyTreeRows.h"
#include "ui/panels/UIGeometry.h"
#include "ui/sprites/UIAtlas.h"
#include "ui/views/UIResource.h"
#include "ui/views/UIToSceneComponent.h"

namespace client {

// Each of these lists names a class and then the members that scripts can reach, under the names
// they have in C++. Renaming a member therefore means changing its entry here and the scripts that
// use it, and a member that is not listed stays out of their reach through its list. UIResource
// uses the other form, which names Resource along with it.
RECORD_FOR_SCRIPTS(TouchFingerSteps, m_IsActive, m_curPos, m_delta, m_fingerId, m_isMessagedStationary, m_isMoved,
                   m_kPathPots, m_lastPos, m_precessPos, m_precessTime, m_totalDelta, m_totalMoveSqrMagnitudeLen,
                   m_totalPrecessTime)

RECORD_FOR_SCRIPTS(UICameraMouseOrTouch, clickNotification, clickTime, current, delta, deltaTime, dragStarted, dragged,
                   fingerID, ignoreDelta, isOverUI, last, pos, pressStarted, pressTime, pressed, pressedCam, totalDelta,
                   touchBegan)

RECORD_FOR_SCRIPTS(ImageText, style, text)

RECORD_FOR_SCRIPTS(UIGeometry, cols, hasTransformed, hasVertices, innerUVs, uvs, verts)

RECORD_FOR_SCRIPTS(UIToSceneComponent, AdjustPos, CloseView, DepthOffest, SetChildDepth, SetChildDepthByOffset, Show,
                   aniDir, depth, findId, isCloseCamera, isDefaultUITween, isExistGuide, isInitActive, isLocalPos,
                   isSelfTween, isSetActiveClose, isShowMask, layerType, layoutPos, maskAlpha, maxDepth,
                   noTweenDirIndex, obj, posX, posY, positionType, uId)

RECORD_FOR_SCRIPTS(MyTreeData, data, expand, id, ignoreSelectForBg, level, name, offset, parentID)

RECORD_FOR_SCRIPTS_OF(UIResource, Resource, uiroot)

void registerUIRecords() {
  // The first seven types are the ones listed above, in the same order; the last four are
  // registered here without a list above. A record that gets a new list must be added here as
  // well, since the list only describes it.
  registerRecords<TouchFingerSteps, UICameraMouseOrTouch, ImageText, UIGeometry, UIToSceneComponent, MyTreeData,
                  UIResource, UIAtlasSprite, ImageTextStyle, LanguageConfig, UILabelStylePropData>();
}

}  // namespace client
