// Clouds, as bright at the picture's edges as the sky.
shader QOR/Cloud
shadow off
define CLOUD
#include "surface.glsl"
