// Many copies in one mesh, each placed in the world by an entry of an array; those of size 0 are not drawn.
VARYING vec2 uv;

#ifdef VERTEX

void main() {
  uv = scaled(uv0.xy, _MainTex_ST);
#ifdef FLAT
  // Lies on the ground at the object's height: x, z, size along x and z.
  vec4 slot = _PosOffset[clamp(int(position.y + 0.5), 0, 99)];
  placeWorld(vec3(slot.x + position.x * slot.z, objectOrigin().y, slot.y + position.z * slot.w));
#else
  // Stands at a place: x, y, z, size. All turn alike.
  vec4 slot = _Transforms[clamp(int(uv1.x + 0.5), 0, 99)];
  placeWorld(slot.xyz + mat3(_Rotation) * position * slot.w);
#endif
}

#else

void main() { finish(texture(_MainTex, uv) * _Color); }

#endif
