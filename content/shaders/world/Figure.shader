// People and what they carry: drawn a second time for the ink line.
shader QOR/Figure
ink
define FIGURE
keywords OUTLINE_OFF OUTLINE_ON
each colour _TintColor1 0 0 0 0      // once set, it takes the place of _TintColor
colour _OutlineColor 0 0 0 0         // laid over the ink by its alpha
float _Bold 0.5 when OUTLINE_ON
#include "surface.glsl"
