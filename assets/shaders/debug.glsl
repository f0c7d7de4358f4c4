// For developers: what is broken, and what is drawn too often.
#ifdef VERTEX

void main() { place(position); }

#else

void main() {
#ifdef OVERDRAW
  finish(vec4(0.1, 0.04, 0.02, 1.0));
#else
  finish(vec4(1.0, 0.0, 1.0, 1.0));
#endif
}

#endif
