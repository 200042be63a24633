using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>One solver shape of a collider, positioned relative to its body's centre of mass.</summary>
abstract class ColliderShape(Collider collider) : RigidBodyShape
{
    /// <summary>
    /// The solver lets things rest 0.01 deep in each other. Every surface stands out by half of that for contacts, so that
    /// what is drawn touches exactly, and stacks built face to face are at rest from the start.
    /// </summary>
    public const float ContactSkin = 0.005f;

    /// <summary>The skin that counts now; see <see cref="TrueSurfaces"/>.</summary>
    protected static float s_skin = ContactSkin;

    JMatrix m_turn = JMatrix.Identity;

    public Collider Collider { get; } = collider;

    /// <summary>The smallest size of the piece; a body that moves less than a part of it in a step jumps over nothing.</summary>
    public abstract float Thickness { get; }

    protected JVector Offset { get; private set; }

    protected bool IsTurned { get; private set; }

    protected ref readonly JMatrix Turn => ref m_turn;

    /// <summary>Takes the skin off until disposed of, for queries against the surfaces that the player sees.</summary>
    public static SkinOff TrueSurfaces()
    {
        s_skin = 0;
        return default;
    }

    public void Place(in JVector offset, in JQuaternion rotation)
    {
        Offset = offset;
        IsTurned = rotation != JQuaternion.Identity;
        m_turn = JMatrix.CreateFromQuaternion(rotation);
    }

    /// <summary>Within the body and for a density of 1: the volume, the centre of mass, and the inertia about it.</summary>
    public abstract void Measure(out float volume, out JVector center, out JSymmetricMatrix inertia);

    public override void GetCenter(out JVector point) => point = Offset;

    public readonly ref struct SkinOff
    {
        public void Dispose() => s_skin = ContactSkin;
    }
}
