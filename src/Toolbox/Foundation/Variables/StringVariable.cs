namespace Foundation;

public sealed class StringVariable : Variable<string>
{
    public StringVariable() => DefaultValue = "";

    /// <summary>The values to choose from; free text where there are none.</summary>
    [Authored] public List<string> Options { get; set; } = [];
}
