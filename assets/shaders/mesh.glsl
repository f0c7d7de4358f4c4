// Figures, props and sprites: texture x colour.
VARYING vec2 uv;
VARYING vec4 tint;

#ifdef VERTEX

void main() {
#ifdef PASS_SHADOW
  // The posed mesh, laid along the light's direction onto the ground at height w.
  vec3 world = toWorld(position);
  uv = vec2(0.0);
  tint = vec4(0.0, 0.0, 0.0, 0.35);
  float height = max(world.y - _SDirection.w, 0.0);
  if (_SDirection.y > -0.01) vanish();
  else placeWorld(vec3(world.x, _SDirection.w, world.z) - _SDirection.xyz * vec3(1, 0, 1) * height / _SDirection.y);
#else
  uv = scaled(uv0.xy, _MainTex_ST);
  tint = _Color;
#ifdef VERTEX_COLOR
  tint *= color;
#endif
  place(position);
#endif
}

#else

void main() {
#ifdef PASS_SHADOW
  finish(tint);
#else
  vec4 c = texture(_MainTex, uv) * tint;
#ifdef FIGURE
  c.rgb += _FlashCol.rgb;
#endif
  finish(c);
#endif
}

#endif
