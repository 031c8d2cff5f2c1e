shader QOR/Ground
shadow off
#include "surface.glsl"
