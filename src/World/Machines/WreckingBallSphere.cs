using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>Tells a wrecking ball that its ball was struck.</summary>
public sealed class WreckingBallSphere : Component
{
    [Authored] WreckingBall m_owner = null!;

    public override void OnContactBegin(in Contact contact)
    {
        if (Impact.OtherOf(contact).Tag == "Ball") m_owner.Release();
    }
}
