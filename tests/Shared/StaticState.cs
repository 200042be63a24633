using System.Reflection;
using System.Runtime.CompilerServices;
using Engine.Loop;

namespace Tests.Shared;

/// <summary>
/// Remembers the static fields of all classes above the engine before the first test, and puts them back between tests, with the
/// objects and collections that they began with. Classes that add a reset to <see cref="FreshStart"/> look after themselves.
/// </summary>
static class StaticState
{
    const BindingFlags Declared =
        BindingFlags.Static | BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    static readonly string[] s_assemblies = ["Foundation", "World", "Online", "Game", "Events", "Toolbox"];

    /// <summary>Threads, native memory and pools live as long as the process.</summary>
    static readonly string[] s_lasting =
        ["Foundation.ManagedJob", "Foundation.Pool", "Foundation.Promises.", "Foundation.Unmanaged."];

    static readonly HashSet<object> s_seen = new(ReferenceEqualityComparer.Instance);
    static readonly List<Action> s_resets = [];

    /// <summary>Runs all static constructors, since only then the fields have their first values.</summary>
    public static void Remember()
    {
        var types = s_assemblies.Where(static name => File.Exists(Path.Combine(AppContext.BaseDirectory, name + ".dll")))
            .Select(Assembly.Load).Append(typeof(StaticState).Assembly)
            .SelectMany(static assembly => assembly.GetTypes()).SelectMany(WithBases).Distinct().ToList();
        foreach (var type in types) RuntimeHelpers.RunClassConstructor(type.TypeHandle);

        // A lambda's class lies within the one that has it.
        var others = FreshStart.Resets.Select(static reset => reset.Method.DeclaringType!)
            .SelectMany(static type => new[] { type, type.DeclaringType });
        foreach (var type in types.Except(others)) RememberFields(type!, null);
    }

    public static void PutBack()
    {
        foreach (var reset in s_resets) reset();
    }

    static void RememberFields(Type type, object? owner)
    {
        foreach (var field in type.GetFields(Declared))
        {
            if (field.IsLiteral || field.IsStatic != (owner == null)) continue;
            object? first = field.GetValue(owner);
            if (!field.IsInitOnly) s_resets.Add(() => field.SetValue(owner, first));
            RememberContent(first);
        }
    }

    /// <summary>The fields of an object of ours, the elements of an array, and that a collection was empty.</summary>
    static void RememberContent(object? value)
    {
        if (value is null or ValueType or string or Delegate || !s_seen.Add(value)) return;
        var type = value.GetType();
        foreach (var each in WithBases(type)) RememberFields(each, value);
        if (value is Array array)
        {
            var first = (Array)array.Clone();
            s_resets.Add(() => first.CopyTo(array, 0));
            foreach (object? element in array) RememberContent(element);
        }
        else if (type.GetProperty("Count")?.GetValue(value) is 0 && type.GetMethod("Clear", []) is { } clear)
        {
            s_resets.Add(clear.CreateDelegate<Action>(value));
        }
    }

    /// <summary>A base such as Service&lt;T&gt; has static fields of its own for each class, those in the tests included.</summary>
    static IEnumerable<Type> WithBases(Type? type)
    {
        for (; type != null; type = type.BaseType)
        {
            if (IsOurs(type)) yield return type;
        }
    }

    static bool IsOurs(Type type) =>
        s_assemblies.Contains(type.Assembly.GetName().Name) && !type.ContainsGenericParameters
        && !type.IsDefined(typeof(CompilerGeneratedAttribute)) && !Array.Exists(s_lasting, type.FullName!.StartsWith);
}
