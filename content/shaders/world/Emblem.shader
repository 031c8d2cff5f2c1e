// A cartel's badge, drawn over a second copy of a flag's cloth. _Place is its middle and its size on the mesh.
shader QOR/Emblem
queue 2600   blend alpha   write off
define TEXTURED
define EMBLEM
texture _MainTex white
texture _MaskTex black
vector _Place 0 0 1 1
#include "surface.glsl"
