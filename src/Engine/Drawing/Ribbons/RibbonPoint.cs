using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>A point on the centre line of a ribbon.</summary>
/// <param name="Along">The texture's coordinate along the ribbon.</param>
readonly record struct RibbonPoint(Vector3 Position, float Width, Color Color, float Along);
