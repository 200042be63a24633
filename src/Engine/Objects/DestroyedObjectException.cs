namespace Engine.Objects;

/// <summary>Thrown when a destroyed object is written to.</summary>
public sealed class DestroyedObjectException(EngineObject target)
    : InvalidOperationException($"{target} has been destroyed, but something still writes to it.");
