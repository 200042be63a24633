namespace Foundation;

/// <summary>A variable that refers to an engine object; it isn't saved.</summary>
public sealed class ObjectVariable : Variable<EngineObject>
{
    /// <summary>The objects to choose from.</summary>
    [Authored] public List<EngineObject> Objects { get; set; } = [];

    public IEnumerable<string> Names => Objects.Where(static each => each != null).Select(static each => each.Name);
}
