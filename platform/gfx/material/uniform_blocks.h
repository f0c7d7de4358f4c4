// What every program knows of the frame, the camera and the object that it draws: the same members, in the same order,
// as in assets/shaders/common.glsl, where each is explained.
#pragma once

#include "platform/base/math.h"

namespace platform {

enum BlockBinding : unsigned { FrameBinding, CameraBinding, ValuesBinding, ArraysBinding, BonesBinding, PlacesBinding };

// Matrices of a pose that a program takes, three rows each.
constexpr size_t kMostBones = 128, kBonesBlockSize = kMostBones * 3 * sizeof(Vec4);

struct FrameBlock {
  Vec4 time, screenSize;
  Vec4 fogColor, fogRange;
  Vec4 ambientSky, ambientEquator, ambientGround;
};

struct CameraBlock {
  Mat4 viewProjection{1.0f}, view{1.0f}, projection{1.0f}, cameraToWorld{1.0f};
  Vec4 cameraPosition, cameraPlanes, targetSize;
  Vec4 sunDirection[8], sunColor[8];
  Vec4 lampPosition[32], lampColor[32];
};

struct ObjectPlace {
  Vec4 rows[3];         // of the matrix from the object to the world
  Vec4 lightMapOffset;  // scale and offset
};
// Objects that differ in nothing else are one draw.
constexpr size_t kMostPlaces = 64, kPlacesBlockSize = kMostPlaces * sizeof(ObjectPlace);

}  // namespace platform
