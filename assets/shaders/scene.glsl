// What stands in scenes: texture x colour x lightmap.
VARYING vec2 uv;
VARYING vec2 lightUv;

#ifdef VERTEX

void main() {
  uv = scaled(uv0.xy, _MainTex_ST);
  lightUv = scaled(uv1.xy, _LightMapOffset);
  place(position);
}

#else

void main() {
  vec4 c = texture(_MainTex, uv) * _Color;
  c.rgb *= texture(_LightMap, lightUv).rgb * _DecodeConst;
  finish(c);
}

#endif
