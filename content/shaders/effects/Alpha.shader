shader QOR/Particles/Alpha
blend alpha
#include "flat.glsl"
