namespace Engine.Drawing;

/// <summary>
/// Something drawn in a camera's sorted pass, after all opaque meshes: sprites, canvases, particles, trails. A lower sorting
/// layer comes first, then a lower order, then what is farther away.
/// </summary>
public interface ISortedDrawable
{
    int SortingLayer { get; }

    int SortingOrder { get; }

    /// <summary>The group that it is drawn with, if any.</summary>
    SortingGroup? Group => null;

    /// <summary>How far along the camera's view it stands.</summary>
    float DistanceTo(Camera camera);

    /// <summary>Sets all the state it needs and may leave any behind.</summary>
    void Draw(in DrawContext context);
}
