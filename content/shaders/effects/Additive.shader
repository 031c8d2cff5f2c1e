shader QOR/Particles/Additive
blend add
#include "flat.glsl"
