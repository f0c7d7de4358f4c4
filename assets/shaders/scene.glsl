// What stands in scenes: texture x colour x light, which comes from lightmaps or (LIT) from lamps and the sky.
VARYING vec2 uv;
VARYING vec2 lightUv;
#ifdef LIT
VARYING vec3 spot;
VARYING vec3 facing;
#endif

#ifdef VERTEX

void main() {
  uv = scaled(uv0.xy, _MainTex_ST);
  lightUv = scaled(uv1.xy, _LightMapOffset);
#ifdef LIT
  spot = toWorld(position);
  facing = normalToWorld(normal);
#endif
  place(position);
}

#else

void main() {
  vec4 c = texture(_MainTex, uv) * _Color;
  vec3 light = texture(_LightMap, lightUv).rgb * _DecodeConst;
#ifdef LIT
  light *= lightAt(spot, normalize(facing));
#endif
  c.rgb *= light;
  finish(c);
}

#endif
