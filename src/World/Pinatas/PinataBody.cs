using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>Tells a pinata what touches its hanging body.</summary>
public sealed class PinataBody : Component
{
    [Authored] Pinata? m_pinata;

    public override void OnContactBegin(in Contact contact)
    {
        if (m_pinata != null) m_pinata.OnBodyCollision(contact);
    }
}
