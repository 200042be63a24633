// The picture of the ground, and the plane that it lies in. See GroundPainting.cs.
uniform sampler2D _GroundPatchBackground;
uniform vec4 _GroundPatchPlaneOrigin, _GroundPatchPlaneRight, _GroundPatchPlaneUp, _GroundPatchUvRect;

// What the ground shows at a point.
vec3 paintingAt(vec3 point)
{
    vec3 way = point - _GroundPatchPlaneOrigin.xyz;
    vec2 at = vec2(dot(way, _GroundPatchPlaneRight.xyz) / _GroundPatchPlaneRight.w, dot(way, _GroundPatchPlaneUp.xyz) / _GroundPatchPlaneUp.w) + 0.5;
    return textureLod(_GroundPatchBackground, _GroundPatchUvRect.xy + clamp(at, 0.02, 0.98) * _GroundPatchUvRect.zw, 0.0).rgb;
}
