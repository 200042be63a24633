using Engine.Drawing;

namespace Engine.UI.Painting;

/// <summary>
/// A batch of graphics that are drawn consecutively: those of a root canvas, or of a canvas or sorting group with its own sorting
/// order. Its quads are rebuilt only when one of the graphics has changed.
/// </summary>
sealed partial class Sheet(Canvas canvas, SortingGroup? group = null) : ISortedDrawable
{
    readonly List<(Clip Clip, int Parent)> m_clips = [];

    public Canvas Canvas { get; } = canvas;

    /// <summary>Null for an overlay canvas.</summary>
    public Camera? Camera { get; private set; }

    public int SortingLayer => group != null ? group.SortingLayer : Canvas.SortingLayer;

    public int SortingOrder => group != null ? group.SortingOrder : Canvas.Order;

    /// <summary>The tie-breaker in sorting: the later one in the tree covers the others.</summary>
    public int Number { get; private set; }

    /// <summary>From back to front.</summary>
    public List<SheetEntry> Entries { get; } = [];

    /// <summary>Something on the sheet looks different or stands elsewhere.</summary>
    public bool NeedsPaint { get; set; }

    /// <summary>Forgets all graphics, to be filled anew.</summary>
    public void Begin(int number)
    {
        (Number, Camera) = (number, Canvas.EventCamera);
        Entries.Clear();
        m_clips.Clear();
        NeedsPaint = true;
    }

    public void Add(Graphic graphic, int group, int clip)
    {
        graphic.Sheet = this;
        Entries.Add(new SheetEntry(graphic, group, clip));
    }

    public int Add(Clip clip, int parent)
    {
        clip.Sheet = this;
        m_clips.Add((clip, parent));
        return m_clips.Count;
    }
}
