namespace Engine.Content;

public enum AssetStatus
{
    /// <summary>Not finished yet.</summary>
    None,

    Succeeded,
    Failed,
}
