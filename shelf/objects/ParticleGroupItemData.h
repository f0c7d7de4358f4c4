// A particle definition: a tree of nodes that draw, and the shape around them. It is a model of its file for tools;
// the client plays nothing from it.
//
//   ParticleGroupItemData item;
//   item._root._rootNode->_resID._id.ValueData = 20000001;
//   item.Save(stream, 1);
#pragma once

#include <vector>

#include "shelf/objects/ValueData.h"

namespace client {

// --- Shapes

class BoundBaseData : public BaseData {
 public:
  ValueIntData _type;
  void Save(KerrowStream& lf, uint32_t version) override { _type.Save(lf, version); }
  static std::unique_ptr<BoundBaseData> ReadValueitem(KerrowStream& lf, uint32_t version);
};

class SphereGroupData final : public BoundBaseData {
 public:
  std::unique_ptr<ValueThreeBaseData> _center = std::make_unique<ValueThreeConstData>(0, 0, 0);
  ValueFloatData _radius;
  void Save(KerrowStream& lf, uint32_t version) override { saveAll(lf, version, _type, *_center, _radius); }
  void Read(KerrowStream& lf, uint32_t version) override;
};

class GroupBoundData final : public BaseData {
 public:
  std::unique_ptr<BoundBaseData> _type = std::make_unique<SphereGroupData>();
  void Save(KerrowStream& lf, uint32_t version) override { _type->Save(lf, version); }
  void Read(KerrowStream& lf, uint32_t version) override { _type = BoundBaseData::ReadValueitem(lf, version); }
};

// --- Behaviours. Each has its fixed place in a node, and reads its type itself.

class BehaviorBaseData : public BaseData {
 public:
  explicit BehaviorBaseData(int32_t type = 0) : _type(type) {}
  ValueIntData _type;
  ValueBoolData _enable{true};
  void Save(KerrowStream& lf, uint32_t version) override { saveAll(lf, version, _type, _enable); }
  void Read(KerrowStream& lf, uint32_t version) override;
};

class BehaviorBillboardData final : public BehaviorBaseData {
 public:
  BehaviorBillboardData() : BehaviorBaseData(4) {}
  ValueIntData _useAxis{-1};
  LeakTracker* NewEmpty() const override { return new BehaviorBillboardData(); }
  void Save(KerrowStream& lf, uint32_t version) override;
  void Read(KerrowStream& lf, uint32_t version) override;
};

class BehaviorSpriteSheetAnimationData final : public BehaviorBaseData {
 public:
  BehaviorSpriteSheetAnimationData() : BehaviorBaseData(15) {}
  ValueIntData _rows{1}, _columns{4}, _totalValue{999};
  ValueBoolData _totalEnable{false}, _durationEnable{true}, _phaseEnable{false};
  std::unique_ptr<ValueOneBaseData> _durationValue = std::make_unique<ValueOneConstData>(1);
  std::unique_ptr<ValueOneBaseData> _phaseValue = std::make_unique<ValueOneConstData>(1);
  LeakTracker* NewEmpty() const override { return new BehaviorSpriteSheetAnimationData(); }
  void Save(KerrowStream& lf, uint32_t version) override;
  void Read(KerrowStream& lf, uint32_t version) override;
};

// --- Nodes

class TypeNodeBaseData : public BaseData {
 public:
  static constexpr int32_t kPlain = 0, kMesh = 1;
  ValueIntData _type{kPlain};
  ValueBoolData _enable{true}, _isExpand{true}, _viewThumb{false};
  ValueStringData _name;
  ValueStringData _renderID;            // saving gives each child its parent's with its place: "r,0"
  TypeNodeBaseData* _father = nullptr;  // of one that was read
  std::vector<std::unique_ptr<TypeNodeBaseData>> _childs;

  static std::unique_ptr<TypeNodeBaseData> ReadValueitem(TypeNodeBaseData* father, KerrowStream& lf, uint32_t version);
  void Save(KerrowStream& lf, uint32_t version) override;
  void Read(KerrowStream& lf, uint32_t version) override;
};

// Has switches for what it animates.
class TypeRenderObjectData : public TypeNodeBaseData {
 public:
  ValueBoolData _distortion{false}, _loopEnable{false}, _inherRot{true};
  ValueIntData _loopTime{-1};
  ValueBoolData _tranfromEnable{true}, _positionEnable{true}, _rotateEnable{true}, _scaleEnable{true};
  ValueBoolData _colorEnable{true}, _uv1Enable{true}, _uv2Enable{true}, _visibleEnable{true};

  void Save(KerrowStream& lf, uint32_t version) override;
  void Read(KerrowStream& lf, uint32_t version) override;

 protected:
  // Without one the switches of colour and UVs are written as off.
  virtual bool hasSurface() const { return true; }
};

class TypeNodeMeshData final : public TypeRenderObjectData {
 public:
  explicit TypeNodeMeshData(std::string sName);
  ValueResData _resID{0, ""};  // the name "无" means none
  BehaviorBillboardData _billBoardValue;
  ValueBoolData& _billBoardEnable = _billBoardValue._enable;
  BehaviorSpriteSheetAnimationData _spriteValue;

  void Save(KerrowStream& lf, uint32_t version) override;
  void Read(KerrowStream& lf, uint32_t version) override;

 private:
  bool hasSurface() const override { return _resID._id.ValueData != 0; }
};

class TypeNodeRootData final : public BaseData {
 public:
  std::unique_ptr<TypeNodeMeshData> _rootNode = std::make_unique<TypeNodeMeshData>("model");
  void Save(KerrowStream& lf, uint32_t version) override { _rootNode->Save(lf, version); }
  void Read(KerrowStream& lf, uint32_t version) override;
};

class ParticleGroupItemData final : public BaseData {
 public:
  GroupBoundData _bound;
  TypeNodeRootData _root;
  void Save(KerrowStream& lf, uint32_t version) override;
  // By the version that the file has. A damaged one throws, and leaves it as it was.
  void Read(KerrowStream& lf, uint32_t) override;
};

}  // namespace client
