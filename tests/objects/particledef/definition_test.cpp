/*
 * Pins down the saved form of a particle group. One test writes the expected bytes by hand and
 * compares them with those of a newly made item; the other sends a changed item through saving and
 * reading, and also tries its file cut short at each length. Saving can change the item itself,
 * which decides what may be compared with what.
 */
#include <gtest/gtest.h>

#include "objects/particledef/ParticleGroupItemData.h"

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
  // Saving has turned the id 7 into 0, so a second save may differ from the first; that is why the
  // end compares two new saves and not this file.
  EXPECT_EQ(root._resID._id.ValueData, 0u);

  ParticleGroupItemData back;
  // One item serves for each cut, from no bytes to one too few, so a failed read must leave
  // nothing behind for the next.
  for (size_t size = 0; size < file.size(); ++size) {
    KerrowStream cut(Bytes(file.begin(), file.begin() + ptrdiff_t(size)));
    EXPECT_ANY_THROW(back.Read(cut, 0)) << size;
  }
  EXPECT_TRUE(back._root._rootNode->_childs.empty());
  KerrowStream in(file);
  back.Read(in, 0);
  const TypeNodeMeshData& read = *back._root._rootNode;
  EXPECT_TRUE(read._colorEnable.ValueData) << "it still had its resource then";
  EXPECT_TRUE(read._billBoardEnable.ValueData);
  // The parent's id, a comma and the child's index, whatever the child was made with.
  EXPECT_EQ(read._childs.at(1)->_renderID.ValueData, "r,1");
  EXPECT_EQ(read._childs[1]->_father, &read);
  EXPECT_EQ(saved(back), saved(item));
}

}  // namespace
}  // namespace client
