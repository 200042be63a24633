/*
 * Turns the shape of a lying body into the size and place of the heap painted in front of it. Fit
 * gets the body's bounds from MeasureFootprint, in a frame turned with the camera, and writes
 * scale, pivot and offsets into the Mound. For long, steep bodies PartBelow cuts the bounds down
 * to a band above the floor. Nothing is drawn here: SyncMounds later hands the stored values to
 * Place and PushMaterial.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Sizes a heap by its body's outline, as the camera sees it.</summary>
public sealed partial class GroundPatches
{
    /// <summary>How wide the heap in the sprite is.</summary>
    [Authored] float m_maskBaseWidth = 1.63f;

    /// <summary>As a share of the body's width.</summary>
    [Authored] float m_moundWidth = 1;

    [Authored] float m_moundMinWidth = 0.6f;

    /// <summary>Of a body this long and this steep, only what lies within the band above the floor counts.</summary>
    [Authored] float m_partialHeapMinLength = 3, m_partialHeapMinAngle = 30, m_partialHeapBand = 0.3f;

    /// <summary>The share of the body that a heap covers.</summary>
    [Authored] float m_moundMaxClimb = 0.15f;

    [Authored] float m_moundMinSquash = 0.1f;

    /// <summary>
    /// Returns false before it writes to the mound if nothing can be measured, so a refit then
    /// keeps the old size.
    /// </summary>
    bool Fit(Mound mound, Sprite sprite, SceneObject visual, float settleDepth, Camera camera)
    {
        var front = ArenaSpace.Flatten(camera.Owner.Forward, Vector3.UnitZ);
        var turn = Angles.LookRotation(front, Vector3.UnitY);
        var footprint = MeasureFootprint(visual, Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(turn)), out bool partial);
        if (footprint.IsEmpty) return false;
        var foot = Vector3.Transform(new Vector3(footprint.Center.X, m_floorHeight, footprint.Min.Z), turn);
        var view = camera.Orthographic ? camera.Owner.Forward : foot - camera.Owner.Position;
        // Sine of the angle at which the camera looks down: a view of (0, -3, 4) gives 3 / 5 =
        // 0.6. The climb then counts 0.6 of the body's depth and 0.8 of its height above the
        // floor.
        float steepness = Math.Clamp(-view.Y / MathF.Max(view.Length(), 0.0001f), 0, 1);
        float climb = steepness * footprint.Size.Z
            + MathF.Sqrt(1 - steepness * steepness) * (footprint.Max.Y - settleDepth - m_floorHeight);
        float spriteHeight = (1 - sprite.Pivot.Y) * sprite.Size.Y + steepness * m_maskBaseWidth / 2;
        float width = MathF.Max(m_moundMinWidth, m_moundWidth * MathF.Max(footprint.Size.X, 0.01f)) / m_maskBaseWidth;
        float height = m_moundMaxClimb * MathF.Max(climb, 0) / MathF.Max(spriteHeight, 0.0001f);

        mound.Partial = partial;
        // The height scale is kept between m_moundMinSquash of the width scale and the width scale
        // itself, so a flat or sunken body still gets a heap.
        mound.Scale = new Vector2(width, MathF.Max(MathF.Min(height, width), width * m_moundMinSquash));
        mound.RimDepth = m_maskBaseWidth / 2 * mound.Scale.Y;
        mound.BaseRadius = m_maskBaseWidth / 2 * width;
        (mound.Pivot, mound.Front) = (foot + front * mound.RimDepth, front);
        mound.FrontOffset = -front * (m_depthMargin + mound.RimDepth);
        if (mound.Follow != null) mound.Offset = (mound.Pivot - mound.Follow.Position) with { Y = 0 };
        return true;
    }

    /// <summary>The body's bounds, with x to the camera's right and z away from it.</summary>
    Bounds MeasureFootprint(SceneObject visual, in Matrix4x4 toView, out bool partial)
    {
        Bounds whole = Bounds.Empty, low = Bounds.Empty;
        var longest = Vector3.Zero;
        foreach (var body in BodyShapes.Of(visual))
        {
            // The view frame is only turned about the vertical, so y can still be compared with
            // the floor's height.
            var (box, matrix) = (body.Mesh!.Bounds, body.Owner.LocalToWorld * toView);
            whole = whole.Union(box.Transform(matrix));
            low = low.Union(PartBelow(box, matrix, m_floorHeight + m_partialHeapBand));
            var size = box.Size;
            var axis = size.X >= size.Y && size.X >= size.Z ? Vector3.UnitX : size.Y >= size.Z ? Vector3.UnitY : Vector3.UnitZ;
            var span = Vector3.TransformNormal(axis * size, matrix);
            if (span.Length() > longest.Length()) longest = span;
        }

        float length = longest.Length();
        // A minimum length of 0 turns this off; a positive one also keeps a zero length out of the
        // division. A body 4 long that rises by 3 is at about 49 degrees and counts as partial.
        partial = m_partialHeapMinLength > 0 && length >= m_partialHeapMinLength && !low.IsEmpty
            && MathF.Asin(MathF.Min(MathF.Abs(longest.Y) / length, 1)) * Angles.ToDegrees >= m_partialHeapMinAngle;
        // Width and depth come from the band, but the climb in Fit needs the full height.
        return partial ? low with { Max = low.Max with { Y = whole.Max.Y } } : whole;
    }

    /// <summary>The bounds of the part of a box that lies below a height.</summary>
    static Bounds PartBelow(in Bounds box, in Matrix4x4 matrix, float height)
    {
        var part = Bounds.Empty;
        for (int i = 0; i < 8; i++)
        {
            var corner = Vector3.Transform(box.Corner(i), matrix);
            if (corner.Y > height) continue;
            part = part.Union(corner);
            // Flipping one bit of the corner's number leads along one edge of the box. An edge
            // that leaves the band adds its crossing point: from y = 0 to 2 with the height at
            // 0.35, that is 0.175 of the way. The divisor is above zero because corner.Y <= height
            // < other.Y.
            for (int axis = 1; axis < 8; axis <<= 1)
            {
                var other = Vector3.Transform(box.Corner(i ^ axis), matrix);
                if (other.Y > height) part = part.Union(Vector3.Lerp(corner, other, (height - corner.Y) / (other.Y - corner.Y)));
            }
        }

        return part;
    }
}
