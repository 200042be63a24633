using Engine.Animation;

namespace Core.UI;

/// <summary>A page of a <see cref="Storyboard"/>. It animates in, and its animator plays the state "Main".</summary>
public sealed class StoryboardPage : Component
{
    static readonly int s_mainAnimationHash = Animator.HashOf("Main");

    [Authored] AnimationGroup? m_animationGroup;
    [Authored] Animator? m_animator;

    public override void OnCreate()
    {
        if (m_animationGroup == null) m_animationGroup = Get<AnimationGroup>();
        if (m_animator == null) m_animator = Get<Animator>();
    }

    public void Open()
    {
        Owner.SetActive(true);
        if (m_animationGroup != null) m_animationGroup.AnimateIn();
        if (m_animator == null || !m_animator.IsActiveAndEnabled) return;
        m_animator.Play(s_mainAnimationHash);
        m_animator.Advance(0.001f); // so that the first frame already shows it
    }

    public void Close()
    {
        if (m_animationGroup != null) m_animationGroup.SetOut();
        Owner.SetActive(false);
    }
}
