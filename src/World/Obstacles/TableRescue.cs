using System.Numerics;
using Engine.Dynamics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Lifts toys out of tables that they were pressed into.</summary>
public static class TableRescue
{
    /// <summary>Shallower penetration is left to the physics solver.</summary>
    const float LeastDepth = 0.05f;

    const float Gap = 0.005f;
    const float RiseSpeed = 5;

    static readonly List<Collider> s_own = new(32);
    static readonly Collider[] s_tables = new Collider[64];

    public static bool LiftOutOfTable(Rigidbody body)
    {
        var bounds = FindOwn(body);
        if (bounds.IsEmpty) return false;
        int count = Physics.OverlapBox(
            bounds.Center, bounds.Extents, Quaternion.Identity, s_tables, Layers.Mask("LevelPlatform"));
        foreach (var table in s_tables.AsSpan(0, count))
        {
            float top = table.Bounds.Max.Y;
            if (bounds.Min.Y > top - LeastDepth || !IsIn(table, top)) continue;
            body.Position += new Vector3(0, top - bounds.Min.Y + Gap, 0);
            body.Velocity = body.Velocity with { Y = RiseSpeed };
            return true;
        }

        return false;
    }

    static Bounds FindOwn(Rigidbody body)
    {
        s_own.Clear();
        body.Owner.GetAllBelow(s_own);
        s_own.RemoveAll(collider => !collider.Enabled || collider.IsTrigger || collider.Body != body);
        var bounds = Bounds.Empty;
        foreach (var collider in s_own) bounds = bounds.Union(collider.Bounds);
        return bounds;
    }

    static bool IsIn(Collider table, float top)
    {
        foreach (var own in s_own)
        {
            if (own.Bounds.Min.Y <= top - LeastDepth
                && Physics.Penetration(own, table, out _, out float depth) && depth > LeastDepth)
                return true;
        }

        return false;
    }
}
