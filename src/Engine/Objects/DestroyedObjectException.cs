namespace Engine.Objects;

/// <summary>Something wrote to an object that no longer exists.</summary>
public sealed class DestroyedObjectException(EngineObject target)
    : InvalidOperationException($"{target} has been destroyed, but something still writes to it.");
