using System.Numerics;

namespace Core.Gameplay;

/// <summary>
/// Lays out the sand's mesh without cracks: a fine core, rings round it whose cells double in size, and a coarse lattice out to the
/// bounds. The core's vertices come first, row by row.
/// </summary>
sealed class SandMeshBuilder
{
    const float Tolerance = 0.00001f;
    const int X = 0, Z = 2;

    readonly float m_floor;

    /// <param name="xs">The columns of the core, ascending.</param>
    /// <param name="zs">Its rows.</param>
    /// <param name="floor">The height of all vertices.</param>
    /// <param name="coreCell">The first ring is twice as wide.</param>
    /// <param name="outerCell">No ring is wider.</param>
    /// <param name="bounds">Lowest x and z, highest x and z.</param>
    public SandMeshBuilder(float[] xs, float[] zs, float floor, float coreCell, float outerCell, Vector4 bounds)
    {
        m_floor = floor;
        var edge = BuildCore(xs, zs);
        float cell = coreCell;
        while (2 * cell <= outerCell) edge = BuildRing(edge, cell *= 2);
        BuildLattice(edge, cell, bounds);
    }

    public List<Vector3> Positions { get; } = [];

    public List<int> Indices { get; } = [];

    Edge BuildCore(float[] xs, float[] zs)
    {
        int columns = xs.Length, rows = zs.Length;
        foreach (float z in zs)
        {
            foreach (float x in xs) Add(x, z);
        }

        for (int a = 0; a < columns * (rows - 1); a++)
        {
            if (a % columns < columns - 1) AddQuad(a, a + 1, a + columns, a + columns + 1);
        }

        return new Edge(
            Run(0, columns, 1), Run((rows - 1) * columns, columns, 1), Run(0, rows, columns), Run(columns - 1, rows, columns));

        static List<int> Run(int first, int count, int step) => [.. Enumerable.Range(0, count).Select(i => first + i * step)];
    }

    Edge BuildRing(Edge inner, float cell)
    {
        var (xs, zs) = (Lines(inner.South, X, cell), Lines(inner.West, Z, cell));
        List<int> south = [.. xs.Select(x => Add(x, zs[0]))], north = [.. xs.Select(x => Add(x, zs[^1]))];
        List<int> west = [south[0], .. zs[1..^1].Select(z => Add(xs[0], z)), north[0]];
        List<int> east = [south[^1], .. zs[1..^1].Select(z => Add(xs[^1], z)), north[^1]];
        Stitch(south, inner.South, X);
        Stitch(north, inner.North, X);
        Stitch(west, inner.West, Z);
        Stitch(east, inner.East, Z);
        AddQuad(south[0], south[1], west[1], inner.South[0]);
        AddQuad(south[^2], south[^1], inner.South[^1], east[1]);
        AddQuad(west[^2], inner.North[0], north[0], north[1]);
        AddQuad(inner.North[^1], east[^2], north[^2], north[^1]);
        return new Edge(south, north, west, east);
    }

    /// <summary>Through every second vertex of a side and through its last one, and one cell beyond both ends.</summary>
    List<float> Lines(List<int> side, int axis, float cell)
    {
        var lines = side.Where((_, i) => i % 2 == 0 || i == side.Count - 1).Select(vertex => Positions[vertex][axis]).ToList();
        return [lines[0] - cell, .. lines, lines[^1] + cell];
    }

    /// <summary>Joins each outer segment between the corners to the inner vertices beside it, as a fan.</summary>
    void Stitch(List<int> outer, List<int> inner, int axis)
    {
        for (int i = 1, k = 0; i < outer.Count - 2; i++)
        {
            float end = Positions[outer[i + 1]][axis] + Tolerance;
            for (; k + 1 < inner.Count && Positions[inner[k + 1]][axis] <= end; k++)
                AddTriangle(outer[i], inner[k], inner[k + 1]);
            AddTriangle(outer[i], inner[k], outer[i + 1]);
        }
    }

    void BuildLattice(Edge hole, float cell, Vector4 bounds)
    {
        var (xs, left) = LatticeLines(hole.South, X, bounds.X, bounds.Z, cell);
        var (zs, near) = LatticeLines(hole.West, Z, bounds.Y, bounds.W, cell);
        int width = hole.South.Count - 1, depth = hole.West.Count - 1;
        var vertices = new int[zs.Count, xs.Count];
        for (int row = 0; row < zs.Count; row++)
        {
            for (int column = 0; column < xs.Count; column++)
            {
                int x = column - left, z = row - near;
                if (x < 0 || x > width || z < 0 || z > depth) vertices[row, column] = Add(xs[column], zs[row]);
                else if (z == 0 || z == depth) vertices[row, column] = (z == 0 ? hole.South : hole.North)[x];
                else if (x == 0 || x == width) vertices[row, column] = (x == 0 ? hole.West : hole.East)[z];

                bool closesHoleCell = x > 0 && x <= width && z > 0 && z <= depth;
                if (row > 0 && column > 0 && !closesHoleCell)
                {
                    AddQuad(vertices[row - 1, column - 1], vertices[row - 1, column],
                        vertices[row, column - 1], vertices[row, column]);
                }
            }
        }
    }

    /// <summary>All lines along an axis, and which of them is the hole's first.</summary>
    (List<float> Lines, int First) LatticeLines(List<int> side, int axis, float min, float max, float cell)
    {
        var before = Coarse(Positions[side[0]][axis], min, -cell).Reverse().ToList();
        var after = Coarse(Positions[side[^1]][axis], max, cell);
        return ([.. before, .. side.Select(vertex => Positions[vertex][axis]), .. after], before.Count);
    }

    static IEnumerable<float> Coarse(float edge, float bound, float step)
    {
        while ((bound - edge) * MathF.Sign(step) > 0.001f)
            yield return edge = step > 0 ? MathF.Min(edge + step, bound) : MathF.Max(edge + step, bound);
    }

    int Add(float x, float z)
    {
        Positions.Add(new Vector3(x, m_floor, z));
        return Positions.Count - 1;
    }

    void AddQuad(int southWest, int southEast, int northWest, int northEast)
    {
        AddTriangle(southWest, northWest, southEast);
        AddTriangle(southEast, northWest, northEast);
    }

    /// <summary>Facing up, in whichever order the corners come.</summary>
    void AddTriangle(int a, int b, int c)
    {
        bool facesUp = Vector3.Cross(Positions[b] - Positions[a], Positions[c] - Positions[a]).Y >= 0;
        Indices.AddRange([a, facesUp ? b : c, facesUp ? c : b]);
    }

    /// <summary>The boundary vertices of the mesh built so far: west to east, and south to north.</summary>
    sealed record Edge(List<int> South, List<int> North, List<int> West, List<int> East);
}
