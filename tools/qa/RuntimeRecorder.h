// RuntimeRecorder: how long the steps of a start take, from the program's beginning to the first map. The record goes
// to "runtime_record_STAMP.txt" in the writable folder.
//
// With the setting "qa.record" the client calls OnGameStart; until then milestones and lines are ignored. Scripts tell
// theirs by name:
//
//   CommonBridge.ReflectCall('RuntimeRecorder', 'OnBeforeCreateAccountUI')
//
// Main thread only.
#pragma once

#include <string>

#include "core/Platform.h"

namespace platform {
template <class T>
class ClassOf;
}

namespace client {

struct RuntimeRecorder {
  static void OnGameStart();

  // --- Milestones, each with the time since the one before

  static void AddEvent(const std::string& evtMsg);
  static void OnBeforeCreateEngine() { AddEvent("准备创建EngineBridge对象"); }
  static void OnAfterEngineInitOK() { AddEvent("EngineBridge对象初始化完成"); }
  static void OnBeforeCreateAccountUI() { AddEvent("准备创建登陆界面"); }
  static void OnAfterCreateAccountUI() { AddEvent("登陆界面创建完成"); }
  static void OnBeforeCreateChoosePlayerUI() { AddEvent("准备创建选角界面"); }
  static void OnAfterCreateChoosePlayerUI() { AddEvent("选角界面创建完成"); }
  static void OnBeforeFirstEnterScene() { AddEvent("准备第一次进入场景"); }
  static void OnAfterFirstEnterScene();  // and writes the record

  // A line between them.
  static void Record(const std::string& msg);
  // Writes what was recorded since the last time, if anything. Throws IoError.
  static void OnApplicationQuit();

  static void describe(ClassOf<RuntimeRecorder>& c);
};

}  // namespace client
