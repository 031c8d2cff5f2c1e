shader QOR/PointLights/DiffusePointLightsSway
define SWAYS
float _Sway 0.025                    // how far the top swings, as a share of the height
#include "surface.glsl"
