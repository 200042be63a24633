using Engine.Objects;

namespace Foundation;

/// <summary>Points to an engine object for the length of a run.</summary>
public sealed class ObjectVariable : Variable<EngineObject>
{
    /// <summary>The objects to choose from.</summary>
    [Authored] public List<EngineObject> Objects { get; set; } = [];

    public IEnumerable<string> Names => Objects.Where(static each => each != null).Select(static each => each.Name);
}
