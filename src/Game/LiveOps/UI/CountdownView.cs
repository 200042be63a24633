using Core.Texts;
using Core.UI;
using Engine.Languages;
using Engine.Loop;
using Engine.UI;

namespace Core.LiveOps;

/// <summary>A label that counts down to a date, and tells its owner once when the time is up.</summary>
public sealed class CountdownView : Component
{
    /// <summary>Clamps the end date of a damaged state to the range of dates.</summary>
    const long LongestMs = 999 * TimeSpan.MillisecondsPerDay;

    /// <summary>Defaults to the first label on or below the object.</summary>
    [Authored] Text? m_text;

    /// <summary>Shown in place of the time once it is up.</summary>
    [Authored] Text? m_finishedText;

    [Authored] TimerAnimator? m_timerAnimator;

    /// <summary>00:14:59 instead of 14:59.</summary>
    [Authored] bool m_alwaysShowHours;

    /// <summary>"3h 15m" instead of a clock.</summary>
    [Authored] bool m_twoUnits;

    DateTime? m_endDate;

    /// <summary>The displayed time, in the smallest unit shown; the label is rewritten only when this changes.</summary>
    TimeSpan? m_shown;

    Locale? m_shownLocale;

    /// <summary>Cleared when it is called: assign it again for the next end date.</summary>
    public Action? OnCountdownFinished { get; set; }

    Text Label => m_text != null ? m_text : m_text = Owner.GetBelow<Text>(includeInactive: true)!;

    /// <summary>With one second added, so that the label never shows zero while time is left.</summary>
    TimeSpan Remaining
    {
        get
        {
            var left = m_endDate!.Value - Time.UtcNow.UtcDateTime;
            return left > TimeSpan.Zero ? left + TimeSpan.FromSeconds(1) : left;
        }
    }

    public override void OnEnable() => InitializeTimerAnimator();

    public override void OnUpdate() => Refresh(notifyIfFinished: true);

    /// <param name="endDate">In UTC. One that has passed shows the finished label without calling the callback.</param>
    public void SetEndDate(DateTime endDate)
    {
        m_endDate = endDate;
        ShowFinished(false);
        Redraw();
        InitializeTimerAnimator();
    }

    /// <summary>May be called every frame: the end date moves only if it is off by a second or more.</summary>
    public void ShowRemaining(long remainingMs)
    {
        var endDate = Time.UtcNow.UtcDateTime.AddMilliseconds(Math.Clamp(remainingMs, 0, LongestMs));
        if (remainingMs <= 0) Finish(notify: false);
        else if (m_endDate == null || (endDate - m_endDate.Value).Duration() >= TimeSpan.FromSeconds(1)) SetEndDate(endDate);
    }

    /// <summary>Null before the first end date and after the countdown has finished.</summary>
    public DateTime? GetEndDate() => m_endDate;

    public void SetFinishedText(string text)
    {
        if (m_finishedText != null) m_finishedText.Value = text;
    }

    public void SetTwoUnits(bool value)
    {
        m_twoUnits = value;
        Redraw();
    }

    public void SetAlwaysShowHours(bool value)
    {
        m_alwaysShowHours = value;
        Redraw();
    }

    void Redraw()
    {
        m_shown = null;
        Refresh(notifyIfFinished: false);
    }

    void Refresh(bool notifyIfFinished)
    {
        if (m_endDate == null) return;
        var remaining = Remaining;
        if (remaining <= TimeSpan.Zero)
        {
            Finish(notifyIfFinished);
            return;
        }

        long unit = remaining.Days > 0 ? TimeSpan.TicksPerHour
            : m_twoUnits && remaining.Hours > 0 ? TimeSpan.TicksPerMinute : TimeSpan.TicksPerSecond;
        var shown = new TimeSpan(remaining.Ticks / unit * unit);
        if (shown == m_shown && ReferenceEquals(m_shownLocale, Localization.SelectedLocale)) return;
        (m_shown, m_shownLocale) = (shown, Localization.SelectedLocale);
        Label.Value = m_twoUnits || shown.Days > 0 ? DurationFormat.TwoUnits(shown) : shown.ToString(ClockFormat(shown).Value);
    }

    TimeSpanFormat ClockFormat(TimeSpan time) =>
        m_alwaysShowHours ? TimeSpanFormat.H2_M2_S2 : time.Hours > 0 ? TimeSpanFormat.H1_M2_S2 : TimeSpanFormat.M2_S2;

    void Finish(bool notify)
    {
        m_endDate = null;
        ShowFinished(true);
        if (!notify) return;

        // Cleared first, so that the callback can set the next one.
        var callback = OnCountdownFinished;
        OnCountdownFinished = null;
        callback?.Invoke();
    }

    void ShowFinished(bool isFinished)
    {
        Label.Enabled = !isFinished;
        if (m_finishedText != null) m_finishedText.Owner.SetActive(isFinished);
    }

    void InitializeTimerAnimator()
    {
        if (m_timerAnimator != null && m_endDate != null) m_timerAnimator.Initialize((float)Remaining.TotalSeconds);
    }
}
