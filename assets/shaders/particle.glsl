// Effects: texture x colours, which may be brighter than white. MERGED draws many small objects in one mesh; uv2.x says
// which entry of the arrays each has.
VARYING vec2 uv;
VARYING vec4 tint;
VARYING vec2 clipAt;
#ifdef SECOND
VARYING vec2 secondUv;  // of the texture that SECOND names
#endif
#ifdef MERGED
flat VARYING int row;
#endif
#ifdef DISSOLVE
VARYING float gone;
#endif

#ifdef VERTEX

void main() {
  vec3 at = position;
  vec4 c = _TintColor * _Color * color;
  vec4 scroll = vec4(0.0);
#ifdef MERGED
  row = max(int(uv2.x + 0.5), 0);
  if (row > 63) {  // the arrays hold no more
    vanish();
    return;
  }
  at = vec4(at, 1.0) * mat3x4(_TransRow0[row], _TransRow1[row], _TransRow2[row]);
  c *= _TintColorArr[row] * vec4(vec3(_MMultiplierArr[row]), 1.0);
  uv = scaled(uv0.xy, _UVFrame1[row]);
#ifdef SECOND
  secondUv = scaled(uv0.xy, _UVFrame2[row]);
  scroll = _ScrollArr[row] * time.x;
#endif
#else
  c.rgb *= _MMultiplier;
  uv = scaled(uv0.xy, _MainTex_ST);
#ifdef SECOND
  secondUv = scaled(uv0.xy, SECOND_ST);
  scroll = SCROLL * time.x;
#endif
#endif
#ifdef SECOND
  uv += scroll.xy;
  secondUv += scroll.zw;
#endif
#ifdef DISSOLVE
  gone = uv1.x;
#endif

  tint = c;
#ifdef BILLBOARD
  // Turned towards the camera around a place of its own.
  int board = clamp(int(uv2.x + 0.5), 0, 127);
  vec3 world = mat3(_TransMatrix[board]) * at + _TransPos[board].xyz;
#else
  vec3 world = toWorld(at);
#endif
  clipAt = world.xy;
  placeWorld(world);
#ifdef MERGED
  if (_MMultiplierArr[row] == 0.0) vanish();
#endif
}

#else

#ifdef MERGED
// The textures of merged objects share one picture: each has a region of it, in which it repeats (mode x) or stops at its
// border (mode y).
vec4 fromRegion(sampler2D picture, vec2 at, vec4 region, vec2 mode) {
  vec2 border = 0.5 / (vec2(textureSize(picture, 0)) * region.xy);
  vec2 inside = clamp(fract(at) * mode.x + clamp(at, 0.0, 1.0) * mode.y, border, 1.0 - border);
  return textureGrad(picture, scaled(inside, region), dFdx(at) * region.xy, dFdy(at) * region.xy);
}
#endif

void main() {
  if (_ClipOff == 0.0 && cutOff(clipAt, _ClipRange0)) discard;
#ifdef MERGED
  vec4 c = fromRegion(_MainTex, uv, _UVTransform1[row], _TexSampleMode[row].xy);
#else
  vec4 c = texture(_MainTex, uv);
#endif
#if defined(MASK)
  c.a *= texture(SECOND, secondUv).r * _AlphaCon;
  c *= 2.0 * _Alpha;
#elif defined(DISSOLVE)
  // Without a pattern of its own, the faintest parts go first.
  float left = (textureSize(SECOND, 0).x > 2 ? texture(SECOND, secondUv).r : c.a) - gone;
  if (left < 0.0 || gone >= 1.0) discard;
  c.rgb *= 1.0 + 2.0 * smoothstep(0.12, 0.0, left) * step(0.001, gone);  // what is being eaten glows
#elif defined(MERGED) && defined(SECOND)
  c *= fromRegion(SECOND, secondUv, _UVTransform2[row], _TexSampleMode[row].zw);
#elif defined(SECOND)
  c *= texture(SECOND, secondUv);
#endif
#ifdef BENDS
  // A map of directions around grey: what is not there bends nothing.
  finish(vec4(c.rg, 0.5, c.a * tint.a));
#else
  c *= tint;
#ifdef SOFT
  // Fades where it would cut into something solid.
  float behind = linearDepth(texture(_CamDepth, gl_FragCoord.xy * targetSize.zw).r);
  c.a *= clamp((behind - linearDepth(gl_FragCoord.z)) * 2.0, 0.0, 1.0);
#endif
#ifdef GRAY
  c.rgb = greyed(c.rgb, 1.0);
#endif
  finish(c);
#endif
}

#endif
