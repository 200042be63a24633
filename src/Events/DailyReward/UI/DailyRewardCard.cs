using Core.Economy;
using Core.Shop.Data;
using Core.UI;
using Engine.Animation;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.DailyReward;

/// <summary>One card of the board. The screen decides what it shows, how it lies and whether it can be tapped.</summary>
public sealed class DailyRewardCard : Component
{
    /// <summary>The canvases that are shifted, with their orders before that.</summary>
    readonly List<(Canvas Canvas, int Order)> m_offsetCanvases = [];

    [Authored] UIRewardItem m_rewardItem = null!;
    [Authored] Button m_button = null!;
    [Authored] ClipPlayer m_animation = null!;
    [Authored] Canvas m_canvas = null!;
    [Authored] SceneObject m_lockOverlay = null!;
    [Authored] Graphic m_shadow = null!;

    TweenHandle m_shadowFade;
    float? m_shadowFullAlpha;

    public event Action<DailyRewardCard>? Clicked;

    public Reward? Reward { get; private set; }

    public Rect Frame => m_button.Get<Rect>()!;

    public CanvasGroup CanvasGroup => Owner.GetOrAdd<CanvasGroup>();

    /// <summary>How many sorting orders its canvases take up.</summary>
    public int SortingSpan => SortedCanvases.Any()
        ? SortedCanvases.Max(static canvas => canvas.Order) - SortedCanvases.Min(static canvas => canvas.Order) + 1
        : 1;

    IEnumerable<Canvas> SortedCanvases => AllCanvases.Where(static canvas => canvas.OverrideSorting);

    Canvas[] AllCanvases => field ??= [.. Owner.GetAllBelow<Canvas>(includeInactive: true)];

    Graphic[] AllGraphics => field ??= [.. Owner.GetAllBelow<Graphic>(includeInactive: true)];

    public override void OnCreate() => m_button.Clicked.Add(() => Listeners.Notify(Clicked, this));

    public void ResetAlpha() => CanvasGroup.Alpha = 1;

    public void SetReward(Reward reward, bool showCount = true, IconVariant variant = IconVariant.Normal)
    {
        Reward = reward;
        m_rewardItem.Owner.SetActive(true);
        m_rewardItem.SetData(reward, showCount, variant: variant);
    }

    public void SetReward(GameResourceType type, long amount, bool showCount, IconVariant variant) =>
        SetReward(new Reward(type, amount), showCount, variant);

    public void ClearReward()
    {
        Reward = null;
        m_rewardItem.Owner.SetActive(false);
    }

    public void SetCanvasSortingOrder(int sortingOrder) => (m_canvas.OverrideSorting, m_canvas.Order) = (true, sortingOrder);

    /// <summary>Ignored while the card is shifted already.</summary>
    public void OffsetSorting(int delta)
    {
        if (m_offsetCanvases.Count > 0) return;
        foreach (var canvas in SortedCanvases)
        {
            m_offsetCanvases.Add((canvas, canvas.Order));
            canvas.Order += delta;
        }
    }

    public void RestoreSorting()
    {
        foreach (var (canvas, order) in m_offsetCanvases) canvas.Order = order;
        m_offsetCanvases.Clear();
    }

    /// <summary>A hidden card stays active, so its clips run on.</summary>
    public void SetVisible(bool visible)
    {
        foreach (var graphic in AllGraphics) graphic.IsCulled = !visible;
    }

    public void SetLocked(bool locked) => m_lockOverlay.SetActive(locked);

    public void SetInteractable(bool interactable) => m_button.Interactable = interactable;

    public void SetShadowVisible(bool visible)
    {
        m_shadowFullAlpha ??= m_shadow.Color.A;
        m_shadowFade.Kill();
        m_shadow.SetAlpha(m_shadowFullAlpha.Value);
        m_shadow.Owner.SetActive(visible);
    }

    public void FadeInShadow(float duration)
    {
        SetShadowVisible(true);
        m_shadow.SetAlpha(0);
        m_shadowFade = m_shadow.JTAlpha(m_shadowFullAlpha!.Value, duration, JTEase.OutQuad);
    }

    public bool PlayAnimation(string clipName) => Play(clipName, speed: 1);

    public bool PlayAnimationReversed(string clipName) => Play(clipName, speed: -1);

    public float GetClipLength(string clipName) => ResolveClip(clipName) is var clip && clip != null ? clip.Length : 0;

    /// <summary>Poses the card without playing: 0 is face down, 1 face up.</summary>
    public bool SampleAnimation(string clipName, float normalizedTime)
    {
        var clip = ResolveClip(clipName);
        if (clip == null) return false;
        m_animation.Stop();
        m_animation.Show(clip, normalizedTime * clip.Length);
        return true;
    }

    bool Play(string clipName, float speed)
    {
        var clip = ResolveClip(clipName);
        if (clip == null) return false;
        m_animation.Speed = speed;
        m_animation.Play(clip);
        return true;
    }

    AnimationClip? ResolveClip(string clipName)
    {
        if (string.IsNullOrEmpty(clipName)) return null;
        var clip = m_animation.Find(clipName);
        if (clip != null) return clip;
        Log.Warning($"[DailyRewardCard] '{Owner.Name}' has no clip named '{clipName}'. "
            + "Check the clip list on its Animation component against the screen's reveal clip names.");
        return null;
    }
}
