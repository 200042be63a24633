namespace Engine.UI.Painting;

/// <summary>
/// The sides of a quad that are anti-aliased when slanted. Sprites with a clear margin don't need it; plain areas, photos and
/// cuts through a picture do.
/// </summary>
[Flags]
public enum QuadEdges : byte
{
    None = 0,
    Left = 1,
    Top = 2,
    Right = 4,
    Bottom = 8,
    All = 15,
}
