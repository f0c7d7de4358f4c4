// TestCaseManager: the testers' cases for maps, figures, effects and ways, run one by one against an engine. What they
// find is logged as warnings.
//
//   TestCaseManager cases(engine);
//   cases.PnEngineInitOK();                           // from now on a touch sends the test's figure there
//   cases.TestCaseByID(cases.GetAllCase()[1], "2");   // goes to map 2
//
// TestCaseHarness offers them as buttons. It must end before the engine does. Main thread only.
#pragma once

#include <deque>
#include <optional>
#include <span>
#include <string>

#include "resources/Resource.h"

namespace client {

class DisplayObjectVx;
class EngineBridge;

struct TestCaseGroup {
  int32_t iGroup;
  std::string_view sName;
};

struct TestCaseStruct {
  TestCaseStruct(int32_t id, int32_t group, std::string_view name, std::string method)
      : iID(id), iGroup(group), sName(name), sMethod(std::move(method)) {}
  // Of the operation "TestCaseID5".
  TestCaseStruct(int32_t id, std::string_view name, int32_t group)
      : TestCaseStruct(id, group, name, "TestCaseID" + std::to_string(id)) {}

  int32_t iID, iGroup;
  std::string_view sName;
  std::string sMethod;
};

class TestCaseManager {
 public:
  explicit TestCaseManager(EngineBridge& engine) : m_Engine(engine) {}
  ~TestCaseManager();
  void PnEngineInitOK();

  static std::span<const TestCaseGroup> GetAllCaseGroup();
  static std::span<const TestCaseStruct> GetAllCase();
  // Some cases take a text: a map's number, a suit, an effect, a speed.
  using Param = std::optional<std::string>;
  void TestCaseByID(const TestCaseStruct& tcs, const Param& param);

 private:
  struct Effect {
    ResourcePtr resource;
    OnResourceLoaded onLoaded;
    Value instance;
  };

  void LoadAllCsvCheck(const Param& param);
  void LoadFloatString(const Param& param);
  void LoadScene1(const Param& param);
  void LoadScene2(const Param& param);
  void TestError(const Param& param);
  void TestWait(const Param& param);
  void LoadRole(const Param& param);
  void ChangeEquip(const Param& param);
  void DestroyRole(const Param& param);
  void PlayEffect1(const Param& param);
  void PlayEffect2(const Param& param);
  void RemoveEffect(const Param& param);
  void FindPathBack(const Param& param);
  void FindPathCrossBlock(const Param& param);
  void FindPathLost(const Param& param);

  DisplayObjectVx* role() const;
  void InitRole(int32_t iId);
  void RoleMoveTo();
  void playEffect(const std::string& name, std::optional<Effect>& first);

  EngineBridge& m_Engine;
  uint32_t m_mainRolehandle = 0, m_touchHandle = 0;
  Vec3 m_touched;                              // on the screen
  std::optional<Effect> m_effect1, m_effect2;  // the first of each case
  std::deque<Effect> m_effList;                // further ones, the oldest first
  std::vector<Effect> m_loading;
};

}  // namespace client
