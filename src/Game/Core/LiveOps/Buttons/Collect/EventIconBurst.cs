using System.Numerics;
using Core.UI;
using Engine.Drawing;
using Engine.Maths;
using Engine.UI;

namespace Core.LiveOps;

/// <summary>Lets a few icons jump into a menu button, one after the other, while "+n" rises beside them.</summary>
public sealed class EventIconBurst : Component
{
    const int MaxCollectibleCount = 5;
    const float PulseScale = 1.12f, PulseSeconds = 0.35f;

    /// <summary>Without icons to fly, the button only pulses.</summary>
    [Authored] PoolObject? m_eventIconCollectPoolObject;

    [Authored] IconAnimator m_iconAnimator = null!;
    [Authored] Text m_collectProgressText = null!;
    [Authored] float m_spawnRadius = 36;
    [Authored] float m_delayBetweenCollectItems = 0.2f;
    [Authored] bool m_playVfxOnEveryIcon = true;
    [Authored] Vector2 m_collectTextPositionOffset = new(120, -10);
    [Authored] float m_collectTextMoveYOffset = 70;
    [Authored] float m_collectTextFadeDuration = 0.3f;
    [Authored] float m_collectTextAnimateOutDelayMin = 0.6f;

    int m_labelRun;

    /// <summary>What flies; the button's own icon if there is none.</summary>
    [Authored] public Sprite? Collectible { get; set; }

    public float TimeUntilFirstHit =>
        m_eventIconCollectPoolObject != null ? m_eventIconCollectPoolObject.Get<EventIconCollectAnimation>()!.TimeUntilTargetHit : 0;

    public float TimeBetweenFirstAndLastHit(int count) => m_delayBetweenCollectItems * (Math.Clamp(count, 1, MaxCollectibleCount) - 1);

    /// <summary>Over when the last icon has landed.</summary>
    public async Promise PlayAsync(int count)
    {
        if (m_eventIconCollectPoolObject == null)
        {
            if (count > 0) await m_iconAnimator.PlayScaleAnimationYoyoAsync(PulseScale, PulseSeconds / 2, JTEase.OutSine);
            return;
        }

        // Icons come from the middle of the screen.
        var column = MenuIconSlider.ColumnOf(Owner);
        bool isLeft = column != null && column.ColumnSide == MenuIconSlider.Side.Right;
        int icons = Math.Min(count, MaxCollectibleCount);
        for (int i = 0; i < icons && this != null; i++)
        {
            var icon = Rent(isLeft, count == 1 ? 0 : m_spawnRadius);
            if (i == 0) ShowCountAsync(count, icon.Owner.Position, isLeft, m_delayBetweenCollectItems * icons).Forget();
            if (i == icons - 1)
            {
                await icon.PlayAnimationAsync();
                return;
            }

            icon.PlayAnimationAsync(m_playVfxOnEveryIcon).Forget();
            await Promise.Wait(m_delayBetweenCollectItems);
        }
    }

    EventIconCollectAnimation Rent(bool isLeft, float scatter)
    {
        var icon = PrefabPool.Rent(m_eventIconCollectPoolObject!).Get<EventIconCollectAnimation>()!;
        icon.Owner.SetParent(Owner, keepWorldPlace: false);
        icon.SetIcon(Collectible != null ? Collectible : m_iconAnimator.Icon.Get<Image>()!.Sprite);
        icon.SetTarget(m_iconAnimator, isLeft);
        icon.Owner.LocalPosition = icon.StartLocalPosition + new Vector3(Rng.Shared.InCircle() * scatter, 0);
        return icon;
    }

    async Promise ShowCountAsync(int count, Vector3 firstIcon, bool isLeft, float stay)
    {
        int run = ++m_labelRun;
        var label = m_collectProgressText;
        var offset = m_collectTextPositionOffset * new Vector2(isLeft ? -1 : 1, 1);
        label.Owner.SetActive(true);
        label.Owner.LocalPosition = label.Owner.Parent!.ToLocal(firstIcon) + new Vector3(offset, 0);
        label.Value = $"+{count}";
        label.SetAlpha(0);
        _ = label.JTAlpha(1, m_collectTextFadeDuration, JTEase.OutQuad);

        await Promise.Wait(MathF.Max(m_collectTextAnimateOutDelayMin, stay));
        if (label == null || run != m_labelRun) return;
        _ = label.Owner.JTLocalMoveBy(new Vector3(0, m_collectTextMoveYOffset, 0), m_collectTextFadeDuration, JTEase.OutQuad);
        await label.JTAlpha(0, m_collectTextFadeDuration, JTEase.InQuad);
        if (label != null && run == m_labelRun) label.Owner.SetActive(false);
    }
}
