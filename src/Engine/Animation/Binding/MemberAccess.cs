using System.Numerics;
using System.Reflection;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>Finds an object's animatable members by their names in content files, and creates fast accessors for them.</summary>
static class MemberAccess
{
    /// <summary>A public property. Null if it is missing or clips can't change its type.</summary>
    public static AnimatedMember? Find(EngineObject target, string name) =>
        (target is SceneObject o ? FindOnObject(o, name) : FindByReflection(target, name))?.Of(target, name);

    /// <summary>The few things that objects have themselves, by the names of their attributes in content files.</summary>
    static AnimatedMember? FindOnObject(SceneObject o, string name) => name switch
    {
        "active" => new AnimatedSwitch(() => o.ActiveSelf, o.SetActive),
        "position" => new AnimatedFloats<Vector3>(() => o.LocalPosition, value => o.LocalPosition = value),
        "rotation" => new AnimatedFloats<Vector3>(() => SmallAngles(o.LocalEulerAngles), value => o.LocalEulerAngles = value),
        "scale" => new AnimatedFloats<Vector3>(() => o.LocalScale, value => o.LocalScale = value),
        _ => null,
    };

    /// <summary>Maps angles into -180 to 180 (-10 rather than 350), or blends would take the long way round.</summary>
    static Vector3 SmallAngles(Vector3 angles) =>
        new(Angles.Difference(0, angles.X), Angles.Difference(0, angles.Y), Angles.Difference(0, angles.Z));

    static AnimatedMember? FindByReflection(EngineObject target, string name)
    {
        var property = target.GetType().GetProperty(name, BindingFlags.Instance | BindingFlags.Public | BindingFlags.IgnoreCase);
        if (property?.GetGetMethod() is not { } get || property.GetSetMethod() is not { } set) return null;
        var type = property.PropertyType;
        return type == typeof(float) ? new AnimatedFloats<float>(Getter<float>(), Setter<float>())
            : type == typeof(Vector2) ? new AnimatedFloats<Vector2>(Getter<Vector2>(), Setter<Vector2>())
            : type == typeof(Color) ? new AnimatedFloats<Color>(Getter<Color>(), Setter<Color>())
            : type == typeof(int) ? new AnimatedNumber(Getter<int>(), Setter<int>())
            : type == typeof(bool) ? new AnimatedSwitch(Getter<bool>(), Setter<bool>())
            : type == typeof(Sprite) ? new AnimatedSprite(Getter<Sprite?>(), Setter<Sprite?>())
            : null;

        // A delegate bound to the target is as fast as an interface call and needs no lookup.
        Func<T> Getter<T>() => get.CreateDelegate<Func<T>>(target);

        Action<T> Setter<T>() => set.CreateDelegate<Action<T>>(target);
    }
}
