using System.Numerics;
using Core.UI;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>The cannon hops onto its disc as soon as the picture that covered the level is gone.</summary>
public sealed class CannonHop : Component
{
    [Authored] SceneObject m_cannon = null!;
    [Authored] float m_height = 1.3f;
    [Authored] float m_seconds = 0.36f;
    [Authored] SceneObject? m_dustEffect;
    [Authored] Feedback? m_landingFeedback;

    bool m_isDue;

    /// <summary>A level that nothing covers, as in the tools, begins with the cannon in its place.</summary>
    public override void OnEnable() => m_isDue = IsCovered();

    public override void OnUpdate()
    {
        if (LoadingScreen.IsVisible) m_isDue = true;
        else if (m_isDue && !IsCovered()) HopAsync().Forget();
    }

    /// <summary>For a level that begins again without a picture over it.</summary>
    public void Hop() => m_isDue = true;

    static bool IsCovered() => LoadingScreen.IsVisible || Scenes.IsLoaded(Splash.SceneName);

    async Promise HopAsync()
    {
        m_isDue = false;
        var rest = m_cannon.LocalPosition;
        await m_cannon.JTLocalMoveBy(new Vector3(0, m_height, 0), m_seconds / 2, JTEase.OutQuad).SetLoops(TweenLoopType.Yoyo, 1);
        if (m_cannon == null) return;
        m_cannon.LocalPosition = rest;
        m_landingFeedback?.Play();
        Vfx.SpawnTransientFull(m_dustEffect, Owner.Position, Quaternion.Identity);
    }
}
