// Image filters: drawn over a whole target, one pixel of the target a pixel. The source is _MainTex.
VARYING vec2 uv;

#ifdef VERTEX

void main() {
  uv = uv0.xy;
  gl_Position = vec4(position, 1.0);
}

#else

vec4 source(vec2 at) { return texture(_MainTex, scaled(at, _MainTex_ST)); }
vec2 texel() { return 1.0 / vec2(textureSize(_MainTex, 0)); }

// Four samples between the texels around.
vec4 around(float reach) {
  vec4 d = texel().xyxy * vec4(-reach, -reach, reach, reach);
  return 0.25 * (source(uv + d.xy) + source(uv + d.zy) + source(uv + d.xw) + source(uv + d.zw));
}

#if defined(GAUSS)
// Thirteen texels by seven samples along _Offsets; those of the smaller image, so that the way to it and the way back
// blur alike.
vec4 along(vec2 step) {
  vec4 sum = source(uv) * 0.1964825;
  sum += (source(uv + step * 1.4117647) + source(uv - step * 1.4117647)) * 0.2969069;
  sum += (source(uv + step * 3.2941176) + source(uv - step * 3.2941176)) * 0.0944704;
  sum += (source(uv + step * 5.1764706) + source(uv - step * 5.1764706)) * 0.0103814;
  return sum;
}

// A slanted way is a whole blur in one pass, of the same strength. Its samples fill a disc along a spiral: on lines,
// edges would be seen several times.
vec4 filtered() {
  vec2 step = _Offsets.xy / min(vec2(textureSize(_MainTex, 0)), targetSize.xy);
  if (step.x * step.y == 0.0) return along(step);
  vec4 sum = vec4(0.0);
  vec2 way = vec2(1.0, 0.0);
  for (int i = 0; i < 16; ++i) {
    sum += source(uv + step * way * sqrt(float(i)));
    way = mat2(-0.73737, 0.67549, -0.67549, -0.73737) * way;
  }
  return sum / 16.0;
}

#elif defined(BLOOM) || defined(BLOOM_PLUS)
// Light goes where there is room for it: added to what is bright already it would burn out and change the colour.
float darkness(vec3 c) { return 1.0 - clamp(max(c.r, max(c.g, c.b)), 0.0, 1.0); }

#if defined(BLOOM)
// What is brighter than _Threshold, fully at _Cutoff, is made smaller step by step, and added up on the way back.
vec4 filtered() {
#if defined(PASS_PREFILTER)
  vec3 c = around(0.5 + _PrefilterOffs).rgb;
  float brightness = max(c.r, max(c.g, c.b));
  return vec4(c * clamp((brightness - _Threshold) / max(_Cutoff - _Threshold, 1e-3), 0.0, 1.0), 1.0);
#elif defined(PASS_FIRST) || defined(PASS_DOWN)
  return around(1.0);
#elif defined(PASS_UP)
  return texture(_BaseTex, uv) + around(0.5 * _SampleScale);
#else
  vec4 base = texture(_BaseTex, uv);
  vec3 light = around(0.5 * _SampleScale).rgb * _Intensity;
#ifdef GAMMA_COLOR
  light *= darkness(base.rgb);
#endif
  return vec4(base.rgb + light, base.a);
#endif
}

#else
vec4 filtered() {
#if BLOOM_PLUS == 0
  vec3 c = min(source(uv).rgb, vec3(_Hide_MaxValue));
  float brightness = max(c.r, max(c.g, c.b));
  return vec4(c * smoothstep(_Threshold, 1.0, brightness) * _Exposure, 1.0);
#elif BLOOM_PLUS == 1
  return around(1.0 + _Radius);
#elif BLOOM_PLUS == 2
  return 0.6 * (texture(_Texture2, uv) + around(1.0 + _Radius));
#else
  vec4 base = texture(_Texture2, uv);
  return vec4(base.rgb + around(1.0 + _Radius).rgb * _Intensity * darkness(base.rgb), base.a);
#endif
}
#endif

#elif defined(DISTORT)
// The map's grey leaves the image alone.
vec4 filtered() {
  vec2 bend = texture(_Texture2, scaled(uv, _Texture2_ST)).rg * 2.0 + _Offset;
  return texture(_Texture1, uv + bend * _Power);
}

#elif defined(FOCUS)
// Sharp at one depth, blurred by how far in front of it or behind it things are.
vec4 filtered() {
  float near = cameraPlanes.x, far = cameraPlanes.y;
  float depth = (linearDepth(texture(_CamDepth, uv).r) - near) / (far - near);
  float blur = clamp(abs(depth - _FocalDistance) / max(_FocalDistance, 0.05), 0.0, 1.0);
  return mix(source(uv), texture(_BlurTex, uv), blur);
}

#elif defined(LUMINANCE)
vec4 filtered() {
  vec4 c = source(uv);
  return vec4(vec3(dot(c, _hide_ColorToIlluminance)), c.a);
}

#elif defined(SECOND_IMAGE)
vec4 filtered() {
  vec4 c = source(uv), second = texture(_Texture2, uv) * _Color;
#ifdef ADD_IMAGE
  return vec4(c.rgb + second.rgb * second.a, c.a);
#else
  return vec4(mix(c.rgb, second.rgb, second.a), c.a);
#endif
}

