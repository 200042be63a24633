namespace Core.LiveOps;

/// <summary>A feature's button in one of the menu's columns, declared by the feature's service.</summary>
/// <param name="Rank">Decides within a group that is pinned, and between windows of the same length; lower ones come first.</param>
public readonly record struct LiveOpsButtonId(string Name, LiveOpsButtonGroup Group, int Rank)
{
    public override string ToString() => Name;
}
