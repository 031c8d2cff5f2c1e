shader QOR/PointLights/InvisibleShadowCaster
shadow only
#vertex
void main() { gl_Position = ClipPosition(); }
#fragment
void main() {}
