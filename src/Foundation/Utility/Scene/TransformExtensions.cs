using System.Numerics;
using Engine.Objects;

namespace Foundation;

/// <summary>
/// Setters for single components of an object's transform. Invisibly small changes are skipped, since they would dirty all
/// descendants.
/// </summary>
public static class TransformExtensions
{
    const float SmallestStepSquared = 0.00001f;

    public static SceneObject SetPositionX(this SceneObject o, float x)
    {
        var position = o.Position;
        if (Differs(position.X, x)) o.Position = position with { X = x };
        return o;
    }

    public static SceneObject SetPositionY(this SceneObject o, float y)
    {
        var position = o.Position;
        if (Differs(position.Y, y)) o.Position = position with { Y = y };
        return o;
    }

    public static SceneObject SetLocalPositionX(this SceneObject o, float x)
    {
        var position = o.LocalPosition;
        if (Differs(position.X, x)) o.LocalPosition = position with { X = x };
        return o;
    }

    public static void MultiplyScale(this SceneObject o, Vector3 by) => o.LocalScale *= by;

    static bool Differs(float a, float b) => (a - b) * (a - b) >= SmallestStepSquared;
}
