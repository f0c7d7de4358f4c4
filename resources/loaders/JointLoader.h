// JointLoader: reads a skeleton, on any thread. JointConstructor makes its bones.
#pragma once

#include <memory>
#include <vector>

#include "resources/loaders/ResourceLoaderBase.h"

namespace platform {
class SceneObject;
class Transform;
}  // namespace platform

namespace client {

struct BoneNodeData {
  std::string name;
  int32_t parentIndex = -1;
  std::vector<int32_t> children;  // by their places in the file
  Vec3 position, scale;
  Quat rotation;
};

// The bones of a skeleton that was made, by their places in the file. Those that hang on no root are missing.
struct JointInstanceBundle {
  std::vector<Ref<Transform>> vBone;
  std::vector<std::string> vPaths;  // "" for the root, "|hips|spine" below it
};

class JointConstructor final : public LeakTracker {
 public:
  std::vector<BoneNodeData> bones;
  int32_t nRootBoneNode = -1;  // none without a root

  // Makes all bones: the object becomes the root, which keeps its name. Main thread.
  JointInstanceBundle Instantiate(SceneObject& root) const;

 private:
  void FillJoint(SceneObject& object, int32_t bone, const std::string& path, int32_t depth,
                 JointInstanceBundle& made) const;
};

class JointLoader final : public ResourceLoaderBase {
 public:
  using ResourceLoaderBase::ResourceLoaderBase;

  // None before the bones are read.
  const std::shared_ptr<JointConstructor>& GetResult() const { return m_dJointData; }
  int32_t BoneNum() const { return m_dJointData ? int32_t(m_dJointData->bones.size()) : 0; }

 protected:
  int32_t EndToken() const override { return FLAG_JOINT_END_TOKEN; }
  Steps _Parse(int32_t token) override;

 private:
  static constexpr int32_t c_nTimeOutBoneNum = 10;  // bones between two looks at the clock

  std::shared_ptr<JointConstructor> m_dJointData;
};

}  // namespace client
