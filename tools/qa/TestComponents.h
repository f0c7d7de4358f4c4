// Components that do their work where a scene or a view carries them.
#pragma once

#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/component.h"

namespace client {

// Values that a template brings along for its script.
class MonoParams final : public Component {
 public:
  int32_t p_int = 0;
  float p_float = 0;
  std::string p_string;
  bool p_bool = false;
  uint8_t p_byte = 0;
  Vec3 p_vec3;
  Color p_color{0, 0, 0, 0};
  Ref<SceneObject> p_go;
  Ref<Object> p_uobj;
  std::vector<int32_t> p_ints;
  std::vector<float> p_floats;
  std::vector<uint8_t> p_bytes;
  std::vector<Vec3> p_vec3s;
  std::vector<Color> p_colors;
  std::vector<Ref<SceneObject>> p_gos;
  std::vector<Ref<Object>> p_uobjs;

  static void describe(ClassOf<MonoParams>& c);
};

// Logs what happens to its object: "onEnabled go:door".
class MonoDebuger final : public Component {
 public:
  void onCreated() override { tell("onCreated"); }
  void onStarted() override { tell("onStarted"); }
  void onEnabled() override { tell("onEnabled"); }
  void onDisabled() override { tell("onDisabled"); }
  void onDestroyed() override { tell("onDestroyed"); }
  static void describe(ClassOf<MonoDebuger>& c);

 private:
  void tell(const std::string& what) const;
};

// A record of the byte buffers that are alive, which isn't part of the client: its report is always empty.
struct InstanceCreateRecord {
  static void Tick() {}
  static void LogRetainInstance();
};

// Tries the screen's brightness, and writes what it learns into the start screens' text on its child "Text".
class TestBrightness final : public Component {
 public:
  void RegisterChange();
  void UnRgisterChange();
  void GetBrightness();
  void SetBrightness();  // to a half
  static void describe(ClassOf<TestBrightness>& c);

 private:
  void OnBrightnessChange(float brightness);
  void write(std::string text);
};

}  // namespace client
