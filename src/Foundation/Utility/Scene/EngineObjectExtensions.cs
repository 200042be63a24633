using System.Diagnostics.CodeAnalysis;
using Engine.Objects;

namespace Foundation;

public static class EngineObjectExtensions
{
    /// <summary>For optional references: a missing or destroyed object is skipped.</summary>
    public static void SetActiveIfPresent(this SceneObject? target, bool active)
    {
        if (target != null) target.SetActive(active);
    }

    /// <summary>Tells a reference that was never set from an object that has been destroyed.</summary>
    public static void ThrowIfNull([NotNull] this EngineObject? obj)
    {
        if (ReferenceEquals(obj, null)) throw new ArgumentNullException(nameof(obj), "Object is null");
        if (obj.IsDestroyed)
            throw new ArgumentNullException(nameof(obj), $"Object of type {obj.GetType().FullName} is not null but destroyed");
    }
}
