using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Drawing;
using Engine.Maths;

namespace Engine.UI.Painting;

/// <summary>
/// A batch of graphics that are drawn consecutively: those of a root canvas, or of a canvas or sorting group with its own sorting
/// order. Its quads are rebuilt only when one of the graphics has changed.
/// </summary>
sealed class Sheet(Canvas canvas, SortingGroup? group = null) : ISortedDrawable
{
    /// <summary>What covers a larger share of its canvas is worth a draw call of its own.</summary>
    const float LargeShare = 0.03f;

    readonly List<(Clip Clip, int Parent)> m_clips = [];
    SheetBuffers? m_buffers;
    bool m_isUploaded;
    readonly List<SheetRun> m_runs = [];
    readonly MaskTable m_masks = new();
    CanvasVertex[] m_vertices = new CanvasVertex[256];
    int m_vertexCount;
    int m_runCount;
    float m_largeArea;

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

    // Within its own group the sheet stands among the group's sprites and particles.
    int ISortedDrawable.SortingLayer => group != null ? 0 : SortingLayer;

    int ISortedDrawable.SortingOrder => group != null ? 0 : SortingOrder;

    SortingGroup? ISortedDrawable.Group => group;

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

    float ISortedDrawable.DistanceTo(Camera camera) => Canvas.Root.PlaneDistance;

    void ISortedDrawable.Draw(in DrawContext context)
    {
        // Other cameras may look at the same layer, but a canvas is attached to only one of them.
        if (context.Camera == Camera) Draw(context.Device, context.ViewProjection);
    }

    public void Draw(GraphicsDevice device, in Matrix4x4 projection)
    {
        if (m_runCount == 0) return;
        var painter = CanvasPainter.Of(device);
        m_buffers ??= painter.CreateBuffers();
        if (!m_isUploaded)
        {
            m_isUploaded = true;
            painter.ReserveIndices(m_vertexCount / 4);
            m_buffers.Fill(m_vertices.AsSpan(0, m_vertexCount), m_masks.Entries);
        }

        painter.Draw(m_buffers, projection, CollectionsMarshal.AsSpan(m_runs)[..m_runCount], m_masks.Textures);
    }

    /// <summary>See <see cref="Sheets.LoadTextures"/>.</summary>
    public void LoadTextures(Action<Texture> load)
    {
        foreach (var run in CollectionsMarshal.AsSpan(m_runs)[..m_runCount])
        {
            foreach (var texture in run.Textures)
            {
                if (texture != null) load(texture);
            }
        }
    }

    /// <summary>Frees what the sheet holds on the graphics card.</summary>
    public void Release()
    {
        m_buffers?.Dispose();
        m_buffers = null;
    }

    public void Update(GroupAlphas alphas, bool groupsChanged)
    {
        if (!NeedsPaint && groupsChanged)
        {
            foreach (var entry in Entries) NeedsPaint |= alphas.HasChanged(entry.Group);
        }

        if (NeedsPaint) Compose(alphas);
    }

    /// <summary>Puts the quads of all visible graphics, in world space, into as few draw calls as possible.</summary>
    void Compose(GroupAlphas alphas)
    {
        NeedsPaint = m_isUploaded = false;
        m_vertexCount = m_runCount = 0;
        m_masks.Clear();
        var size = Canvas.Root.Rect.Size * Canvas.Root.Owner.LocalScale.X;
        m_largeArea = size.X * size.Y * LargeShare;
        foreach (var (graphic, group, clip) in Entries)
        {
            float alpha = graphic.RenderedAlpha * alphas[group];
            if (alpha <= 0 || graphic.IsCulled) continue;
            var quads = graphic.Quads;
            if (quads.Vertices.Length > 0) Append(graphic, quads, alpha, m_masks.Find(m_clips, clip, graphic.MaskSide));
        }
    }

    void Append(Graphic graphic, QuadList quads, float alpha, int mask)
    {
        var source = quads.Vertices;
        if (m_vertexCount + source.Length > m_vertices.Length)
            Array.Resize(ref m_vertices, Math.Max(m_vertices.Length * 2, m_vertexCount + source.Length));
        var target = m_vertices.AsSpan(m_vertexCount, source.Length);
        ref readonly var toWorld = ref graphic.Owner.LocalToWorld;
        var (min, max) = (new Vector2(float.PositiveInfinity), new Vector2(float.NegativeInfinity));
        uint opacity = (uint)(Math.Clamp(alpha, 0, 1) * 256);
        for (int i = 0; i < source.Length; i++)
        {
            ref var vertex = ref target[i];
            vertex = source[i];
            vertex.Position = Vector3.Transform(vertex.Position, toWorld);
            vertex.Mask = (byte)mask;
            if (opacity < 256) vertex.Color = Fade(vertex.Color, opacity);
            var seen = new Vector2(vertex.Position.X, vertex.Position.Y);
            min = Vector2.Min(min, seen);
            max = Vector2.Max(max, seen);
        }

        // What a scroll view has moved out of sight isn't drawn at all.
        if (mask != 0 && !m_masks.MayShow(mask, Area.Between(min, max))) return;

        bool isUpright = toWorld.M12 == 0 && toWorld.M21 == 0;
        var kind = m_masks.HasShape(mask) ? RunKind.Shaped
            : mask != 0 || quads.HasMore || !isUpright || quads.Textures.Count != 1 || graphic.Material != null ? RunKind.Full
            : RunKind.Plain;
        bool isLarge = (max.X - min.X) * (max.Y - min.Y) > m_largeArea;
        Span<byte> slots = stackalloc byte[Math.Max(quads.Textures.Count, 1)];
        var run = RunFor(kind, isLarge, graphic.Material, quads.Textures, slots);
        foreach (ref var vertex in target) vertex.Slot = slots[vertex.Slot];
        m_vertexCount += source.Length;
        run.QuadCount += source.Length / 4;
    }

    /// <summary>
    /// The last run if the graphic fits, or a new one. Large graphics don't join a run with a costlier shader than they need.
    /// </summary>
    SheetRun RunFor(RunKind kind, bool isLarge, Material? material, List<Texture?> textures, Span<byte> slots)
    {
        if (m_runCount > 0)
        {
            var last = m_runs[m_runCount - 1];
            bool suits = last.Kind == kind || last.Kind > kind && !(isLarge && kind == RunKind.Plain);
            if (suits && ReferenceEquals(last.Material, material) && last.TryAdd(textures, slots)) return last;
        }

        if (m_runCount == m_runs.Count) m_runs.Add(new SheetRun());
        var run = m_runs[m_runCount++];
        run.Begin(m_vertexCount / 4, kind == RunKind.Plain && !isLarge ? RunKind.Full : kind, material);
        run.TryAdd(textures, slots);
        return run;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static uint Fade(uint color, uint opacity) => color & 0xFFFFFF | ((color >> 24) * opacity >> 8) << 24;
}

/// <summary>A graphic on a sheet, with the indices of its canvas group and its clip; 0 is none.</summary>
readonly record struct SheetEntry(Graphic Graphic, int Group, int Clip);
