using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>A convex shape. The form is a type parameter, so that the narrow phase is specialised for it.</summary>
sealed class SolidShape<TForm>(Collider collider, TForm form) : ColliderShape(collider) where TForm : struct, IForm
{
    public override float Thickness { get; } =
        2 * MathF.Min(form.HalfExtents.X, MathF.Min(form.HalfExtents.Y, form.HalfExtents.Z));

    public override void SupportMap(in JVector direction, out JVector result)
    {
        if (IsTurned)
        {
            JVector.TransposedTransform(direction, Turn, out var own);
            form.Support(own, s_skin, out var farthest);
            JVector.Transform(farthest, Turn, out result);
        }
        else
        {
            form.Support(direction, s_skin, out result);
        }

        result += Offset;
    }

    public override void CalculateBoundingBox(in JQuaternion orientation, in JVector position, out JBoundingBox box)
    {
        var turn = JMatrix.CreateFromQuaternion(orientation);
        var center = position + JVector.Transform(Offset, turn);
        if (IsTurned) turn *= Turn;
        JMatrix.Absolute(turn, out turn);
        var half = JVector.Transform(form.HalfExtents + new JVector(ContactSkin), turn);
        box.Min = center - half;
        box.Max = center + half;
    }

    public override void Measure(out float volume, out JVector center, out JSymmetricMatrix inertia)
    {
        form.Measure(out volume, out center, out inertia);
        center = JVector.Transform(center, Turn) + Offset;
        inertia = JSymmetricMatrix.Transform(inertia, Turn);
    }
}
