// Where land and water meet: a winding line across the picture, as large as the object. Positive on the water's side.
uniform float _Shore;
uniform float _ShoreWidth;   // over which the ground falls to the sea bed; 0 for no shore at all

float beyondShore(vec2 place)
{
    return place.y - _Shore + 0.5 * sin(place.x * 0.35) + 0.22 * sin(place.x * 0.9 + 1.0);
}
