/*
 * Reads a skeleton as a flat list of bones and makes scene objects from it. _Parse() reads the
 * list, links the bones by index and sets m_dJointData at the end; Instantiate() then walks from
 * the root bone down, filling vBone and vPaths at each bone's index.
 */
#include "resources/loaders/JointLoader.h"

#include <glm/geometric.hpp>

#include "platform/object/scene_object.h"
#include "platform/object/transform.h"

namespace client {

namespace {

// 2 bytes for an empty name, 4 for the parent and 36 for nine floats; the four more floats of
// version 1 aren't counted.
constexpr uint32_t kSmallestBone = 42;
constexpr int32_t kDeepest = 200;  // bones above one another; more are a fault of the file

// x, y and z of a rotation whose w was 1.
Quat ReadQuat(KerrowStream& stream) {
  const Vec3 v = stream.ReadVector3();
  // (1, 0, 0) becomes about (0.707, 0.707, 0, 0) with w first, a quarter turn about x; zeros give
  // no turn.
  return glm::normalize(Quat(1, v.x, v.y, v.z));
}

}  // namespace

Steps JointLoader::_Parse(int32_t token) {
  if (token != FLAG_JOINT_DATA_TOKEN) Fail("未知Token" + toText(token) + "资源" + m_sResourceName);
  const auto joint = std::make_shared<JointConstructor>();
  std::vector<BoneNodeData>& bones = joint->bones;
  bones.resize(size_t(m_stream->ReadCount(kSmallestBone)));
  int32_t read = 0;
  for (BoneNodeData& bone : bones) {
    bone.name = m_stream->ReadString();
    bone.parentIndex = m_stream->ReadInt();
    bone.position = m_stream->ReadVector3();
    bone.rotation = ReadQuat(*m_stream);
    bone.scale = m_stream->ReadVector3();
    if (m_version <= 1) m_stream->ReadVector4();
    co_await Pause(++read % c_nTimeOutBoneNum == 0);
  }

  // Needs its own pass, because a parent may stand behind its child in the list.
  for (int32_t i = 0; i < int32_t(bones.size()); ++i) {
    const int32_t parent = bones[size_t(i)].parentIndex;
    if (parent == -1)
      joint->nRootBoneNode = i;
    else if (parent < 0 || parent >= int32_t(bones.size()))
      throw BadData("Bone " + bones[size_t(i)].name + " of " + m_sResourceName + " has no parent " + toText(parent));
    else
      bones[size_t(parent)].children.push_back(i);
  }
  m_dJointData = joint;
}

JointInstanceBundle JointConstructor::Instantiate(SceneObject& root) const {
  JointInstanceBundle made;
  made.vBone.resize(bones.size());
  made.vPaths.resize(bones.size());
  if (nRootBoneNode >= 0) FillJoint(root, nRootBoneNode, "", 0, made);
  return made;
}

void JointConstructor::FillJoint(SceneObject& object, int32_t bone, const std::string& path, int32_t depth,
                                 JointInstanceBundle& made) const {
  // The root has depth 0, so 201 bones in a row pass and the next one throws.
  if (depth > kDeepest) throw BadData("the skeleton has too many bones above one another");
  const BoneNodeData& data = bones[size_t(bone)];
  Transform& transform = object.transform();
  transform.setLocalPosition(data.position);
  transform.setLocalRotation(data.rotation);
  transform.setLocalScale(data.scale);
  made.vBone[size_t(bone)] = &transform;
  made.vPaths[size_t(bone)] = path;
  for (const int32_t child : data.children) {
    SceneObject& next = *SceneObject::make(bones[size_t(child)].name);
    next.transform().setParent(&transform, Transform::Keep::Local);
    // Below the root, whose path is empty, a bone named a gets "|a" and its child b gets "|a|b".
    FillJoint(next, child, path + "|" + next.name(), depth + 1, made);
  }
}

}  // namespace client
