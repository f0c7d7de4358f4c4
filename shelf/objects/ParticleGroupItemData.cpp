/*
 * Writes and reads a particle definition as a row of fields without names, so each Save and its
 * Read must keep the same order. Where a part comes in several kinds, its type number stands first
 * and is read before the object's other fields. Nodes form a tree: a node writes its own fields,
 * the number of its children, and then the children themselves. The whole starts with its version
 * and closes with an end mark.
 */
#include "shelf/objects/ParticleGroupItemData.h"

#include "platform/base/number.h"

namespace client {

// --- Shapes

std::unique_ptr<BoundBaseData> BoundBaseData::ReadValueitem(KerrowStream& lf, uint32_t version) {
  readType(lf, 0, "a shape");
  auto sphere = std::make_unique<SphereGroupData>();
  sphere->Read(lf, version);
  return sphere;
}

void SphereGroupData::Read(KerrowStream& lf, uint32_t version) {
  _center = ValueThreeBaseData::ReadValueitem(lf, version);
  _radius.Read(lf, version);
}

// --- Behaviours

void BehaviorBaseData::Read(KerrowStream& lf, uint32_t version) {
  readType(lf, _type.ValueData, "a behaviour");
  _enable.Read(lf, version);
}

void BehaviorBillboardData::Save(KerrowStream& lf, uint32_t version) {
  BehaviorBaseData::Save(lf, version);
  _useAxis.Save(lf, version);
}

void BehaviorBillboardData::Read(KerrowStream& lf, uint32_t version) {
  BehaviorBaseData::Read(lf, version);
  _useAxis.Read(lf, version);
}

void BehaviorSpriteSheetAnimationData::Save(KerrowStream& lf, uint32_t version) {
  BehaviorBaseData::Save(lf, version);
  // The zero between duration and phase fills a place in the format; Read takes it into a
  // temporary and drops it. Both value pointers must be set here.
  saveAll(lf, version, _rows, _columns, _totalEnable, _totalValue, _durationEnable, *_durationValue, ValueFloatData(0),
          _phaseEnable, *_phaseValue);
}

void BehaviorSpriteSheetAnimationData::Read(KerrowStream& lf, uint32_t version) {
  BehaviorBaseData::Read(lf, version);
  readAll(lf, version, _rows, _columns, _totalEnable, _totalValue, _durationEnable);
  // Replaces the whole object, since the kind of value is known only from the stream.
  _durationValue = ValueOneBaseData::ReadValueitem(lf, version);
  readAll(lf, version, ValueFloatData(), _phaseEnable);
  _phaseValue = ValueOneBaseData::ReadValueitem(lf, version);
}

// --- Nodes

std::unique_ptr<TypeNodeBaseData> TypeNodeBaseData::ReadValueitem(TypeNodeBaseData* father, KerrowStream& lf,
                                                                  uint32_t version) {
  constexpr int kDeepest = 128;
  int depth = 0;
  // Reading children recurses, so the depth that data can ask for is bounded to protect the stack.
  // A node with 128 ancestors passes, one with 129 throws.
  for (const TypeNodeBaseData* above = father; above; above = above->_father)
    if (++depth > kDeepest) throw BadData("the nodes of a particle definition lie too deep");
  const int32_t type = lf.ReadInt();
  if (type != kPlain && type != kMesh) throw BadData("a particle definition has a node of the type " + toText(type));
  auto node = type == kMesh ? std::make_unique<TypeNodeMeshData>("") : std::make_unique<TypeNodeBaseData>();
  // Set before Read, because the children read there count their depth through it.
  node->_father = father;
  node->Read(lf, version);
  return node;
}

void TypeNodeBaseData::Save(KerrowStream& lf, uint32_t version) {
  saveAll(lf, version, _type, _enable, _isExpand, _viewThumb, _name, _renderID, ValueIntData(int32_t(_childs.size())));
  for (int32_t place = 0; const auto& child : _childs) {
    // Saving renumbers the children by their present places: under a node "0" they become "0,0"
    // and "0,1". It is done before the child's Save, which builds the next level's ids on it.
    child->_renderID.ValueData = _renderID.ValueData + "," + toText(place++);
    child->Save(lf, version);
  }
}

void TypeNodeBaseData::Read(KerrowStream& lf, uint32_t version) {
  constexpr uint32_t kSmallestNode = 15;
  // Save begins with _type, but here it is missing: whoever calls Read has already taken it from
  // the stream to choose or check the class.
  readAll(lf, version, _enable, _isExpand, _viewThumb, _name, _renderID);
  _childs.clear();
  for (int32_t left = lf.ReadCount(kSmallestNode); left > 0; --left)
    _childs.push_back(ReadValueitem(this, lf, version));
}

void TypeRenderObjectData::Save(KerrowStream& lf, uint32_t version) {
  TypeNodeBaseData::Save(lf, version);
  saveAll(lf, version, _distortion, _loopEnable, _loopTime, _inherRot);
  saveAll(lf, version, _tranfromEnable, _positionEnable, _rotateEnable, _scaleEnable);
  // Without a surface these three go out as false, while the fields themselves keep their values.
  for (const ValueBoolData* on : {&_colorEnable, &_uv1Enable, &_uv2Enable}) lf.WriteBool(on->ValueData && hasSurface());
  saveAll(lf, version, _visibleEnable, ValueIntData(0));
}

void TypeRenderObjectData::Read(KerrowStream& lf, uint32_t version) {
  TypeNodeBaseData::Read(lf, version);
  readAll(lf, version, _distortion, _loopEnable, _loopTime, _inherRot);
  readAll(lf, version, _tranfromEnable, _positionEnable, _rotateEnable, _scaleEnable);
  readAll(lf, version, _colorEnable, _uv1Enable, _uv2Enable, _visibleEnable, ValueIntData());
}

TypeNodeMeshData::TypeNodeMeshData(std::string sName) {
  _type.ValueData = kMesh;
  _name.ValueData = std::move(sName);
  _billBoardEnable.ValueData = _spriteValue._enable.ValueData = false;
}

void TypeNodeMeshData::Save(KerrowStream& lf, uint32_t version) {
  TypeRenderObjectData::Save(lf, version);
  // The name means "none"; such a node is saved with an empty name and the id 0, and the object is
  // changed to match.
  if (_resID._name.ValueData == "无") {
    _resID._name.ValueData.clear();
    _resID._id.ValueData = 0;
  }
  saveAll(lf, version, _resID, _billBoardEnable, _billBoardValue, _spriteValue);
}

void TypeNodeMeshData::Read(KerrowStream& lf, uint32_t version) {
  TypeRenderObjectData::Read(lf, version);
  readAll(lf, version, _resID, _billBoardEnable, _billBoardValue, _spriteValue);
}

void TypeNodeRootData::Read(KerrowStream& lf, uint32_t version) {
  readType(lf, TypeNodeBaseData::kMesh, "its root");
  _rootNode->Read(lf, version);
}

// --- The whole

constexpr int32_t kEndMark = -1;

void ParticleGroupItemData::Save(KerrowStream& lf, uint32_t version) {
  saveAll(lf, version, ValueUIntData(version), ValueStringData(), _root, _bound, ValueIntData(kEndMark));
}

void ParticleGroupItemData::Read(KerrowStream& lf, uint32_t) {
  // The number in the stream decides, not the caller's argument.
  const uint32_t version = lf.ReadUInt();
  // Everything is read into a temporary first, so a throw on the way leaves this object as it was.
  ParticleGroupItemData read;
  readAll(lf, version, ValueStringData(), read._root, read._bound);
  if (lf.ReadInt() != kEndMark || lf.Overrun()) throw BadData("a particle definition is cut short");
  // Moving the pointer leaves the root node where it is in memory, so its children's _father
  // pointers stay valid.
  _root._rootNode = std::move(read._root._rootNode);
  _bound._type = std::move(read._bound._type);
}

}  // namespace client
