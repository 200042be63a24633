using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.InteropServices;
using Engine.Objects;

namespace Engine.Content;

/// <summary>Creates the copy rules: references are remapped, collections and records are copied, all else is shared.</summary>
static class CopyRules
{
    static readonly ConcurrentDictionary<Type, Func<object, CloneMap, object>?> s_rules = new();

    /// <summary>How a value of a declared type is copied when cloning; null if the copy can share it.</summary>
    public static Func<object, CloneMap, object>? For(Type type) => s_rules.GetOrAdd(type, Create);

    static Func<object, CloneMap, object>? Create(Type type)
    {
        if (type.IsPrimitive || type.IsEnum || type == typeof(string) || type.IsAssignableTo(typeof(DataAsset))) return null;
        if (type.IsArray) return Make(nameof(CopyArray), type.GetElementType()!);
        var definition = type.IsGenericType ? type.GetGenericTypeDefinition() : null;
        if (definition == typeof(List<>)) return Make(nameof(CopyList), type.GetGenericArguments());
        if (definition == typeof(Dictionary<,>)) return Make(nameof(CopyDictionary), type.GetGenericArguments());
        if (type.IsValueType) return AuthoredType.Of(type).IsRecord ? CopyStruct : null;

        // Of the rest, only a sealed class without authored members is known to be shared whatever the value is.
        bool isShared = type.IsSealed && !AuthoredType.Of(type).IsRecord && !type.IsAssignableTo(typeof(EngineObject));
        return isShared ? null : CopyObject;
    }

    /// <summary>A reference, a record or something shared; the value's own class tells.</summary>
    static object CopyObject(object value, CloneMap map)
    {
        if (value is EngineObject original) return map.Translate(original);
        if (!AuthoredType.Of(value.GetType()).IsRecord) return value;
        object copy = Activator.CreateInstance(value.GetType(), nonPublic: true)!;
        map.CopyMembers(value, copy);
        return copy;
    }

    /// <summary>The value was boxed for this copy, so it is one already.</summary>
    static object CopyStruct(object value, CloneMap map)
    {
        map.CopyMembers(value, value);
        return value;
    }

    static object CopyArray<T>(object values, CloneMap map)
    {
        var copy = (T[])((T[])values).Clone();
        CopyItems<T>(copy, map);
        return copy;
    }

    static object CopyList<T>(object values, CloneMap map)
    {
        var copy = new List<T>((List<T>)values);
        CopyItems<T>(CollectionsMarshal.AsSpan(copy), map);
        return copy;
    }

    static void CopyItems<T>(Span<T> items, CloneMap map)
    {
        if (For(typeof(T)) == null) return;
        foreach (ref var item in items) item = map.CopyValue(item);
    }

    static object CopyDictionary<TKey, TValue>(object values, CloneMap map) where TKey : notnull
    {
        var original = (Dictionary<TKey, TValue>)values;
        var copy = new Dictionary<TKey, TValue>(original.Count, original.Comparer);
        foreach (var (key, value) in original) copy.Add(map.CopyValue(key), map.CopyValue(value));
        return copy;
    }

    static Func<object, CloneMap, object> Make(string method, params Type[] arguments) =>
        typeof(CopyRules).GetMethod(method, BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(arguments)
            .CreateDelegate<Func<object, CloneMap, object>>();
}
