using System.Numerics;
using Core.Events;
using Core.Lives;
using Core.Texts;
using Engine.Languages;
using Engine.Loop;
using Engine.UI;

namespace Core.UI;

/// <summary>The label of a lives badge: the time to the next life, or "Full".</summary>
public sealed class LivesTextView : Component, IEventHandler<UnlimitedLivesStartEvent>
{
    const string InfinitySymbol = "∞";
    const float TickSeconds = 0.1f;

    static readonly Quaternion s_quarterTurn = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -MathF.PI / 2);

    /// <summary>For a badge whose number and infinity sign aren't shown by a <see cref="LivesViewButton"/>.</summary>
    [Authored] Text? m_unlimitedText, m_secondaryLivesText;

    [Authored] Image? m_addIcon;
    [Authored] bool m_useClockAnimation;

    /// <summary>The hand of a clock, which turns whenever the main text changes.</summary>
    [Authored] Rect? m_tickTransform;

    Text m_text = null!;

    /// <summary>No countdown runs, and the texts say so already.</summary>
    bool m_livesCountSet;

    string m_previousRemainingTimeStr = "";
    float m_updateTimer;
    int m_updateHolds;

    static LifeService Lives => LifeService.Instance;

    public override void OnCreate()
    {
        m_text = Get<Text>()!;
        Service.EventManager.AddListener(this, Priority.Low);
    }

    public override void OnEnable()
    {
        Localization.SelectedLocaleChanged += OnLocaleChanged;
        Lives.LivesChanged += Refresh;
        m_updateTimer = 0;
        Refresh();
        m_previousRemainingTimeStr = "";
    }

    public override void OnUpdate()
    {
        if (m_updateHolds > 0) return;
        m_updateTimer += Time.UnscaledDelta;
        if (m_updateTimer < 1) return;
        m_updateTimer = 0;
        bool isCounting = Lives.IsRegenerating || Lives.HasUnlimited;
        if (!isCounting && m_livesCountSet) return;
        m_livesCountSet = !isCounting;
        Refresh();
    }

    public override void OnDisable()
    {
        Localization.SelectedLocaleChanged -= OnLocaleChanged;
        Lives.LivesChanged -= Refresh;
    }

    public override void OnDestroy() => Service.EventManager.RemoveListener(this);

    public void OnEventReceived(ref UnlimitedLivesStartEvent evt) => Refresh();

    /// <summary>Keeps the old texts while a heart is still flying here. Holds nest.</summary>
    public void HoldUpdates() => m_updateHolds++;

    public void ReleaseUpdates()
    {
        m_updateHolds = Math.Max(m_updateHolds - 1, 0);
        Refresh();
    }

    public void SetText(int lives)
    {
        if (m_updateHolds > 0) return;
        if (m_addIcon != null) m_addIcon.Enabled = Lives.LivesAreMissing;
        Write(m_unlimitedText, InfinitySymbol, Lives.IsEndless);
        Write(m_secondaryLivesText, lives.ToString(), !Lives.IsEndless);
        string text = Lives.HasUnlimited || Lives.LivesAreMissing ? GetRemainingTime(lives) : GetFullText();
        m_text.Value = text;
        if (text != m_previousRemainingTimeStr) Tick();
        m_previousRemainingTimeStr = text;
    }

    void Refresh() => SetText(Lives.Lives);

    static void Write(Text? label, string text, bool isShown)
    {
        if (label == null) return;
        label.Enabled = isShown;
        if (isShown) label.Value = text;
    }

    static string GetFullText()
    {
        Log.Message("Life text set with FULL");
        return Loc.Get("lives.full");
    }

    string GetRemainingTime(int lives)
    {
        m_livesCountSet = !Lives.HasUnlimited && !Lives.IsRegenerating;
        if (m_livesCountSet) return lives.ToString();
        return LifeTimeText.Of(Lives.HasUnlimited ? Lives.UnlimitedRemainingMs : Lives.RegenRemainingMs);
    }

    void Tick()
    {
        if (!m_useClockAnimation || m_tickTransform == null) return;
        var hand = m_tickTransform.Owner;
        hand.JTLocalRotate(hand.LocalRotation * s_quarterTurn, TickSeconds, JTEase.InOutSine);
    }

    void OnLocaleChanged(Locale locale) => Refresh();
}
