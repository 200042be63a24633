using System.Collections.Concurrent;
using System.Reflection;
using Engine.Objects;

namespace Engine.Content;

/// <summary>Creates the copy rules: references are remapped, collections and records are copied, all else is shared.</summary>
static class CopyRules
{
    static readonly ConcurrentDictionary<Type, Delegate?> s_rules = new();

    public static Delegate? For(Type type) => s_rules.GetOrAdd(type, Create);

    static Delegate? Create(Type type)
    {
        if (type.IsPrimitive || type.IsEnum || type == typeof(string) || type.IsAssignableTo(typeof(DataAsset))) return null;
        if (type.IsArray) return Make(type, nameof(CopyArray), type.GetElementType()!);
        var definition = type.IsGenericType ? type.GetGenericTypeDefinition() : null;
        if (definition == typeof(List<>)) return Make(type, nameof(CopyList), type.GetGenericArguments());
        if (definition == typeof(Dictionary<,>)) return Make(type, nameof(CopyDictionary), type.GetGenericArguments());
        if (type.IsValueType) return AuthoredType.Of(type).IsRecord ? Make(type, nameof(CopyStruct), type) : null;

        // Of the rest, only a sealed class without authored members is known to be shared whatever the value is.
        bool isShared = type.IsSealed && !AuthoredType.Of(type).IsRecord && !type.IsAssignableTo(typeof(EngineObject));
        return isShared ? null : Make(type, nameof(CopyObject), type);
    }

    /// <summary>A reference, a record or something shared; the value's own class tells.</summary>
    static T CopyObject<T>(T value, CloneMap map) where T : class
    {
        if (value is EngineObject original) return (T)map.Translate(original);
        if (!AuthoredType.Of(value.GetType()).IsRecord) return value;
        object copy = Activator.CreateInstance(value.GetType(), nonPublic: true)!;
        MemberCopier.Of(value.GetType()).Copy(value, copy, map);
        return (T)copy;
    }

    static T CopyStruct<T>(T value, CloneMap map) where T : struct
    {
        object copy = value;
        MemberCopier.Of(typeof(T)).Copy(copy, copy, map);
        return (T)copy;
    }

    static T[] CopyArray<T>(T[] values, CloneMap map)
    {
        var copy = (T[])values.Clone();
        if (CopyRule<T>.Apply == null) return copy;
        for (int i = 0; i < copy.Length; i++) copy[i] = map.CopyValue(copy[i]);
        return copy;
    }

    static List<T> CopyList<T>(List<T> values, CloneMap map)
    {
        var copy = new List<T>(values);
        if (CopyRule<T>.Apply == null) return copy;
        for (int i = 0; i < copy.Count; i++) copy[i] = map.CopyValue(copy[i]);
        return copy;
    }

    static Dictionary<TKey, TValue> CopyDictionary<TKey, TValue>(Dictionary<TKey, TValue> values, CloneMap map)
        where TKey : notnull
    {
        var copy = new Dictionary<TKey, TValue>(values.Count, values.Comparer);
        foreach (var (key, value) in values) copy.Add(map.CopyValue(key), map.CopyValue(value));
        return copy;
    }

    static Delegate Make(Type type, string method, params Type[] arguments) =>
        typeof(CopyRules).GetMethod(method, BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(arguments)
            .CreateDelegate(typeof(Func<,,>).MakeGenericType(type, typeof(CloneMap), type));
}

/// <summary>How a value of a declared type is copied when cloning; null if the copy can share it.</summary>
static class CopyRule<T>
{
    public static readonly Func<T, CloneMap, T>? Apply = CopyRules.For(typeof(T)) as Func<T, CloneMap, T>;
}
