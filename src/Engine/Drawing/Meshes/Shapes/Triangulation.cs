/*
 * Cuts a polygon into triangles whose numbers index the corners passed in. Of keeps a list of the
 * corners not yet cut off, asks FindEar for one, emits it with its two neighbours and removes it.
 * Each pass shortens the list by one, so n corners give n - 2 triangles, and fewer than three give
 * none.
 */
using System.Numerics;

namespace Engine.Drawing;

/// <summary>Triangulates a polygon without holes by ear clipping.</summary>
static class Triangulation
{
    /// <summary>The corners run counterclockwise.</summary>
    public static List<(int A, int B, int C)> Of(ReadOnlySpan<Vector2> corners)
    {
        var triangles = new List<(int, int, int)>();
        var left = new List<int>();
        for (int i = 0; i < corners.Length; i++) left.Add(i);
        while (left.Count > 2)
        {
            int ear = FindEar(corners, left);
            triangles.Add((left[(ear + left.Count - 1) % left.Count], left[ear], left[(ear + 1) % left.Count]));
            left.RemoveAt(ear);
        }

        return triangles;
    }

    static int FindEar(ReadOnlySpan<Vector2> corners, List<int> left)
    {
        for (int i = 0; i < left.Count; i++)
        {
            var a = corners[left[(i + left.Count - 1) % left.Count]];
            var b = corners[left[i]];
            var c = corners[left[(i + 1) % left.Count]];
            // Turn is positive for a left turn, so hollow and straight corners are passed over.
            if (Turn(a, b, c) <= 0) continue;

            bool isFree = true;
            foreach (int other in left)
            {
                var p = corners[other];
                // Compared by position, so a duplicate of a triangle's corner doesn't block the
                // ear.
                if (p == a || p == b || p == c) continue;
                if (Turn(a, b, p) >= 0 && Turn(b, c, p) >= 0 && Turn(c, a, p) >= 0) isFree = false;
            }

            if (isFree) return i;
        }

        // Only figures that cross themselves have no ear; any cut will do.
        return 0;
    }

    static float Turn(Vector2 a, Vector2 b, Vector2 c) => (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
}
