using System.Collections.Concurrent;
using System.Numerics;
using System.Reflection;
using System.Reflection.Emit;
using Engine.Content;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>Finds an object's animatable members by their names in content files, and creates fast accessors for them.</summary>
static class MemberAccess
{
    static readonly ConcurrentDictionary<FieldInfo, (DynamicMethod Get, DynamicMethod Set)> s_fields = new();

    /// <summary>A public member, or any authored one. Null if it is missing or clips can't change its type.</summary>
    public static AnimatedMember? Find(object target, string name) =>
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

    static AnimatedMember? FindByReflection(object target, string name)
    {
        // A public property is preferred to its authored field, since only the property notifies its component.
        const BindingFlags Public = BindingFlags.Instance | BindingFlags.Public | BindingFlags.IgnoreCase;
        var property = target.GetType().GetProperty(name, Public);
        if (property?.GetMethod == null || property.GetSetMethod() == null) property = null;
        var authored = property == null ? AuthoredType.Of(target.GetType()).Find(name) : null;
        var field = property != null ? null : authored != null ? authored.Field : target.GetType().GetField(name, Public);
        if (field == null && property == null) property = authored?.Property;
        var type = field?.FieldType ?? property?.PropertyType;
        return Create();

        AnimatedMember? Create() =>
            type == typeof(float) ? new AnimatedFloats<float>(Getter<float>(), Setter<float>())
            : type == typeof(Vector2) ? new AnimatedFloats<Vector2>(Getter<Vector2>(), Setter<Vector2>())
            : type == typeof(Vector3) ? new AnimatedFloats<Vector3>(Getter<Vector3>(), Setter<Vector3>())
            : type == typeof(Vector4) ? new AnimatedFloats<Vector4>(Getter<Vector4>(), Setter<Vector4>())
            : type == typeof(Color) ? new AnimatedFloats<Color>(Getter<Color>(), Setter<Color>())
            : type == typeof(Area) ? new AnimatedFloats<Area>(Getter<Area>(), Setter<Area>())
            : type == typeof(int) ? new AnimatedNumber<int>(Getter<int>(), Setter<int>())
            : type == typeof(long) ? new AnimatedNumber<long>(Getter<long>(), Setter<long>())
            : type == typeof(double) ? new AnimatedNumber<double>(Getter<double>(), Setter<double>())
            : type == typeof(bool) ? new AnimatedSwitch(Getter<bool>(), Setter<bool>())
            : type == typeof(Sprite) ? new AnimatedSprite(Getter<Sprite?>(), Setter<Sprite?>())
            : null;

        // A delegate bound to the target is as fast as an interface call and needs no lookup.
        Func<T> Getter<T>() => field != null
            ? MethodsOf(field).Get.CreateDelegate<Func<T>>(target)
            : property!.GetMethod!.CreateDelegate<Func<T>>(target);

        Action<T> Setter<T>() => field != null
            ? MethodsOf(field).Set.CreateDelegate<Action<T>>(target)
            : property!.SetMethod!.CreateDelegate<Action<T>>(target);
    }

    static (DynamicMethod Get, DynamicMethod Set) MethodsOf(FieldInfo field) => s_fields.GetOrAdd(field, static f =>
    {
        var get = new DynamicMethod("Get" + f.Name, f.FieldType, [f.DeclaringType!], f.DeclaringType!, skipVisibility: true);
        var il = get.GetILGenerator();
        il.Emit(OpCodes.Ldarg_0);
        il.Emit(OpCodes.Ldfld, f);
        il.Emit(OpCodes.Ret);

        var set = new DynamicMethod(
            "Set" + f.Name, null, [f.DeclaringType!, f.FieldType], f.DeclaringType!, skipVisibility: true);
        il = set.GetILGenerator();
        il.Emit(OpCodes.Ldarg_0);
        il.Emit(OpCodes.Ldarg_1);
        il.Emit(OpCodes.Stfld, f);
        il.Emit(OpCodes.Ret);
        return (get, set);
    });
}
