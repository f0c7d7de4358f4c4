/*
 * Implements small components for trying things out in a scene: one carries values, one logs its
 * life cycle and one drives the screen's brightness. Their describe functions register the names
 * by which fields and messages are reached from outside. In the brightness component both a direct
 * reading and a change event pass through OnBrightnessChange to the label.
 */
#include "tools/qa/TestComponents.h"

#include "core/log/CLog.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "platform/startui/widgets.h"
#include "render/BrightnessSetting.h"

namespace client {

void MonoParams::describe(ClassOf<MonoParams>& c) {
  using T = MonoParams;
  c.name("MonoParams").base<Component>();
  // Each field is opened one by one, so a new member stays unregistered until it gets its own
  // entry.
  c.open("p_int", &T::p_int).open("p_float", &T::p_float).open("p_string", &T::p_string).open("p_bool", &T::p_bool);
  c.open("p_byte", &T::p_byte).open("p_vec3", &T::p_vec3).open("p_color", &T::p_color).open("p_go", &T::p_go);
  c.open("p_uobj", &T::p_uobj).open("p_ints", &T::p_ints).open("p_floats", &T::p_floats).open("p_bytes", &T::p_bytes);
  c.open("p_vec3s", &T::p_vec3s).open("p_colors", &T::p_colors).open("p_gos", &T::p_gos).open("p_uobjs", &T::p_uobjs);
}

void MonoDebuger::tell(const std::string& what) const { logInfo(what + " go:" + name()); }
void MonoDebuger::describe(ClassOf<MonoDebuger>& c) { c.name("MonoDebuger").base<Component>(); }

void InstanceCreateRecord::LogRetainInstance() {
  CLog::Info(
      "bytes allSize:0 count:0\nbytesSizes:\n\n----------------------------------------------\ninstanceCounts:\n");
}

// The handler is bound to this very component, so it has to be taken off before the component
// ends.
void TestBrightness::RegisterChange() {
  BrightnessSetting::Instance().RegisterBrightnessChangeEvent(bind<&TestBrightness::OnBrightnessChange>(this));
}

// The call names no handler. It comes before the label is written, so the handler is off even if
// write throws.
void TestBrightness::UnRgisterChange() {
  BrightnessSetting::Instance().UnRegisterBrightnessChangeEvent();
  write("RegisterChange");
}

void TestBrightness::GetBrightness() { OnBrightnessChange(BrightnessSetting::Instance().GetBrightness()); }
// Writes nothing to the label itself; the new value shows up through the change event or a call of
// GetBrightness.
void TestBrightness::SetBrightness() { BrightnessSetting::Instance().SetApplicationBrightnessTo(0.5f); }
void TestBrightness::OnBrightnessChange(float brightness) { write(toText(brightness)); }

// Looks the label up anew each time, so the child may be replaced between calls. A missing child
// and a child without a text component end in the same error, which names this object.
void TestBrightness::write(std::string text) {
  const Transform* child = transform().find("Text");
  startui::Text* label = child ? child->object().get<startui::Text>() : nullptr;
  if (!label) throw Error(name() + " has no child \"Text\" with a text");
  label->text = std::move(text);
}

void TestBrightness::describe(ClassOf<TestBrightness>& c) {
  using T = TestBrightness;
  c.name("TestBrightness").base<Component>();
  c.msg("RegisterChange", &T::RegisterChange).msg("UnRgisterChange", &T::UnRgisterChange);
  c.msg("GetBrightness", &T::GetBrightness).msg("SetBrightness", &T::SetBrightness);
  // Private in the class, yet registered as a message too, so it can be sent by name with a
  // brightness.
  c.msg("OnBrightnessChange", &T::OnBrightnessChange);
}

}  // namespace client