#elif defined(SPRITE)
// Plays a sheet of pictures over the image: columns, rows, first picture, pictures a second.
vec4 filtered() {
  vec2 sheet = max(floor(_SpriteParameter.xy), 1.0);
  float number = mod(floor(_SpriteParameter.z + time.x * _SpriteParameter.w), sheet.x * sheet.y);
  vec2 cell = vec2(mod(number, sheet.x), sheet.y - 1.0 - floor(number / sheet.x));
  vec4 c = texture(_Texture2, uv), sprite = texture(_Texture1, (cell + uv) / sheet);
  return vec4(mix(c.rgb, sprite.rgb, sprite.a), c.a);
}

#elif defined(VELOCITY)
// How each pixel moves, around grey: away from _UvCenter.xy by its z and w, and everything along _UvDir.zw.
vec4 filtered() {
  vec2 speed = (uv - _UvCenter.xy) * _UvCenter.zw * _UvDir.xy * 2.0 + _UvDir.zw;
  return vec4(clamp(speed * 0.5 + 0.5, 0.0, 1.0), 0.5, 1.0);
}

#elif defined(BLUR_BY_VELOCITY)
vec4 filtered() {
  vec2 speed = (source(uv).rg - 128.0 / 255.0) * _VelocityScale.xy / 1000.0;
  int samples = clamp(int(_SampleNum.x), 1, 16);
  vec4 sum = vec4(0.0);
  for (int i = 0; i < samples; ++i) sum += texture(_Texture1, uv - speed * float(i) / _SampleNum.y);
  return sum / float(samples);
}

#elif defined(RADIAL_BLUR)
// Streaks away from the middle, the more the further out.
vec4 filtered() {
  vec2 away = uv - 0.5;
  vec4 c = source(uv), sum = c;
  for (int i = 1; i <= 8; ++i) sum += source(uv - away * 0.0125 * float(i) * _fSampleDist);
  return mix(c, sum / 9.0, clamp(length(away) * _fSampleStrength, 0.0, 1.0));
}

#elif defined(PARTS)
// Puts five textures side by side into one.
vec4 filtered() {
  int part = 4;
  for (int i = 0; i < 4; ++i) {
    vec2 inside = (uv - partRegion(i).xy) / partRegion(i).zw;
    if (inside == fract(inside)) part = i;
  }
  vec2 at = (uv - partRegion(part).xy) / partRegion(part).zw;
  return part == 0   ? textureLod(_Texture1, at, 0.0)
         : part == 1 ? textureLod(_Texture2, at, 0.0)
         : part == 2 ? textureLod(_Texture3, at, 0.0)
         : part == 3 ? textureLod(_Texture4, at, 0.0)
                     : textureLod(_Texture5, at, 0.0);
}

#elif defined(DEPTH)
vec4 filtered() {
  float d = texture(_CamDepth, uv).r;
  return vec4(d, linearDepth(d) / cameraPlanes.y, 0.0, 1.0);
}

#elif defined(PACK_DEPTH)
// The distance as a share of the far plane, in three channels so that it stays exact.
vec4 filtered() {
  vec3 parts = fract(linearDepth(texture(_CamDepth, uv).r) / cameraPlanes.y * 0.9999 * vec3(1.0, 255.0, 65025.0));
  return vec4(parts - vec3(parts.yz, 0.0) / 255.0, 1.0);
}

#elif defined(DEPTH_DISTORT)
float unpacked(sampler2D depths, vec2 at) {
  return dot(texture(depths, at).rgb, vec3(1.0, 1.0 / 255.0, 1.0 / 65025.0));
}

// Bends the image only where the map's objects are in front, and tears no piece out of what stands before them.
vec4 filtered() {
  vec4 map = texture(_DistortionMap, uv);  // its colours hold its alpha already; where it is empty nothing bends
  vec2 bend = (map.rg * 2.0 - _DistortOffset * map.a) * _DistortStrength;
  float front = unpacked(_TexMainDepth, uv) - 1e-4;
  float shown = step(front, unpacked(_TexAllDepth, uv)) * step(front, unpacked(_TexAllDepth, uv + bend));
  return texture(_TexAll, uv + bend * shown);
}

#elif defined(GRADE)
vec4 filtered() {
  vec4 c = source(uv);
#ifdef SPREAD
  // Copies of the image move apart around the middle.
  vec2 away = (uv - 0.5) * _Intensity.xy * _R;
  vec3 spread = vec3(texture(_GrabTexture, uv - away).r, c.g, texture(_GrabTexture, uv + away).b);
  c.rgb = mix(c.rgb, spread, clamp(_Delta, 0.0, 1.0));
#endif
#ifdef SPREAD
  float brightness = _brightness, contrast = _contrast;
#else
  float brightness = 1.0 + _brightness * 0.01, contrast = 1.0 + _contrast * 0.01;
#endif
  c.rgb *= 2.0 * vec3(_rCoeff, _gCoeff, _bCoeff);
  c.rgb = (c.rgb - 0.5) * contrast + 0.5;
  c.rgb = pow(max(c.rgb * brightness, 0.0), vec3(1.0 / max(_gamma, 0.01)));
  return c;
}

#else
vec4 filtered() { return source(uv); }
#endif

void main() { finish(filtered()); }

#endif
