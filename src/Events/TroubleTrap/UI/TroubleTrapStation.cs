using Engine.Animation;
using Engine.Drawing;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.TroubleTrap;

/// <summary>The start, a stepping stone or the island: where the crowd stands, and where those sink who get no further.</summary>
public sealed class TroubleTrapStation : Component
{
    public const string JumpOn = "jump_on", JumpOff = "jump_off";

    /// <summary>Their children are the spots, those in front first.</summary>
    [Authored] SceneObject? m_positionIndicators, m_failPositionIndicators;

    [Authored] Animator? m_animator;
    [Authored] Text? m_number;

    /// <summary>Plays when the player lands here.</summary>
    [Authored] ParticleSystem? m_welcome;

    [Authored] public Button TooltipHitArea { get; private set; } = null!;
    [Authored] public Rect TooltipAnchor { get; private set; } = null!;

    /// <summary>Spots are used again when there are more avatars; without any, it is the station itself.</summary>
    public SceneObject PickAnchor(int index, bool fail = false)
    {
        var spots = fail ? m_failPositionIndicators : m_positionIndicators;
        return spots != null && spots.ChildCount > 0 ? spots.Child(index % spots.ChildCount) : Owner;
    }

    public void SetNumber(int number)
    {
        if (m_number != null) m_number.Value = $"{number}";
    }

    /// <summary>A stone that has sunk is back at rest.</summary>
    public void Show(bool isShown)
    {
        Owner.SetActive(isShown);
        if (m_animator != null && m_animator.IsActiveAndEnabled) m_animator.Rebind();
    }

    public void Trigger(string name)
    {
        if (m_animator != null && m_animator.HasParameter(name)) m_animator.SetTrigger(name);
    }

    public void Welcome()
    {
        Trigger(JumpOn);
        if (m_welcome != null) m_welcome.Play();
    }
}
