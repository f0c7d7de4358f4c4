// Locked areas of the map lie under drifting fog: an image filter that finds out from the depth where each pixel is in
// the world, and from _Mask whether that place is locked (red) or just opening (green).
VARYING vec2 uv;
VARYING vec3 ray;  // from the camera, times the distance along the view

#ifdef VERTEX

void main() {
  uv = uv0.xy;
  mat4 corners = transpose(_FrustumCornersRay);  // bottom left, bottom right, top left, top right
  ray = (corners[0] + uv.x * (corners[1] - corners[0]) + uv.y * (corners[2] - corners[0])).xyz;
  gl_Position = vec4(position, 1.0);
}

#else

float depth() {
#ifdef UseCustomDepth
  float d = linearDepth(texture(_LastDepthTexture, uv).r);
#else
  float d = linearDepth(texture(_CamDepth, uv).r);
#endif
#ifdef TransparentTerrain
  // Such ground leaves no depth: its height is known.
  if (ray.y < 0.0) d = min(d, (mapInfo.z - cameraPosition.y) / ray.y);
#endif
  return d;
}

// Two layers of noise that drift their own ways and are bent by the same noise.
float fogNoise(vec2 at) {
  vec4 bend = vec4(texture(_NoiseTex, at * 6.0 + _DistortionSpeed.xy * time.x).rg,
                   texture(_NoiseTex, at * 5.0 + _DistortionSpeed.zw * time.x).rg) - 0.5;
  vec4 drift = _FogNoiseSpeed * time.x;
#ifdef Vanish_Effect
  drift += _FogVanishUVPos;
#endif
  vec4 layers = at.xyxy * _FogNoiseScale + drift + bend * _DistortionWeight.xxyy;
  return mix(texture(_NoiseTex, layers.xy).r, texture(_NoiseTex, layers.zw).r, _FogNoiseCoe);
}

// Covers the image as far as a place is locked. Weights: clouds, ground, attenuation of the colours, density.
vec3 covered(vec3 image, vec2 at, float height, float noise, float locked, vec4 weights) {
  float edge = smoothstep(0.2, 0.8, locked);
  // What is high stands out.
  float low = clamp((_FogEnd - height / max(_FogHeightCoe, 0.01)) / max(_FogEnd - _FogStart, 0.01), 0.0, 1.0);
  image = mix(image, greyed(image, 0.5) * weights.z, edge * weights.w);
  float ground = texture(_GroudTex, at * _Groud.zw + _Groud.xy * time.x).r;
  image = mix(image, _GroudColor.rgb, edge * ground * weights.y);
  image = mix(image, _FogColor.rgb * (0.7 + 0.5 * noise), edge * low * clamp(weights.w * (0.6 + noise), 0.0, 1.0));
  float cloud = texture(_CloudTex, at * _Cloud1.zw + _Cloud1.xy * time.x).r;
  return mix(image, _CloudColor.rgb, edge * cloud * weights.x);
}

void main() {
  float d = depth();
  vec4 c = texture(_MainTex, uv);
#ifdef TestDepthOnly
  c.rgb = vec3(d / cameraPlanes.y);
#else
  vec3 place = cameraPosition.xyz + ray * d;
  vec2 at = place.xz * mapInfo.xy;
  if (at == clamp(at, 0.0, 1.0)) {
    float noise = fogNoise(at);
    // The noise frays the borders by up to three units.
    vec2 state = textureLod(_Mask, at + (noise - 0.5) * 6.0 * _EdgeCoe * mapInfo.xy, 0.0).rg;
    float locked = state.r;
    vec4 weights = _Coe;
#ifdef Vanish_Effect
    locked += state.g;
    weights = mix(_Coe, _VanishCoe, state.g / max(locked, 0.01));
#endif
    c.rgb = covered(c.rgb, at, place.y - mapInfo.z, noise, locked, weights);
  }
#endif
  finish(c);
}

#endif
