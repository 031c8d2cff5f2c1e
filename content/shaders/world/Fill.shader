// The contents of a tank, cut off at a share of their height.
shader QOR/Fill
shadow off
define FILLED
float _ClipY 1
#include "surface.glsl"
