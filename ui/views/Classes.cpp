/*
 * Registers the view classes, so that code which has only a class's name, such as a variable's
 * TypeName in a binder, can find or add the component. The name that counts is the one given in
 * describe(), not the C++ one: ItemIconTag goes in as CCore.UI.ItemIconTag. ScreenFitter is
 * abstract and has no line; its two final subclasses have.
 */
#include "ui/Classes.h"

#include "objects/UIObjectSingleton.h"
#include "platform/registry/registry.h"
#include "ui/views/AutoFit.h"
#include "ui/views/ItemIconTag.h"
#include "ui/views/PrefabBinder.h"
#include "ui/views/UIEffects.h"
#include "ui/views/UIIconLoadUtils.h"
#include "ui/views/UIMaterial.h"
#include "ui/views/UIResFacade.h"
#include "ui/views/UIShowFacade.h"
#include "ui/views/UIUtilsFacade.h"

namespace client {

void registerViewClasses() {
  registerClass<AutoBoxCollider>();
  registerClass<AutoFullScreenBG>();
  registerClass<AutoUpdatePosition>();
  registerClass<AutoUpdateScale>();
  registerClass<ItemIconTag>();
  registerClass<ModelSinMotion>();
  registerClass<MyRenderItem>();
  registerClass<PrefabBinder>();
  registerClass<PrefabStoryUI>();
  registerClass<PrefabVariable>();
  registerClass<UIActiveBinderComponent>();
  registerClass<UIActiveBinderComponentRef>();
  registerClass<UIBindPosition>();
  registerClass<UIEffectClip>();
  registerClass<UIEffectSortOrderBind>();
  registerClass<UIIconLoadUtils>();
  registerClass<UILayer>();
  registerClass<UIMaterial>();
  registerClass<UIObjectSingleton>();
  registerClass<UIResFacade>();
  registerClass<UIShowFacade>();
  registerClass<UIUtilsFacade>();
}

}  // namespace client
