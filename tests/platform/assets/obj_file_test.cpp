#include "platform/assets/obj_file.h"

#include <gtest/gtest.h>

#include <glm/geometric.hpp>

using namespace platform;

// A banner with a notch at one edge; and faces without any area, which must end.
TEST(ObjFile, NotchesStayOpen) {
  const ObjFile file = ObjFile::read(
      "v 0 0 0\nv 4 0 0\nv 4 4 0\nv 2 1 0\nv 0 4 0\n"
      "f 1 2 3 4 5\nf 1 1 1 1\nf 1 2 1 2 1\n");
  float area = 0;
  for (size_t i = 0; i < file.triangles.size(); i += 3) {
    const auto corner = [&](size_t k) { return file.positions[size_t(file.triangles[i + k])]; };
    area += glm::length(glm::cross(corner(1) - corner(0), corner(2) - corner(0))) / 2;
  }
  EXPECT_EQ(area, 10);
}
