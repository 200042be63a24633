using System.Reflection;
using System.Runtime.CompilerServices;
using Engine.Objects;

namespace Engine.Content;

/// <summary>One field or property marked with <see cref="AuthoredAttribute"/>.</summary>
public sealed class AuthoredMember
{
    static readonly NullabilityInfoContext s_nullability = new();

    bool? m_isRequired;

    /// <summary>Either may be missing. A property that only stands for a field comes with it.</summary>
    internal AuthoredMember(FieldInfo? field, PropertyInfo? property)
    {
        Field = field;
        Property = property;
        Name = property?.Name ?? field!.Name;
        Type = property?.PropertyType ?? field!.FieldType;
        IsShorthand = ((MemberInfo?)property ?? field!).GetCustomAttribute<AuthoredAttribute>()!.Shorthand;
    }

    /// <summary>The name as in content files: without "m_" and with a small first letter.</summary>
    public string ContentName => ContentNameOf(Name);

    public Type Type { get; }

    /// <summary>A reference that was not declared nullable.</summary>
    public bool IsRequired => m_isRequired ??= !Type.IsValueType && IsNotNullable();

    /// <summary>See <see cref="AuthoredAttribute.Shorthand"/>.</summary>
    public bool IsShorthand { get; }

    internal string Name { get; }

    internal string PlainName => WithoutPrefix(Name);

    internal FieldInfo? Field { get; }

    internal PropertyInfo? Property { get; }

    public object? Get(object target) => Field is { } field ? field.GetValue(target) : Property!.GetValue(target);

    public void Set(object target, object? value)
    {
        if (Field is { } field) field.SetValue(target, value);
        else Property!.SetValue(target, value, BindingFlags.DoNotWrapExceptions, null, null, null);
    }

    /// <summary>
    /// Finds what is marked among the members that a class declares itself. A property without code of its own is set through
    /// its field: the runtime compiles a method for each setter that it calls by reflection, hundreds at a start.
    /// </summary>
    internal static IEnumerable<AuthoredMember> DeclaredBy(Type type)
    {
        const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        foreach (var field in type.GetFields(Own))
        {
            if (field.IsDefined(typeof(AuthoredAttribute), false)) yield return new AuthoredMember(field, null);
        }

        foreach (var property in type.GetProperties(Own))
        {
            if (!property.IsDefined(typeof(AuthoredAttribute), false)) continue;
            bool hasOwnCode = property.SetMethod is { } set && (HasOwnCode(set) || HasOwnCode(property.GetMethod!));
            var field = hasOwnCode ? null : type.GetField($"<{property.Name}>k__BackingField", Own);
            if (field == null && property.SetMethod == null)
                throw new InvalidOperationException($"{type.Name}.{property.Name} is authored but can't be set.");
            yield return new AuthoredMember(field, property);
        }
    }

    internal static string ContentNameOf(string name)
    {
        string plain = WithoutPrefix(name);
        return char.ToLowerInvariant(plain[0]) + plain[1..];
    }

    internal static string WithoutPrefix(string name) =>
        name.Length > 2 && name.StartsWith("m_", StringComparison.Ordinal) ? name[2..] : name;

    static bool HasOwnCode(MethodInfo accessor) =>
        accessor.IsVirtual || !accessor.IsDefined(typeof(CompilerGeneratedAttribute), false);

    bool IsNotNullable()
    {
        // The nullability of a type parameter is unknown.
        if (Property?.Module.ResolveMethod(Property.GetMethod!.MetadataToken)
            is MethodInfo { ReturnType.IsGenericParameter: true })
        {
            return false;
        }
        if (Field?.Module.ResolveField(Field.MetadataToken) is { FieldType.IsGenericParameter: true }) return false;
        var info = Property != null ? s_nullability.Create(Property) : s_nullability.Create(Field!);
        return info.ReadState == NullabilityState.NotNull;
    }
}
