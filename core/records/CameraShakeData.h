// CameraShakeData: how a camera shakes.
#pragma once

namespace client {

struct CameraShakeData {
  bool _bIsShakeFocus = false;  // moves the effect position and the focus, not the camera itself
  float _fDuration = 1;         // seconds of the camera world's time
  float _fXSpeed = 0.5f, _fYSpeed = 0.5f, _fZSpeed = 0.5f;  // strength at the start, along each axis
  float _fXDecay = 0, _fYDecay = 0, _fZDecay = 0;           // strength lost per second
};

}  // namespace client
