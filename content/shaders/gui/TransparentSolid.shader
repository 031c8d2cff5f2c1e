shader QOR/GUI/TransparentSolid
blend alpha
#include "solid.glsl"
