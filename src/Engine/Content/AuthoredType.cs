using System.Collections.Concurrent;
using Engine.Objects;

namespace Engine.Content;

/// <summary>The authored members of a class or struct, inherited ones first. Cached per type.</summary>
public sealed class AuthoredType
{
    static readonly ConcurrentDictionary<Type, AuthoredType> s_types = new();

    readonly Dictionary<string, AuthoredMember> m_byName = new(StringComparer.OrdinalIgnoreCase);

    AuthoredType(Type type)
    {
        Type = type;
        var chain = new Stack<Type>();
        for (var t = type; t != null && t != typeof(object) && t != typeof(ValueType); t = t.BaseType) chain.Push(t);
        Members = [.. chain.SelectMany(AuthoredMember.DeclaredBy)];

        References = [.. Members.Where(static m => !m.Type.IsValueType && !m.IsShorthand)];

        // A class that reuses the name of an inherited private field means its own.
        foreach (var member in Members) m_byName[member.PlainName] = member;
    }

    public Type Type { get; }

    public AuthoredMember[] Members { get; }

    /// <summary>The members that may be left without a value.</summary>
    public AuthoredMember[] References { get; }

    /// <summary>A plain class or struct with authored members: it is copied together with its owner.</summary>
    public bool IsRecord => Members.Length > 0 && !Type.IsAssignableTo(typeof(EngineObject));

    public static AuthoredType Of(Type type) => s_types.GetOrAdd(type, static t => new AuthoredType(t));

    /// <summary>With or without "m_", and whatever the case of its letters.</summary>
    public AuthoredMember? Find(string name) => m_byName.GetValueOrDefault(AuthoredMember.WithoutPrefix(name));
}
