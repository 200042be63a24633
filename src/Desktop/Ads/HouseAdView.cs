using System.Globalization;
using Engine.Input;
using Engine.Loop;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Widgets;

namespace Desktop.Ads;

/// <summary>
/// The screen of an ad: a film with a countdown, which can be closed after a moment and else ends by itself. The game's time stands
/// still meanwhile, so all that moves on it goes by unscaled time.
/// </summary>
public sealed class HouseAdView : Component
{
    [Authored] float m_filmSeconds = 5;
    [Authored] float m_closableAfterSeconds = 2;

    /// <summary>How long the last picture of a rewarded ad stays, to say that the reward is earned.</summary>
    [Authored] float m_thanksSeconds = 0.9f;

    [Authored] float m_fadeSeconds = 0.2f;
    [Authored] CanvasGroup m_screen = null!;
    [Authored] Text m_countdown = null!;
    [Authored] Slider m_progress = null!;
    [Authored] SceneObject m_closeButton = null!;
    [Authored] SceneObject m_rewardNote = null!;
    [Authored] SceneObject m_breakNote = null!;
    [Authored] SceneObject m_thanksNote = null!;

    Action<bool>? m_onClosed;
    bool m_isRewarded;
    float m_played;
    int m_shownSeconds = -1;

    /// <param name="onClosed">Gets whether the film was seen to its end.</param>
    public void Play(bool isRewarded, Action<bool> onClosed)
    {
        (m_isRewarded, m_onClosed) = (isRewarded, onClosed);
        m_screen.Alpha = 0;
        Time.Scale = 0;
        ShowState();
    }

    public override void OnUpdate()
    {
        bool isOpen = m_onClosed != null;
        m_screen.Alpha = Math.Clamp(m_screen.Alpha + (isOpen ? 1 : -1) * Time.UnscaledDelta / m_fadeSeconds, 0, 1);
        if (!isOpen)
        {
            if (m_screen.Alpha == 0) Owner.Destroy();
            return;
        }

        m_played += Math.Min(Time.UnscaledDelta, Time.MaxDelta);
        ShowState();
        bool isOver = m_played >= m_filmSeconds + (m_isRewarded ? m_thanksSeconds : 0);
        if (isOver || m_played >= m_closableAfterSeconds && PlayerInput.WasPressed(Key.Escape)) Close();
    }

    [Callable]
    void Close()
    {
        var onClosed = m_onClosed;
        if (onClosed == null) return;
        m_onClosed = null;
        Time.Scale = 1;
        onClosed(m_played >= m_filmSeconds);
    }

    void ShowState()
    {
        m_progress.Value = Math.Min(m_played / m_filmSeconds, 1);
        m_closeButton.SetActive(m_played >= m_closableAfterSeconds);
        int seconds = Math.Max(0, (int)MathF.Ceiling(m_filmSeconds - m_played));
        if (seconds == m_shownSeconds) return;
        m_shownSeconds = seconds;
        m_countdown.Value = seconds > 0 ? seconds.ToString(CultureInfo.InvariantCulture) : "";
        m_breakNote.SetActive(!m_isRewarded);
        m_rewardNote.SetActive(m_isRewarded && seconds > 0);
        m_thanksNote.SetActive(m_isRewarded && seconds == 0);
    }
}
