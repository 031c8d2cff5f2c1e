shader QOR/Diffuse/DiffuseTextureSpecular
define TEXTURED
texture _MainTex white
#include "surface.glsl"
