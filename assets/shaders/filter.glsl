// Image filters: drawn over a whole target, one pixel of the source a pixel.
VARYING vec2 uv;

#ifdef VERTEX

void main() {
  uv = uv0.xy;
  gl_Position = vec4(position, 1.0);
}

#else

void main() {
#ifdef DEPTH
  float d = texture(_CamDepth, uv).r;
  finish(vec4(d, linearDepth(d) / cameraPlanes.y, 0.0, 1.0));
#else
  finish(texture(_MainTex, scaled(uv, _MainTex_ST)));
#endif
}

#endif
