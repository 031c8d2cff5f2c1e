shader QOR/Particles/Additive  + glow screen mask + flashing
blend add
#include "flat.glsl"
