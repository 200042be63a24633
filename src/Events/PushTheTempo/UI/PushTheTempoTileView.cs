using System.Numerics;
using Core.Economy;
using Core.Shop.Data;
using Core.UI;
using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps.PushTheTempo;

/// <summary>One gondola: its prize, the light of the chase, the pop of a landing, and the tick of a prize that is won.</summary>
public sealed class PushTheTempoTileView : Component
{
    [Authored] UIRewardItem m_rewardItem = null!;

    [Authored] CanvasGroup m_litGroup = null!;
    [Authored] float m_litFadeInDuration = 0.04f, m_litFadeOutDuration = 0.12f;
    [Authored] JTEase m_litFadeInEase = JTEase.OutQuad, m_litFadeOutEase = JTEase.OutQuad;

    [Authored] CanvasGroup m_wonOverlay = null!;
    [Authored] SceneObject m_wonTick = null!;
    [Authored] float m_wonOverlayFadeDuration = 0.2f, m_wonTickPopDuration = 0.3f;
    [Authored] JTEase m_wonOverlayFadeEase = JTEase.OutQuad, m_wonTickPopEase = JTEase.OutBack;

    [Authored] SceneObject m_popRoot = null!;
    [Authored] ParticleSystem m_landParticle = null!;
    [Authored] float m_popPeakScale = 1.25f, m_popUpDuration = 0.12f, m_popDownDuration = 0.25f;
    [Authored] JTEase m_popUpEase = JTEase.OutQuad, m_popDownEase = JTEase.OutBack;

    TweenHandle m_popTween, m_litTween, m_wonOverlayTween, m_wonTickTween;
    bool m_isPopping;

    public int Index { get; private set; } = -1;

    public bool IsWon { get; private set; }

    public bool IsLit { get; private set; }

    public float WonRevealDuration => MathF.Max(m_wonOverlayFadeDuration, m_wonTickPopDuration);

    public override void OnDisable() => KillTweens();

    public void Bind(int index, PushTheTempoTileDto? tile, bool won)
    {
        (Index, IsWon) = (index, won);
        if (tile is { IsValid: true }) m_rewardItem.SetData(tile.ToReward());
        else m_rewardItem.SetData(new Reward(GameResourceType.Coin, 0), showCount: false);
        KillTweens();
    }

    public void SetLit(bool lit)
    {
        IsLit = lit;
        m_litTween.Kill();
        var (alpha, duration, ease) = lit ? (1, m_litFadeInDuration, m_litFadeInEase) : (0, m_litFadeOutDuration, m_litFadeOutEase);
        if (duration > 0 && Owner.IsActive) m_litTween = m_litGroup.JTAlpha(alpha, duration, ease);
        else m_litGroup.Alpha = alpha;
    }

    public void SetWon(bool won, bool animate)
    {
        IsWon = won;
        m_wonOverlayTween.Kill();
        m_wonTickTween.Kill();
        m_wonOverlay.Owner.SetActive(won);
        m_wonTick.SetActive(won);
        bool animates = won && animate && Owner.IsActive;
        (m_wonOverlay.Alpha, m_wonTick.LocalScale) = animates ? (0, Vector3.Zero) : (1, Vector3.One);
        if (!animates) return;
        m_wonOverlayTween = m_wonOverlay.JTAlpha(1, m_wonOverlayFadeDuration, m_wonOverlayFadeEase);
        m_wonTickTween = m_wonTick.JTScale(Vector3.One, m_wonTickPopDuration, m_wonTickPopEase);
    }

    /// <summary>In front of its neighbours.</summary>
    public async Promise PlayLandingPopAsync()
    {
        if (!Owner.IsActive) return;
        Owner.SiblingIndex = Owner.Parent!.ChildCount - 1;
        m_landParticle.Play();
        m_popTween.Kill();
        m_isPopping = true;
        await (m_popTween = m_popRoot.JTScale(new Vector3(m_popPeakScale), m_popUpDuration, m_popUpEase));
        if (m_isPopping) await (m_popTween = m_popRoot.JTScale(Vector3.One, m_popDownDuration, m_popDownEase));
    }

    /// <summary>Leaves it unlit and at rest.</summary>
    public void KillTweens()
    {
        (m_isPopping, IsLit) = (false, false);
        m_popTween.Kill();
        m_litTween.Kill();
        if (m_popRoot == null) return;
        (m_popRoot.LocalScale, m_litGroup.Alpha) = (Vector3.One, 0);
        SetWon(IsWon, animate: false);
    }
}
