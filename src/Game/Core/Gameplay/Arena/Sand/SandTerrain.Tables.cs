using System.Numerics;
using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>What tables do to the sand: mounds round their feet, and the ruts of wagons.</summary>
public sealed partial class SandTerrain
{
    [Authored] float m_poleMoundHeight = 0.3f;

    /// <summary>How far a mound reaches beyond its pole.</summary>
    [Authored] float m_poleMoundMargin = 0.9f;

    [Authored] float m_poleMoundFade = 0.25f;
    [Authored] float m_fallbackPoleHalfWidth = 0.5f;

    /// <summary>A pole that moves further loses its mound for good.</summary>
    [Authored] float m_poleMoveTolerance = 0.05f;

    /// <summary>How far a rut reaches beyond the wheel's tread.</summary>
    [Authored] float m_rutShoulder = 0.12f;

    [Authored] float m_rutDepthScale = 1, m_rutLip = 0.3f, m_rutFadeIn = 0.1f, m_rutStep = 0.3f;

    readonly Dictionary<Table, PoleMounds> m_poleMounds = [];
    readonly MeshSection m_section = new();
    readonly List<MeshSection.Foot> m_feet = [];

    /// <summary>For each row that a wheel has touched, which columns are dug.</summary>
    readonly Dictionary<int, bool[]> m_rutLines = [];

    bool m_rutsFinished;

    /// <summary>Distance between two prints of a wheel.</summary>
    public float RutStep => m_rutStep;

    /// <summary>Lets a wheel leave a rut along x, wherever none is yet. False if it can leave no more.</summary>
    public bool DigRut(Vector3 from, Vector3 to, float halfTread, float depth)
    {
        if (m_rutsFinished || m_renderer == null || to.Z < m_zs[0] || to.Z > m_zs[^1]) return false;
        int row = Nearest(m_zs, to.Z);
        if (!m_rutLines.TryGetValue(row, out var dug)) m_rutLines[row] = dug = new bool[m_xs.Length];
        int last = First(m_xs, MathF.Max(from.X, to.X) + 0.0001f);
        for (int column = First(m_xs, MathF.Min(from.X, to.X) - 0.0001f); depth > 0 && column < last; column++)
        {
            int start = column;
            while (column < last && !dug[column]) dug[column++] = true;
            if (column > start) AddRut(row, start, column - start, halfTread, depth);
        }

        return dug.AsSpan().Contains(false);
    }

    /// <summary>Wheels leave no more ruts in this level.</summary>
    public void FinishRuts() => m_rutsFinished = true;

    void AddRut(int row, int firstColumn, int columns, float halfTread, float depth)
    {
        float spacing = m_xs[1] - m_xs[0], halfWidth = (m_rutShoulder + halfTread) / Stamp.RutWall;
        var start = new Vector3(m_xs[firstColumn] - spacing / 2, 0, m_zs[row]);
        var size = new Vector2(spacing * columns, halfWidth);
        var rut = NewStamp(Profile.Rut, start, Vector3.UnitX, Vector3.UnitZ, size, m_rutDepthScale * depth, m_rutFadeIn);
        rut.Flat = Math.Clamp(halfTread / halfWidth, 0, 0.6f);
    }

    void ForgetRuts()
    {
        m_rutLines.Clear();
        m_rutsFinished = false;
    }

    void SyncPoleMounds()
    {
        foreach (var (table, mounds) in m_poleMounds)
        {
            var pole = ActivePoleOf(table);
            if (pole != null && !mounds.HasMoved(pole, m_poleMoveTolerance)) continue;
            foreach (var stamp in mounds.Stamps) Release(stamp, m_poleMoundFade);

            // A table that moved keeps its entry without mounds, so that it never gets new ones.
            mounds.Stamps.Clear();
            if (pole == null) m_poleMounds.Remove(table);
        }

        for (int i = 0; i < Platform.Alive.Count; i++)
        {
            if (Platform.Alive[i] is Table table && !m_poleMounds.ContainsKey(table) && ActivePoleOf(table) != null)
                m_poleMounds[table] = RaiseMounds(table.PoleRoot!);
        }
    }

    static SceneObject? ActivePoleOf(Table table) =>
        table != null && table.IsActiveAndEnabled && table.PoleRoot != null && table.PoleRoot.IsActive ? table.PoleRoot : null;

    PoleMounds RaiseMounds(SceneObject pole)
    {
        m_section.FindFeet(pole.GetAllBelow<MeshRenderer>(), pole, FloorHeight, m_feet);
        if (m_feet.Count == 0) m_feet.Add(new MeshSection.Foot(Vector3.Zero, m_fallbackPoleHalfWidth));
        var mounds = new PoleMounds(m_feet[0].LocalCenter, pole.ToWorld(m_feet[0].LocalCenter), []);
        foreach (var (center, radius) in m_feet)
        {
            var stamp = AddMound(pole.ToWorld(center), new Vector2(radius + m_poleMoundMargin), m_poleMoundHeight, null, fadeIn: 0);
            stamp.Transient = false;
            mounds.Stamps.Add(stamp);
        }

        return mounds;
    }

    /// <summary>The mounds of one table, and where its first foot stood when they were raised.</summary>
    sealed record PoleMounds(Vector3 LocalFoot, Vector3 Foot, List<Stamp> Stamps)
    {
        public bool HasMoved(SceneObject pole, float tolerance) =>
            ArenaSpace.FlatDistance(pole.ToWorld(LocalFoot), Foot) > tolerance;
    }
}
