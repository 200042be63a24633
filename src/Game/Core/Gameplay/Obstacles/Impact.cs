using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>A contact as a toy sees it when it begins.</summary>
/// <param name="speed">How fast the two came together; more if the ball brings a boost.</param>
/// <param name="wasAirborne">The toy had been flying for a while.</param>
/// <param name="isOtherStage">It left its own stage and landed on another one.</param>
readonly ref struct Impact(in Contact contact, float speed, bool wasAirborne, bool isOtherStage)
{
    readonly ContactPoint m_first = contact.Points[0];

    public Contact Contact { get; } = contact;

    public float Speed { get; } = speed;

    public bool WasAirborne { get; } = wasAirborne;

    public bool IsGround { get; } = TagOf(contact) == "Ground";

    public bool IsBall { get; } = TagOf(contact) == "Ball";

    /// <summary>The toy has nowhere left to fall.</summary>
    public bool IsEnd => IsGround || IsOtherStage;

    public bool IsOtherStage { get; } = isOtherStage;

    public Vector3 Point => m_first.Position;

    /// <summary>Towards the toy.</summary>
    public Vector3 Normal => m_first.Normal;

    /// <summary>The sand that the toy fell on; none on firm ground.</summary>
    public SandGround? Sand => IsGround ? SandGround.Active : null;

    public static SceneObject OtherOf(in Contact contact)
    {
        var body = contact.OtherBody;
        return body != null ? body.Owner : contact.Other.Owner;
    }

    static string TagOf(in Contact contact) => OtherOf(contact).Tag;
}
