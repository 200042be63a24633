using System.Diagnostics.CodeAnalysis;
using Engine.Objects;

namespace Foundation;

/// <summary>References set in the template, so that the renter of an instance need not search it.</summary>
public partial class PoolObject
{
    [Authored] public EngineObject? CustomReference { get; set; }

    [Authored] public List<EngineObject> CustomReferences { get; set; } = [];

    /// <summary>The first picked object of that class.</summary>
    public T? GetReference<T>() where T : class
    {
        if (CustomReference is T only) return only;
        foreach (var reference in CustomReferences)
        {
            if (reference is T wanted) return wanted;
        }
        return null;
    }

    public bool TryGetReference<T>([NotNullWhen(true)] out T? reference) where T : class
    {
        reference = GetReference<T>();
        return reference is not null;
    }

    /// <summary>Adds all picked objects of that class to a list.</summary>
    public void GetReferences<T>(List<T> list) where T : class => list.AddRange(GetReferences<T>());

    public IEnumerable<T> GetReferences<T>() where T : class
    {
        if (CustomReference is T only) yield return only;
        for (int i = 0; i < CustomReferences.Count; i++)
        {
            if (CustomReferences[i] is T wanted) yield return wanted;
        }
    }
}
