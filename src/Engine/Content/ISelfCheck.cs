namespace Engine.Content;

/// <summary>
/// Implemented by authored classes that know of more mistakes than their single fields show. They are reported with the
/// line of their element once the whole file has been read.
/// </summary>
interface ISelfCheck
{
    void FindMistakes(Action<string> report);
}
