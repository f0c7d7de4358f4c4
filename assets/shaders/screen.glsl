// Pictures that stand on the screen where vectors say, whatever the camera. Vertices carry the corner of a unit square
// and, in QUADS and WORDS, which entry of the arrays is theirs. Clip space: -1..1, y up.
VARYING vec2 uv;
VARYING vec4 tint;

#ifdef VERTEX

void main() {
  tint = vec4(1.0);
#if defined(WORDS)
  // Each corner of a glyph has its own vector: place, y down, and texture coordinates.
  int corner = int(position.z + 0.5);
  vec4 at = _PosUV[corner];
  uv = at.zw;
  tint = _Color[corner / 4];
  gl_Position = vec4(at.x, -at.y, 0.0, 1.0);

#elif defined(QUADS)
  // Rectangles count downwards, both on the screen and in the atlas. An empty one has no size.
  int quad = int(position.z + 0.5);
  vec4 at = _PosOffset[quad], part = _UVOffset[quad];
  uv = uv0.xy * part.zw + part.xy;
  uv.y = 1.0 - uv.y;
#ifdef TINTED
  tint = _Color[quad];
#endif
  gl_Position = vec4(position.xy * at.zw + at.xy, 0.0, 1.0);
  gl_Position.y *= -1.0;

#else
#ifdef BACKDROP
  vec4 at = _PosOffset.z != 0.0 ? _PosOffset : _posoffset;  // two names are in use; the first one wins
#elif defined(OVERLAY)
  vec4 at = _posoffset;
#else
  vec4 at = _PosOffset;
#endif
#ifdef Y_DOWN
  at.yw *= -1.0;
#endif
  gl_Position = vec4(position.xy * at.zw + at.xy, 0.0, 1.0);
  // The picture stays upright also when its height is negative.
  uv = position.xy;
#ifdef CENTERED
  uv += 0.5;
#endif
  if (at.w < 0.0) uv.y = 1.0 - uv.y;
#ifdef PART
  uv = scaled(uv, vec4(_UVOffset.zw, _UVOffset.xy));
#endif
#ifdef OVERLAY
  tint.a = _alpha;
#else
  tint = _Color;
#endif
#endif
  uv = scaled(uv, _MainTex_ST);
}

#else

void main() {
#ifdef ALPHA_TEXTURE
  vec4 c = textureWithAlpha(_MainTex, _MainTex_Alpha, uv);
#else
  vec4 c = texture(_MainTex, uv);
#endif
#ifdef WORDS
  c.rgb = vec3(1.0);
#endif
  finish(c * tint);
}

#endif
