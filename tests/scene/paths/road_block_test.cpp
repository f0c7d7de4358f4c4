// Road blocks of all versions, put together number by number.
#include <gtest/gtest.h>

#include <bit>

#include "core/streams/KerrowStream.h"
#include "platform/base/error.h"
#include "scene/blocks/SceneDBType3D.h"
#include "scene/paths/RoadBlocks.h"

namespace client {
namespace {

using Numbers = std::vector<int32_t>;

// The left side is taken by value and serves as the result, so the constants that are joined stay
// unchanged.
Numbers operator+(Numbers a, const Numbers& b) {
  a.insert(a.end(), b.begin(), b.end());
  return a;
}

// Writes a whole block, header and body, and reads it back through the block's own code. A refusal
// may show as false or as an exception.
bool read(RoadPointData& block, int32_t version, const Numbers& body) {
  KerrowStream out;
  out.WriteInt(SceneDBType3D::s_RoadPoint.Identity);
  out.WriteString("RoadPoint");
  // The length is in bytes, four for each number. It is taken from the body given, so a shortened
  // body still has a header that fits it.
  for (const int32_t number : Numbers{version, int32_t(4 * body.size())} + body) out.WriteInt(number);
  KerrowStream in(out.PopBuffer());
  block.BlockInitialization();
  return block.ReadBlockHeader(in) && block.ReadBlockData(in);
}

// Three points, each with index, x, z, value and its links. The first leads to the second and to nowhere.
const Numbers kByPlace = Numbers{3} +  //
                         Numbers{70, 1250, 3000, 1, 2, /**/ 9, 2000, 3000, 7, 4, /**/ 9, 1, 1, 1, 0} +
                         Numbers{71, 2000, 3000, 2, 1, /**/ 9, 1250, 3000, 7, 0} +  //
                         Numbers{72, 2000, 4000, 3, 0};
// The same points, but a link names its target by position in the list instead of by place. Number
// 5 is the one that leads nowhere, as there are only three points.
const Numbers kByNumber = Numbers{3} +  //
                          Numbers{70, 1250, 3000, 1, 2, /**/ 9, 1, 7, 4, /**/ 9, 5, 1, 0} +
                          Numbers{71, 2000, 3000, 2, 1, /**/ 9, 0, 7, 0} +  //
                          Numbers{72, 2000, 4000, 3, 0};
// One with two bends, from the third point to the second.
const Numbers kShortCuts = {1, std::bit_cast<int32_t>(12.9f), 2, 2200, 3800, 2200, 3200, /**/ 1, 2, 1};

TEST(RoadBlock, IsReadInEveryVersionAndRefusedWhenCut) {
  // The first version has no short cuts; the third differs from the second only in how links name
  // their targets.
  const std::pair<int32_t, Numbers> cases[] = {{1, kByPlace}, {2, kByPlace + kShortCuts}, {3, kByNumber + kShortCuts}};
  for (const auto& [version, body] : cases) {
    SCOPED_TRACE(version);
    RoadPointData block;
    ASSERT_TRUE(read(block, version, body));
    const std::vector<PathNode>& points = block.m_roadPoint;
    ASSERT_EQ(points.size(), 3u);
    // The link to nowhere is dropped, whether it was given by place or by number.
    ASSERT_EQ(points[0].m_child.size(), 1u);
    const PathNodeChild& link = points[0].m_child[0];
    // The 9 is kept as it was read, while the 1 is the target's position in the list, which the
    // first two versions have to find from its place.
    EXPECT_EQ((Numbers{points[0].m_index, points[0].m_value, link.m_index, link.m_mapIndex, link.m_w, link.m_value}),
              (Numbers{70, 1, 9, 1, 7, 4}));
    // The target's place is known in the third version too, although the body gives only its
    // number there. Places are stored in hundredths, so 2000 is 20.
    EXPECT_EQ(std::pair(link.m_position, points[2].m_mapIndex), std::pair(Vec2(20, 30), 2));

    // The short cut is stored from the third point to the second and walked the other way, so its
    // bends come in reverse: (22, 32) before (22, 38).
    const std::vector<Vec2> road{{12.5f, 30}, {20, 30}, {22, 32}, {22, 38}, {20, 40}};
    // Without short cuts nothing leads to the third point, and an empty chain gives an empty road.
    EXPECT_EQ(RoadAlong(DAGSearch::Solve(0, 2, points), points), version == 1 ? std::vector<Vec2>() : road);
    EXPECT_EQ(DAGSearch::Solve(1, 0, points), (Numbers{1, 0}));

    // Every beginning of the body is tried, from one number to all but the last. None may pass for
    // a shorter but valid block.
    for (auto end = body.begin() + 1; end != body.end(); ++end) {
      RoadPointData cut;
      EXPECT_THROW(read(cut, version, {body.begin(), end}), BadData) << end - body.begin();
    }
  }
}

}  // namespace
}  // namespace client
