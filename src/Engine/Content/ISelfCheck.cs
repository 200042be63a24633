namespace Engine.Content;

/// <summary>
/// Implemented by authored classes that validate more than single fields. The errors are reported with the element's line once
/// the whole file has been read.
/// </summary>
interface ISelfCheck
{
    void FindMistakes(Action<string> report);
}
