shader QOR/VUX_Buildings
#include "surface.glsl"
