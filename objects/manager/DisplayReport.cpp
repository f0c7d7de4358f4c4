/*
 * Gathers the state of the displays held by ObjectSingleton into one text. A head part names the
 * player's figure and the totals; then one walk over the display table turns each display into a
 * line and files it under exactly one group. The groups are printed one after another, each under
 * its title and size. All values are read during the call and nothing is kept, so two calls can
 * differ.
 */
#include "objects/manager/DisplayReport.h"

#include "core/config/EngineQualitySet.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/features/AttachFeature.h"
#include "objects/tables/DISPLAYCONFIG.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

namespace {

// The values index both kTitles and the line lists, and they set the order of printing. A new
// group goes before kGroups and needs its title at the same position.
enum Group { kImportant, kSeen, kShielded, kUnseen, kOtherWorlds, kGroups };
constexpr const char* kTitles[kGroups] = {
    "-----TrueWorld 重要形象 : ", "-----非重要可见形象 : ", "-----被屏蔽的形象 : ", "-----其它不可见形象 : ",
    "-----非TrueWorld的形象 : "};

Group groupOf(const DisplayVisibility& visibility) {
  // The first match wins: an important display in another world is filed under its world, and an
  // important one that is shielded still counts as important.
  if (visibility.worldType() != eWorldType::eTrueWorld) return kOtherWorlds;
  if (visibility.ImportantDisplayObject()) return kImportant;
  return visibility.IsShielded() ? kShielded : visibility.IsNeedShow() ? kSeen : kUnseen;
}

std::string InnerDebugPrintDisplay(const DisplayObjectVx& display) {
  const DISPLAYCONFIG& row = display.DisplayConfig();
  const DisplayVisibility& visibility = display.visibility();
  // The inner object and the attach feature may both be missing. Visible and destroyed then read
  // as false, and the handle it is attached to as 0.
  const DynamicObject* object = display._GetInnerObject();
  const auto* attach = display.findFeature<AttachFeature>();
  return join({toText(display.GetDisplayHandle()), row._sResName, toText(row._uID), row._strInfo,
               toText(visibility.ImportantDisplayObject()), toText(object && object->IsVisible()),
               toText(visibility.IsNeedShow()), toText(visibility.IsShielded()), toText(int32_t(visibility.worldType())),
               toText(attach ? attach->AttchToHandle() : 0), Value(display.motion().GetPos()).text(),
               toText(display.bWillDestroy()), toText(display.bDelayDestroy), toText(display.node() != nullptr),
               toText(object && object->IsDestroyed())},
              " , ");
}

}  // namespace

std::string DebugPrintDisplay() {
  ObjectSingleton& objects = *ObjectSingleton::Inst();
  std::string text;
  // Without a display for the player's figure the report simply starts with the totals.
  if (const DisplayObjectVx* hero = objects.GetDisplayObject(objects.picking().GetMVPObject())) {
    const Vec3 at = hero->motion().GetPos();
    text += "主角 " + hero->DisplayConfig()._sResName + " (" + fixed(at.x, 2) + " " + fixed(at.z, 2) + ")\n";
  }
  text += "形象数：" + toText(objects.DisplayObjectVxNums());
  if (objects.EmptyDisplayNums() > 0) text += " , 空形象：" + toText(objects.EmptyDisplayNums());
  text += "\n复杂对象：" + toText(objects.shield().ShieldStrategyCount()) + " / " +
          toText(EngineQualitySet::s_MaxShowComplexObjectNums) + " , 屏蔽：" + toText(objects.ShieldCount()) + "\n\n";
  text +=
      "handle,res,形象id，描述，bImportant，bVisible，bShow，bShild，bEmpty，worldType，挂接到哪个形象，pos, "
      "willdestroy, delaydestroy, hasObj, IsDestroyed\n";

  // Lines are collected before anything is printed, because each title carries the size of its
  // group.
  std::vector<std::string> lines[kGroups];
  objects.displays().Each([&](const DisplayObjectVx& display) {
    lines[groupOf(display.visibility())].push_back(InnerDebugPrintDisplay(display) + "\n");
  });
  for (int group = 0; group < kGroups; ++group)
    text += kTitles[group] + toText(lines[group].size()) + "\n" + join(lines[group], "") + "\n";
  return text;
}

}  // namespace client
