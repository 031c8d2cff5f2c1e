shader QOR/GUI/DiffuseSolid
blend off
#include "solid.glsl"
