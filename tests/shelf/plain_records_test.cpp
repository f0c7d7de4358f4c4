/*
 * Checks small value types and converters: a resource record as a line of text, a mesh seen as
 * flat lists of numbers, and the measures of basic shapes. The mesh helpers split the numbers by
 * vertex, 3 for a position, 2 for a uv and 4 for a colour. The mesh keeps the counts it was made
 * with, so the setters replace its contents without changing sizes.
 */
#include <gtest/gtest.h>

#include "core/Errors.h"
#include "platform/base/error.h"
#include "shelf/app/ResRecordItem.h"
#include "shelf/graphics/MeshVxProxy.h"
#include "shelf/graphics/PrimitiveData.h"

using namespace client;

TEST(ResRecordItem, IsALineOfText) {
  // The last column is 1 if the constructor is not told otherwise.
  EXPECT_EQ(ResRecordItem(7, "ui/shop", eResType::eUITex).ToString(), "7\teUITex\tui/shop\t1");
  // The empty column is passed over and the line end is dropped, so the type is still found after
  // the double tab.
  const ResRecordItem read("12\t\teModel\tmodels/wolf\t305\r\n");
  EXPECT_EQ(read.ToString(), "12\teModel\tmodels/wolf\t305");
  // In order: no text, too few columns, an unknown type and an id that is no number.
  for (const char* wrong : {"", "12\teModel\tmodels/wolf", "12\teDragon\tmodels/wolf\t3", "x\teModel\tmodels/wolf\t3"})
    EXPECT_THROW(ResRecordItem{wrong}, BadData) << wrong;
}

TEST(MeshVxProxy, ShowsAMeshAsNumbersAndKeepsItsCounts) {
  using M = MeshVxProxy;
  const Ref<Mesh> mesh = create<Mesh>();
  mesh->setPositions({{1, 2, 3}, {4, 5, 6}, {7, 8, 9}});
  mesh->setUVs(0, std::vector<Vec2>(3));
  mesh->setColors({{1, 0, 0, 1}, {0, 1, 0, 0}, {0, 0, 1, 1}});
  mesh->setTriangles(std::vector<int32_t>{0, 1, 2});
  EXPECT_EQ(M::GetVertices(*mesh), (std::vector<float>{1, 2, 3, 4, 5, 6, 7, 8, 9}));
  EXPECT_EQ(M::GetColors(*mesh), (std::vector<float>{1, 0, 0, 1, 0, 1, 0, 0, 0, 0, 1, 1}));

  M::SetVertices(*mesh, std::vector<float>{9, 8, 7, 6, 5, 4, 3, 2, 1, 0, 0, 0});
  M::SetUV(*mesh, std::vector<float>{0, 0, 1, 0, 1, 1});
  M::SetColors(*mesh, std::vector<float>(12, 1));
  M::SetTriangles(*mesh, std::vector<uint32_t>{2, 1, 0, 2});
  EXPECT_EQ(mesh->positions().size(), 3u) << "what is too much is left out";
  EXPECT_EQ(mesh->positions()[2], Vec3(3, 2, 1));
  EXPECT_EQ(M::GetUV(*mesh), (std::vector<float>{0, 0, 1, 0, 1, 1}));
  EXPECT_EQ(mesh->colors()[1], Color::white());
  EXPECT_EQ(M::GetTriangles(*mesh), (std::vector<uint32_t>{2, 1, 0}));
  // Too much is cut off but too little is refused: three vertices need 9 numbers.
  EXPECT_THROW(M::SetVertices(*mesh, std::vector<float>(8)), OutOfRange);
  destroyNow(mesh);

  const std::vector<Vec4> vectors = MaterialProxy::ConvertInputVectorDataArray(std::vector<float>{1, 2, 3, 4, 5, 6});
  // Four numbers make a vector; the last two make none and are dropped.
  EXPECT_EQ(vectors, std::vector<Vec4>{Vec4(1, 2, 3, 4)});
  EXPECT_EQ(MaterialProxy::ConvertOutputVectorDataArray(vectors), (std::vector<float>{1, 2, 3, 4}));
}

TEST(PrimitiveData, TakesItsMeasuresInOrder) {
  const CUBEDATA cube = CUBEDATA::GetCubeData(1, 2, 3);
  EXPECT_EQ(std::vector({cube._nLength, cube._nWidth, cube._nHeight}), (std::vector<float>{1, 2, 3}));
  EXPECT_EQ(cube._uSection, 0);
  EXPECT_EQ(cube.name(), "none");
  const CIRCLEDATA ring = CIRCLEDATA::GetCircleData(1, 2, 3);
  const CONEDATA cone = CONEDATA::GetConeData(1, 2, 3);
  const PLANEDATA plane = PLANEDATA::GetPlaneData({0, 1, 0}, 1, 2, 3);
  EXPECT_EQ(std::vector({ring._nInnerR, ring._nOuterR, cone._nHeight, cone._nRadius, plane._nWidth, plane._nHeight}),
            (std::vector<float>{1, 2, 1, 2, 1, 2}));
  EXPECT_EQ(plane._vNormal, Vec3(0, 1, 0));
  EXPECT_EQ(std::vector({ring._uSection, cone._uSection, plane._uSection}), (std::vector<int32_t>{3, 3, 3}));
}
