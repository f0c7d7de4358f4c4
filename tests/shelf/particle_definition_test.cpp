/*
 * Checks the binary form of a particle definition by comparing bytes. One test writes down the
 * bytes of a new item, one reads a file made by hand and checks the fields, and one cuts a saved
 * file short at each length before reading it whole. Saving can change the item's resource, so in
 * the last test it matters what runs before and after saved.
 */
#include <gtest/gtest.h>

#include "shelf/objects/ParticleGroupItemData.h"
#include "tests/hand_made.h"

namespace client {
namespace {

Bytes saved(ParticleGroupItemData& item) {
  KerrowStream out;
  item.Save(out, 3);
  return out.PopBuffer();
}

TEST(ParticleDefinitions, ANewOneHasItsLayout) {
  KerrowStream out;
  const auto ints = [&](std::vector<int32_t> list) {
    std::ranges::for_each(list, [&](int32_t v) { out.WriteInt(v); });
  };
  const auto bools = [&](std::string_view list) {
    std::ranges::for_each(list, [&](char c) { out.WriteBool(c == '1'); });
  };
  ints({3}), out.WriteString("");
  ints({1}), bools("110"), out.WriteString("model"), out.WriteString(""), ints({0});
  bools("00"), ints({-1}), bools("1"), bools("11110001"), ints({0});
  ints({0}), out.WriteString(""), out.WriteString("");
  bools("0"), ints({4}), bools("0"), ints({-1});
  ints({15}), bools("0"), ints({1, 4}), bools("0"), ints({999}), bools("1"), ints({0}), out.WriteFloat(1), ints({0});
  bools("0"), ints({0}), out.WriteFloat(1);
  ints({0, 0, 0, 0, 0, 0, -1});
  ParticleGroupItemData item;
  EXPECT_EQ(saved(item), out.PopBuffer());
}

TEST(ParticleDefinitions, OneWrittenByHandGivesEachFieldItsValue) {
  HandMade out;
  out(3, "");
  out(1, true, false, true, "fire", "r", 1);
  // The child lies inside its parent's record: the 1 that ends the line above is the number of
  // children, and the root's own fields go on after it.
  out(0, false, true, false, "joint", "r,0", 0);
  out(true, false, 12, false);
  out(true, false, true, false, true, true, false, false, 0);
  out(77, "flame", "more", true);
  out(4, true, 2);
  out(15, true, 3, 5, true, 14, false, 0, 0.5f, 0.f, true, 0, 0.25f);
  // Here the bound gets its centre (1, 2, 3) and then its radius 4.
  out(0, 0, 1.f, 2.f, 3.f, 4.f, -1);
  const Bytes file = out.bytes();
  KerrowStream in(file);
  ParticleGroupItemData item;
  item.Read(in, 0);

  // Puts the values of several records in one tuple, so a single comparison covers them.
  const auto values = [](const auto&... records) { return std::tuple(records.ValueData...); };
  const TypeNodeMeshData& n = *item._root._rootNode;
  EXPECT_EQ(values(n._enable, n._isExpand, n._viewThumb, n._name, n._childs.at(0)->_name),
            std::tuple(true, false, true, "fire", "joint"));
  EXPECT_EQ(values(n._distortion, n._loopEnable, n._loopTime, n._inherRot), std::tuple(true, false, 12, false));
  EXPECT_EQ(values(n._tranfromEnable, n._positionEnable, n._rotateEnable, n._scaleEnable, n._colorEnable, n._uv1Enable,
                   n._uv2Enable, n._visibleEnable),
            std::tuple(true, false, true, false, true, true, false, false));
  EXPECT_EQ(values(n._resID._id, n._resID._name, n._resID._extData, n._billBoardValue._useAxis),
            std::tuple(77u, "flame", "more", 2));
  const BehaviorSpriteSheetAnimationData& s = n._spriteValue;
  EXPECT_EQ(values(s._rows, s._columns, s._totalEnable, s._totalValue, s._durationEnable, s._phaseEnable,
                   dynamic_cast<ValueOneConstData&>(*s._durationValue)._value),
            std::tuple(3, 5, true, 14, false, true, 0.5f));
  const auto& sphere = dynamic_cast<SphereGroupData&>(*item._bound._type);
  EXPECT_EQ(Vec4(sphere._center->TransToVec3D(), sphere._radius.ValueData), Vec4(1, 2, 3, 4));
  // Writing back what was read must give the same bytes, which also covers the fields not compared
  // above.
  EXPECT_EQ(saved(item), file);
}

TEST(ParticleDefinitions, TheyAreReadBackWholeOrNotAtAll) {
  ParticleGroupItemData item;
  TypeNodeMeshData& root = *item._root._rootNode;
  root._renderID.ValueData = "r";
  root._resID = {7, "无"};
  root._billBoardValue._enable.ValueData = true;
  root._childs.push_back(std::make_unique<TypeNodeBaseData>());
  root._childs.push_back(std::make_unique<TypeNodeMeshData>("spark"));
  static_cast<SphereGroupData&>(*item._bound._type)._center = std::make_unique<ValueThreeConstData>(1, 2, 3);
  const Bytes file = saved(item);
  // Saving resets the id of a resource named 无, so this holds because saved has already run.
  EXPECT_EQ(root._resID._id.ValueData, 0u);

  ParticleGroupItemData back;
  // Each length short of the whole must fail. The same object is used throughout, so a read that
  // fails halfway must not leave children behind in it.
  for (size_t size = 0; size < file.size(); ++size) {
    KerrowStream cut(Bytes(file.begin(), file.begin() + ptrdiff_t(size)));
    EXPECT_ANY_THROW(back.Read(cut, 0)) << size;
  }
  EXPECT_TRUE(back._root._rootNode->_childs.empty());
  KerrowStream in(file);
  back.Read(in, 0);
  const TypeNodeMeshData& read = *back._root._rootNode;
  // The test did not set this: it is written as true while the id is still 7, before the reset.
  EXPECT_TRUE(read._colorEnable.ValueData) << "it still had its resource then";
  EXPECT_TRUE(read._billBoardEnable.ValueData);
  // The children were pushed without being given an id or a father. Both are there after reading,
  // the id made of the parent's r and the child's place in the list.
  EXPECT_EQ(read._childs.at(1)->_renderID.ValueData, "r,1");
  EXPECT_EQ(read._childs[1]->_father, &read);
  EXPECT_EQ(saved(back), saved(item));
}

}  // namespace
}  // namespace client
