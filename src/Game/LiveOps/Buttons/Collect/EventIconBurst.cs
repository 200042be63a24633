using System.Numerics;
using Core.UI;
using Engine.Animation;
using Engine.Drawing;
using Engine.Maths;
using Engine.UI;

namespace Core.LiveOps;

/// <summary>Lets a few icons jump into a menu button, one after the other, while "+n" rises beside them.</summary>
public sealed class EventIconBurst : Component
{
    const string CollectStartProp = "CollectStart";
    const int MaxCollectibleCount = 5;
    const float PulseScale = 1.12f, PulseSeconds = 0.35f;

    /// <summary>Without icons to fly, the button only pulses.</summary>
    [Authored] PoolObject? m_eventIconCollectPoolObject;

    [Authored] IconAnimator m_iconAnimator = null!;

    /// <summary>Where the icons land; defaults to the button's icon.</summary>
    [Authored] SceneObject? m_collectAnimationTarget;

    /// <summary>The animator's "CollectStart" is on while icons fly.</summary>
    [Authored] Animator? m_eventIconAnimator;

    [Authored] Text m_collectProgressText = null!;
    [Authored] SortingGroup? m_collectProgressSorting;
    [Authored] float m_iconTargetScale = 1;
    [Authored] float m_spawnRadius = 36;
    [Authored] float m_delayBetweenCollectItems = 0.2f;
    [Authored] bool m_playVfxOnEveryIcon = true;
    [Authored] Vector2 m_collectTextPositionOffset = new(120, -10);
    [Authored] float m_collectTextMoveYOffset = 70;
    [Authored] float m_collectTextAnimateInDuration = 0.3f, m_collectTextAnimateOutDuration = 0.3f;
    [Authored] EaseSelector m_collectTextMoveEase = JTEase.OutQuad, m_collectTextFadeEase = JTEase.InOutQuad;
    [Authored] float m_collectTextAnimateOutDelayMin = 0.6f;

    /// <summary>Version of the latest burst; an older one leaves the label and the animator alone.</summary>
    int m_run;

    /// <summary>The sprite that flies; defaults to the button's own icon.</summary>
    [Authored] public Sprite? Collectible { get; set; }

    public float TimeUntilFirstHit =>
        m_eventIconCollectPoolObject != null
            ? m_eventIconCollectPoolObject.Get<EventIconCollectAnimation>()!.GetTimeUntilTargetHit()
            : 0;

    public float TimeBetweenFirstAndLastHit(int count) =>
        m_delayBetweenCollectItems * (Math.Clamp(count, 1, MaxCollectibleCount) - 1);

    /// <summary>Completes when the last icon has landed.</summary>
    public async Promise PlayAsync(int count)
    {
        if (m_eventIconCollectPoolObject == null)
        {
            if (count > 0) await m_iconAnimator.PlayScaleAnimationYoyoAsync(PulseScale, PulseSeconds / 2, JTEase.OutSine);
            return;
        }

        if (count < 1) return;

        // Icons come from the middle of the screen.
        var column = MenuIconSlider.ColumnOf(Owner);
        bool isLeft = column != null && column.ColumnSide == MenuIconSlider.Side.Right;
        var (run, icons) = (++m_run, Math.Min(count, MaxCollectibleCount));
        SetCollecting(true);
        for (int i = 0; i < icons && this != null; i++)
        {
            var icon = Rent(isLeft, count == 1 ? 0 : m_spawnRadius);
            if (i == 0) ShowCountAsync(count, icon, isLeft, run).Forget();
            bool isLast = i == icons - 1;
            var (duration, flight) = (icon.GetDuration(), icon.PlayAnimationAsync(i, icons, false, isLast || m_playVfxOnEveryIcon));
            if (isLast)
            {
                await flight;
                EndCollectAsync(duration, run).Forget();
                return;
            }

            flight.Forget();
            await Promise.Wait(m_delayBetweenCollectItems);
        }
    }

    EventIconCollectAnimation Rent(bool isLeft, float scatter)
    {
        var rented = PrefabPool.Rent(m_eventIconCollectPoolObject!);
        var icon = rented.Get<EventIconCollectAnimation>()!;
        icon.Owner.SetParent(Owner, keepWorldPlace: false);
        icon.SetIcon(Collectible != null ? Collectible : m_iconAnimator.Icon.Get<Image>()!.Sprite);
        icon.SetTarget(m_iconAnimator, m_collectAnimationTarget != null ? m_collectAnimationTarget : m_iconAnimator.Icon, isLeft);
        icon.Owner.LocalPosition = icon.StartLocalPosition + new Vector3(Rng.Shared.InCircle() * scatter, 0);
        icon.SetCustomSelfScale(m_iconTargetScale);
        icon.SetPoolObject(rented);
        icon.SetMuteVibrationWhenMenuObscured(true);
        return icon;
    }

    async Promise ShowCountAsync(int count, EventIconCollectAnimation firstIcon, bool isLeft, int run)
    {
        var (label, icons) = (m_collectProgressText, Math.Min(count, MaxCollectibleCount));
        var offset = m_collectTextPositionOffset * new Vector2(isLeft ? -1 : 1, 1);
        label.Owner.SetActive(true);
        label.Owner.LocalPosition = label.Owner.Parent!.ToLocal(firstIcon.Owner.Position) + new Vector3(offset, 0);
        label.Value = $"+{count}";
        label.SetAlpha(0);
        _ = label.JTAlpha(1, m_collectTextAnimateInDuration, m_collectTextFadeEase);
        if (m_collectProgressSorting != null)
            (m_collectProgressSorting.SortingLayer, m_collectProgressSorting.SortingOrder) = firstIcon.GetEventTextSorting(icons);

        await Promise.Wait(MathF.Max(m_collectTextAnimateOutDelayMin, m_delayBetweenCollectItems * icons));
        if (label == null || run != m_run) return;
        _ = label.Owner.JTLocalMoveBy(
            new Vector3(0, m_collectTextMoveYOffset, 0), m_collectTextAnimateOutDuration, m_collectTextMoveEase);
        await label.JTAlpha(0, m_collectTextAnimateOutDuration, m_collectTextFadeEase);
        if (label != null && run == m_run) label.Owner.SetActive(false);
    }

    async Promise EndCollectAsync(float delay, int run)
    {
        await Promise.Wait(delay);
        if (run == m_run) SetCollecting(false);
    }

    void SetCollecting(bool isCollecting)
    {
        if (m_eventIconAnimator != null) m_eventIconAnimator.SetBool(CollectStartProp, isCollecting);
    }
}
