shader QOR/VUX_GunsAlt
#include "surface.glsl"
