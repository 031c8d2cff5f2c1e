// What stands between the camera and the squad fades by the alpha of _TintColor.
shader QOR/SeeThrough
queue 2700   blend alpha   write on
define SEE_THROUGH
#include "surface.glsl"
