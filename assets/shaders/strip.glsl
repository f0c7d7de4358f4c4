// Ribbons whose vertices are placed here: trails through points of the world, and beams (LIGHTNING, LINK) from their
// object along _Direction.
VARYING vec2 uv;
VARYING vec4 tint;
VARYING vec2 clipAt;

#ifdef VERTEX

#if defined(LIGHTNING) || defined(LINK)

// Rises to 1 at `top` on the way from 0 to 1.
float arch(float t, float top) {
  return sin(1.5707963 * (t < top ? t / max(top, 1e-3) : (1.0 - t) / max(1.0 - top, 1e-3)));
}

// Where link `i` is after `t` of its way.
vec3 pointOf(int i, float t) {
  vec3 along = _Direction.xyz;
  vec3 side = dot(_UpDir.xz, _UpDir.xz) > 0.0 ? normalize(vec3(_UpDir.x, 0.0, _UpDir.z)) : vec3(1.0, 0.0, 0.0);
  vec3 up = normalize(cross(side, along) + vec3(0.0, 1e-6, 0.0));
  vec4 line = _LineInfo[i];
#ifdef LIGHTNING
  // normal: 0 at the two ends, a random number, a random sign.
  vec4 rise = _LineRandY[i];
  float noise = fract(sin(normal.y * 91.7 + rise.w * 13.1 + position.y * 3.7) * 437.5);
  vec3 off = up * (rise.x * arch(t, line.w) + normal.x * (rise.y + rise.z * noise));
  off += side * normal.x * normal.z * _LineRandXZ[i].x * (0.5 + 0.5 * abs(normal.y));
#else
  vec3 off = up * line.z * arch(t, line.w);
#endif
  return objectOrigin() + along * t + mat3(_RotMatrix[i]) * off;
}

void main() {
  int i = clamp(int(position.x + 0.5), 0, 9);
  vec4 line = _LineInfo[i];
#ifdef LIGHTNING
  float width = line.z;
#else
  float width = _LineSize[i].x;
#endif
  vec3 at = pointOf(i, uv0.y);
  vec3 across = cross(_Direction.xyz, towardsEye(at));
  uv = scaled(vec2(uv0.x, uv0.y + line.y * time.x), _MainTex_ST);
  tint = _Color * _TintColor;
  tint.rgb *= _MMultiplier;
  at += normalize(across + vec3(0.0, 1e-6, 0.0)) * position.z * width;
  clipAt = at.xy;
  placeWorld(at);
}

#else

// The normal is a point of the ribbon's middle, the tangent the way to its edge and half its width; position.y is the
// side.
void main() {
  float stretch = position.z;
  vec3 at = normal + position.y * tangent.xyz * tangent.w;
#ifdef SMOKE
  stretch = _Params.g > 0.0 ? _Params.r : 1.0;
  at += uv1.xyz * sin(uv1.w * 3.0) * tangent.w * 0.5;  // drifts to and fro as it ages
#endif
  uv = scaled(vec2(uv0.x * stretch, uv0.y), _MainTex_ST);
  tint = color * _Color * _TintColor;
  tint.rgb *= _MMultiplier;
  clipAt = at.xy;
  placeWorld(at);
}

#endif

#else

void main() {
  if (_ClipOff == 0.0 && cutOff(clipAt, _ClipRange0)) discard;
  finish(texture(_MainTex, uv) * tint);
}

#endif
